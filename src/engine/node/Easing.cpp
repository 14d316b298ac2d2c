/*
 * Turns easing names into curves and computes values that follow them. Each family supplies one
 * "in" function, from which templates make the other three forms, so an Easing is just a function
 * pointer and a rate, without state. named(), isKnown() and easingValue() share one search through
 * the family table. smoothDamp() stands apart: it follows a moving target, and its only state is
 * the velocity that the caller keeps.
 */
#include "engine/node/Easing.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <iterator>

namespace engine {

namespace {

// Each family is given by its "in" curve; the other three forms are made of it.
double sine(double t)
{
	return 1 - std::cos(t * M_PI / 2);
}
double quad(double t)
{
	return t * t;
}
double cubic(double t)
{
	return t * t * t;
}
double quart(double t)
{
	return t * t * t * t;
}
double quint(double t)
{
	return t * t * t * t * t;
}
double expo(double t)
{
	// The power gives 1/1024 at 0, so the start is set by hand to be exactly 0.
	return t <= 0 ? 0 : t >= 1 ? 1 : std::pow(2, 10 * (t - 1));
}
double circ(double t)
{
	// A t slightly above 1 would otherwise ask for the root of a negative number.
	return 1 - std::sqrt(std::max(0.0, 1 - t * t));
}
double back(double t)
{
	// Falls below 0 first: at 0.5 it is 0.25 * (1.35079 - 1.70158), about -0.088.
	return t * t * (2.70158 * t - 1.70158);
}
double elastic(double t) // period 0.3
{
	// 0.075 is a quarter of the period, so the sine stands at -1 when t reaches 1 and the curve
	// arrives at 1 without a jump.
	return t <= 0 ? 0 : t >= 1 ? 1 : -std::pow(2, 10 * (t - 1)) * std::sin((t - 1 - 0.075) * 2 * M_PI / 0.3);
}
double bounce(double t)
{
	double u = 1 - t; // the ball comes to rest at the other end
	if (u < 1 / 2.75)
		return 1 - 7.5625 * u * u;
	// 7.5625 is 2.75 squared, so the arcs meet: at the edge of the second one the square gives
	// 0.25, and 0.75 makes it 1. For t = 0.5, u is 0.5 in the second arc and the result is 1 -
	// 0.765625 = 0.234375.
	double centre = u < 2 / 2.75     ? 1.5
					: u < 2.5 / 2.75 ? 2.25
									 : 2.625,
		   height = u < 2 / 2.75     ? 0.75
					: u < 2.5 / 2.75 ? 0.9375
									 : 0.984375;
	u -= centre / 2.75;
	return 1 - (7.5625 * u * u + height);
}

using Shape = double (*)(double);
// The unused second parameter gives all curves the one signature that Easing stores.
template <Shape f> double in(double t, double)
{
	return f(t);
}
template <Shape f> double out(double t, double)
{
	return 1 - f(1 - t);
}
template <Shape f> double inOut(double t, double)
{
	// Two copies of half the size that meet at 0.5. With quad, 0.25 gives 0.5 * 0.5 / 2 = 0.125;
	// outIn gives 0.375 there.
	return t < 0.5 ? f(2 * t) / 2 : 1 - f(2 - 2 * t) / 2;
}
template <Shape f> double outIn(double t, double)
{
	return t < 0.5 ? (1 - f(1 - 2 * t)) / 2 : (1 + f(2 * t - 1)) / 2;
}

double rateIn(double t, double rate)
{
	return std::pow(t, rate);
}
double rateOut(double t, double rate)
{
	return std::pow(t, 1 / rate);
}
double rateInOut(double t, double rate)
{
	return t < 0.5 ? std::pow(2 * t, rate) / 2 : 1 - std::pow(2 - 2 * t, rate) / 2;
}

struct Family {
	const char *action, *equation; // "Ease" + action + form; form + equation
	double (*curves[4])(double, double);
};
template <Shape f> constexpr Family family(const char *action, const char *equation)
{
	return {action, equation, {in<f>, out<f>, inOut<f>, outIn<f>}};
}
constexpr Family families[] = {family<sine>("Sine", "Sine"),      family<quad>("Quadratic", "Quad"),
							   family<cubic>("Cubic", "Cubic"),   family<quart>("Quartic", "Quart"),
							   family<quint>("Quintic", "Quint"), family<expo>("Exponential", "Expo"),
							   family<circ>("Circle", "Circ"),    family<elastic>("Elastic", "Elastic"),
							   family<back>("Back", "Back"),      family<bounce>("Bounce", "Bounce")};

bool find(std::string_view name, double rate, Easing &found)
{
	if (name == "EaseIn" || name == "EaseOut" || name == "EaseInOut") {
		// A rate of 0 or less becomes 1, which is linear, since rateOut() divides by it.
		found = {name == "EaseIn" ? rateIn : name == "EaseOut" ? rateOut : rateInOut, rate > 0 ? rate : 1};
		return true;
	}
	bool action = name.starts_with("Ease");
	if (action)
		name.remove_prefix(4);
	constexpr const char *forms[2][4] = {{"in", "out", "inOut", "outIn"}, {"In", "Out", "InOut", "OutIn"}};
	for (auto &family : families) {
		// "EaseSineIn" has lost "Ease" and starts with "Sine", leaving the form "In"; "outBack"
		// ends with "Back", leaving "out". The bool also picks the row of forms, so the spellings
		// do not mix.
		std::string_view part = action ? family.action : family.equation;
		if (action ? !name.starts_with(part) : !name.ends_with(part))
			continue;
		std::string_view form = action ? name.substr(part.size()) : name.substr(0, name.size() - part.size());
		for (size_t i = 0; i < 4; i++)
			if (form == forms[action][i]) {
				found = {family.curves[i], 0};
				return true;
			}
	}
	return false;
}

} // namespace

Easing Easing::named(std::string_view name, double rate)
{
	Easing easing;
	// Without a match the easing keeps its null curve, which is linear.
	find(name, rate, easing);
	return easing;
}

bool Easing::isKnown(std::string_view name)
{
	Easing easing;
	// "linear" is in no family, so it is asked for by itself; that tells it from a misspelt name.
	return name == "linear" || find(name, 1, easing);
}

Easing Easing::cubicOut()
{
	return {engine::out<cubic>, 0};
}
Easing Easing::exponentialOut()
{
	return {engine::out<expo>, 0};
}
Easing Easing::backOut()
{
	return {engine::out<back>, 0};
}
Easing Easing::bounceOut()
{
	return {engine::out<bounce>, 0};
}

double easingValue(std::string_view name, double elapsed, double start, double change, double total)
{
	// A total of 0 counts as finished. Elapsed time is not limited here, so the caller keeps it
	// within total.
	return start + change * Easing::named(name)(total > 0 ? elapsed / total : 1);
}

double smoothDamp(double value, double target, double &velocity, double smoothTime, double maxSpeed, double seconds)
{
	if (smoothTime <= 0) {
		velocity = 0;
		return target;
	}
	if (seconds <= 0)
		return value;
	// the exact motion of a critically damped spring, so that it is the same at every frame rate
	double omega = 2 / smoothTime, away = value - target;
	// The speed limit works by shortening the distance: from 0 to 100 with maxSpeed 10 and
	// smoothTime 1, the spring aims at 10 only.
	if (maxSpeed > 0)
		away = clamp(away, -maxSpeed * smoothTime, maxSpeed * smoothTime);
	double aim = value - away, drift = velocity + omega * away, decay = std::exp(-omega * seconds);
	// From 0 to 10 at rest with smoothTime 1 and half a second: omega 2, away -10, drift -20,
	// decay 0.368, so the result is 10 - 20 * 0.368, about 2.64.
	double result = aim + (away + drift * seconds) * decay;
	velocity = (velocity - omega * drift * seconds) * decay;
	if ((target - value) * (result - target) > 0) { // past it
		result = target;
		velocity = 0;
	}
	return result;
}

} // namespace engine
