/*
 * Pins down the results of the vector, matrix, quaternion, colour and curve types, above all where
 * a formula has no plain answer: zero lengths, singular matrices, poles and values out of range.
 * Most expected numbers are written out by hand, while the transform test checks random input by
 * undoing what it has done. The static functions write into their first argument and return it,
 * which lets the tests nest them; some return nullptr on failure instead.
 */
#include "app/common/math/BezierN.h"
#include "app/common/math/Color.h"
#include "app/common/math/Quat.h"
#include "engine/base/Geometry.h"
#include "engine/base/Random.h"

#include <gtest/gtest.h>

using namespace game::math;

// Compares two values part by part within 1e-9 and, on a mismatch, lists every part of both. T has
// to offer equals_s and a list of member pointers called parts.
template <class T> static testing::AssertionResult same(const T &a, const T &b)
{
	if (T::equals_s(a, b, 1e-9))
		return testing::AssertionSuccess();
	auto result = testing::AssertionFailure();
	for (auto part : T::parts)
		result << a.*part << " against " << b.*part << "; ";
	return result;
}

TEST(Math, EqualityIsAbsoluteNearZeroAndRelativeAbove)
{
	EXPECT_TRUE(Vec2(1, 2).equals({1.0000009, 2}));
	EXPECT_FALSE(Vec2(0, 0).equals({0.000002, 0}));
	// The tolerance of one millionth grows with the value: at 1e6 it is about 1, so 0.5 passes and
	// 1.5 does not.
	EXPECT_TRUE(Vec2(1e6, 0).equals({1e6 + 0.5, 0}));
	EXPECT_FALSE(Vec2(1e6, 0).equals({1e6 + 1.5, 0}));
	EXPECT_FALSE(Vec2(0.1 + 0.2, 0).strictEquals({0.3, 0}));
}

TEST(Math, VectorsWithoutADirection)
{
	Vec3 kept(1, 2, 3);
	// A vector without length leaves the output as it was instead of clearing it.
	EXPECT_TRUE(same(Vec3::normalize_s(kept, Vec3::ZERO), Vec3(1, 2, 3)));
	EXPECT_EQ(Vec2().angle({1, 0}), 0);
	EXPECT_EQ(Vec3::angle_s({1, 0, 0}, {}), 0);
	// A target as short as 0.0005 already counts as having no direction, and the projection is
	// zero.
	EXPECT_TRUE(same(Vec3::project_s(kept, {1, 1, 1}, {0.0005, 0, 0}), Vec3()));
	EXPECT_TRUE(same(Vec2(3, 4).project({0, 0}), Vec2()));
	EXPECT_DOUBLE_EQ(Vec2(1, 0).signAngle({0, -1}), -PI / 2);
}

TEST(Math, OtherRecordsServeAsOperands)
{
	EXPECT_TRUE(same(Vec3(engine::Point{1, 2}), Vec3(1, 2, 0)));
	EXPECT_TRUE(same(Vec4(1, 1).add(engine::Vec3{1, 2, 3}), Vec4(2, 3, 3, 0)));
}

TEST(Math, AMatrixDividesByTheSizeOfW)
{
	Mat4 m;
	m.m15 = -2;
	Vec3 out;
	// Here w is -2, and dividing by its size 2 keeps the signs: (2, 4, 6) becomes (1, 2, 3). A w
	// of 0 divides by 1.
	EXPECT_TRUE(same(Vec3::transformMat4_s(out, {2, 4, 6}, m), Vec3(1, 2, 3)));
	m.m15 = 0;
	EXPECT_TRUE(same(Vec3::transformMat4_s(out, {2, 4, 6}, m), Vec3(2, 4, 6)));
}

TEST(Math, SingularMatrices)
{
	Mat4 out(7), flat;
	flat.zero();
	// These two report failure with nullptr and leave out alone, so m00 is still 7; invert_s
	// instead writes a matrix of zeros.
	EXPECT_EQ(Mat4::inverseTranspose_s(out, flat), nullptr);
	EXPECT_EQ(out.rotate(1, {0, 0, 0}), nullptr);
	EXPECT_EQ(out.m00, 7);
	EXPECT_TRUE(same(Mat4::invert_s(out, flat), flat));
	// The second triple is twice the first, so the determinant is 0.
	EXPECT_TRUE(same(Mat3(1, 2, 3, 2, 4, 6, 0, 0, 1).invert(), Mat3(0, 0, 0, 0, 0, 0, 0, 0, 0)));
}

// Whatever is put together from a turn, a move and a scale comes apart again, and goes back through its inverse.
TEST(Math, TransformsComeApartAgain)
{
	engine::seedRandom(5);
	for (int i = 0; i < 300; i++) {
		// The scale has a negative y, so each transform is mirrored.
		Vec3 axis, move, point, back, scale(0.5 + engine::randomReal(), -1 - engine::randomReal(), 2);
		Vec3::random_s(axis);
		Vec3::random_s(move, 10);
		Vec3::random_s(point, 5);
		Quat turn, turn2;
		Quat::fromAxisAngle_s(turn, axis, engine::randomReal() * 6);

		Mat4 m, inverse, unit;
		m.fromRTS(turn, move, scale);
		EXPECT_TRUE(same(Mat4::multiply_s(unit, m, Mat4::invert_s(inverse, m)), Mat4::IDENTITY));
		Vec3 there, byHand;
		Vec3::transformMat4_s(there, point, m);
		EXPECT_TRUE(same(there, Vec3::transformRTS_s(byHand, point, turn, move, scale)));
		EXPECT_TRUE(same(Vec3::transformInverseRTS_s(back, there, turn, move, scale), point));

		Vec3 move2, scale2;
		Mat4 again;
		Mat4::toRTS_s(m, turn2, move2, scale2);
		EXPECT_TRUE(same(again.fromRTS(turn2, move2, scale2), m)); // a mirrored y may come back as a mirrored x
		// A mirror can't be expressed by a turn, and taking the matrix apart puts its sign on x,
		// whichever axis it came from.
		EXPECT_LT(scale2.x, 0);

		Vec3 euler;
		turn.getEulerAngles(euler);
		Quat::fromEuler_s(turn2, euler.x, euler.y, euler.z);
		// A quaternion and its negative are the same turn, so the dot product may be 1 or -1.
		EXPECT_NEAR(std::abs(turn2.dot(turn)), 1, 1e-9);
		Quat::toEuler_s(euler, turn, true);
		Quat::fromEuler_s(turn2, euler.x, euler.y, euler.z);
		EXPECT_NEAR(std::abs(turn2.dot(turn)), 1, 1e-9);
	}
}

TEST(Math, Turns)
{
	Quat q;
	Vec3 out;
	EXPECT_TRUE(same(Quat(), Quat(0, 0, 0, 0)));
	// Between opposite directions any perpendicular axis would do; this fixes which one is taken.
	EXPECT_TRUE(same(Quat::rotationTo_s(q, {0, 0, 1}, {0, 0, -1}), Quat(0, -1, 0, 0)));
	Quat::fromEuler_s(q, 30, 40, 90); // at the pole the bank is part of the heading
	// At 90 degrees only the sum of the other two angles counts: 30 + 40 gives 70, and the bank is
	// reported as 0.
	EXPECT_TRUE(q.getEulerAngles(out).equals({0, 70, 90}, 1e-6));
	Quat::fromEuler_s(q, 20, 35, -50);
	// The other set of angles for the same turn: 20 - 180, 35 - 180 and -180 + 50.
	EXPECT_TRUE(same(Quat::toEuler_s(out, q, true), Vec3(-160, -145, -130)));

	Quat half, start(0, 0, 0, 1), end;
	Quat::fromAngleZ_s(end, 90);
	end.multiplyScalar(-1); // the same turn; the way there is still the short one
	Quat::slerp_s(half, start, end, 0.5);
	EXPECT_TRUE(same(half, Quat::fromAngleZ_s(q, 45)));

	// The inner call returns q, which the outer one both reads and overwrites. The turn about z
	// has to come second: y goes to z and stays there, whereas the other order would end at -x.
	Quat::rotateAround_s(q, Quat::rotateX(q, start, PI / 2), {0, 0, 1}, PI / 2);
	EXPECT_TRUE(same(Vec3::transformQuat_s(out, {0, 1, 0}, q), Vec3(0, 0, 1)));
}

TEST(Math, Cameras)
{
	Mat4 m, n;
	EXPECT_TRUE(
		same(Mat4::perspective_s(m, PI / 2, 2, 1, 101, true), Mat4(0.5, 0, 0, 0, 0, 1, 0, 0, 0, 0, -1.02, -1, 0, 0, -2.02, 0)));
	// The 0 makes depth run from 0 to 1 instead of from -1: both terms are 101 / -100. The last
	// argument swaps the places of x and y.
	EXPECT_TRUE(same(Mat4::perspective_s(m, PI / 2, 2, 1, 101, true, 0, -1, 2),
					 Mat4(0, 0.5, 0, 0, 1, 0, 0, 0, 0, 0, -1.01, -1, 0, 0, -1.01, 0)));
	EXPECT_TRUE(same(Mat4::frustum_s(m, -1, 1, -1, 1, 1, 101), Mat4::perspective_s(n, PI / 2, 1, 1, 101, true)));
	EXPECT_TRUE(same(Mat4::ortho_s(m, 0, 200, 0, 100, -1, 1, 0, 1, 2),
					 Mat4(0, 0.01, 0, 0, -0.02, 0, 0, 0, 0, 0, -0.5, 0, 1, -1, 0.5, 1)));
	// Seen from x = 5, the origin lies at z = -5, as the view looks along negative z.
	EXPECT_TRUE(same(Mat4::lookAt_s(m, {5, 0, 0}, {}, Vec3::UP), Mat4(0, 0, 1, 0, 0, 1, 0, 0, -1, 0, 0, 0, 0, 0, -5, 1)));
}

TEST(Math, Texts)
{
	EXPECT_EQ(Vec2(1, 2).toString(), "(1.00, 2.00)");
	EXPECT_EQ(Vec3(1, 2.5, -3).toString(), "(1.00,2.50,-3.00)");
	EXPECT_EQ(Mat3(1, 0, 0, 0, 0.5, 0, 0, 0, 1).toString(), "[\n1, 0, 0,\n0, 0.5, 0,\n0, 0, 1\n]");
	EXPECT_EQ(Mat4().toString(),
			  "[\n 1.00, 0.00, 0.00, 0.00 \n 0.00, 1.00, 0.00, 0.00 \n 0.00, 0.00, 1.00, 0.00 \n 0.00, 0.00, 0.00, 1.00\n]");
	EXPECT_EQ(Color().toString(), "rgba(0,0,0,255)");
	// Channels aren't rounded in CSS, and the fraction stays.
	EXPECT_EQ(Color(255, 127.5, 0).toCSS("rgb"), "rgb(255,127.5,0)");
	EXPECT_EQ(Color(255, 128, 0).toHEX(), "#ff8000ff");
}

TEST(Math, Colours)
{
	EXPECT_TRUE(same(Color("#ff000080"), Color(255, 0, 0, 128)));
	EXPECT_TRUE(same(Color("#ff0000"), Color())); // eight digits are asked
	// Of a longer text the last six digits count: dd, ee and ff.
	EXPECT_TRUE(same(htmlColor2RGB("aabbccddeeff"), Color(221, 238, 255)));
	EXPECT_TRUE(same(Color().fromHSV(1.5, 1, 1), Color()));
	// Together these hues touch all six sectors of the colour wheel, four of them sitting on a
	// boundary. Saturation and value stay above 0, since a grey or a black would lose its hue.
	for (double h : {0.0, 1 / 6.0, 0.4, 0.5, 0.7, 5 / 6.0, 0.99}) {
		Hsv back = Color().fromHSV(h, 0.5, 0.8).toHSV();
		EXPECT_NEAR(back.h, h, 1e-9);
		EXPECT_NEAR(back.s, 0.5, 1e-9);
		EXPECT_NEAR(back.v, 0.8, 1e-9);
	}
}

TEST(Math, BezierCurves)
{
	auto points = BezierN({{0, 0, 0}, {1, 0, 0}, {1, 1, 0}}).getPointList(2);
	ASSERT_EQ(points.size(), 2u);
	// Points are taken at i / count, so the second of two lies at 0.5 and the end of the curve is
	// not among them: 0.5 * (1, 0) + 0.25 * (1, 1) = (0.75, 0.25).
	EXPECT_TRUE(same(points[1], Vec3(0.75, 0.25, 0)));
	EXPECT_EQ(BezierN({}).getPointList(3).size(), 3u);
	EXPECT_TRUE(BezierN({{1, 1, 1}}).getPointList(-1).empty());
}
