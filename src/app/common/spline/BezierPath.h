#pragma once

#include "app/common/spline/Vector3.h"

#include <array>
#include <functional>
#include <vector>

namespace game::spline {

enum class PathSpace { xyz = 1, xy, xz }; // all of space, or flat in it

// What becomes of the other control point of an anchor when one is moved.
enum class ControlMode {
	Aligned = 1, // it turns, so that both lie on a line through the anchor
	Mirrored,    // and takes the same distance
	Free,        // nothing
	Automatic    // they follow from the anchors and can't be moved
};

// Formulas of one piece of curve: from P0 to P3, drawn towards P1 at its start and coming from P2 at its end. t runs from 0 to 1.
namespace CubicBezierUtility {
using Points = std::array<Vector3, 4>;
Vector3 EvaluateCurve(const Points &points, double t); // x and y only
inline Vector3 EvaluateCurve(Vector3 P0, Vector3 P1, Vector3 P2, Vector3 P3, double t)
{
	return EvaluateCurve({P0, P1, P2, P3}, t);
}
Vector3 EvaluateCurveDerivative(const Points &points, double t); // x and y only
double EstimateCurveLength(const Points &points);
std::pair<Points, Points> SplitCurve(const Points &points, double t);
} // namespace CubicBezierUtility

// A curve through anchors that can be edited: points are moved, segments added, split and deleted, and the controls stay in
// shape.
//
// Points, anchors and segments count from 1: point 1 is an anchor, 2 and 3 are controls, 4 the next anchor and so on. A closed
// path ends with the two controls that lead back to its first anchor.
class BezierPath {
public:
	BezierPath(Vector3 centre, bool isClosed, PathSpace space);

	void InitWithPoints(const std::vector<Vector3> &anchors, bool isClosed, PathSpace space);
	void InitWithLineData(const engine::Value &lineData); // a row of the guide lines

	Vector3 GetPoint(int i) const { return points.at(i - 1); }
	void SetPoint(int i, Vector3 position, bool suppressPathModifiedEvent = false); // nothing else moves
	int GetNumPoints() const { return int(points.size()); }
	int GetNumAnchorPoints() const { return (GetNumPoints() + (isClosed ? 0 : 2)) / 3; }
	int GetNumSegments() const { return GetNumPoints() / 3; }
	CubicBezierUtility::Points GetPointsInSegment(int s) const; // the nearest that there is

	PathSpace GetSpace() const { return space; }
	void SetSpace(PathSpace value);
	bool GetIsClosed() const { return isClosed; }
	void SetIsClosed(bool value);
	ControlMode GetControlPointMode() const { return controlMode; }
	void SetControlPointMode(ControlMode mode);
	double GetAutoControlLength() const { return autoControlLength; }
	void SetAutoControlLength(double value);

	void AddSegmentToEnd(Vector3 anchorPos); // open paths only, as the next one
	void AddSegmentToStart(Vector3 anchorPos);
	void SplitSegment(Vector3 anchorPos, int s, double splitTime);
	void DeleteSegment(int anchorIndex); // the anchor at that point, with its controls, while more than two segments are left
	void MovePoint(int i, Vector3 position, bool suppressPathModifiedEvent = false);

	void AutoSetAllAffectedControlPoints(int i);
	void AutoSetAllControlPoints();
	void AutoSetAnchorControlPoints(int i);
	void AutoSetStartAndEndControls();
	int LoopIndex(int i) const;
	void NotifyPathModified()
	{
		if (OnModified)
			OnModified();
	}

	std::vector<Vector3> points;
	bool isClosed = false;
	PathSpace space = PathSpace::xyz;
	ControlMode controlMode = ControlMode::Aligned;
	double autoControlLength = 0.3; // of the way to the next anchor
	std::vector<double> perAnchorNormalsAngle;
	double globalNormalsAngle = 0;
	bool flipNormals = false;
	std::function<void()> OnModified;

private:
	void reset();
	void UpdateToNewPathSpace(PathSpace previousSpace);
	void UpdateClosedState();
	Vector3 &at(int i) { return points[LoopIndex(i) - 1]; }
	bool has(int i) const { return isClosed || (i >= 1 && i <= GetNumPoints()); }
	static bool isAnchor(int i) { return (i - 1) % 3 == 0; }
};

} // namespace game::spline
