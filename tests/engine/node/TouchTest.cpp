/*
 * Sends made-up touches through a director's dispatcher and checks who hears them, in which order
 * and with what. layer() stacks nodes at the same corner, 400 x 400 unless told otherwise, so z
 * order, swallowing and groups decide who gets a touch. Touches are told within the call, and
 * frames are run only for the list that is scrolled by the wheel.
 */
#include "engine/node/Director.h"
#include "engine/widget/ScrollView.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

struct TouchTest : testing::Test {
	Director director;
	TouchDispatcher &touches = director.touches();

	template <class T = Widget> Ref<T> layer(int z, Size size = {400, 400})
	{
		auto node = make<T>();
		node->setContentSize(size);
		director.scene().addChild(node, z);
		return node;
	}
	// Leaves the finger down, so the caller can look at the state in mid-drag and must send the
	// end itself.
	void drag(Point from, Point to)
	{
		touches.touch(0, TouchPhase::began, from);
		for (int i = 1; i <= 10; i++)
			touches.touch(0, TouchPhase::moved, from + (to - from) * (i / 10.0));
	}
};

} // namespace

TEST_F(TouchTest, APinchIsToldWithAllItsFingers)
{
	auto map = layer(0);
	std::string heard;
	touches.listenAll(*map, [&](TouchPhase phase, const TouchDispatcher::Fingers &fingers) {
		heard += "+~-x"[static_cast<int>(phase)];
		for (auto &finger : fingers)
			heard += std::to_string(finger.id) + "@" + std::to_string(int(finger.current.x)) + " ";
		return true;
	});
	touches.touch(0, TouchPhase::began, {10, 10});
	touches.touch(1, TouchPhase::began, {90, 10});
	touches.touch(1, TouchPhase::moved, {95, 10});
	touches.touch(0, TouchPhase::ended, {10, 10});
	touches.touch(1, TouchPhase::moved, {80, 10});
	touches.cancelAll();
	// A move names all fingers that are down, a begin or an end just the one concerned. Once
	// finger 0 has gone, moves tell of finger 1 alone.
	EXPECT_EQ(heard, "+0@10 +1@90 ~0@10 1@95 -0@10 ~1@80 x1@80 ");
}

TEST_F(TouchTest, ADragBelongsToTheListItHappensIn)
{
	auto list = layer<ScrollView>(0);
	list->setInnerContainerSize({400, 1000});
	auto above = layer(1); // hears everything and hinders nothing
	std::string heard;
	above->setTouchEnabled(true);
	// Without this the layer would keep the touch from the list, as the box does further down.
	above->setSwallowTouches(false);
	above->addTouchEventListener([&](Widget &, TouchPhase phase) { heard += "+~-x"[static_cast<int>(phase)]; });
	drag({200, 100}, {200, 200});
	EXPECT_TRUE(list->isDragging());
	touches.touch(0, TouchPhase::ended, {200, 200});
	EXPECT_EQ(heard, "+~~~~~~~~~~-");

	auto box = layer(2); // a box over the list is no part of it
	box->setTouchEnabled(true);
	drag({200, 100}, {200, 200});
	EXPECT_FALSE(list->isDragging());
	touches.touch(0, TouchPhase::ended, {200, 200});

	box->setVisible(false);
	touches.wheel({200, 200}, {0, -1});
	for (int i = 0; i < 20; i++)
		director.frame(1 / 60.0);
	EXPECT_GT(list->getInnerContainerPosition().y, -600 + 50);
}

TEST_F(TouchTest, WhatAGroupDrawsInFrontIsTouchedFirst)
{
	std::string touched;
	auto house = [&](const char *name, int z) {
		auto made = layer(z);
		auto sign = make<Widget>();
		sign->setContentSize(100, 40);
		made->addChild(sign);
		for (auto &[part, heard] : {std::pair(made, std::string(name)), std::pair(sign, "sign of " + std::string(name))}) {
			part->setTouchEnabled(true);
			// heard is captured by value because the list of pairs is gone after the loop.
			part->addTouchEventListener(
				[&touched, heard](Widget &, TouchPhase phase) { touched += phase == TouchPhase::began ? heard : ""; });
		}
		return sign;
	};
	auto far = house("far", 0), near = house("near", 1);
	auto touch = [&](Point at) {
		touches.touch(0, TouchPhase::began, at);
		touches.touch(0, TouchPhase::ended, at);
		return std::exchange(touched, "");
	};
	far->setPosition(200, 200);
	EXPECT_EQ(touch({210, 210}), "near");
	layer<Node>(2)->setGroupID(7, true);
	far->setGroupID(7);
	// The group lifts its member to z 2, over near. Just the sign has joined it, so at 310,
	// outside the sign's 200 to 300, near still comes before far.
	EXPECT_EQ(touch({210, 210}), "sign of far");
	EXPECT_EQ(touch({310, 210}), "near");
	EXPECT_EQ(touch({10, 10}), "sign of near");
}

TEST_F(TouchTest, ListenersMayEndThemselvesAndEachOther)
{
	int late = 0;
	Ref<Node> nodes[3];
	for (int i = 0; i < 3; i++) {
		nodes[i] = layer<Node>(i);
		touches.listen(*nodes[i], {.began =
									   [&, i](const Touch &) {
										   late += !nodes[i]->alive();
										   if (i == 2) { // the first to be asked
											   // After this node 1 must not be asked, and node 2
											   // must hear no end although it returns true. The
											   // Refs in nodes keep both objects there for alive()
											   // to be called.
											   nodes[1]->dispose();
											   nodes[2]->dispose();
										   }
										   return true;
									   },
								   .ended = [&, i](const Touch &) { late += i != 0; }});
	}
	touches.touch(0, TouchPhase::began, {1, 1});
	touches.touch(0, TouchPhase::ended, {1, 1});
	EXPECT_EQ(late, 0);
	EXPECT_TRUE(nodes[0]);
}
