#pragma once

#include "engine/ui/dropdown.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/slider.h"
#include "engine/ui/text_field.h"
#include "engine/ui/toggle.h"
#include "ui/house/pieces.h"

// The engine's widgets, dressed to lie on paper. Their boxes give their heights outright.
namespace house {

Toggle& AddSwitch(SceneObject& parent, Vec2 position, Vec2 anchorPoint = anchor::Centre);
Slider& AddSlider(SceneObject& parent, const Box& box);                                 // 40 high
TextField& AddTextField(SceneObject& parent, std::string placeholder, const Box& box);  // 88 high
Dropdown& AddDropdown(SceneObject& parent, const Box& box);                             // 88 high
// Standing on the panel's top edge, the first one chosen.
std::vector<Ref<Toggle>> AddTabs(SceneObject& panel, const std::vector<std::string>& titles, float tabWidth = 280);

// Children of its Content() are lined up from the top, as wide as the list, or from the left.
ScrollView& AddScrollList(SceneObject& parent, const Box& box, Axis axis = Vertical, float gap = 12);
// Right of a vertical view, beside its rectangle.
Scrollbar& AddScrollbar(ScrollView& view);

}  // namespace house
