/*
 * Plays touches and keys into a Director that shows debug windows, and checks who gets them: the
 * window or the scene below it. Input goes in through director.touches(), and frames() then lets
 * the windows be built and react. A window lives as long as the owner it was added with, and
 * resetting that owner hands its input back to the scene.
 */
#include "engine/debug/DebugGui.h"

#include "engine/node/Director.h"
#include "engine/node/Touch.h"
#include "support/Complaints.h"

#include <gtest/gtest.h>
#include <imgui/imgui.h>

using namespace engine;

namespace {

struct DebugGuiTest : testing::Test {
	void frames(int count)
	{
		for (int i = 0; i < count; i++)
			director.frame(1 / 30.0);
	}
	void tap(Point at)
	{
		// Press and release are kept frames apart, as a window learns of them only while a frame
		// is built.
		director.touches().touch(0, TouchPhase::began, at);
		frames(3);
		director.touches().touch(0, TouchPhase::ended, at);
		frames(3);
	}
	Director director;
};

} // namespace

TEST_F(DebugGuiTest, KeysComeBackWhenTheWindowGoesInWhichOneTyped)
{
	director.runScene(make<Node>());
	double height = director.screen().realSize.height;
	int heard = 0;
	director.touches().listenKeys(director.scene(), [&](const KeyEvent &) { return ++heard > 0; });
	auto owner = std::make_unique<Scope>();
	char typed[20] = "";
	addDebugWindow(*owner, "field", [&] {
		ImGui::SetNextWindowPos({100, 200});
		ImGui::SetNextWindowSize({300, 200});
		ImGui::Begin("field");
		ImGui::InputTextMultiline("###text", typed, sizeof typed, {280, 140});
		ImGui::End();
	});
	frames(3);
	// Windows count from the top and touches from the bottom: 320 below the top lies within the
	// window's 200 to 400, and 250 within its 100 to 400.
	tap({250, height - 320});
	frames(3);
	KeyEvent key;
	key.code = 'a';
	key.pressed = true;
	key.text = "a";
	director.touches().key(key);
	frames(2);
	EXPECT_STREQ(typed, "a");
	key.code = KeyEvent::backspace;
	key.text = "";
	director.touches().key(key);
	frames(2);
	EXPECT_STREQ(typed, "");
	EXPECT_EQ(heard, 0);
	owner.reset();
	frames(2);
	director.touches().key(key);
	EXPECT_EQ(heard, 1);
}

TEST_F(DebugGuiTest, AWindowTakesItsTapsAndAFailingOneHarmsNoOther)
{
	director.runScene(make<Node>());
	double height = director.screen().realSize.height;
	int clicks = 0, below = 0;
	director.touches().listen(director.scene(), {.began = [&](const Touch &) { return ++below; }});
	test::expectComplaint("it is broken");
	// It throws between Begin and End, so the window added after it also shows that the half-built
	// one is cleared away.
	addDebugWindow(director.scene(), "a broken one", [] {
		ImGui::Begin("broken");
		throw std::runtime_error("it is broken");
	});
	auto buttons = std::make_unique<Scope>();
	addDebugWindow(*buttons, "buttons", [&] {
		ImGui::SetNextWindowPos({100, 200});
		ImGui::SetNextWindowSize({300, 200});
		ImGui::Begin("buttons");
		clicks += ImGui::Button("here", {280, 140});
		ImGui::End();
	});
	frames(3);
	tap({250, height - 320});
	EXPECT_EQ(clicks, 1);
	EXPECT_EQ(below, 0);
	tap({600, height - 900});
	EXPECT_EQ(below, 1);
	buttons.reset(); // the window goes with its owner
	frames(2);
	tap({250, height - 320});
	EXPECT_EQ(clicks, 1);
	EXPECT_EQ(below, 2);
}
