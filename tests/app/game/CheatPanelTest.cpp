#include "app/common/ui/UIMgr.h"
#include "app/game/developer/panel/PlayerCheatCtr.h"
#include "engine/widget/Button.h"
#include "engine/widget/EditBox.h"
#include "server/ResourceEnum.h"
#include "support/Game.h"

using namespace game;

namespace {

struct CheatPanelTest : test::Game {
	int64_t has(int type, int64_t id) { return server().player("player")->count({type, id}); }
	int64_t gold() { return has(ResourceTypeEnum::GOLD, ResourceIDEnum::GOLD); }
	void type(const char *box, const std::string &text)
	{
		auto field = actor().find(box);
		ASSERT_TRUE(field) << box;
		static_cast<engine::EditBox &>(*field).setString(text);
	}
	void press(const std::string &title) // of the panel's buttons, as a tap does
	{
		std::function<engine::Button *(engine::Node &)> find = [&](engine::Node &in) -> engine::Button * {
			auto button = dynamic_cast<engine::Button *>(&in);
			if (button && button->getTitleText() == title && button->isShown())
				return button;
			for (auto &child : in.getChildren())
				if (auto found = find(*child))
					return found;
			return nullptr;
		};
		auto button = find(*gUIMgr->getRoot());
		ASSERT_TRUE(button) << title;
		button->simulateClick();
		wait(0.3);
	}
};

} // namespace

TEST_F(CheatPanelTest, ThePanelGivesAndTakes)
{
	logIn();
	gUIMgr->show("cheatView");
	wait(0.5);
	type("nodeResource/editbox1", "500"); // the last one
	press("我要添加");
	EXPECT_EQ(has(ResourceTypeEnum::HUNT_COIN, ResourceIDEnum::HUNT_COIN), 500);

	tap("btnTab2");
	wait(0.3);
	int64_t before = gold();
	press("测试cheat");
	press("批量操作资源");
	type("inputArgs", "{{type=1,id=10001,count=-100}}");
	press("确定");
	EXPECT_EQ(gold(), before - 100);
}
