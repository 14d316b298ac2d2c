#include "app/game/commonView/ResourceTips.h"
#include "engine/widget/Button.h"
#include "server/ServerEnum.h"
#include "support/Screens.h"

using namespace game;

struct ResourceTipsTest : test::Screens {};

TEST_F(ResourceTipsTest, StandsByWhatWasTappedAndWithinTheScreen)
{
	auto anchor = engine::make<engine::Button>("icon_coin");
	gUIMgr->getRoot()->addChild(anchor);
	const ItemInfo gold = ItemInfo::from(Value::list({ResourceTypeEnum::GOLD, ResourceIDEnum::GOLD, 5}));
	engine::Size screen = engine::director().screen().size;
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
		wait(0.1);
		EXPECT_EQ(text("labTitle"), "Gold");
		engine::Rect box = actor().find("nodeTips")->box();
		EXPECT_GE(box.x, 0);
		EXPECT_LE(box.x + box.width, screen.width);
		EXPECT_EQ(box.y < c.at.y, c.isUnder);
		EXPECT_EQ(actor().find("sp_direction")->getPositionX(), c.at.x);
		tap(engine::Point{300, 100});
		EXPECT_FALSE(isShown("nodeTips"));
	}
}
