/*
 * Builds the debug console as a template and runs its tabs. Build lays out a column of keys beside
 * an empty panel area; each key carries a TabButton that hands its template name to the shared
 * TabPanelController, which instantiates that tab's panel when it is first chosen and afterwards
 * only switches panels on and off. The chosen key's object name goes to the user settings and
 * brings the tab back at the next opening. A separate button, placed into a scene, opens the
 * console and shows the error count kept by DebugListener.
 */
#include "debug/debug_console.h"

#include "debug/debug_listener.h"
#include "debug/tab_panel.h"
#include "engine/ui/layout.h"
#include "foundation/core/app_controller.h"
#include "foundation/core/local_user_settings.h"
#include "ui/house/house.h"

using namespace house;

namespace {

constexpr const char* kTabs[] = {
    "General",       "Console",       "Popups",       "Debug calls", "Catalog", "Statistics", "Reminder times",
    "Notifications", "Analytics log", "Feature logs", "Game",        "Ads",     "A/B tests",  "Tournament"};
// The tabs end at 28 + 280 = 308 and the panels begin at 332, which leaves a gap of 24 for the
// rule, drawn at 323.
constexpr float kMargin = 28, kTabWidth = 280, kTabHeight = 60, kPanelsLeft = 332;
constexpr int kButtonOrder = 100;  // under all dialogs

class TabButton;

class TabPanelController : public Component {
public:
    void OnFirstFrame() override;
    void SelectTabPanel(const std::string& tabPrefab);

    // Build fills in both. The panels' parent must hold nothing but tab panels, since selecting
    // one switches off its other children.
    Ref<SceneObject> tabButtons, tabPanels;

private:
    Ref<TabButton> GetTabButton(std::string_view name) const;
    Ref<TabButton> FirstTabButton() const { return tabButtons->GetBelow<TabButton>(); }

    // Keyed by template name. A panel stays here while hidden, so returning to its tab doesn't
    // build it again.
    std::map<std::string, Ref<SceneObject>> createdPanels;
};

class TabButton : public Component {
public:
    TabButton(TabPanelController& controller, std::string prefab)
        : tabController(controller), tabPrefab(std::move(prefab)) {}

    // Needs a Button on the same object; AddKey has put it there before Build adds this component.
    void OnCreated() override { Object().Get<Button>()->onClick.Add(this, &TabButton::Select); }
    void Select() { tabController->SelectTabPanel(tabPrefab); }

    const Ref<TabPanelController> tabController;
    const std::string tabPrefab;
};

void TabPanelController::OnFirstFrame() {
    // A stored name that matches no tab gives null here, and the first tab button is selected
    // instead.
    const Ref<TabButton> last = GetTabButton(LocalUserSettings::lastSelectedTabPanel().value_or(""));
    (last ? last : FirstTabButton())->Select();
}

// Compares object names, which AddKey sets to the tab's title, and not the template names that
// SelectTabPanel takes.
Ref<TabButton> TabPanelController::GetTabButton(std::string_view name) const {
    for (const Ref<TabButton>& tab : tabButtons->GetAllBelow<TabButton>())
        if (tab->Object().Name() == name) return tab;
    return nullptr;
}

void TabPanelController::SelectTabPanel(const std::string& tabPrefab) {
    // A reference into the map, where a name asked for the first time has just gained a null
    // entry; assigning the new panel to it is what remembers the panel.
    Ref<SceneObject>& shown = createdPanels[tabPrefab];
    if (!shown) shown = Templates::Instantiate(tabPrefab, tabPanels);
    for (const Ref<SceneObject>& panel : tabPanels->Children()) panel->SetActive(panel == shown);
    for (const Ref<TabButton>& tab : tabButtons->GetAllBelow<TabButton>()) {
        const bool isChosen = tab->tabPrefab == tabPrefab;
        tab->Object().Get<Image>()->color = isChosen ? Color::White() : Color{0.5f, 0.5f, 0.5f, 1};
        // Stores the key's name rather than the template's, because OnFirstFrame looks the tab up
        // by that.
        if (isChosen) LocalUserSettings::SetLastSelectedTabPanel(tab->Object().Name());
    }
}

class DebugButtonErrorBreadCrumb : public Component {
public:
    // AddTo assigns errorCountText after adding the component; by the first frame it is there to
    // be written to.
    void OnFirstFrame() override {
        DebugListener::onNewLogErrorEntry->Add(this, &DebugButtonErrorBreadCrumb::SetErrorCountText);
        // The event reports only later changes, so the count reached before this button existed is
        // read here.
        SetErrorCountText();
    }

    Ref<Label> errorCountText;

private:
    void SetErrorCountText() { errorCountText->SetText(ToText(DebugListener::ErrorCount())); }
};

const Template consoleTemplate(DebugConsole::kTemplate, DebugConsole::Build);
const Sample consoleSample(DebugConsole::kTemplate, [](SceneObject&) { ConsoleTab::ShowSampleOf(kTabs[0]); });

}  // namespace

void DebugConsole::Build(SceneObject& root) {
    auto& dialog = root.Add<DebugConsole>();
    const ModalScreen screen(root, {.kind = ModalKind::Plain, .shade = color::Night});
    SceneObject& area = AddSafeArea(screen.Object());
    // Stretches over the area's height less a margin at either end and is placed by its centre:
    // the tabs stand at 28 + 280 / 2 = 168 from the left.
    const auto column = [&area](std::string name, float left, float width) -> SceneObject& {
        return AddBox(area, std::move(name), {{width, -2 * kMargin}, {left + width / 2, 0}, anchor::Left, {0, 1}});
    };

    auto& controller = root.Add<TabPanelController>();
    controller.tabButtons = column("Tabs", kMargin, kTabWidth);
    controller.tabButtons->Add<VerticalLayout>(7);
    for (const char* title : kTabs) {
        Button& key = console::AddKey(AddBox(*controller.tabButtons, "Tab", {{kTabWidth, kTabHeight}}), title);
        console::CaptionOf(key).SetStyle(console::Lettering().Colored(color::Ink));
        key.Object().Add<TabButton>(controller, ConsoleTab::TemplateFor(title));
    }
    // A second column in the same place as the tabs, because a child of the first would be lined
    // up with them by its layout.
    SceneObject& foot = AddBox(column("Foot", kMargin, kTabWidth), "Foot", {{kTabWidth, 64}, {0, 32}, anchor::Bottom});
    console::AddKey(foot, "Close").onClick.Add(&dialog, &DebugConsole::Dismiss);
    column("Rule", kPanelsLeft - 9, 2).Add<Image>(Sprite(), color::OnNightSoft.WithAlpha(0.3f));

    controller.tabPanels = AddBox(area, "Panels");
    controller.tabPanels->SetOffsets({kPanelsLeft, kMargin}, {-kMargin, -kMargin});
}

void DebugConsole::OnCreated() {
    TakeBackKey([this] { Dismiss(); });
    // The override hides the base class's OnCreated, which therefore has to be called from here.
    PresentableCanvas::OnCreated();
}

void DebugButton::AddTo(SceneObject& scene, Vec2 fromTopLeft) {
    if (!AppController::IsDebug()) return;
    SceneObject& screen = MakeScreen(scene.AddChild("DebugCanvas"), kButtonOrder).Object();
    StockButton& button =
        AddSymbolButton(AddSafeArea(screen), ButtonKind::Night, "bug", {{96, 96}, fromTopLeft, anchor::TopLeft});
    SceneObject& bug = button.Object();
    bug.SetName("DebugButton");
    bug.Add<DebugButtonErrorBreadCrumb>().errorCountText = AddBadge(bug, "0");
    bug.Add<DebugButton>().camera = Camera::Main();
}

void DebugButton::OnCreated() {
    if (!AppController::IsDebug()) return Object().Destroy();
    Object().Get<Button>()->onClick.Add(this, &DebugButton::ShowDebugConsole);
}

// Build sets no camera, so the new dialog's canvas gets the one that AddTo stored with the button.
void DebugButton::ShowDebugConsole() const { DebugConsole::Show()->Object().Get<Canvas>()->camera = camera; }
