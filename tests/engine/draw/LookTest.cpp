/*
 * Checks that opacity, colour, gray, hue and masks set on one parent reach the kinds of nodes
 * below it. The fixture hangs one node of each kind under holder, paints their pictures and texts
 * in the same ink and adds up the colours each one shows in the window. The tests change only
 * holder and the label's text, then compare the new sums with the earlier ones or one colour
 * channel with another. Because ratios are compared, the nodes must keep their places and sizes
 * between two sums.
 */
#include "DrawTest.h"
#include "engine/draw/ColorLayer.h"
#include "engine/layout/Panel.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "engine/widget/CheckBox.h"
#include "engine/widget/ImageView.h"
#include "engine/widget/ProgressBar.h"
#include "engine/widget/Slider.h"
#include "engine/widget/TextField.h"

namespace {

// Whatever has a picture or a text: what a parent hands down has to reach each of them, with all that it is made of.
struct LookTest : DrawTest {
	const Color ink{200, 100, 50};
	std::map<std::string, Ref<Node>> kinds;
	Ref<Node> holder = make<Node>();

	LookTest()
	{
		// Whatever name is asked for, the picture is the same 40x40 square of ink, so no picture
		// files are needed.
		all.pictures().setRecipe([this](const std::string &) { return Art{plain(40, 40, ink), 1, {}}; });
		scene.addChild(holder, 0);
		auto label = make<Label>("M", 60);
		label->setBold(true);
		label->setTextColor(ink);
		auto button = make<Button>("any.png");
		button->setTitleText("M");
		auto bar = make<ProgressBar>("any.png");
		bar->setPercent(100);
		auto field = make<TextField>();
		field->setString("MMMM");
		field->getLabel()->setTextColor(ink);
		auto panel = make<Panel>();
		panel->setBackGround(255, ink);
		kinds = {{"sprite", make<Sprite>("any.png")},
				 {"label", label},
				 {"button", button},
				 {"image", make<ImageView>("any.png")},
				 {"bar", bar},
				 {"check box", make<CheckBox>("any.png", "")},
				 {"slider", make<Slider>("any.png", "", "")},
				 {"field", field},
				 {"panel", panel},
				 {"layer", make<ColorLayer>(ink)}};
		// y grows before it is used: the ten nodes stand at 140, 220 and so on up to 860. Steps of
		// 80 keep nodes 60 high from overlapping, so one sum doesn't count a neighbour.
		double y = 60;
		for (auto &[name, node] : kinds) {
			if (name != "label")
				node->setContentSize(120, 60);
			node->setPosition(200, y += 80);
			holder->addChild(node);
		}
	}
	// The sum of what a node shows in the window, to be compared with the same under another look.
	std::array<double, 3> sum(const Node &node)
	{
		// Reads one pixel for each point of the node's box in the window, whatever covers it
		// there, background included.
		std::array<double, 3> colors{};
		Rect area = node.worldTransform().box({0, 0, node.getContentSize().width, node.getContentSize().height});
		for (double y = area.y; y < area.top(); y++)
			for (double x = area.x; x < area.right(); x++) {
				Color color = at(x, y);
				colors[0] += color.r, colors[1] += color.g, colors[2] += color.b;
			}
		return colors;
	}
	std::map<std::string, std::array<double, 3>> sums()
	{
		show();
		std::map<std::string, std::array<double, 3>> found;
		for (auto &[name, node] : kinds)
			found[name] = sum(*node);
		return found;
	}
};

} // namespace

TEST_F(LookTest, everyKindTakesWhatComesFromAbove)
{
	auto before = sums();
	// Ink has twice as much red as green. A kind that shows nothing has 0 in both and fails here,
	// before the ratios below divide by its sums.
	for (auto &[name, colors] : before)
		EXPECT_GT(colors[0], colors[1] * 1.2) << name << " shows no picture";
	auto expectParts = [&](const char *what, std::array<double, 3> parts) {
		auto now = sums();
		for (auto &[name, colors] : now)
			for (size_t i = 0; i < 3; i++)
				EXPECT_NEAR(colors[i] / before[name][i], parts[i], 0.03) << name << ", " << what << " " << i;
	};
	holder->setCascadeOpacityEnabledEx(true);
	// 127.5 of 255 is one half, so each channel is expected at 0.5 of its former sum.
	holder->setOpacity(127.5);
	expectParts("opacity", {0.5, 0.5, 0.5});
	holder->setOpacity(255);
	holder->setCascadeColorEnabledEx(true);
	// The colour multiplies what is there: red stays, green falls to 127/255, about 0.5, and blue
	// goes to 0.
	holder->setColor({255, 127, 0});
	expectParts("colour", {1, 0.5, 0});
	holder->setColor(white);
	expectParts("all back", {1, 1, 1});

	holder->setCascadeGrayEnabledEx(true);
	holder->setGray(true);
	holder->setHsl(0, -100, 0);
	for (auto &[name, colors] : sums()) {
		// A kind that has vanished has 0 everywhere and would pass as gray, so red is asked for
		// first.
		EXPECT_GT(colors[0], 0) << name;
		EXPECT_NEAR(colors[0], colors[2], colors[0] / 100) << name << " isn't gray";
	}
	dynamic_cast<Label &>(*kinds["label"]).setString("W"); // what is written later is gray as well
	auto label = sums()["label"];
	EXPECT_EQ(label[0], label[2]);
	// A turn of the hue by 120 degrees makes 50, 200, 100 out of the ink's 200, 100, 50, so green
	// leads.
	holder->setHsl(120, 0, 0);
	for (auto &[name, colors] : sums())
		EXPECT_GT(colors[1], colors[0] * 1.2) << name << " isn't green";
	// The hue stays at 120; the last check of this test expects the first colours all the same.
	holder->setGray(false);

	auto mask = box(white, {200, 200}, {1, 1}); // covers nothing of them
	mask->setVisible(false);
	scene.addChild(mask, 0);
	holder->setMask(mask);
	holder->setMaskCascadeEx(true, true);
	// Moved after it was set as the mask, so its place at the time of drawing is what counts. No
	// node reaches this far right or up.
	mask->setPosition(600, 1100);
	for (auto &[name, colors] : sums())
		EXPECT_EQ(colors[0], 0) << name << " isn't masked";
	holder->setMaskCascadeEx(false, false);
	// The first sums were taken with an M; with another letter the label's ratios wouldn't come
	// back to 1.
	dynamic_cast<Label &>(*kinds["label"]).setString("M");
	expectParts("all back", {1, 1, 1});
}

TEST_F(LookTest, groupMembersKeepWhatTheirParentsHandDown)
{
	auto anchor = make<Node>();
	scene.addChild(anchor, 9);
	anchor->setGroupID(9999, true);
	holder->setGroupID(9999);
	holder->setGroupPassedOn(true);
	auto before = sums();
	holder->setCascadeGrayEnabledEx(true);
	holder->setGray(true);
	holder->setHsl(0, -100, 0);
	dynamic_cast<Label &>(*kinds["label"]).setString("99");
	for (auto &[name, colors] : sums()) {
		// Red above blue shows that each kind was drawn in its ink before the change, and wasn't
		// gray already.
		EXPECT_GT(before[name][0], before[name][2]) << name;
		EXPECT_NEAR(colors[0], colors[2], colors[0] / 100) << name << " isn't gray";
	}
}
