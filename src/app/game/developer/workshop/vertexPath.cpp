/*
 * Turns Bezier pieces into a chain of points and finds places along it. The constructor samples
 * each piece in small steps and keeps the points where the curve bends, with their distance from
 * the start, which it scales to 0 to 1 at the end. The lookups search these times for the two
 * neighbours of t and blend between them, so equal steps in t cover equal ways along the chain.
 */
#include "app/game/developer/workshop/vertexPath.h"

#include <cmath>

namespace game::developer {

using spline::CubicBezierUtility::EvaluateCurve, spline::CubicBezierUtility::EvaluateCurveDerivative, spline::Vector3;

namespace {

double angleAt(Vector3 a, Vector3 b, Vector3 c) // of the corner at b, in degrees
{
	Vector3 one = a - b, other = c - b;
	double lengths = one.magnitude() * other.magnitude();
	// Points that coincide have no angle; 0 makes the constructor see the sharpest bend, an error
	// of 180.
	if (lengths < 1.0000000036274937e-15)
		return 0;
	// Rounding can push the cosine just beyond 1, where acos would give NaN.
	return std::acos(std::clamp((one.x * other.x + one.y * other.y + one.z * other.z) / lengths, -1.0, 1.0)) * 57.29578;
}

} // namespace

void VertexPath::add(Vector3 point, Vector3 tangent, double distance)
{
	localPoints.push_back(point);
	localTangents.push_back(tangent.normalized());
	times.push_back(distance);
	length = distance;
}

VertexPath::VertexPath(std::vector<Vector3> points)
{
	constexpr double accuracy = 10, maxAngleError = 0.3, minVertexDst = 0.01;
	// Points left over after the last full four are ignored; fewer than four give an empty path.
	size_t segments = points.size() / 4;
	if (!segments)
		return;
	auto piece = [&](size_t i) {
		return spline::CubicBezierUtility::Points{points[i * 4], points[i * 4 + 1], points[i * 4 + 2], points[i * 4 + 3]};
	};
	add(points[0], EvaluateCurveDerivative(piece(0), 0), 0);
	Vector3 before = points[0], last = points[0];
	double walked = 0;
	for (size_t segment = 0; segment < segments; segment++) {
		auto curve = piece(segment);
		// About ten steps per unit of length: an estimate of 2.5 gives 25 steps of 0.04.
		auto divisions = int(std::ceil(spline::CubicBezierUtility::EstimateCurveLength(curve) * accuracy));
		double t = 0, increment = 1.0 / std::max(1, divisions);
		for (int i = 0; i < divisions; i++) {
			t += increment;
			// Only the end of the last piece is forced in. With four steps, 0.75 + 0.25 is not
			// above 1, so the step at t = 1 is the last.
			bool isLast = t + increment > 1 && segment + 1 == segments;
			if (isLast)
				t = 1;
			Vector3 point = EvaluateCurve(curve, std::min(t, 1.0)), next = EvaluateCurve(curve, std::min(t + increment, 1.0));
			double error = std::max(180 - angleAt(before, point, next), 180 - angleAt(last, point, next));
			// walked restarts at 0 with each kept point, so the step right after one is not kept
			// unless it is the last.
			if ((error > maxAngleError && walked >= minVertexDst) || isLast) {
				add(point, EvaluateCurveDerivative(curve, std::min(t, 1.0)), length + (point - last).magnitude());
				walked = 0;
				last = point;
			} else {
				walked += (point - before).magnitude();
			}
			before = point;
			if (isLast)
				break;
		}
	}
	for (double &time : times)
		time = length > 0 ? time / length : 0;
}

VertexPath::Place VertexPath::CalculatePercentOnPathData(double t, EndOfPathInstruction mode) const
{
	using spline::Mathf::Clamp01, spline::Mathf::Repeat;
	switch (mode) {
	// Whole rounds are dropped: 2.25 becomes 0.25 and -0.25 becomes 0.75. Exactly 1 becomes 0, the
	// start.
	case EndOfPathInstruction::Loop: t = t < 0 ? std::fmod(t + std::ceil(std::abs(t)), 1) : std::fmod(t, 1); break;
	// Runs back after the end: 1.25 becomes 1 - |1.25 - 1| = 0.75.
	case EndOfPathInstruction::Reverse: t = 1 - std::abs(Repeat(t, 2) - 1); break;
	case EndOfPathInstruction::Stop: t = Clamp01(t); break;
	}
	// Bisection over indices from 1, with a first guess as if the points were evenly spread. The
	// path must have points; GetPointAtTime() sees to that. At t = 0 both ends become 1, which the
	// equal-times case below answers with 0.
	int low = 1, high = int(times.size()), probe = int(std::lround(t * (high - 1))) + 1;
	while (high - low > 1) {
		(t <= times[size_t(probe) - 1] ? high : low) = probe;
		probe = (low + high) / 2;
	}
	double from = times[size_t(low) - 1], to = times[size_t(high) - 1];
	return {low, high, from == to ? 0 : Clamp01((t - from) / (to - from))};
}

Vector3 VertexPath::GetPointAtTime(double t, EndOfPathInstruction mode) const
{
	if (localPoints.empty())
		return {};
	Place place = CalculatePercentOnPathData(t, mode);
	return Vector3::Lerp(GetPoint(place.previousIndex), GetPoint(place.nextIndex), place.percentBetweenIndices);
}

Vector3 VertexPath::GetPointAtDistance(double distance, EndOfPathInstruction mode) const
{
	return length > 0 ? GetPointAtTime(distance / length, mode) : Vector3();
}

} // namespace game::developer
