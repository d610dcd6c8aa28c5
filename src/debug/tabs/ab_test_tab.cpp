// Overrides of the remote variables, on this device.

#include "analytics/variable_manager.h"
#include "backend/play_fab_manager.h"
#include "debug/tab_panel.h"
#include "engine/motion/tween.h"
#include "engine/system/preferences.h"
#include "engine/ui/layout.h"
#include "foundation/core/net_checker_manager.h"
#include "foundation/logging/log_utils.h"
#include "foundation/util/extensions.h"
#include "ui/dialogs/stock_dialogs.h"
#include "ui/house/house.h"

using console::Form;
using Type = AbTestVariableType;

namespace {

using KnownValues = OrderedMap<std::string, std::vector<std::string>>;  // by variable

// Carries no type: the value comes as text, and GuessType picks the type when the bundle is
// applied.
struct ABTestBundleItem {
    std::string variableName, variableValue;
    JSON_FIELDS(variableName, variableValue)
};

// What the cloud script answers, as ParseVariableValueList reads it. The known values go on to
// Remember, the bundles to the bundle panel.
struct ABTestConfig {
    KnownValues AbTestVariableData;
    OrderedMap<std::string, std::vector<ABTestBundleItem>> bundles;
    JSON_FIELDS(AbTestVariableData, bundles)
};

constexpr const char* saveVariablesDataKey = "saveVariablesDataKey";
constexpr const char* getAbTestValueCommandName = "getAbTestVariableValue";

// The order matters: a whole number also reads as a float, so Int is tried before Float. "12"
// gives Int, "1.5" Float, " TRUE " Bool and "abc" String.
Type GuessType(std::string_view text) {
    if (ParseInt(text)) return Type::Int;
    if (console::ParseFloat(text)) return Type::Float;
    return EqualsIgnoringCase(Trim(text), "true") || EqualsIgnoringCase(Trim(text), "false") ? Type::Bool
                                                                                             : Type::String;
}

// Bool is false here for any text, because ValueInput::Read takes a truth value from the switch
// and never gets this far with one. String accepts everything, even empty text.
bool CanParseValue(Type type, std::string_view text) {
    return type == Type::String || (type == Type::Int && ParseInt(text)) ||
           (type == Type::Float && console::ParseFloat(text));
}

// Gives an empty dictionary both when nothing is stored and when the stored text can't be read.
// The second case is only logged, so the next Remember replaces that text.
KnownValues GetLocalSavedDictionary() {
    const std::string stored = Preferences::GetString(saveVariablesDataKey);
    try {
        if (!stored.empty()) return Json::Parse(stored).As<KnownValues>();
    } catch (const JsonError& error) {
        LogUtils::Log(std::string("LocalLoad Exception ") + error.what(), "red");
    }
    return {};
}

// Replaces the whole stored text, so it needs the full dictionary. Remember does the merging
// first.
void SetLocalVariableValueData(const KnownValues& dictionary) {
    Preferences::SetString(saveVariablesDataKey, Json::From(dictionary).Dump());
}

// Returns all that are known by then.
Json Remember(const KnownValues& news) {
    // Values are added and none is removed, in the order they first came. With 1 and 2 stored for
    // a variable, news of 2 and 3 leaves 1, 2, 3. A name that is new gets its list from the index
    // operator below.
    KnownValues known = GetLocalSavedDictionary();
    for (const auto& [name, values] : news) {
        std::vector<std::string>& listed = known[name];
        for (const std::string& value : values)
            if (std::ranges::count(listed, value) == 0) listed.push_back(value);
    }
    SetLocalVariableValueData(known);
    return Json::From(known);
}

// The value comes first and the name second. Both are strings, so the compiler won't notice a
// swap.
void SetNewVariableValue(const std::string& variableValue, const std::string& variableName) {
    Remember({{variableName, {variableValue}}});
}

// One message serves three cases: no connection, no answer from the cloud script, and a variable
// without remembered values.
void ErrorPlayFabValueAbsent() {
    ErrorCanvas::Show("AB Test Variable value is absent. \n Please setup PlayFab for use. \n Tnx for use our service");
}

// A field, or for a truth value a switch in its place.
struct ValueInput {
    // Both controls are made in the same place, so ShowFor has to run before the input is used, or
    // they overlap.
    void AddTo(Form& form, const std::string& name) {
        variableValueInputField = form.Field(name);
        boolVariableState = form.InSamePlace().Switch("True");
    }

    void ShowFor(Type type) const {
        variableValueInputField->Object().SetActive(type != Type::Bool);
        boolVariableState->Object().SetActive(type == Type::Bool);
    }

    // None, and a line in the log, if it isn't of that type.
    std::optional<Json> Read(Type type) const {
        if (type == Type::Bool) return boolVariableState->IsOn();
        // A number stays text: 12 typed for an Int becomes the JSON string, not a JSON number.
        // Only a Bool yields a JSON truth value.
        if (CanParseValue(type, variableValueInputField->Text())) return variableValueInputField->Text();
        Log::Info("Value Field is't correct");
        return std::nullopt;
    }

    Ref<TextField> variableValueInputField;
    Ref<Toggle> boolVariableState;
};

// One override in the list.
class DebugABTestVariableItemView : public Component {
public:
    // The row keeps its own copy of the variable, so a change has to be written both here and to
    // the manager's entry.
    explicit DebugABTestVariableItemView(ABTestVariable variable) : abTestVariable(std::move(variable)) {}

    // Builds two layers over the same row, one to read and one to edit, and starts with the first.
    // The buttons switch between them through SetEditObjectState.
    void Build(SceneObject& row) {
        const auto layer = [&row](const char* name) { return Form(house::AddBox(row, name)); };
        Form shown = layer("Shown"), editing = layer("Editing");
        for (Form* form : {&shown, &editing}) {
            // These widths match the NAME and TYPE captions in DebugABTestTab::Build, and are the
            // same in both layers, so the columns stay in line while editing.
            form->Wide(1.6f).Text(abTestVariable.VariableName);
            form->Wide(0.4f).Caption(EnumName(abTestVariable.VariableType));
        }
        variableValueText = shown.Text(abTestVariable.Value.ToText());
        shown.Wide(0.5f).Button("Edit", [this] { OnEditVariableItemActive(); });
        shown.Wide(0.5f).Danger("Remove", [this] { OnRemoveItemVariable(); });
        _input.AddTo(editing, "New value");
        editing.Button("Save", [this] { OnSaveVariableCnahges(); });
        hidePanel = shown.Object();
        editVariablePanel = editing.Object();
        SetEditObjectState(false);
    }

private:
    void SetEditObjectState(bool editing) const {
        editVariablePanel->SetActive(editing);
        hidePanel->SetActive(!editing);
    }

    // Fills both controls whatever the type is, since ShowFor leaves just the right one visible.
    // Filling them anew each time drops what an abandoned edit left there.
    void OnEditVariableItemActive() const {
        SetEditObjectState(true);
        _input.ShowFor(abTestVariable.VariableType);
        _input.variableValueInputField->SetText(abTestVariable.Value.ToText());
        _input.boolVariableState->SetOn(abTestVariable.Value == Json(true));
    }

    // Editing ends first, so a refused value closes the editor too and the row goes on showing the
    // old one. Empty text is refused here even for a String, which Read would accept.
    void OnSaveVariableCnahges() {
        SetEditObjectState(false);
        if (abTestVariable.VariableType != Type::Bool && _input.variableValueInputField->Text().empty())
            return Log::Info("Variable Value is Empty");
        const std::optional<Json> value = _input.Read(abTestVariable.VariableType);
        if (!value) return;
        // The assignment runs from right to left: the row's copy takes the value, then the
        // manager's entry. Both agree by the time the data is saved and the label changes.
        VariableManager::GetABTestVariable(abTestVariable.VariableName).Value = abTestVariable.Value = *value;
        VariableManager::SaveAbTestData();
        variableValueText->SetText(value->ToText());
    }

    // Takes away the override and its row. The values remembered for the variable aren't touched
    // here, so Known values can still offer them.
    void OnRemoveItemVariable() const {
        VariableManager::RemoveItem(abTestVariable.VariableName);
        Object().Destroy();
    }

    ABTestVariable abTestVariable;
    Ref<SceneObject> hidePanel, editVariablePanel;
    Ref<Label> variableValueText;
    ValueInput _input;
};

// Sets all variables of a named bundle at once.
class DebugABTestBundle {
public:
    using Adder = std::function<void(const ABTestVariable&)>;

    // The buttons capture this object, so it must not be moved or copied elsewhere afterwards. As
    // a member of the tab it stays in place. The adder is copied into the button's handler.
    void AddTo(Form& form, Adder add) {
        showBundleButton = form.Button("Bundles", [this] { SetStateBundlePanel(); }).Object();
        bundlePanel = form.Panel(1);
        Form panel(*bundlePanel);
        bundleIdDropdown = panel.Wide(2).Choice("Bundle");
        panel.Button("Apply bundle", [this, add] { SetBundleAbTestID(add); });
        panel.Button("Hide bundles", [this] { SetStateBundlePanel(); });
        // The panel starts hidden and its button visible. SetStateBundlePanel relies on the two
        // being opposite from the start.
        bundlePanel->SetActive(false);
    }

    // The bundles are replaced while the options only grow. An option may therefore name a bundle
    // that is gone, and applying that one does nothing.
    void SetDrupDownData(const ABTestConfig& config) {
        bundles = config.bundles;
        for (const auto& [name, items] : bundles) bundleIdDropdown->AddOptions({name});
    }

private:
    void SetStateBundlePanel() const {
        // Reads the panel's state before the next line flips it. With the panel hidden, the button
        // is hidden here and the panel then shown; in the other order both would end up in the
        // same state.
        showBundleButton->SetActive(bundlePanel->ActiveSelf());
        bundlePanel->SetActive(!bundlePanel->ActiveSelf());
    }

    // By its name, since the list keeps those of earlier fetches.
    void SetBundleAbTestID(const Adder& add) const {
        const auto* items = bundles.Find(bundleIdDropdown->ChosenText());
        if (!items) return;
        for (const auto& [name, text] : *items) {
            const Type type = GuessType(text);
            add({name, type, type == Type::Bool ? Json(text == "true") : Json(text)});
        }
    }

    Ref<Dropdown> bundleIdDropdown;
    Ref<SceneObject> showBundleButton, bundlePanel;
    decltype(ABTestConfig::bundles) bundles;
};

// Works on two stores. VariableManager holds the overrides, which the rows show and edit; the
// preferences hold the values known for each variable, which come from fetches and from every add.
// Choosing a known value only fills the input, and nothing is overridden until it is added.
class DebugABTestTab : public TabPanel {
public:
    void Build(Form form) {
        newVariableButtonText = console::CaptionOf(form.Button(kHidePanel, [this] { OnSetVariablePanelState(); }));
        form.Button("Fetch values", [this] { LoadVariableNameFromPrefs(); });
        form.Skip();
        _bundles.AddTo(form, [this](const ABTestVariable& variable) { AddABTestItemView(variable); });
        BuildAddPanel(form.Panel(3));
        form.Wide(1.6f).Caption("NAME");
        form.Wide(0.4f).Caption("TYPE");
        form.Caption("VALUE");
        // The rows go straight into the form's own object, so they follow the captions that were
        // just made.
        contentTransform = form.Object();
    }

    void OnFirstFrame() override {
        // These are overrides already, so their rows are made directly. AddABTestItemView would
        // try to register and save them again.
        for (const ABTestVariable& variable : VariableManager::GetABTestVariableList()) CreateABTestItemView(variable);
    }

private:
    static constexpr const char *kHidePanel = "Hide Panel ↑", *kShowPanel = "Show Variable Panel ↓";
    static constexpr float kPanelHeight = 250, kPanelSeconds = 0.2f;

    void BuildAddPanel(SceneObject& panel) {
        addNewVariablePanel = panel;
        panel.Add<Mask>();
        newVariablePanel = panel.Add<CanvasGroup>();
        newVariablePanelLayoutElement = panel.Add<LayoutElement>();
        // The panel starts open at full height, in step with the button's first caption, "Hide
        // Panel ↑".
        newVariablePanelLayoutElement->preferredSize.y = kPanelHeight;

        Form form(panel);
        variableNameDropdown = form.Wide(1.8f).Choice("Variable");
        sortByName = form.Wide(1.2f).Switch("Sort by name");
        sortBack = form.Switch("Reverse");
        // The options must keep the order of AbTestVariableType, as an index is cast to the type
        // and a guessed type back to an index.
        variableTypeDropdown = form.Wide(0.8f).Choice("Type", {"Int", "Float", "String", "Bool"});
        _input.AddTo(form, "Value");
        form.Wide(1.2f).Button("Known values", [this] { SelectVariableShowPanel(); });
        form.Button("Add override", [this] { OnSetNewVariable(); });
        variableValueDropdown = form.Wide(1.8f).Choice("Known value");
        // Keeps the object two levels above the button, to be shown and hidden as a whole. A
        // change in how Form nests its controls would make this the wrong object.
        selectVariablePanel =
            form.Wide(1.2f).Button("Use value", [this] { SetSelectVaribleValue(); }).Object().Parent()->Parent();

        for (const Ref<Toggle>& order : {sortByName, sortBack})
            order->onValueChanged.Add(this, [this](bool) { InitDropdownValue(); });
        // Swaps the text field for the switch, or back, as the type changes. The call after
        // InitDropdownValue does it once for Int, the first option.
        variableTypeDropdown->onValueChanged.Add(this, [this](int index) { _input.ShowFor(Type{index}); });
        InitDropdownValue();
        _input.ShowFor(Type::Int);
        selectVariablePanel->SetActive(false);
    }

    void InitDropdownValue() const {
        std::vector<std::string> names;
        // Counts from 0 up to ForceShowScoreBoard, so the enum must have no gaps and end with it.
        // One added after it wouldn't be listed.
        for (int i = 0; i <= static_cast<int>(ABTestPredefinedVariable::ForceShowScoreBoard); ++i)
            names.push_back(ABTestPredefinedVariableExtensions::Name(ABTestPredefinedVariable{i}));
        if (sortByName->IsOn()) console::SortIgnoringCase(names);
        // Reversing comes after sorting, so both switches together give Z to A, and Reverse alone
        // gives the enum's order backwards.
        if (sortBack->IsOn()) std::ranges::reverse(names);
        variableNameDropdown->ClearOptions();
        variableNameDropdown->AddOptions(names);
    }

    void OnSetVariablePanelState() {
        const bool show = !addNewVariablePanel->ActiveSelf();
        addNewVariablePanel->SetActive(show);
        newVariableButtonText->SetText(show ? kHidePanel : kShowPanel);
        // Stops a tween still running from an earlier press, or the two would both write the alpha
        // and the height. The new one starts from the present alpha, so a press halfway through
        // turns back smoothly.
        Tween::KillAll(this);
        Tween::Value(this, newVariablePanel->alpha, show, kPanelSeconds, [this](float share) {
            newVariablePanel->alpha = share;
            // Height follows alpha: a share of 0.5 makes the panel 125 high.
            newVariablePanelLayoutElement->preferredSize.y = share * kPanelHeight;
        }).InRealTime();
    }

    void OnSetNewVariable() const {
        const Type type{variableTypeDropdown->Value()};
        if (const auto value = _input.Read(type)) AddABTestItemView({variableNameDropdown->ChosenText(), type, *value});
    }

    // One that exists already is changed only through its row.
    void AddABTestItemView(const ABTestVariable& variable) const {
        // The value is remembered before the check below, so it joins the known values even when
        // the variable has a row already.
        SetNewVariableValue(variable.Value.ToText(), variable.VariableName);
        if (!VariableManager::SetABTestDataContainer(variable)) return;
        CreateABTestItemView(variable);
        VariableManager::SaveAbTestData();
    }

    void CreateABTestItemView(const ABTestVariable& variable) const {
        // The builder holds the variable by reference, so it has to run before this method
        // returns. The row's component takes its own copy.
        SceneObject::Build(variable.VariableName, contentTransform, [&variable](SceneObject& row) {
            row.Place({0, Form::kRowHeight}).Add<DebugABTestVariableItemView>(variable).Build(row);
        });
    }

    void SelectVariableShowPanel() const {
        const KnownValues known = GetLocalSavedDictionary();
        // Points into the local dictionary, which has to live until the options are added. Null
        // means that nothing is known for the variable; then the old options are still cleared,
        // the panel is hidden and the message shown.
        const auto* values = known.Find(variableNameDropdown->ChosenText());
        variableValueDropdown->ClearOptions();
        selectVariablePanel->SetActive(values);
        values ? variableValueDropdown->AddOptions(*values) : ErrorPlayFabValueAbsent();
    }

    void SetSelectVaribleValue() const {
        const std::string text = variableValueDropdown->ChosenText();
        _input.variableValueInputField->SetText(text);
        selectVariablePanel->SetActive(false);
        variableTypeDropdown->SetValueWithoutNotify(static_cast<int>(GuessType(text)));
    }

    void LoadVariableNameFromPrefs() {
        NetCheckerManager::CheckNetUpdateWithCallbackStatic(Bind(this, [this](bool online) {
            if (!online) return ErrorPlayFabValueAbsent();
            PlayFabManager::GetABTestVariableValues(getAbTestValueCommandName, Bind(this, &DebugABTestTab::OnValues));
        }));
    }

    // The error is left unnamed: a failed call is recognised by its missing result and gets the
    // same message as an empty answer.
    void OnValues(const ExecuteCloudScriptResult* result, const PlayFabError*) {
        if (!result || result->FunctionResult.IsNull()) return ErrorPlayFabValueAbsent();
        const std::string text = result->FunctionResult.ToText();
        LogUtils::Log("Result PlayFab  " + text, "red");
        ParseVariableValueList(text);
    }

    void SetBundleData(const ABTestConfig& config) { _bundles.SetDrupDownData(config); }

    void ParseVariableValueList(const std::string& json) {
        if (json.empty()) return LogUtils::Log("PlayFab Data Is Empty", "red");
        const auto config = Json::Parse(json).As<ABTestConfig>();
        SetBundleData(config);
        // The call that merges and stores the fetched values stands inside this log line, so
        // dropping the line would lose them. The bundles aren't stored and last only as long as
        // the tab.
        LogUtils::Log(Remember(config.AbTestVariableData).Dump(true), "red");
    }

    Ref<SceneObject> addNewVariablePanel, selectVariablePanel, contentTransform;
    Ref<CanvasGroup> newVariablePanel;
    Ref<LayoutElement> newVariablePanelLayoutElement;
    Ref<Label> newVariableButtonText;
    Ref<Dropdown> variableNameDropdown, variableTypeDropdown, variableValueDropdown;
    Ref<Toggle> sortByName, sortBack;
    ValueInput _input;
    DebugABTestBundle _bundles;
};

// The title goes into the template's name as it is, slash included: "DebugConsole/A/B tests".
const ConsoleTab abTestTab("A/B tests", ScrollingTab<DebugABTestTab>);

}  // namespace
