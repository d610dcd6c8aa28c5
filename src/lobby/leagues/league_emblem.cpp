#include "lobby/leagues/league_emblem.h"

#include "lobby/leagues/league.h"
#include "lobby/resources_helper.h"

using namespace house;

LeagueEmblem LeagueEmblem::AddTo(SceneObject& parent, const Box& box) {
    // The shield stays readable on a small emblem, and steps aside for it.
    constexpr float kSmallestShield = 50;
    const float size = box.size.x, width = std::max(0.36f * size, kSmallestShield);
    const Vec2 position = Vec2(width > kSmallestShield ? Vec2(0.38f, -0.3f) : Vec2(0.54f, -0.12f)) * size;

    Image& icon = AddPicture(parent, nullptr, box);
    icon.Object().SetName("Emblem");
    SceneObject& shield = AddPicture(icon.Object(), "badge_power", {Vec2(1, 1.1f) * width, position}).Object();
    TextStyle style = type::Number(std::max(30.0f, 0.6f * width)).Colored(color::GoldLight).Fitted(TextFit::Overflow);
    return {icon, AddText(shield, "", style, {{width, width}, {0, 0.05f * width}})};
}

void LeagueEmblem::Show(const League& league) const {
    Show(ResourcesHelper::GetSpriteInfoByName(league.IconDif()), league.Power());
}

void LeagueEmblem::Show(Sprite icon, int power) const {
    imgIcon->SetEnabled(bool(icon));
    imgIcon->sprite = std::move(icon);
    textPowerLeague->SetText(std::to_string(power));
    textPowerLeague->Object().Parent()->SetActive(power != 0);
}

TextStyle LeagueNameStyle(float size) { return type::Outlined(size, Color::Hex(0x2A1140)); }
