/*
 * Shows the player's VIP level, the points towards the next one and a row for each level with its
 * reward. show() rebuilds all of it from PlayerBaseCtr, VipCtrl and the level table, and runs on
 * opening, on restoring and on two update messages. The view keeps no copy of that state: a row
 * works out its own mark in init(), so a change appears only once show() has run again.
 */
#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/game/commonView/controls/goalBar.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/VipCtrl.h"
#include "app/game/gameFlow/mgr/worldMapDefine.h"
#include "app/game/mainBars/topBarPanel.h"
#include "server/vip.h"

namespace game {

namespace {

// A level: what it brings once, and how much more often miracles come from then on.
struct VipLevelRow : View {
	using Record = int; // the level
	using View::View;
	void init(const int &level, int)
	{
		// A reward is taken, waiting or not reached yet. At VIP 3 with level 1 taken, row 1 is
		// marked taken, rows 2 and 3 glow, and row 4 has no mark.
		bool isTaken = ctrl<VipCtrl>().hasPresent(level), waits = !isTaken && level <= ctrl<PlayerBaseCtr>().getVIPLevel();
		using resItemFactory::Mark;
		setLocalString(child<Label>("labVip"), i18nt(100694, {{"vip", level}}));
		setLocalString(child<Label>("labMiracles"), i18nt("vip_miracles", {{"num", level * server::vipMiracles}}));
		resItemFactory::createItemsWithParam({.resCfgs = resItemFactory::thingsOf(VipCtrl::getLevelCfg(level)["reward"]),
											  .parent = child("rowThings"),
											  .scale = 0.66});
		resItemFactory::markItems(*child("rowThings"), isTaken ? Mark::taken : waits ? Mark::glows : Mark::none);
	}
};

} // namespace

// The player's VIP level, how far the next one is, and what each brings. Nothing of it can be bought.
class VipInfoView : public topBarPanel {
public:
	explicit VipInfoView(Node &layout) : topBarPanel(layout)
	{
		setTopBarStyle(3, i18nt(100626));
		// The request names no level. Nothing on the screen changes here; marks and button follow
		// with the next show().
		child<Button>("btnAll")->setClickCallback([] { ctrl<VipCtrl>().reqReward(); });
	}
	void onInit()
	{
		show();
		// The list has to be filled by show() before it can jump. The jump stays out of show(), so
		// that later updates don't repeat it.
		child<ScrollView>("scrollView")->as<commonAutoScrollList>()->_jumpIndexToContent(ctrl<PlayerBaseCtr>().getVIPLevel());
	}

private:
	void onMessageListener() override
	{
		for (const char *changed : {"MESSAGE_TRADE_VIP_INFO_UPDATE", "MESSAGE_RESOURCE_CHANGE_SYNC"})
			listen(changed, [this] { show(); });
	}
	void onRestore() override { show(); }
	void show()
	{
		int level = ctrl<PlayerBaseCtr>().getVIPLevel();
		// With no row after the current level, need is read as 0, and the label below then gives
		// the points alone instead of points and goal.
		int64_t points = VipCtrl::getPoints(),
				need = VipCtrl::getLevelCfg(level + 1)["points"].toWhole(); // 0: it is the last one
		setLocalString(child<Label>("labLevel"), i18nt(100694, {{"vip", level}}));
		ZadaDGetVIPEffectByLv(child("nodeLevel"), level);
		showGoal(*child("barPoints"),
				 {.reached = points,
				  .goal = need,
				  .text = need ? i18nt("vip_points", {{"num", groupThousands(points)}, {"need", groupThousands(need)}})
							   : Value(groupThousands(points))});
		child<Button>("btnAll")->setEnabled(ctrl<VipCtrl>().countPresents() > 0);
		std::vector<int> levels;
		// Levels count up from 1 until the table has no row, so a gap would end the list there:
		// with rows 1, 2 and 4, only 1 and 2 are listed.
		for (int one = 1; VipCtrl::getLevelCfg(one); one++)
			levels.push_back(one);
		child<ScrollView>("scrollView")
			->as<commonAutoScrollList>()
			->updateScrollView(cellsOf<VipLevelRow>(child("itemLevel"), std::move(levels)),
							   {.paddingTop = 6, .paddingBottom = 8});
	}
};

const Screen<VipInfoView> vipInfoViewScreen{"VipInfoView"};

} // namespace game
