#include "lobby/lobby_pieces.h"

#include "engine/ui/scroll_view.h"
#include "game/rules/card_data.h"
#include "ui/house/buttons.h"
#include "ui/house/card_picture.h"

using namespace house;

MedallionButton AddMedallionButton(SceneObject& parent, Sprite picture, std::string caption) {
    SceneObject& object = AddBox(parent, caption, {kMedallionButton});
    SceneObject& medallion = AddPicture(object, "medallion", {{172, 172}, {0, 4}}).Object();
    Image& image = AddPicture(medallion, std::move(picture), {{128, 128}, {0, 16}});
    SceneObject& plaque = AddNightPanel(object, {{196, 52}, {0, 26}, anchor::Bottom}).Object();
    Label& label = AddText(plaque, std::move(caption), type::Caption().Colored(color::OnNight), {{184, 40}, {0, 2}});
    return {MakeTappable(object), medallion, image, label};
}

void AddCardFan(SceneObject& parent, float height, Vec2 position) {
    for (const int place : {-1, 0, 1}) {
        const Vec2 shift(0.27f * place, -0.04f * std::abs(place));
        CardPicture& card =
            AddCard(parent, place == 1 ? CardCatalog::Find("AH") : nullptr, height, position + shift * height);
        card.shadowDistance = 0.5f;
        card.Object().SetAngle(-13.0f * place);
    }
}

void PopUp(SceneObject& object, float delay) {
    auto& group = object.GetOrAdd<CanvasGroup>();
    Tween::KillAll(&group);
    group.alpha = 0;
    object.SetScale(0.86f);
    Tween::Sequence(&group)
        .Wait(delay)
        .Append(Tween::Scale(object, 1, 0.28f).With(Ease::OutBack))
        .Join(Tween::Fade(group, 1, 0.16f))
        .InRealTime();
}

float ScrollToCentre(const ScrollView& view, float contentX) {
    const float width = view.Object().Size().x;
    return std::clamp(contentX - width / 2, 0.0f, std::max(0.0f, view.Content()->Size().x - width));
}

Tween GlideToCentre(ScrollView& view, float contentX) {
    view.horizontal = false;
    view.StopMovement();
    return Tween::MoveX(view.Content(), -ScrollToCentre(view, contentX), 0.5f)
        .With(Ease::InOutCubic)
        .InRealTime()
        .OnComplete([&view] { view.horizontal = true; });
}
