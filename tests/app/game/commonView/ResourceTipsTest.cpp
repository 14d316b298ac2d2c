/*
 * Checks the small tips that explain a resource or a text beside the thing that was tapped. The
 * tests place an anchor under the root, open the tip through one of its several entry points, and
 * read its texts and place from the scene. The tip is a named box that is opened again and again,
 * so each test closes it or fills it anew before the next look.
 */
#include "app/game/commonView/boxes/ResourceTips.h"
#include "app/common/localized/i18n.h"
#include "app/game/commonView/boxes/nodeTips.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Container.h"
#include "engine/widget/Button.h"
#include "server/ResourceEnum.h"
#include "support/Screens.h"

using namespace game;

struct ResourceTipsTest : test::Screens {};

TEST_F(ResourceTipsTest, StandsByWhatWasTappedAndWithinTheScreen)
{
	auto anchor = engine::make<engine::Button>("icon_coin");
	gUIMgr->getRoot()->addChild(anchor);
	const ItemInfo gold = ItemInfo::from(Value::list({ResourceTypeEnum::GOLD, ResourceIDEnum::GOLD, 5}));
	engine::Size screen = engine::director().screen().size;
	// Near the side edges the box has to be pushed inwards, and near the top there is no room
	// above, so it goes under the anchor.
	struct {
		const char *where;
		engine::Point at;
		bool isUnder;
	} cases[] = {{"middle", {screen.width / 2, 500}, false},
				 {"left", {20, 500}, false},
				 {"right", {screen.width - 20, 500}, false},
				 {"top", {screen.width / 2, screen.height - 30}, true}};
	for (auto &c : cases) {
		SCOPED_TRACE(c.where);
		anchor->setPosition(c.at);
		resourceMsgUtil::showResTabView(gold, *anchor);
		wait(0.4); // he has seen it
		EXPECT_EQ(text("labTitle"), "Gold");
		engine::Rect box = actor().find("nodeTips")->box();
		EXPECT_GE(box.x, 0);
		EXPECT_LE(box.x + box.width, screen.width);
		EXPECT_EQ(box.y < c.at.y, c.isUnder);
		// The arrow stays at the anchor's x even where the box itself was pushed aside.
		EXPECT_EQ(actor().find("sp_direction")->getPositionX(), c.at.x);
		tap(engine::Point{300, 100});
		EXPECT_FALSE(isShown("nodeTips"));
	}
}

// The touch area lies over the icon and its value, though the value has grown since and the row has moved both.
TEST_F(ResourceTipsTest, AnIconAndItsValueExplainThemselves)
{
	auto row = engine::make<engine::Container>(engine::Container::Flow::row);
	// Anchored in its middle, the row grows to both sides, so the icon moves as soon as the value
	// gets longer.
	row->setAnchorPoint({0.5, 0.5});
	row->setPosition(320, 500);
	auto icon = engine::make<engine::Sprite>("icon_coin");
	auto value = engine::make<engine::Label>("", 20);
	row->addChild(icon);
	row->addChild(value);
	gUIMgr->getRoot()->addChild(row);
	// The value is still empty here. An area measured now would miss the text that is set next.
	UIUtil::createSpriteResourceTip(icon, {value}, {.title = "introduce_academy", .desc = "introduce_academy_1"});
	value->setString("12 345 678");
	// The row arranges its children over time, so its new width can be read only after a moment.
	wait(0.1);
	EXPECT_DOUBLE_EQ(row->getContentSize().width, icon->getContentSize().width + value->getContentSize().width);
	for (const Ref<engine::Node> &part : {Ref<engine::Node>(icon), Ref<engine::Node>(value)}) {
		engine::Size size = part->getContentSize();
		tap(part->toWorld({size.width / 2, size.height / 2}));
		EXPECT_TRUE(isShown("nodeTips"));
		EXPECT_NEAR(actor().find("sp_direction")->getPositionX(), row->toWorld(icon->getPosition()).x,
					1); // the arrow points at the icon
		tap(engine::Point{300, 100});
		EXPECT_FALSE(isShown("nodeTips"));
	}
}

// Whoever opens them may have a text of a table, or one that is worked out when it is shown; players' names in it are no markup.
TEST_F(ResourceTipsTest, TellsTextsOfEveryKindAndThingsByTheirIdAlone)
{
	auto anchor = engine::make<engine::Button>("icon_coin");
	anchor->setPosition(300, 500);
	gUIMgr->getRoot()->addChild(anchor);
	// Both texts are handed over unresolved and are worked out when shown. The argument with the
	// tag in it must come out escaped.
	gUIMgr->showBox<ResourceTips>()->show({.title = i18nt(790075), .desc = i18nt(449038, {{"num1", "<b>3"}, {"num2", 10}})},
										  *anchor);
	EXPECT_EQ(text("labTitle"), i18n(790075));
	EXPECT_NE(text("labDesc").find("&lt;b&gt;3"), std::string::npos);
	constexpr int64_t bouquet = 226060001; // as a bar shows it
	// The type is 0, so title and description have to be found by the id alone.
	gUIMgr->showBox<ResourceTips>()->show(ResourceTips::Request::of({{0, bouquet}}), *anchor);
	EXPECT_FALSE(text("labTitle").empty());
	EXPECT_FALSE(text("labDesc").empty());
	// The box must be gone first, or the last check would find the old one.
	gUIMgr->closeByName("ResourceTips", true);
	resourceMsgUtil::showResTabView({{ResourceTypeEnum::HERO, 200100014, 1}}, *anchor, resourceMsgUtil::ViewType::SIMPLE);
	EXPECT_TRUE(isShown("ResourceTips")) << "a hero too, where it is to be short";
}
