/*
 * Evaluates three curves at one time and joins the results into a vector.
 */
#pragma once

#include "engine/motion/curve.h"

// A curve for each axis.
struct TransitionCurves {
    engine::Curve xOffsetCurve, yOffsetCurve, zOffsetCurve;

    // One filled axis is enough to make the whole set count as given.
    bool IsEmpty() const { return xOffsetCurve.IsEmpty() && yOffsetCurve.IsEmpty() && zOffsetCurve.IsEmpty(); }
    engine::Vec3 Evaluate(float time) const {
        return {xOffsetCurve.Evaluate(time), yOffsetCurve.Evaluate(time), zOffsetCurve.Evaluate(time)};
    }
};
