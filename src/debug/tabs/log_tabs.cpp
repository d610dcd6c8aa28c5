// The tabs that show a log: the console's, the reminders', and the pages of the features.

#include "analytics/system_info_manager.h"
#include "debug/debug_listener.h"
#include "debug/tab_panel.h"
#include "engine/system/files.h"
#include "engine/system/system.h"
#include "engine/system/unicode.h"
#include "foundation/logging/log_managers.h"

using console::Form;
using console::LogView;
using Ombrix::SystemInfoManager;

namespace {

// Shows the console's text in the LogView on its own object, and replaces the whole text at each
// new entry.
class DebugConsoleContent : public Component {
public:
    void OnFirstFrame() override {
        // Works because the component is added to the object that form.Log() returns; on another
        // object there would be no view to find.
        consoleText = Object().Get<LogView>();
        consoleText->followsEnd = true;
        DebugListener::onNewLogEntry->Add(this, &DebugConsoleContent::HandleNewEntry);
        // Called by hand once, since entries logged before the subscription don't raise the event.
        HandleNewEntry();
        // The error count starts afresh when this tab has its first frame, not at later entries.
        DebugListener::CleanErrorCount();
    }

private:
    void HandleNewEntry() { consoleText->SetText(DebugListener::Console()); }

    Ref<LogView> consoleText;
};

class DebugConsoleConsoleTab : public TabPanel {
public:
    void Build(Form form) { form.Log().Object().Add<DebugConsoleContent>(); }
};

class DebugLocalPushNotificationConsoleTab : public TabPanel {
public:
    void Build(Form form) { _consoleText = form.Log(); }

    void OnFirstFrame() override {
        // Fills the view with what was logged before the listener is added on the next line.
        UpdateLog();
        LocalNotificationLogManager::Instance().updateLogListener.Add(this, [this] { UpdateLog(); });
    }

private:
    void UpdateLog() {
        // A limit in characters, not bytes, so the cut can't fall inside a multi-byte one. A text
        // of 10000 is shown whole; one of 10001 loses its last character and gets the
        // "[truncated]" line.
        constexpr std::size_t kLongest = 10000;
        const std::string& text = LocalNotificationLogManager::Instance().GetLogText();
        _consoleText->SetText(Unicode::Length(text) > kLongest ? Unicode::Left(text, kLongest) + "\n[truncated]"
                                                               : text);
    }

    Ref<LogView> _consoleText;
};

// Chooses its feature, and can't be pressed while that is the chosen one.
class DebugBtnFeatureType : public Component {
public:
    explicit DebugBtnFeatureType(EnumFeatureType feature) : _analyticType(feature) {}

    // Needs a Button on the same object, which AddFeatureButtons sees to.
    void UpdateView(EnumFeatureType selected) { Object().Get<Button>()->SetInteractable(_analyticType != selected); }

private:
    EnumFeatureType _analyticType;
};

// Pages through the log of one feature, the first at the start, and follows it.
class FeatureLogTab : public TabPanel {
public:
    void OnFirstFrame() override {
        // Uses the dropdown, the Next button and the log view without checks, so a derived Build
        // has to call AddControls and AddPage.
        UpdateViue();
        LogicLogManager::Instance().updateLogListener.Add(this, &FeatureLogTab::UpdateLogListener);
    }

protected:
    // The list must not be empty, as its first entry becomes the selection. This has to run before
    // AddFeatureButtons, which reads the list kept here.
    void AddControls(Form& form, const std::vector<EnumFeatureType>& features) {
        _selectedFeatureType = features.front();
        _features = features;
        _dropdown = form.Wide(1.5f).Choice("Feature");
        // Options are added in the order of the list, so a position in the dropdown is also an
        // index into it.
        for (const EnumFeatureType feature : features) _dropdown->AddOptions({EnumName(feature)});
        _dropdown->onValueChanged.Add(this, &FeatureLogTab::SetActiveLogPanel);
        // The dropdown and the four buttons of this row add up to 4: 1.5 + 4 × 0.625.
        form.Wide(0.625f).Button("Copy", [this] { CopyLogToClipBoardListener(); });
        form.Wide(0.625f).Button("Save", [this] { SaveToFileListener(); });
        form.Wide(0.625f).Danger("Clean", [this] { CleanLogClickListener(); });
        _nextBtn = form.Wide(0.625f).Button("Next", [this] { NextClickListener(); });
    }

    void AddFeatureButtons(Form& form) {
        for (const EnumFeatureType feature : _features) {
            // The features share the columns equally, however many there are.
            Button& key = form.Wide(Form::kColumns / _features.size()).Button(EnumName(feature), [this, feature] {
                SelectTypeListener(feature);
            });
            _buttons.emplace_back(key.Object().Add<DebugBtnFeatureType>(feature));
        }
    }

    void AddPage(Form& form) {
        _consoleText = form.Log();
        _consoleText->hasTags = false;
    }

    // The field is missing in tabs that don't make one, and hidden until it is opened; both cases
    // are skipped. Line breaks become spaces, so "a\nb" is shown as "a b".
    void FillInputField() const {
        if (_inputField && _inputField->Object().ActiveSelf())
            _inputField->SetText(ReplaceAll(_consoleText->Text(), "\n", " "));
    }

    Ref<LogView> _consoleText;
    Ref<TextField> _inputField;

private:
    // Fetched anew at each use and not kept, since the log can grow or be cleaned between calls.
    const std::vector<std::string>& Pages() const {
        return LogicLogManager::Instance().GetLogByType(_selectedFeatureType);
    }

    // Joins the pages with a line break after each, so Copy and Save give the whole log of the
    // feature and not just the page on view.
    std::string AllPages() const {
        std::string text;
        for (const std::string& page : Pages()) text += page + "\n";
        return text;
    }

    void SetActiveLogPanel(int option) { SelectTypeListener(_features.at(option)); }

    void SelectTypeListener(EnumFeatureType feature) {
        // The exchange stores the new feature and returns the old one. Choosing the same feature
        // again changes nothing, so the reader keeps the current page.
        if (std::exchange(_selectedFeatureType, feature) != feature) UpdateViue();
    }

    void UpdateViue() {
        TurnTo(0);
        // A feature can also be chosen by its button, so the dropdown is brought into line;
        // without notifying, as this is not a choice of the user.
        _dropdown->SetValueWithoutNotify(std::ranges::find(_features, _selectedFeatureType) - _features.begin());
        for (const Ref<DebugBtnFeatureType>& button : _buttons) button->UpdateView(_selectedFeatureType);
    }

    // Wraps round after the last page: with 3 pages, index 2 leads to 0. With no pages the index
    // stays 0.
    void NextClickListener() { TurnTo(_index + 1 < Pages().size() ? _index + 1 : 0); }

    void TurnTo(std::size_t page) {
        _index = page;
        _consoleText->ScrollToTop();
        UpdateLogText();
    }

    void UpdateLogListener(EnumFeatureType feature) {
        // Entries of other features leave the view alone; they are read when that feature is
        // selected.
        if (feature == _selectedFeatureType) UpdateLogText();
    }

    void UpdateLogText() {
        const std::vector<std::string>& pages = Pages();
        if (_index >= pages.size()) _index = 0;  // it was cleaned
        // The index counts from 0 and the caption from 1, so index 1 of 3 pages reads "2/3". With
        // one page or none the button is hidden on the next line.
        console::CaptionOf(*_nextBtn).SetText(Format("{0}/{1}", _index + 1, pages.size()));
        _nextBtn->Object().SetActive(pages.size() > 1);
        _consoleText->SetText(pages.empty() ? "EMPTY" : pages[_index]);
        FillInputField();
    }

    void CleanLogClickListener() const { LogicLogManager::Instance().CleanLog(_selectedFeatureType); }
    void CopyLogToClipBoardListener() const { SystemInfoManager::SetClipboardContents(AllPages()); }

    void SaveToFileListener() const {
        // The name varies just with the version, so saves from the same version go to the same
        // path.
        const std::string name = "DovraneLog_Version_" + SystemInfoManager::BundleVersion() + "__Session_1.txt";
        Files::Write(Files::PathOf(Folder::Persistent, name), AllPages());
    }

    std::vector<EnumFeatureType> _features;
    Ref<Dropdown> _dropdown;
    Ref<Button> _nextBtn;
    std::vector<Ref<DebugBtnFeatureType>> _buttons;
    std::size_t _index = 0;
    EnumFeatureType _selectedFeatureType{};
};

class DebugAnalyticConsoleTab : public FeatureLogTab {
public:
    void Build(Form form) {
        using enum EnumFeatureType;
        // The first feature in the list is the one shown at the start.
        AddControls(form, {ombrixAnalytic, appsFlyer, ddnaAnalytic});
        AddFeatureButtons(form);
        AddPage(form);
    }
};

class DebugFeaturesLogicConsoleTab : public FeatureLogTab {
public:
    void Build(Form form) {
        using enum EnumFeatureType;
        AddControls(form, {service, gamePlay, statistic, authorization, tournament, AdLog});
        AddFeatureButtons(form);
        AddPage(form);
        form.Button("Copy page", [this] { CopyClickListener(); });
        _inputField = form.Wide(3).Field("Page");
        // Starts hidden, so updates skip the field until "Copy page" opens it.
        _inputField->Object().SetActive(false);
    }

private:
    // Each press copies the page on view and switches the field between shown and hidden. The two
    // directions use different clipboard calls: opening goes through SystemInfoManager, closing
    // through System.
    void CopyClickListener() {
        const bool opens = !_inputField->Object().ActiveSelf();
        opens ? SystemInfoManager::SetClipboardContents(_consoleText->Text())
              : System::SetClipboard(_consoleText->Text());
        // Has to come before the filling, which skips a hidden field.
        _inputField->Object().SetActive(opens);
        FillInputField();
    }
};

const ConsoleTab consoleTab("Console", FixedTab<DebugConsoleConsoleTab>);
const ConsoleTab notificationsTab("Notifications", FixedTab<DebugLocalPushNotificationConsoleTab>);
const ConsoleTab analyticsTab("Analytics log", FixedTab<DebugAnalyticConsoleTab>);
const ConsoleTab featuresTab("Feature logs", FixedTab<DebugFeaturesLogicConsoleTab>);

}  // namespace
