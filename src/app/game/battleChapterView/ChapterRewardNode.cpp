/*
 * Sets chests along a chapter's progress bar and keeps them in step with the stages won.
 * setChapterID makes the boxes and names them nodeBox1, nodeBox2 and so on; update finds them by
 * these names and repaints them, so boxes and table rows have to match. Messages about chapter
 * data and rewards lead to update as well, and a reward is then shown.
 */
#include "app/game/battleChapterView/ChapterRewardNode.h"

#include "app/common/ItemInfo.h"
#include "app/common/button/HintButton.h"
#include "app/common/helpers/animations.h"
#include "app/common/helpers/direction.h"
#include "app/common/read/mainChapterRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/constdef/HintDef.h"
#include "app/game/commonView/items/ItemQuickLookTipView.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterBattleCtrl.h"
#include "engine/layout/Layouts.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "engine/widget/ProgressBar.h"

namespace game {

void ChapterRewardNode::onMessageListener()
{
	listen("MESSAGE_CHAPTER_DATA_SYNC", [this] { update(); });
	listen("MESSAGE_PVE_PROGRESS_REWARD", [this](const Value &message) {
		update();
		gameUtil::commonShowReward({.rewards = message["reward"]});
	});
}

void ChapterRewardNode::setChapterID(int chapterID)
{
	chapterID_ = chapterID;
	Ref<Node> boxes = child("layoutBox");
	boxes->removeAllChildren();
	Value rows = mainChapterRead::getProgressReward(chapterID);
	node.setVisible(!rows.empty());
	// Rows count from 1, and the last one stands for the full bar. With needs of 5, 10 and 20 the
	// second chest gets the share 10 / 20 = 0.5 of the width. The lower bound of 1 keeps the
	// divisions from dividing by zero.
	double width = boxes->getContentSize().width, all = std::max(1.0, rows.at(int64_t(rows.size())).at(1).toReal());
	int index = 0;
	for (const Value &row : rows.items()) {
		index++;
		Ref<Node> box = loadLayout("nodeBox");
		box->setAnchorPoint({0.5, 0.5});
		box->setPosition(placeAlong(row.at(1).toReal() / all, width), boxes->getContentSize().height / 2);
		boxes->addChild(box, 0, "nodeBox" + std::to_string(index));
		box->find<Button>("btnBox")->setActionTarget(box);
		box->find<Button>("btnBox")->setClickCallback([this, index] { onBtnBox(index); });
		// The condition is chapter and chest, such as "12,2" for the second chest of chapter 12.
		HintButton::extend(box->find<Button>("btnBox"), gHintType::CHAPTER_BOX)
			.setHintConditionParam(std::to_string(chapterID) + "," + std::to_string(index));
	}
	update();
}

void ChapterRewardNode::update()
{
	// A message can come before a chapter has been set, when there are no boxes to find.
	if (!chapterID_)
		return;
	auto &campaign = ctrl<ChapterBattleCtrl>();
	int won = campaign.getFinishSectionNum(chapterID_), index = 0;
	Value rows = mainChapterRead::getProgressReward(chapterID_);
	child<ProgressBar>("imgBar")->setPercent(100.0 * won / std::max(1.0, rows.at(int64_t(rows.size())).at(1).toReal()));
	for (const Value &row : rows.items()) {
		Ref<Node> box = child("nodeBox" + std::to_string(++index));
		int need = row.at(1).toInt();
		// With 12 stages won, a chest for 10 reads "10/10" and is full unless it was opened
		// before; one for 20 reads "12/20" and isn't.
		bool isOpen = campaign.isReceivedProgressReward(chapterID_, index), isFull = !isOpen && need <= won;
		auto number = box->find<Label>("labBoxNum");
		number->setString(std::to_string(std::min(won, need)) + "/" + std::to_string(need));
		number->setFontModelName(need <= won ? "91_ZENGYI" : "09_CHANGGUI");
		box->find("iconBoxOpen")->setVisible(isOpen);
		Ref<Node> chest = box->find("iconBox");
		chest->setColor(isOpen ? Color{120, 110, 130} : Color());
		// update runs again with each message, so the old shake is ended and the chest set upright
		// before a new one may start.
		chest->stopAllActions();
		chest->setRotation(0);
		box->find("nodeBoxShowAni")->setVisible(isFull);
		if (!isFull)
			continue;
		chest->run(boxShake());
		ZadaDPlayCreatorAnim(
			*this, {.layout = "taskRewardsBoxShow", .addToObj = box->find("nodeBoxShowAni"), .addCheck = true, .loop = true});
	}
}

void ChapterRewardNode::onBtnBox(int index)
{
	auto &campaign = ctrl<ChapterBattleCtrl>();
	Value row = mainChapterRead::getProgressReward(chapterID_).at(index);
	// The same test as isFull in update, so a chest that shakes is one whose tap asks for the
	// reward. An opened one, or one not yet reached, shows its contents instead.
	if (!campaign.isReceivedProgressReward(chapterID_, index) && row.at(1).toInt() <= campaign.getFinishSectionNum(chapterID_))
		return campaign.reqChapterProgressReward(chapterID_);
	Ref<Node> box = child("nodeBox" + std::to_string(index));
	gUIMgr->showTip<ItemQuickLookTipView>({.things = resItemFactory::thingsOf(row.at(2).at(2)),
										   .at = box->toWorld({box->getContentSize().width / 2, box->getContentSize().height}),
										   .maxCount = 5});
}

} // namespace game
