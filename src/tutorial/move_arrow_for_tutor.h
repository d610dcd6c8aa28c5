#pragma once

#include "engine/core.h"
#include "engine/motion/tween.h"

// Makes one help arrow bob for as long as it exists, shown or hidden.
class MoveArrowForTutor {
public:
    // Only the first call counts.
    void SetupArrow(SceneObject& rtHelpArrow, Vec2 offset, Vec3 dir, float delta) {
        if (std::exchange(startOne, true)) return;
        const Vec3 startPos(offset.x, offset.y, 0);
        rtHelpArrow.SetLocalPosition(startPos);
        Tween::Sequence(&rtHelpArrow)
            .Append(Tween::MoveLocal(rtHelpArrow, startPos + dir * delta, 1))
            .Append(Tween::MoveLocal(rtHelpArrow, startPos, 1))
            .Forever();
    }

private:
    bool startOne = false;
};
