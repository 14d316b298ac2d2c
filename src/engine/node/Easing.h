#pragma once

#include <string_view>

namespace engine {

// How far a change has come after a fraction of its time: 0 at 0, 1 at 1, beyond both in between where
// a curve overshoots.
struct Easing {
	double (*curve)(double fraction, double rate) = nullptr; // none: linear
	double rate = 0;
	double operator()(double fraction) const { return curve ? curve(fraction, rate) : fraction; }

	// "EaseSineIn", "EaseBounceInOut"..., and with a rate "EaseIn", "EaseOut", "EaseInOut", as data names them;
	// "inQuad", "outBack", "inOutExpo", "outInCirc"... An unknown name is linear.
	static Easing named(std::string_view name, double rate = 2);
	static bool isKnown(std::string_view name);

	static Easing cubicOut(), exponentialOut(), backOut(), bounceOut();
};

// The published equations: where a value stands that starts at start and changes by change within total.
double easingValue(std::string_view name, double elapsed, double start, double change, double total);

inline double clamp(double value, double low, double high)
{
	return value < low ? low : value > high ? high : value;
}
inline double lerp(double a, double b, double fraction)
{
	return a + (b - a) * fraction;
}

// Brings value close to target within about smoothTime without overshooting; velocity lives from call to
// call. A smoothTime of 0 is there at once; a maxSpeed of 0 is no limit.
double smoothDamp(double value, double target, double &velocity, double smoothTime, double maxSpeed, double seconds);

} // namespace engine
