/*
 * Checks a path of cubic curves against points worked out beforehand. Points are numbered from 1
 * and anchors stand at 1, 4, 7 and so on, with two controls between neighbours. Each test edits
 * one path step after step, so an expected list depends on the calls before it.
 */
#include "app/common/spline/BezierPath.h"

#include <gtest/gtest.h>

using namespace game::spline;

namespace {

// An unequal count leaves only this helper, which keeps the loop in range, while the calling test
// goes on. Only x and y are compared.
void expectPoints(const BezierPath &path, const std::vector<Vector3> &points)
{
	ASSERT_EQ(path.points.size(), points.size());
	for (size_t i = 0; i < points.size(); i++) {
		EXPECT_NEAR(path.points[i].x, points[i].x, 1e-4) << "point " << i + 1;
		EXPECT_NEAR(path.points[i].y, points[i].y, 1e-4) << "point " << i + 1;
	}
}

} // namespace

TEST(BezierPathTest, ControlsFollowTheModeThroughClosingAndOpening)
{
	BezierPath path({}, false, PathSpace::xy);
	const std::vector<Vector3> first{{-100, 0}, {-20, 30}, {20, -30}, {100, 0}};
	expectPoints(path, first);
	path.SetIsClosed(true);
	EXPECT_EQ(path.GetNumSegments(), 2);
	EXPECT_EQ(path.GetPointsInSegment(2)[3], path.GetPoint(1));
	// The added controls continue the lines of the old ones at half the distance between the
	// anchors: (80, 30) brought to length 100 is (93.63, 35.11).
	expectPoints(path, {{-100, 0}, {-20, 30}, {20, -30}, {100, 0}, {193.6329, 35.1123}, {-193.6329, -35.1123}});
	path.SetIsClosed(false);
	expectPoints(path, first);

	int told = 0;
	path.OnModified = [&] { told++; };
	path.SetControlPointMode(ControlMode::Automatic);
	expectPoints(path, {{-100, 0}, {-50, 0}, {50, 0}, {100, 0}});
	path.MovePoint(2, {7, 7});
	EXPECT_EQ(told, 1); // automatic controls stay
	path.SetIsClosed(true);
	expectPoints(path, {{-100, 0}, {-100, -100}, {100, -100}, {100, 0}, {100, 100}, {-100, 100}});
	path.SetAutoControlLength(0);
	EXPECT_EQ(path.GetAutoControlLength(), 0.01);

	path.InitWithPoints({{-100, 0}, {100, 0}, {100, 100}}, false, PathSpace::xy);
	// Beside the middle anchor a control lies 0.3 of the distance to that neighbour away: 30 along
	// the diagonal is 21.2132 each way. An end control lies halfway between its anchor and the
	// next control.
	expectPoints(
		path,
		{{-100, 0}, {-21.2132, -21.2132}, {57.5736, -42.4264}, {100, 0}, {121.2132, 21.2132}, {110.6066, 60.6066}, {100, 100}});
	path.DeleteSegment(4);
	EXPECT_EQ(path.GetNumAnchorPoints(), 3); // it would be too short
	path.InitWithPoints({{0, 0}, {100, 0}}, false, PathSpace::xy);
	expectPoints(path, {{0, 0}, {25, 0}, {75, 0}, {100, 0}});
}

TEST(BezierPathTest, SegmentsAreSplitAddedMovedAndDeleted)
{
	BezierPath path({}, false, PathSpace::xy);
	path.SplitSegment({}, 1, 0.5);
	expectPoints(path, {{-100, 0}, {-60, 15}, {-30, 7.5}, {0, 0}, {30, -7.5}, {60, -15}, {100, 0}});
	path.MovePoint(4, {10, 20, 5});
	expectPoints(path, {{-100, 0}, {-60, 15}, {-20, 27.5}, {10, 20}, {40, 12.5}, {60, -15}, {100, 0}});
	path.SetControlPointMode(ControlMode::Mirrored);
	path.MovePoint(5, {10, 60});
	EXPECT_EQ(path.GetPoint(3), Vector3(10, -20));
	path.AddSegmentToStart({-200, 0});
	path.AddSegmentToEnd({200, 0});
	EXPECT_EQ(path.GetNumSegments(), 4);
	EXPECT_EQ(path.perAnchorNormalsAngle.size(), 5u);
	path.DeleteSegment(1);
	path.DeleteSegment(path.GetNumPoints());
	EXPECT_EQ(path.GetPoint(1), Vector3(-100, 0));
	EXPECT_EQ(path.GetPoint(path.GetNumPoints()), Vector3(100, 0));
	EXPECT_EQ(path.GetPointsInSegment(0)[0], path.GetPointsInSegment(1)[0]);
	EXPECT_EQ(path.GetPointsInSegment(9)[3], path.GetPoint(7));
	for (auto [i, looped] : {std::pair{0, 7}, {-2, 5}, {8, 1}})
		EXPECT_EQ(path.LoopIndex(i), looped);
	// The short way from 350 to 10 is 20 degrees forward, and the result is not wrapped to 0.
	EXPECT_EQ(Mathf::LerpAngle(350, 10, 0.5), 360);
	EXPECT_EQ(Mathf::LerpAngle(10, 350, 0.25), 5);
}
