/*
 * Edits a curve kept as one list of points, where anchors stand at 1, 4, 7 and so on with two
 * controls between neighbours. Edits change this list, keep the angles of the anchors in step,
 * work out the controls again in Automatic mode and then call the listener, so that it sees
 * finished points. Indices pass through LoopIndex, by which the neighbours of the first anchor of
 * a closed path are found at the end of the list. The formulas at the top work on four points
 * alone and know nothing of the path.
 */
#include "app/common/spline/BezierPath.h"

#include "engine/base/Log.h"

#include <algorithm>

namespace game::spline {

// --- one piece

static Vector3 flat(Vector3 v)
{
	return {v.x, v.y, 0};
}

Vector3 CubicBezierUtility::EvaluateCurve(const Points &p, double t)
{
	t = Mathf::Clamp01(t);
	double u = 1 - t;
	// The four weights add up to 1: at t = 0.5 they are 1/8, 3/8, 3/8 and 1/8. The ends give p[0]
	// and p[3] exactly, but with z set to 0.
	return flat(u * u * u * p[0] + 3 * u * u * t * p[1] + 3 * u * t * t * p[2] + t * t * t * p[3]);
}

Vector3 CubicBezierUtility::EvaluateCurveDerivative(const Points &p, double t)
{
	t = Mathf::Clamp01(t);
	double u = 1 - t;
	return flat(3 * u * u * (p[1] - p[0]) + 6 * u * t * (p[2] - p[1]) + 3 * t * t * (p[3] - p[2]));
}

double CubicBezierUtility::EstimateCurveLength(const Points &p)
{
	auto distance = [&](int a, int b) { return flat(p[a] - p[b]).magnitude(); };
	// Takes no samples: the straight way plus half the way along the controls. Points (0,0),
	// (0,3), (4,3), (4,0) give 4 + (3 + 4 + 3) / 2 = 9.
	return distance(0, 3) + (distance(0, 1) + distance(1, 2) + distance(2, 3)) / 2;
}

std::pair<CubicBezierUtility::Points, CubicBezierUtility::Points> CubicBezierUtility::SplitCurve(const Points &p, double t)
{
	// Divides the three lines at t, then the lines between the results, until one point M is left
	// that both halves share. With x at 0, 4, 8, 12 and t = 0.5 the halves are 0, 2, 4, 6 and 6,
	// 8, 10, 12. Unlike the two evaluations, this keeps z.
	Vector3 L1 = Vector3::Lerp(p[0], p[1], t), M1 = Vector3::Lerp(p[1], p[2], t), R2 = Vector3::Lerp(p[2], p[3], t);
	Vector3 L2 = Vector3::Lerp(L1, M1, t), R1 = Vector3::Lerp(M1, R2, t), M = Vector3::Lerp(L2, R1, t);
	return {{p[0], L1, L2, M}, {M, R1, R2, p[3]}};
}

// --- how a path begins

BezierPath::BezierPath(Vector3 centre, bool closed, PathSpace inSpace)
{
	// The bend must lie in the plane that SetSpace flattens to below; along y it would be lost in
	// xz and leave a straight line.
	Vector3 up = 30 * (inSpace == PathSpace::xz ? Vector3::forward : Vector3::up);
	points = {centre + Vector3(-100, 0), centre + Vector3(-20, 0) + up, centre + Vector3(20, 0) - up, centre + Vector3(100, 0)};
	perAnchorNormalsAngle = {0, 0};
	SetSpace(inSpace);
	SetIsClosed(closed);
}

void BezierPath::reset()
{
	// The assignment below replaces the listener with the empty one of the fresh path, so it is
	// set aside and put back at the end. It isn't called here.
	auto kept = std::move(OnModified);
	BezierPath fresh({}, false, PathSpace::xyz);
	*this = std::move(fresh);
	points.clear();
	perAnchorNormalsAngle.clear();
	OnModified = std::move(kept);
}

void BezierPath::InitWithPoints(const std::vector<Vector3> &anchors, bool closed, PathSpace inSpace)
{
	// With too few anchors the path stays as it was, since this comes before the reset.
	if (anchors.size() < 2) {
		engine::log("A path needs two anchors at least.");
		return;
	}
	reset();
	controlMode = ControlMode::Automatic;
	points = {anchors[0], {}, {}, anchors[1]};
	perAnchorNormalsAngle = {0, 0};
	AutoSetStartAndEndControls();
	// AddSegmentToEnd does nothing on a closed path, so closing has to wait. It calls the listener
	// for each anchor, which may thus see a path that is still growing.
	for (size_t i = 2; i < anchors.size(); i++)
		AddSegmentToEnd(anchors[i]);
	// Comes before closing, because a closed path of two anchors chooses the side of its loop by
	// the space.
	SetSpace(inSpace);
	SetIsClosed(closed);
}

void BezierPath::InitWithLineData(const engine::Value &lineData)
{
	reset();
	for (const engine::Value &point : lineData["points"].items())
		points.push_back(Vector3::of(point));
	// Set directly, since SetIsClosed would append two more controls; the list of a closed path
	// must hold them already. Nothing is worked out again here and the listener isn't called.
	isClosed = lineData["isClosed"].toBool();
	// The clamp keeps the number within the enum: 9 becomes 3, which is xz.
	space = PathSpace(std::clamp(lineData["space"].toInt(1), 1, 3));
	controlMode = ControlMode(std::clamp(lineData["controlMode"].toInt(1), 1, 4));
	autoControlLength = lineData["autoControlLength"].toReal(autoControlLength);
	for (const engine::Value &angle : lineData["perAnchorNormalsAngle"].items())
		perAnchorNormalsAngle.push_back(angle.toReal());
	globalNormalsAngle = lineData["globalNormalsAngle"].toReal();
	flipNormals = lineData["flipNormals"].toBool();
}

// --- points and settings

void BezierPath::SetPoint(int i, Vector3 position, bool suppressPathModifiedEvent)
{
	// Doesn't wrap as MovePoint does: an index off the path, 0 included, throws.
	points.at(i - 1) = position;
	if (!suppressPathModifiedEvent)
		NotifyPathModified();
}

CubicBezierUtility::Points BezierPath::GetPointsInSegment(int s) const
{
	// In a closed path of 6 points, segment 2 starts at 4 and takes 4, 5, 6 and, through
	// LoopIndex, 1. An empty path gives four zero points, as LoopIndex can't divide by a count of
	// 0.
	int first = 3 * (std::clamp(s, 1, std::max(1, GetNumSegments())) - 1) + 1;
	CubicBezierUtility::Points found;
	for (int i = 0; i < 4 && !points.empty(); i++)
		found[i] = points[LoopIndex(first + i) - 1];
	return found;
}

int BezierPath::LoopIndex(int i) const
{
	int count = GetNumPoints();
	// The remainder of a negative number is negative in C++, hence the second round. With 6
	// points, 0 becomes 6 and 7 becomes 1.
	return ((i - 1) % count + count) % count + 1;
}

void BezierPath::SetSpace(PathSpace value)
{
	if (space != value)
		UpdateToNewPathSpace(std::exchange(space, value));
}

void BezierPath::UpdateToNewPathSpace(PathSpace previousSpace)
{
	// Between the flat spaces the height changes its axis: (3, 0, 7) in xz becomes (3, 7, 0) in
	// xy. Coming from xyz, the coordinate off the plane is lost, and going back doesn't restore
	// it.
	for (Vector3 &point : points) {
		if (space == PathSpace::xy)
			point = {point.x, previousSpace == PathSpace::xz ? point.z : point.y, 0};
		else if (space == PathSpace::xz)
			point = {point.x, 0, previousSpace == PathSpace::xy ? point.y : point.z};
	}
	NotifyPathModified();
}

void BezierPath::SetIsClosed(bool value)
{
	// Needed for more than speed: closing twice would append two more controls, and opening an
	// open path would cut off its last anchor.
	if (isClosed == value)
		return;
	isClosed = value;
	UpdateClosedState();
}

void BezierPath::UpdateClosedState()
{
	if (isClosed) {
		Vector3 first = points[0], last = points.back();
		// Each new control continues the line from the existing control through its anchor, at the
		// same distance unless the mode below sets half the gap between the ends.
		Vector3 onwards = last - points[points.size() - 2], back = first - points[1];
		if (controlMode == ControlMode::Aligned || controlMode == ControlMode::Free) {
			double half = (last - first).magnitude() / 2;
			onwards = onwards.normalized() * half;
			back = back.normalized() * half;
		}
		points.push_back(last + onwards);
		points.push_back(first + back);
	} else {
		points.resize(points.size() - 2);
	}
	if (controlMode == ControlMode::Automatic)
		AutoSetStartAndEndControls();
	NotifyPathModified();
}

void BezierPath::SetControlPointMode(ControlMode mode)
{
	// The other modes leave the controls where they are and take effect with the next move.
	if (std::exchange(controlMode, mode) == mode || mode != ControlMode::Automatic)
		return;
	AutoSetAllControlPoints();
	NotifyPathModified();
}

void BezierPath::SetAutoControlLength(double value)
{
	value = std::max(value, 0.01);
	if (std::exchange(autoControlLength, value) == value)
		return;
	AutoSetAllControlPoints();
	NotifyPathModified();
}

// --- controls that follow from the anchors

void BezierPath::AutoSetAllAffectedControlPoints(int i)
{
	// An anchor's controls depend on both neighbours, so a change reaches one anchor to each side.
	// With 7 points in an open path, i = 7 updates 4 and 7 and skips 10.
	for (int anchor = i - 3; anchor <= i + 3; anchor += 3)
		if (has(anchor))
			AutoSetAnchorControlPoints(LoopIndex(anchor));
	AutoSetStartAndEndControls();
}

void BezierPath::AutoSetAllControlPoints()
{
	if (GetNumAnchorPoints() > 2)
		for (int i = 1; i <= GetNumPoints(); i += 3)
			AutoSetAnchorControlPoints(i);
	AutoSetStartAndEndControls();
}

// Both controls lie on a line that halves the ways to the neighbours.
void BezierPath::AutoSetAnchorControlPoints(int i)
{
	// The direction points towards the previous anchor, so the distance to the next one is
	// negative and puts its control on the other side. Anchors at x = 0, 10 and 30 with a length
	// of 0.3 give the middle one controls at 7 and 16. If both neighbours lie the same way, the
	// direction is zero and the controls fall on the anchor.
	Vector3 anchor = at(i), direction;
	double before = 0, after = 0;
	if (has(i - 3)) {
		Vector3 offset = at(i - 3) - anchor;
		direction = direction + offset.normalized();
		before = offset.magnitude();
	}
	if (has(i + 3)) {
		Vector3 offset = at(i + 3) - anchor;
		direction = direction - offset.normalized();
		after = -offset.magnitude();
	}
	direction.normalize();
	if (has(i - 1))
		at(i - 1) = anchor + direction * before * autoControlLength;
	if (has(i + 1))
		at(i + 1) = anchor + direction * after * autoControlLength;
}

void BezierPath::AutoSetStartAndEndControls()
{
	if (isClosed && GetNumAnchorPoints() == 2) { // a loop through both
		// Both neighbours are the same anchor here, which would give no direction, so the controls
		// step aside instead. In xy, A = (0,0) and B = (10,0) get (0,-5) and (10,-5) one way,
		// (10,5) and (0,5) back.
		Vector3 A = at(1), B = at(4), way = B - A;
		Vector3 aside =
			Vector3::Cross(way.normalized(), space == PathSpace::xy ? Vector3::forward : Vector3::up) * (way.magnitude() / 2);
		at(2) = A + aside;
		at(6) = A - aside;
		at(3) = B + aside;
		at(5) = B - aside;
	} else if (isClosed) {
		AutoSetAnchorControlPoints(1);
		AutoSetAnchorControlPoints(GetNumPoints() - 2);
	} else if (GetNumAnchorPoints() == 2) {
		Vector3 A = at(1), B = at(4);
		at(2) = A + (B - A) * 0.25;
		at(3) = B + (A - B) * 0.25;
	} else if (int last = GetNumPoints(); last > 4) {
		// An end has one neighbour, so its control goes halfway to the next control. That one must
		// have been set before, which is why this step runs last.
		at(2) = (at(1) + at(3)) * 0.5;
		at(last - 1) = (at(last) + at(last - 2)) * 0.5;
	}
}

// --- editing

void BezierPath::MovePoint(int i, Vector3 position, bool suppressPathModifiedEvent)
{
	if (space == PathSpace::xy)
		position.z = 0;
	else if (space == PathSpace::xz)
		position.y = 0;
	if (controlMode == ControlMode::Automatic && !isAnchor(i))
		return;
	Vector3 offset = position - at(i);
	at(i) = position;
	if (controlMode == ControlMode::Automatic) {
		AutoSetAllAffectedControlPoints(i);
	} else if (isAnchor(i)) {
		for (int control : {i + 1, i - 1})
			if (has(control))
				at(control) = at(control) + offset;
	} else if (controlMode != ControlMode::Free) {
		// The partner lies as far beyond the anchor as i lies before it: 3 gives anchor 4 and
		// partner 5. In a closed path of 6 points, 6 gives 7 and 8, which wrap to 1 and 2.
		int anchor = isAnchor(i + 1) ? i + 1 : i - 1, other = 2 * anchor - i;
		if (has(other)) {
			// Aligned keeps the partner's own distance, Mirrored takes that of the moved point. A
			// control put onto its anchor has no direction and pulls the partner there too.
			double distance = (at(anchor) - (controlMode == ControlMode::Aligned ? at(other) : position)).magnitude();
			at(other) = at(anchor) + (at(anchor) - position).normalized() * distance;
		}
	}
	if (!suppressPathModifiedEvent)
		NotifyPathModified();
}

void BezierPath::AddSegmentToEnd(Vector3 anchorPos)
{
	if (isClosed)
		return;
	// Goes on in the direction in which the path arrived. From 10 with its control at 8 to a new
	// anchor at 20, Mirrored gives controls 12 and 16, Aligned 15 and 17.5.
	Vector3 last = points.back(), offset = last - points[points.size() - 2];
	if (controlMode == ControlMode::Aligned || controlMode == ControlMode::Free)
		offset = offset.normalized() * (last - anchorPos).magnitude() * 0.5;
	Vector3 control = last + offset;
	points.insert(points.end(), {control, (anchorPos + control) * 0.5, anchorPos});
	perAnchorNormalsAngle.push_back(perAnchorNormalsAngle.empty() ? 0 : perAnchorNormalsAngle.back());
	if (controlMode == ControlMode::Automatic)
		AutoSetAllAffectedControlPoints(GetNumPoints());
	NotifyPathModified();
}

void BezierPath::AddSegmentToStart(Vector3 anchorPos)
{
	if (isClosed)
		return;
	Vector3 first = points.front(), offset = first - points[1];
	if (controlMode == ControlMode::Aligned || controlMode == ControlMode::Free)
		offset = offset.normalized() * (first - anchorPos).magnitude() * 0.5;
	Vector3 control = first + offset;
	// Shifts all older points by three, so that the former point 1 is now point 4.
	points.insert(points.begin(), {anchorPos, (anchorPos + control) * 0.5, control});
	perAnchorNormalsAngle.insert(perAnchorNormalsAngle.begin(),
								 perAnchorNormalsAngle.empty() ? 0 : perAnchorNormalsAngle.front());
	if (controlMode == ControlMode::Automatic)
		AutoSetAllAffectedControlPoints(1);
	NotifyPathModified();
}

void BezierPath::SplitSegment(Vector3 anchorPos, int s, double splitTime)
{
	splitTime = Mathf::Clamp01(splitTime);
	auto inside = points.begin() + 3 * s - 1; // between the two controls
	if (controlMode == ControlMode::Automatic) {
		// The controls are blanks that the next line fills. Here splitTime counts just for the
		// angle.
		points.insert(inside, {Vector3(), anchorPos, Vector3()});
		AutoSetAllAffectedControlPoints(3 * s + 1);
	} else {
		auto [before, after] = CubicBezierUtility::SplitCurve(GetPointsInSegment(s), splitTime);
		// For s = 1 these become points 3, 4 and 5, and the old second control becomes 6.
		points.insert(inside, {before[2], before[3], after[1]});
		MovePoint(3 * s - 1, before[1], true);
		MovePoint(3 * s + 3, after[2], true);
		// Moved after the split has placed its controls, so that both shift along if anchorPos is
		// off the curve.
		MovePoint(3 * s + 1, anchorPos, true);
		if (controlMode == ControlMode::Mirrored) {
			// A split away from the middle leaves unequal arms; 2 and 6 both become 4, as
			// MovePoint mirrors the second onto the first.
			double distance = ((before[2] - anchorPos).magnitude() + (after[1] - anchorPos).magnitude()) / 2;
			MovePoint(3 * s + 2, anchorPos + (after[1] - anchorPos).normalized() * distance, true);
		}
	}
	// The new anchor's angle goes between those of its neighbours. In the last segment of a closed
	// path, s % count leads back to the first angle.
	if (size_t count = perAnchorNormalsAngle.size(); count >= size_t(s))
		perAnchorNormalsAngle.insert(perAnchorNormalsAngle.begin() + s,
									 Mathf::LerpAngle(perAnchorNormalsAngle[s - 1], perAnchorNormalsAngle[s % count], splitTime));
	NotifyPathModified();
}

void BezierPath::DeleteSegment(int anchorIndex)
{
	if (GetNumSegments() <= 2 || !isAnchor(anchorIndex) || anchorIndex < 1 || anchorIndex > GetNumPoints())
		return;
	int first = anchorIndex - 1; // the point before the anchor
	if (anchorIndex == 1) {
		// The closing control now has to lead to the old point 4, so it takes the place of point
		// 3, which did so until now.
		if (isClosed)
			points.back() = points[2];
		first = 1;
	} else if (!isClosed && anchorIndex == GetNumPoints()) {
		first = anchorIndex - 2;
	}
	points.erase(points.begin() + first - 1, points.begin() + first + 2);
	if (size_t angle = (anchorIndex - 1) / 3; angle < perAnchorNormalsAngle.size())
		perAnchorNormalsAngle.erase(perAnchorNormalsAngle.begin() + angle);
	if (controlMode == ControlMode::Automatic)
		AutoSetAllControlPoints();
	NotifyPathModified();
}

} // namespace game::spline
