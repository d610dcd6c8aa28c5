#include "tutorial/host_pieces.h"

using namespace house;

namespace host {

Image& AddFigure(SceneObject& parent, float width, Vec2 foot, Vec2 anchorPoint) {
    const float height = width * 520 / 420;
    return AddPicture(parent, "host", {{width, height}, foot + Vec2(0, height / 2), anchorPoint});
}

Label& AddSpeechBubble(SceneObject& parent, std::string text, const Box& box) {
    Box inside = Box::Fill({36, 53});
    inside.position.y = 25;
    return AddText(AddPicture(parent, "speech_bubble", box).Object(), std::move(text), type::Body(), inside);
}

Label& AddNightTip(SceneObject& parent, std::string text) {
    AddFigure(parent, 130, {86, -26}, anchor::TopLeft);
    Box inside = Box::Fill({28, 16});
    inside.position.y = 3;
    return AddText(AddNightPanel(parent, Box::Fill()).Object(), std::move(text), type::Body().Colored(color::OnNight),
                   inside);
}

}  // namespace host
