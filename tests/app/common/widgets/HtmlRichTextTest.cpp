/*
 * Checks how a rich text label turns markup into pictures, touchable words and animations. The
 * fixture puts one label into a director's scene, and the tests feed it markup through setString
 * and then inspect the child nodes, the touch information and the debug frames that result. label
 * and rich are the same object under two types. Animations advance only when a test runs frames.
 */
#include "app/common/widgets/HtmlRichText.h"
#include "engine/draw/Pictures.h"
#include "engine/node/Director.h"

#include <gtest/gtest.h>

using namespace game;
using engine::Node;

namespace {

struct HtmlRichTextTest : testing::Test {
	HtmlRichTextTest()
	{
		// Names that contain "coin" get art of 20 by 10 pixels, half of what the tags ask for, so
		// a width of 20 or 40 tells which size was used.
		director.pictures().setRecipe([](const std::string &name) -> std::optional<engine::Art> {
			if (name.find("coin") == name.npos)
				return {};
			engine::Art art;
			art.pixels = engine::Pixels(20, 10);
			return art;
		});
		director.scene().addChild(label);
		rich->setIsHtml(true);
	}
	static std::string picture(const std::string &name, const std::string &param, const std::string &custom = "",
							   double scale = 0)
	{
		return "<replace param=\"" + param + "\" name=\"" + name + "\" width=\"40\" height=\"20\" custom=\"" + custom +
			   "\" offsety=\"0\" scale=\"" + std::to_string(scale) + "\" offsetcx = \"0\" offsetcy = \"0\"></replace>";
	}
	engine::NodeList pictures() { return label->childByName("_nodeRichRoot")->getChildren(); }

	// Members are destroyed in reverse order, so the label goes before its director; rich is taken
	// from label and must stay below it.
	engine::Director director;
	engine::Ref<engine::Text> label = HtmlRichText::create("", "fixed", 20);
	HtmlRichText *rich = label->as<HtmlRichText>();
};

} // namespace

TEST_F(HtmlRichTextTest, PicturesStandWhereTheTextLeavesRoom)
{
	label->setString("ab" + picture("img1", "#coin") + picture("img1", "#coin", "Sprite", 1) + picture("x", "#coin", "Movie") +
					 "<click name=\"boss\" >titan</click>");
	ASSERT_EQ(pictures().size(), 2u); // one of no known kind gets nothing
	EXPECT_EQ(pictures()[0]->box().x, 20);
	EXPECT_EQ(pictures()[0]->box().width, 40);
	// With a scale of 1 the art's own width counts, not the 40 of the tag.
	EXPECT_EQ(pictures()[1]->box().width, 20);
	// If all three tags keep their 40, the unknown kind included, the word begins at 20 + 3 * 40 =
	// 140.
	EXPECT_EQ(rich->getTouchMetaInfo(label->toWorld({145, 5}))->element.name, "boss");
	EXPECT_EQ(rich->getTouchMetaInfo(label->toWorld({5, 5})), nullptr);

	std::string tapped; // by a finger
	label->setTouchEnabled(true);
	label->addTouchEventListener([&](engine::Widget &, engine::TouchPhase phase) {
		if (auto *info = rich->getTouchMetaInfo(label->getTouchEndPosition()); info && phase == engine::TouchPhase::ended)
			tapped = info->element.name;
	});
	for (auto phase : {engine::TouchPhase::began, engine::TouchPhase::ended})
		director.touches().touch(0, phase, label->toWorld({145, 5}));
	EXPECT_EQ(tapped, "boss");

	rich->setIsDebugEnable(true);
	// Held across the next setString: this same node has to be emptied.
	auto frames = label->find<engine::DrawNode>("_debug_nodeRichRoot");
	EXPECT_FALSE(frames->isEmpty());

	label->setString("plain");
	EXPECT_TRUE(frames->isEmpty());
	EXPECT_TRUE(pictures().empty());
	EXPECT_TRUE(rich->getMetaInfos().empty());
}

TEST_F(HtmlRichTextTest, AnimationsGoRound)
{
	label->setString(picture("a", "%7B%22file%22%3A%22coin_%2502d.png%22%2C%22astart%22%3A1%2C%22aend%22%3A3%7D", "Animation"));
	ASSERT_EQ(pictures().size(), 1u);
	auto sprite = pictures()[0]->as<engine::Sprite>();
	std::vector<engine::Ref<engine::SpriteFrame>> seen;
	// Three frames, 1 to 3, are named, so the fourth sample must be the first frame again.
	for (int i = 0; i < 4; i++) {
		seen.push_back(sprite->getSpriteFrame());
		director.frame(0.17);
	}
	EXPECT_NE(seen[0], seen[1]);
	EXPECT_NE(seen[1], seen[2]);
	EXPECT_EQ(seen[0], seen[3]);
}

TEST_F(HtmlRichTextTest, KeptPicturesAreFoundAgain)
{
	rich->enableCache(true);
	label->setString(picture("one", "#coin") + picture("", "#coin"));
	// The reference keeps the node alive, so an equal pointer later can't be a new node at an old
	// address.
	engine::Ref<Node> one = pictures()[0];
	label->setString("x" + picture("one", "#coin") + picture("", "#coin"));
	ASSERT_EQ(pictures().size(), 2u);
	EXPECT_EQ(pictures()[0], one);
	EXPECT_TRUE(one->isVisible());
	EXPECT_EQ(one->box().x, 0); // where it was
}
