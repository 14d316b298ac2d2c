/*
 * Fills one chapter's sign and keeps it in step with the player's progress. init ties the sign to
 * a chapter and sets what doesn't change: name, number, reward icon and tap callback. The two
 * update methods then read the campaign's state afresh at each call, so they can be repeated
 * whenever something may have changed. They work from the ids that init stores, so init has to
 * come first.
 */
#include "app/game/battleChapterView/ChapterItem.h"

#include "app/common/UnlockLogic.h"
#include "app/common/button/HintButton.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/mainChapterRead.h"
#include "app/common/read/publicResourceRead.h"
#include "app/constdef/HintDef.h"
#include "app/game/commonView/boxes/nodeTips.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterBattleCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityBattleMapCtrl.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

namespace game {

ChapterItem::ChapterItem(Node &layout) : View(layout)
{
	node.setScale(CONTENT_SCALE);
	child<Button>("btnChapter")->setMovableClickDisabled(true);
	child<Button>("btnChapter")->enableClickSound(false); // the way in has its own
	child<Button>("btnChapter")->setActionTarget(Ref<Node>(&node));
}

void ChapterItem::init(int chapterID, std::function<void()> clicked)
{
	chapterID_ = chapterID;
	world_ = mainChapterRead::getChapterWorld(chapterID);
	child<Button>("btnChapter")->setClickCallback(std::move(clicked), 0.5);
	setLocalString(child<Label>("labChapterName"), i18nt(mainChapterRead::getChapterName(chapterID)));
	child<Label>("labChapterNum")->setString(std::to_string(mainChapterRead::getChapterNumber(chapterID)));
	Value token = mainChapterRead::getRewardTokenType(chapterID);
	child("nodeFirstReward")->setVisible(bool(token));
	if (token)
		child<Sprite>("iconFirstReward")->setSpriteFrame(publicResourceRead::getResourceIcon(token.at(2).toWhole()), false);
	HintButton::extend(child<Button>("btnChapter"), gHintType::CHAPTER_BTN).setHintConditionParam(chapterID);
	updateStatus();
	updateFirstReward();
}

void ChapterItem::updateStatus()
{
	auto &campaign = ctrl<ChapterBattleCtrl>();
	// A won chapter gets no flag; one that isn't won gets it both when it is open and when it
	// could be opened now.
	bool isWon = campaign.isFinishChapter(chapterID_),
		 isNext = !isWon && (campaign.isOpenChapter(chapterID_) || campaign.canOpenChapter(chapterID_));
	// The row is the world, the column whether it is won: a won chapter of s2 takes ground[1][1],
	// bg_battlechapter_31.
	const char *ground[2][2] = {{"bg_battlechapter_04", "bg_battlechapter_03"}, {"bg_battlechapter_30", "bg_battlechapter_31"}};
	child<Sprite>("nodeChpaterBG")->setSpriteFrame(ground[world_ == ChapterDef::WorldType::s2][isWon], false);
	Ref<Node> flag = child("iconFlag");
	flag->setVisible(isNext);
	flag->stopAllActions();
	// The bounce moves by steps from where the flag stands, so one that was stopped halfway would
	// leave the next too high. The placeholder gives the resting height back.
	flag->setPositionY(child("placeFlag")->getPositionY());
	if (isNext)
		flag->run(forever(sequence({eased(moveBy(0.5, {0, 10}), "EaseSineOut"), eased(moveBy(0.5, {0, -10}), "EaseSineIn")})));
	// Stays empty for an open chapter, which hides the lock below.
	Value closed =
		campaign.isOpenChapter(chapterID_) ? Value() : UnlockLogic::getUnlockDesc(mainChapterRead::getCfg(chapterID_)["unlock"]);
	child("nodeLock")->setVisible(bool(closed));
	setLocalString(child<Label>("labOpens"), closed);
	child("imgFrame")->setVisible(ctrl<ActivityBattleMapCtrl>().isOpenActivityByWorld(world_));
	child("nodeStayTuned")->setVisible(isWon && mainChapterRead::isToBeContinued(chapterID_));
}

void ChapterItem::updateFirstReward()
{
	auto count = ctrl<ChapterBattleCtrl>().getChapterFirstPassRewardInfo(chapterID_);
	child<Label>("numFirstReward")->setString(i18n(140032, Value::table({{"num1", count.current}, {"num2", count.maximum}})));
	// At the maximum, say 30 of 30, the reward loses colour and light; below it the default Hsl is
	// set, so a refresh works both ways.
	UIUtil::SetHSL(*child("nodeFirstReward"), count.current >= count.maximum ? UIUtil::Hsl{0, -48, -52} : UIUtil::Hsl{}, true);
}

void ChapterItem::setTouchEnabled(bool enabled)
{
	child<Button>("btnChapter")->setTouchEnabled(enabled);
}

} // namespace game
