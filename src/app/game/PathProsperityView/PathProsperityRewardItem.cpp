/*
 * Paints the row of one level from the controller's state and sends a claim when a waiting reward
 * is tapped. The list's cells and the pinned row share this code. Calling init sets the level and
 * updateData repaints it; the claim itself changes nothing here, the row waits for the screen to
 * call updateData.
 */
#include "app/game/PathProsperityView/PathProsperityRewardItem.h"

#include "app/common/read/PathProsperityRead.h"
#include "app/constdef/ProsperDef.h"
#include "app/game/PathProsperityView/waitLock.h"
#include "app/game/commonView/items/CommonItemView.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/gameFlow/ctrl/ctrlModule/tasks/PathProperityCtrl.h"
#include "engine/widget/ProgressBar.h"

namespace game {

using ProsperDef::Track;

// The order matters: updateData gives the first entry the common reward and the second the pass's.
// A null lock means that the track has none.
const PathProsperityRewardItem::Cell PathProsperityRewardItem::cells[]{{Track::FREE, "FreeItemView", nullptr},
																	   {Track::PAY, "PassItemView", "iconPassLock"}};

void PathProsperityRewardItem::init(const Record &record, int)
{
	level_ = record.level;
	updateData();
}

void PathProsperityRewardItem::updateData()
{
	int rewardIndex = ctrl<PathProperityCtrl>().getRewardIndex();
	child<Label>("labNum")->setString(std::to_string(level_));
	showProgress();
	showCell(cells[0], PathProsperityRead::getProsperRewardComReward(level_, rewardIndex));
	showCell(cells[1], PathProsperityRead::getProsperRewardAdvReward(level_, rewardIndex));
}

void PathProsperityRewardItem::showProgress()
{
	auto &path = ctrl<PathProperityCtrl>();
	int last = PathProsperityRead::getPathProsperityRewardLv(), level = path.getProsperLv();
	child("nodeProgress")->setVisible(level_ < last && node.getName() != "nodeAnimItem"); // the pinned one has no next
	// Capped so that a player beyond the last level still finds an entry: with 50 levels and a
	// player at 53, number 51 is read.
	double here =
		100 * double(path.getProsperExp()) / double(PathProsperityRead::getProsperRewardExpNeed(std::min(last, level) + 1));
	child<ProgressBar>("progressBar")->setPercent(level_ < level ? 100 : level_ > level ? 0 : here);
}

void PathProsperityRewardItem::showCell(const Cell &cell, const Value &reward)
{
	auto &path = ctrl<PathProperityCtrl>();
	bool isFree = cell.track == Track::FREE, isBought = isFree || path.getIsPay(), isReached = level_ <= path.getProsperLv();
	bool isWaiting = path.isWaiting(level_, cell.track);
	bool isTaken = isFree ? path.getFreeLevelIsReceived(level_) : path.getPayLevelIsReceived(level_);
	Ref<Node> item = child(cell.item);
	bool isThere = !reward.empty() && (isFree || path.hasPass());
	item->setVisible(isThere);
	if (!isThere)
		return;
	CommonItemBase::Options look{.tItemInfo = ItemInfo::from(reward.at(1)), .nodeScroll = scroll_};
	// Level and track are copied, so a tap asks for what was painted. Without a handler the item
	// keeps its own answer to taps.
	if (isWaiting)
		look.customTouchHandler = [level = level_, track = cell.track](const ItemInfo &) {
			ctrl<PathProperityCtrl>().reqGetLvReward(level, track);
		};
	item->as<CommonItemView>()->refreshData(look);
	showWaitLock(*item, !isReached);
	using resItemFactory::Mark;
	// Taken goes before waiting, so a received reward doesn't glow.
	resItemFactory::markItem(item, isTaken ? Mark::taken : isWaiting ? Mark::glows : Mark::none);
	if (cell.lock)
		child(cell.lock)->setVisible(!isBought);
}

} // namespace game
