/*
 * Shows a chapter's land and story in a box and lets the player open the chapter from there.
 * onInit fills the box from the chapter ID; the button then either asks the server to unlock the
 * chapter or merely closes the box. A good answer is noted in isUnlocked_ and closes the panel,
 * and onDestroy passes the chapter to the unlock callback, so the caller hears of it while the box
 * goes away and not before.
 */
#include "app/game/battleChapterView/ChapterPlotView.h"

#include "app/common/UnlockLogic.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/mainChapterRead.h"
#include "app/game/commonView/items/itemRows.h"
#include "app/game/commonView/stages/MapMgr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterBattleCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterLocalCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/InsufficientTipsCtrl.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Container.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "server/PlayerEnum.h"
#include "server/ResourceEnum.h"

namespace game {

const Screen<ChapterPlotView> chapterPlotViewScreen{"ChapterPlotView"};

ChapterPlotView::ChapterPlotView(Node &layout) : touchPanel(layout)
{
	setIsHidePrePanel(false);
	setPlayCloseSound("sound_campaign_chapter_clickblank");
	child<Button>("btnDefine")->setClickCallback([this] { onBtnDefine(); });
}

void ChapterPlotView::onInit(const Args &args)
{
	auto &campaign = ctrl<ChapterBattleCtrl>();
	Value chapter = Value::table({{"chapterID", args.chapterID}, {"chapterType", ChapterDef::ChapterType::MAIN}});
	int number = mainChapterRead::getChapterNumber(args.chapterID);
	chapterID_ = args.chapterID;
	isUnlocked_ = false;
	bool isWon = campaign.isFinishChapter(chapterID_), isOpen = ctrl<ChapterLocalCtrl>().isUnlock(chapter);
	child("labCondition")->setVisible(!isOpen);
	setLocalString(child<Label>("labCondition"), ctrl<ChapterLocalCtrl>().getUnlockDesc(chapter));
	Value missing = UnlockLogic::getMissing(mainChapterRead::getCfg(chapterID_)["unlock"]);
	// The ways to more experience help only if the player's level is what is missing; for another
	// condition its description stands alone.
	child("nodeGrow")->setVisible(!isOpen && missing.at(1) == int(ConditionTypeEnum::PLAYER_LEVEL));
	constexpr int experience = ResourceIDEnum::PLAYER_EXP;
	showRows<bagDesJumpItem>(child("jumpItem"), waysToMore(ctrl<InsufficientTipsCtrl>().getJumps(experience), experience),
							 [this](bagDesJumpItem &way) { way.setJumpCallback([this] { closePanel(); }); });
	child("btnDefine")->setVisible(!isWon);
	child<Button>("btnDefine")->setTouchEnabled(true);
	// onBtnDefine asks canOpenChapter again at the tap, so the title and what the button does
	// follow the same rule.
	child<Button>("btnDefine")
		->setLocalTitleText(campaign.canOpenChapter(chapterID_) ? i18nt(130043, {{"Num", number}}) : i18nt("common_close"));
	child("lblDisable")->setVisible(isWon);
	setLocalString(child<Label>("txtTitle"),
				   i18nt(130042, {{"Num", number}, {"Name", i18nt(mainChapterRead::getChapterName(args.chapterID))}}));
	setLocalString(child<Label>("lab"), i18nt(mainChapterRead::getCfg(args.chapterID)["store"]));
	MapMgr places(mainChapterRead::getChapterWorld(args.chapterID));
	// A chapter without a region on its world's map leaves the picture as it is.
	if (auto at = places.getRegionProperty(args.chapterID))
		child<Sprite>("restrain")->setSpriteFrame(places.getViewOf(*at), false);
	forceDoLayout(*child("nodeMain"));
}

void ChapterPlotView::onBtnDefine()
{
	if (!ctrl<ChapterBattleCtrl>().canOpenChapter(chapterID_))
		return closePanel();
	child<Button>("btnDefine")->setTouchEnabled(false); // until the server has answered
	ctrl<ChapterBattleCtrl>().reqUnlockChapter(chapterID_, {*this, [this](bool success) {
																// Has to be set before closePanel, because onDestroy
																// reads it. After a refusal the panel stays open and
																// the button can be tapped again.
																isUnlocked_ = success;
																child<Button>("btnDefine")->setTouchEnabled(true);
																if (success)
																	closePanel();
															}});
}

void ChapterPlotView::onDestroy(bool cleanup, bool byExit)
{
	touchPanel::onDestroy(cleanup, byExit);
	// Both members are emptied as they are read, so a second call can't report the chapter twice.
	// A panel closed without an unlock drops the callback uncalled.
	if (auto callback = std::exchange(unlocked_, {}); callback && std::exchange(isUnlocked_, false))
		callback(chapterID_);
}

} // namespace game
