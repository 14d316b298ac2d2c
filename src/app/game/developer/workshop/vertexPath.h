#pragma once

#include "app/common/spline/BezierPath.h"

namespace game::developer {

// A curve as a chain of points, dense where it bends: so one can walk along it at an even pace.
class VertexPath {
public:
	enum class EndOfPathInstruction { Loop = 1, Reverse, Stop }; // what lies beyond an end

	explicit VertexPath(std::vector<spline::Vector3> points); // four for each piece of the curve, controls in the middle
	VertexPath() = default;

	struct Place {
		int previousIndex = 0, nextIndex = 0; // from 1
		double percentBetweenIndices = 0;
	};
	Place CalculatePercentOnPathData(double t, EndOfPathInstruction mode = EndOfPathInstruction::Loop) const;
	spline::Vector3 GetPointAtTime(double t, EndOfPathInstruction mode = EndOfPathInstruction::Loop) const;
	spline::Vector3 GetPointAtDistance(double distance, EndOfPathInstruction mode = EndOfPathInstruction::Loop) const;
	spline::Vector3 GetPoint(int i) const { return localPoints.at(size_t(i) - 1); }

	double length = 0;
	std::vector<spline::Vector3> localPoints, localTangents;
	std::vector<double> times; // of each point: its way along the chain, 1 at the end

private:
	void add(spline::Vector3 point, spline::Vector3 tangent, double distance);
};

} // namespace game::developer
