/*
 * Shows one quest on a card that is reused for others. The screen sets the type once, calls
 * initData for a new quest and updateState when only progress or state has changed. A tap on the
 * button sends a request and nothing more; the card moves on when the screen passes it the
 * answer's record.
 */
#include "app/game/PathProsperityView/PathProsperityTaskItem.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/PathProsperityRead.h"
#include "app/common/read/ResourceHelper.h"
#include "app/common/read/resourceRead.h"
#include "app/common/read/taskRead.h"
#include "app/constdef/ProsperDef.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityCenterCtrl.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "engine/widget/ProgressBar.h"
#include "server/ActivityEnum.h"

namespace game {

PathProsperityTaskItem::PathProsperityTaskItem(Node &card) : View(card)
{
	child<Button>("btnComplete")->setClickCallback([this] { finish(); });
}

void PathProsperityTaskItem::setTaskType(Type type)
{
	type_ = type;
	child<Sprite>("bgTaskItem")->setSpriteFrame(type == daily ? "bg_card_better_03.png" : "bg_card_better_02.png", false);
}

void PathProsperityTaskItem::initData(const Quest &quest)
{
	// A quest without a row hides the card and leaves the former ID and aim in place, so whoever
	// searches by ID must skip hidden cards.
	Value row = PathProsperityRead::getTaskPoolCfg(quest.questID);
	node.setVisible(bool(row));
	if (!row)
		return;
	questID_ = quest.questID;
	// Kept because updateState needs it as the divisor, also when it is called later without
	// initData.
	aim_ = taskRead::getAim(row["taskConfigID"].toInt());
	ItemInfo experience = ItemInfo::from(row["expReward"]);
	setLocalString(child<Label>("labTaskTitle"), i18nt(row["titleText"]));
	setLocalString(child<Label>("labTaskDes"), i18nt(row["text"], {{"num", aim_}}));
	child<Sprite>("iconTask")->setSpriteFrame(resourceRead::getIcon(row["iconID"].toWhole()), false);
	child<Sprite>("iconGem")->setSpriteFrame(ResourceHelper::GetResourceImg(experience), false);
	child<Label>("labelNum")->setString("+" + std::to_string(experience.count));
	updateState(quest);
}

void PathProsperityTaskItem::updateState(const Quest &quest)
{
	using ProsperDef::TaskState;
	// Progress may run past the aim: 12 of 10 shows as 10 of 10 and a full bar.
	int64_t shown = std::min(quest.progress, aim_);
	setLocalString(child<Label>("labTaskProgress"), i18nt(140032, {{"num1", shown}, {"num2", aim_}}));
	child<ProgressBar>("taskProgressBar")->setPercent(100 * double(shown) / double(aim_));
	bool isComplete = quest.state == TaskState::COMPLETE, isOver = quest.state == TaskState::REWARDED;
	child("labTaskDes")->setVisible(!isComplete);
	child("btnComplete")->setVisible(isComplete);
	// Undoes the lock from finish, since the same button serves the card's next quest.
	child<Button>("btnComplete")->setEnabled(true);
	constexpr int open = 2; // after it only what is complete still counts
	bool counts = ctrl<ActivityCenterCtrl>().getActivity(ActivityEnum::PATH_PROSPER).stageCurrent == open;
	// Dark when rewarded, or when unfinished after the open stage. A complete quest stays bright,
	// as its experience can still be taken.
	child("imgShadow")->setVisible(isOver || (!isComplete && !counts));
	child("iconComplete")->setVisible(isOver);
}

void PathProsperityTaskItem::finish()
{
	child<Button>("btnComplete")->setEnabled(false); // until the answer is here
	if (type_ == daily)
		ctrl<PathProperityCtrl>().reqFinishDailyQuest(questID_);
	else
		ctrl<PathProperityCtrl>().reqFinishSeasonQuest(questID_);
}

} // namespace game
