/*
 * Checks the ways between screen places and places on a ground node, first flat and then tilted in
 * space. Where the ground is flat the 3D conversions must agree with the plain 2D ones; where it
 * is tilted a touch is sent to the ground and back. The switch in the global values chooses
 * between the two kinds.
 */
#include "app/common/util/util_3d.h"
#include "app/constdef/GlobalVal.h"
#include "engine/node/Director.h"

#include <gtest/gtest.h>

using namespace game;
using engine::Node;

namespace {

struct Util3DTest : testing::Test {
	Util3DTest()
	{
		director.scene().addChild(ground);
		ground->setPosition(100, 200);
		ground->setContentSize(400, 600);
		ground->setScale(1.5);
	}
	engine::Director director;
	GlobalVal globals;
	// Declared last, so it is made after the director and released before it.
	engine::Ref<Node> ground = engine::make<Node>();
};

} // namespace

TEST_F(Util3DTest, FlatNodesAgreeWithTheFlatConversions)
{
	ground->setAnchorPoint({0.5, 0.5});
	ground->setRotation(30);
	engine::Point world = ground->toWorld({7, 9});
	EXPECT_TRUE(VellConvertToWorldSpace3D(*ground, {7, 9, 0}).equals(world));
	EXPECT_TRUE(ZadaDGet3DTouchPos(*ground, {55, 66}, 0)->equals({55, 66, 0}));
	EXPECT_TRUE(ZadaDConvertoScreenPos3D(*ground, {7, 9, 0})->equals(world));
}

TEST_F(Util3DTest, ATouchOnATiltedGroundIsSeenWhereItWas)
{
	ground->setRotation3D({-20, 0, 0});
	globals.gEnableWorldMap3D = true;
	for (engine::Point touch : {engine::Point{10, 20}, {320, 568}, {600, 1100}}) {
		auto onGround = VellConvertTouchToNodeSpace2DOr3D(*ground, touch);
		ASSERT_TRUE(onGround);
		EXPECT_NEAR(onGround->z, 0, 1e-6);
		EXPECT_TRUE(ZadaDConvertoScreenPos2DOr3D(*ground, *onGround)->equals(touch, 1e-6));
	}
	// The ray runs along the plane and never meets it, so there is no point to return.
	EXPECT_FALSE(VellRayIntersectsPlane({{}, game::Vec3::UNIT_X}, {{0, 5, 0}, game::Vec3::UNIT_Y}));
	globals.gEnableWorldMap3D = false;
	// The ground is still tilted, but with the switch off the flat conversion is used.
	EXPECT_TRUE(VellConvertTouchToNodeSpace2DOr3D(*ground, {10, 20})->equals(ground->toNode({10, 20})));
}

TEST_F(Util3DTest, NearerThingsAreSeenFartherOut)
{
	// Both points differ only in depth; perspective moves the nearer one away from the middle of
	// the view.
	double flat = ZadaDConvertoScreenPos3D(*ground, {390, 0, 0})->x, near = ZadaDConvertoScreenPos3D(*ground, {390, 0, 200})->x;
	EXPECT_GT(near, flat);
}
