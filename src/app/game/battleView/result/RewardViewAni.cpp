/*
 * Builds rows of reward cells and reveals them one by one. createList has to come first: it puts
 * the prepared cells into the scroll view, and revealAll later finds them there as the container's
 * children. tabShowReward finishes the things before it begins with the heroes, and each list's
 * mask is lifted when its own tab ends.
 */
#include "app/game/battleView/result/RewardViewAni.h"

#include "app/common/read/itemRead.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/scrollColumn.h"
#include "app/game/commonView/items/CommonItemBase.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/RewardCtrl.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "server/ResourceEnum.h"

namespace game::RewardViewAni {

constexpr size_t inRow = 5; // that are seen at once

static void reveal(Node &cell, const char *cue)
{
	auto view = cell.as<CommonItemBase>();
	const ItemInfo &thing = view->getItemInfo();
	bool isRare = thing.type != ResourceTypeEnum::HERO && RewardCtrl::checkIsRareItem(thing);
	bool isCelebrated = thing.type == ResourceTypeEnum::ITEM && itemRead::getItemBase(thing.id)["sound"] == 1;
	// A cue for the whole list goes before the sound of the single thing.
	soundAux->playName(cue ? cue : isCelebrated ? "sound_battle_rareitem" : "sound_battle_commonitem");
	view->showAppearAni(isRare ? CommonItemBase::Appear::rare : CommonItemBase::Appear::usual);
}

static Flow<> revealAll(Context &c, RewardList list)
{
	co_await g_t::delay(list.pace);
	NodeList cells = list.scrollView->getInnerContainer()->getChildren();
	// The scrolling runs beside the reveal: with 8 cells it waits 1.05 seconds and is then given 3
	// * 0.3 = 0.9 seconds.
	if (cells.size() > inRow)
		c.call("scroll", flow([=](Context &) -> Flow<> {
				   co_await g_t::delay(1.05);
				   UIUtil::scrollToEnd(*list.scrollView, double(cells.size() - inRow) * list.pace);
			   }));
	for (size_t i = 0; i < cells.size(); i++) {
		if (i)
			co_await g_t::delay(list.pace);
		reveal(*cells[i], list.cue);
	}
}

void createList(ScrollView &scroll, const std::vector<ItemInfo> &things)
{
	constexpr double cellWidth = 90;
	Size room = scroll.getContentSize();
	// Up to five cells stand in the middle: two in a room of 500 have a pitch of 100 and stand at
	// 200 and 300. Six widen the inside to 600 and begin at 50.
	double count = double(things.size()), pitch = room.width / inRow, width = std::max(room.width, count * pitch);
	scroll.setInnerContainerSize({width, room.height});
	double x = (width - (count - 1) * pitch) / 2;
	for (const ItemInfo &thing : things) {
		auto cell = CommonItemBase::create();
		cell->refreshData({.tItemInfo = thing, .nodeScroll = Ref<ScrollView>(&scroll), .isHideReplaceRes = !thing.tag});
		cell->node.setAnchorPoint({0.5, 0.5});
		cell->node.setScale(cellWidth / cell->node.getContentSize().width);
		cell->node.setPosition(UIUtil::fromBeginning(scroll, x), room.height / 2);
		scroll.addChild(Ref<Node>(&cell->node));
		cell->prepareAppearAni();
		x += pitch;
	}
	UIUtil::jumpToBeginning(scroll);
}

Tab tabShowRewardItems(const RewardList &list)
{
	// An empty list waits one pace and reveals nothing, and its mask is lifted all the same.
	return Tab{{"s1", [list](Context &c) { c.call("s2", flow([list](Context &inner) { return revealAll(inner, list); })); }},
			   {"final", [list] { list.mask->setVisible(false); }}};
}

Tab tabShowReward(const RewardList &items, const RewardList &heroes)
{
	return flow([items, heroes](Context &c) -> Flow<> {
		co_await c.call("items", tabShowRewardItems(items));
		co_await c.call("heroes", tabShowRewardItems(heroes));
	});
}

} // namespace game::RewardViewAni
