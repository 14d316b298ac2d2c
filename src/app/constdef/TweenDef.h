/*
 * Numbers the easing curves by which an animation runs.
 */
#pragma once

#include "engine/base/Enum.h"

namespace game::TweenDef {

// Families up to 30 take three numbers each, in, out and in-out, so Quad is 4 to 6. The OutIn
// curves have another order: Sine comes first at 1 but fifth there, at 35.
ENUM(TweenType, Linear = 0, Sine_EaseIn = 1, Sine_EaseOut, Sine_EaseInOut, Quad_EaseIn = 4, Quad_EaseOut, Quad_EaseInOut,
	 Cubic_EaseIn = 7, Cubic_EaseOut, Cubic_EaseInOut, Quart_EaseIn = 10, Quart_EaseOut, Quart_EaseInOut, Quint_EaseIn = 13,
	 Quint_EaseOut, Quint_EaseInOut, Expo_EaseIn = 16, Expo_EaseOut, Expo_EaseInOut, Circ_EaseIn = 19, Circ_EaseOut,
	 Circ_EaseInOut, Elastic_EaseIn = 22, Elastic_EaseOut, Elastic_EaseInOut, Back_EaseIn = 25, Back_EaseOut, Back_EaseInOut,
	 Bounce_EaseIn = 28, Bounce_EaseOut, Bounce_EaseInOut, Quad_OutIn = 31, Cubic_OutIn, Quart_OutIn, Quint_OutIn, Sine_OutIn,
	 Expo_OutIn, Circ_OutIn, Back_OutIn, Bounce_OutIn, Smooth = 40, Fade, Constant, Bazier, CUSTOM_EASING = -1,
	 TWEEN_EASING_MAX = 10000);

} // namespace game::TweenDef
