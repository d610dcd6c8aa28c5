#pragma once

#include "engine/core.h"
#include "engine/motion/tween.h"

class PlayerStatsView;
namespace engine {
class Image;
class Sprite;
}  // namespace engine
namespace house {
struct Avatar;
}

// A player's place at the table: avatar, plaque, tokens and the ring of their turn, round its object's point.
class TableSeat : public Component {
public:
    static TableSeat& Create(SceneObject& parent, Vec2 position, Vec2 anchorPoint);

    void OnLateFrame() override;

    PlayerStatsView& Stats() const { return *_stats; }
    SceneObject& HeartToken() const;
    house::Avatar Portrait() const;
    void SetAvatar(Sprite picture, Sprite frame);
    void SetHasTurn(bool hasTurn);
    bool HasTurn() const { return _hasTurn; }

private:
    void ShowToken(int points);

    Ref<PlayerStatsView> _stats;
    Ref<Image> _picture, _frame, _token;
    Ref<CanvasGroup> _turnMarks;
    Tween _pop, _turnFade;
    bool _hasTurn = false;
};
