#pragma once

#include "debug/form.h"
#include "ui/house/sample.h"

// A page of the debug console. It is made when it is first chosen, is inactive while another is shown, and ends with
// the console. Nothing is passed to it.
class TabPanel : public Component {};

// Registers a tab under the title of its button, and its page of the gallery:
//     const ConsoleTab adsTab("Ads", ScrollingTab<DebugConsoleAdsTab>);
// debug_console.cpp has the order of the titles.
class ConsoleTab {
public:
    ConsoleTab(const std::string& title, SceneObject::Builder build);

    static void ShowSampleOf(const std::string& title);
    static std::string TemplateFor(std::string_view title) { return "DebugConsole/" + std::string(title); }

private:
    Template _template;
    house::Sample _sample;
};

// For a tab whose `Build(console::Form)` lists its rows.
template <class Tab>
void ScrollingTab(SceneObject& root) {
    root.Add<Tab>().Build(console::Form::Scrolling(root));
}
template <class Tab>
void FixedTab(SceneObject& root) {
    root.Add<Tab>().Build(console::Form(root));
}
