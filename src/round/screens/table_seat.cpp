#include "round/screens/table_seat.h"

#include "engine/motion/stock_motion.h"
#include "round/screens/player_stats_view.h"
#include "ui/house/house.h"

using namespace house;

namespace {

constexpr Box kPlaque{{232, 94}, {0, -91}};

CanvasGroup& AddTurnMarks(SceneObject& seat) {
    SceneObject& marks = AddBox(seat, "Turn", {});
    SceneObject& ring = AddPicture(marks, "turn_ring", {{220, 220}}).Object();
    AddPicture(marks, "turn_rim", {{260, 116}, kPlaque.position + Vec2(0, 1)});
    marks.Add<Animator>().AddState("Pulse", Heartbeat(ring));
    auto& group = marks.Add<CanvasGroup>();
    group.alpha = 0;
    return group;
}

void AddPlaque(SceneObject& seat, PlayerStatsView& stats) {
    Surface& panel = AddNightPanel(seat, kPlaque);
    panel.shadow = {};  // it would dull the rim of the turn
    SceneObject& plaque = panel.Object();
    stats.playerNameLabel =
        AddText(plaque, "", type::Name(31).Colored(color::OnNight).Fitted(TextFit::Overflow), Box::Band(34, 34, 12));

    // The two meet at their holder's point.
    SceneObject& total = AddBox(plaque, "Total", {{}, {0, -68}, anchor::Top});
    const auto number = [](float size, Color ink, Vec2 side) {
        return type::Number(size).Colored(ink).Aligned(side).Fitted(TextFit::Overflow);
    };
    stats.gamePointsLabel = AddText(total, "0", number(38, color::Gold, anchor::Right), {});
    stats.gameTotalScoreText = AddText(total, "", number(30, color::OnNightSoft, anchor::Left), {{}, {0, -2.5f}});
}

}  // namespace

TableSeat& TableSeat::Create(SceneObject& parent, Vec2 position, Vec2 anchorPoint) {
    SceneObject& root = AddBox(parent, "Seat", {{}, position, anchorPoint});
    auto& seat = root.Add<TableSeat>();
    auto& stats = root.Add<PlayerStatsView>();
    seat._stats = stats;
    seat._turnMarks = AddTurnMarks(root);
    AddPlaque(root, stats);

    const Avatar avatar = AddAvatar(root, {{122, 122}});
    seat._picture = avatar.picture;
    seat._frame = avatar.frame;

    stats.spadeOnUI = AddPicture(root, "spade_token", {{64, 64}, {-63, 32}});
    stats.spadeOnUI->Object().SetActive(false);
    seat._token = AddPicture(root, "heart_token_zero", {{72, 72}, {63, 32}});
    stats.roundPointsLabel =
        AddText(seat._token->Object(), "0", type::Number(38).Colored(color::OnNightSoft).Fitted(TextFit::Overflow),
                {{}, {0, 3}});
    stats.onRoundPointsShown.Add(&seat, &TableSeat::ShowToken);
    return seat;
}

void TableSeat::OnLateFrame() {
    // There is no room for a second line.
    Label& name = *_stats->playerNameLabel;
    name.Object().SetScale(name.Object().Size().x / std::max(name.Object().Size().x, name.PreferredSize().x));

    Label &points = *_stats->gamePointsLabel, &limit = *_stats->gameTotalScoreText;
    SceneObject& total = *points.Object().Parent();
    total.SetAnchoredPosition({(points.PreferredSize().x - limit.PreferredSize().x) / 2, total.AnchoredPosition().y});
}

SceneObject& TableSeat::HeartToken() const { return _token->Object(); }

Avatar TableSeat::Portrait() const { return {*_picture->Object().Parent(), *_frame, *_picture}; }

void TableSeat::SetAvatar(Sprite picture, Sprite frame) {
    _picture->sprite = std::move(picture);
    _frame->sprite = std::move(frame);
}

void TableSeat::SetHasTurn(bool hasTurn) {
    if (std::exchange(_hasTurn, hasTurn) == hasTurn) return;
    _turnFade.Kill();
    _turnFade = Tween::Fade(_turnMarks, hasTurn ? 1 : 0, 0.2f);
}

void TableSeat::ShowToken(int points) {
    _token->sprite = points == 0 ? "heart_token_zero" : "heart_token";
    _stats->roundPointsLabel->color = points == 0 ? color::OnNightSoft : Color::White();
    if (points == 0) return;
    // It stays swollen for as long as the number runs.
    _pop.Kill();
    _pop = Tween::Sequence(this)
               .Append(Tween::Scale(HeartToken(), 1.3f, 0.08f))
               .Wait(0.08f)
               .Append(Tween::Scale(HeartToken(), 1, 0.25f).With(Ease::OutBack));
}
