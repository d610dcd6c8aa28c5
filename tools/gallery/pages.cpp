#include "pages.h"

#include "engine/motion/animator.h"
#include "ui/house/sample.h"

namespace gallery {
namespace {

// The beginnings of names that get no bare page: these draw nothing, or only what a sample has filled them with.
constexpr std::string_view kNothingToSee[] = {
    "Controllers/", "Game/Card",      "LocalizationManager",       "PlayerProfileManager",
    "idStore",      "bundle_idStore", "Prefabs/Leaderboard/Crown/"};

// A screen waits unseen until it is told to move in.
void ShowTemplate(const std::string& name, SceneObject& canvas) {
    const Ref<SceneObject> object = Templates::Instantiate(name, canvas);
    if (!object) return;
    for (const Ref<Animator>& animator : object->GetAllBelow<Animator>()) animator->SetTrigger("MoveIn");
}

}  // namespace

std::vector<Page> AllPages() {
    std::vector<Page> pages;
    for (const house::Sample* sample : house::Sample::All())
        pages.push_back({sample->name, sample->show, sample->seconds});
    const auto add = [&](const std::string& name, SceneObject::Builder show) {
        if (std::ranges::any_of(kNothingToSee, [&](std::string_view start) { return name.starts_with(start); })) return;
        if (std::ranges::count(pages, name, &Page::name) == 0) pages.push_back({name, std::move(show)});
    };
    for (const std::string& name : Templates::Names()) add(name, std::bind_front(ShowTemplate, name));
    for (const std::string& name : Scenes::Names()) add(name, [name](SceneObject&) { Scenes::Load(name); });
    std::ranges::sort(pages, {}, &Page::name);
    return pages;
}

}  // namespace gallery
