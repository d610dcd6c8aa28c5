/*
 * Turns a title and a page builder into two registrations: the page itself, stretched over its
 * root, and a gallery sample that signs in and then opens the console.
 */
#include "debug/tab_panel.h"

#include "backend/play_fab_manager.h"
#include "debug/debug_console.h"
#include "debug/debug_listener.h"
#include "engine/system/preferences.h"
#include "foundation/core/local_user_settings.h"

ConsoleTab::ConsoleTab(const std::string& title, SceneObject::Builder build)
    : _template(TemplateFor(title), [build](SceneObject& root) { build(root.Stretch()); }),
      _sample(TemplateFor(title), [title](SceneObject&) { ShowSampleOf(title); }) {}

// Tabs read the account, so the gallery logs in first.
void ConsoleTab::ShowSampleOf(const std::string& title) {
    Preferences::SetInt("IsTestFlightBuildOverride", 1);
    DebugListener::Start();
    PlayFabManager::Signin();
    LocalUserSettings::SetLastSelectedTabPanel(title);
    // By the time the console opens, the title is already stored.
    Timers::After(nullptr, 0.5f, DebugConsole::Show);
}
