/*
 * Shows the title and the rewards of a finished battle and lets its opener wait for the player's
 * choice. onInit() fills the list from the battle controller; the button calls choose(), which
 * stores the jump and sets isChosen_, the flag that tabWaitSelectJump() polls.
 */
#include "app/game/battleView/RewardView.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/tabMachine/g_t.h"
#include "app/game/commonView/CommonItemView.h"
#include "app/game/gameFlow/ctrl/ctrlModule/BattleBaseCtrl.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"
#include "engine/layout/Layouts.h"
#include "engine/node/Actions.h"

namespace game {

const Screen<RewardView> screen{"RewardView"};

RewardView::RewardView(engine::Node &layout) : basePanel(layout)
{
	setIsHidePrePanel(false);
	setCantNavigateBack();
	// With navigating back disabled, this button makes the choice, with jump 0.
	child<engine::Button>("btnBack")->setClickCallback([this] { choose(0); });
}

void RewardView::onInit(const Args &args)
{
	setLocalString(child<engine::Label>("txtTitle"), i18nt(args.isWin ? 130001 : 130002));
	auto &battle = ctrl<BattleBaseCtrl>();
	auto items = child("items");
	// Runs on across all three lists, so the cells pop up one by one: at 0.32 s, 0.44 s, 0.56 s
	// and so on.
	double wait = 0.2;
	for (const Value &list : {battle.getFirstReward(), battle.getResultReward(), battle.getRepeatReward()})
		for (const Value &item : list.items()) {
			auto place = engine::make<engine::Node>(), cell = engine::loadLayout("CommonItemView"); // it grows in its place
			engine::Size size = cell->getContentSize();
			place->setContentSize(size);
			cell->setAnchorPoint({0.5, 0.5});
			cell->setPosition(size.width / 2, size.height / 2);
			place->addChild(cell);
			items->addChild(place);
			cell->as<CommonItemView>()->init(ItemInfo::from(item));
			cell->setScale(0);
			cell->run(engine::sequence({engine::delay(wait += 0.12), engine::eased(engine::scaleTo(0.25, 1), "outBack")}));
		}
}

void RewardView::choose(int jumpID)
{
	// Stored before the flag is set, because the flag releases the waiting flow.
	gBattleMgr->setBattleEndJumpData(jumpID);
	isChosen_ = true;
}

Tab RewardView::tabWaitSelectJump()
{
	// A ViewRef instead of a bare this, so that the wait also ends when the panel is gone before a
	// choice was made.
	return flow([view = engine::ViewRef<RewardView>(this)](Context &) -> Flow<> {
		while (view && !view->isChosen_)
			co_await g_t::delay(0);
	});
}

} // namespace game
