/*
 * Runs the screen after a stage: onInit keeps the arguments in data_, loads the victory or the
 * defeat panel into nodeState and fades it in while btnMaskView still covers the buttons. The ways
 * that lead elsewhere end in selectJump, whose onJumpSelected also declines an open offer. After a
 * victory goOn shows the first-pass reward if there is one, and otherwise tellLevelThen tells of a
 * new level before leaving. An offer to revive is the defeat side with a price, the limits that
 * remain, and the two handlers in data_.
 */
#include "app/game/battleView/result/RewardView.h"

#include "app/common/ConfigManager.h"
#include "app/common/helpers/timeTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/mainChapterRead.h"
#include "app/common/read/mainSectionRead.h"
#include "app/common/ui/TapGuard.h"
#include "app/constdef/JumpDef.h"
#include "app/game/battleView/result/RewardVictory.h"
#include "app/game/commonView/controls/priceButton.h"
#include "app/game/commonView/effects/resultGround.h"
#include "app/game/commonView/items/purchase.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/commonView/reward/levelUp.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerResourceCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Container.h"
#include "engine/layout/Layouts.h"
#include "engine/node/Actions.h"
#include "server/BattleEnum.h"

namespace game {

using JumpDef::JumpID;

const Screen<RewardView> rewardViewScreen{"RewardView"};

// The two handlers can't come from the data; whoever opens an offer sets them on Args. Both are
// tested before they are called, so they may stay empty.
RewardView::Args RewardView::Args::from(const Value &data)
{
	return {.isWin = data["isWin"].toBool(),
			.battleType = data["battleData"]["battleType"].toInt(),
			.battleData = data["battleData"],
			.rewards = data["rewards"],
			.firstPassReward = data["firstPassReward"],
			.isRebirth = data["isRebirth"].toBool(),
			.leftRebirthCount = data["leftRebirthCount"].toInt(),
			.leftRounds = data["leftRounds"].toInt(),
			.cost = Cost::from(data["cost"])};
}

RewardView::RewardView(Node &layout) : SettlementPanel(layout)
{
	nodeState->setVisible(false);
	child("labLeft")->setVisible(false);
	// Retry names the section and asks for the team selection. showRebirthOffer puts another
	// callback in its place, which declines the offer.
	btnRetry->setClickCallback(
		[this] { tellLevelThen([this] { doSelectJump_ToBattleMap(data_.battleData["sectionID"].toInt(), true); }); });
	btnNext->setClickCallback([this] { goOn(); });
}

void RewardView::onMessageListener()
{
	// The player's means can change while an offer is open, and a price drawn once would then be
	// out of date.
	for (const char *changed : {"MESSAGE_RESOURCE_INFO_SYNC", "MESSAGE_RESOURCE_CHANGE_SYNC", "MESSAGE_SERVER_ITEM_NUM_CHANGE"})
		listen(changed, [this] { updatePrice(); });
}

void RewardView::onInit(const Args &args)
{
	constexpr int tutorialChapter = 901000002, tutorialSection = 902020006; // whose end goes straight on
	data_ = args;
	bool isTutorial = args.battleData["chapterID"] == tutorialChapter && args.battleData["sectionID"] == tutorialSection;
	btnRetry->setVisible(args.battleType == BattleTypeEnum::PVE_CHAPTER && !isTutorial);
	showResultGround(*this, args.isWin);
	args.isWin ? showVictory() : showDefeat();
	showTitle();
	nodeState->setCascadeOpacityEnabledEx(true);
	nodeState->setOpacity(0);
	nodeState->setVisible(true);
	// The mask goes after 0.42 seconds, or after 0.92 in an offer, where btnRevive has finished
	// fading in at 0.9.
	double unseen = args.isRebirth ? 0.5 : 0; // nobody pays by a button that is still coming
	nodeState->run(sequence({fadeIn(0.42), delay(unseen), call([this] { btnMaskView->setVisible(false); })}));
}

void RewardView::goOn()
{
	auto leave = [this] { doSelectJump_ToBattleMap(0, false); };
	// The reward is taken out of data_, so a second tap finds it empty and doesn't show it again.
	if (Value first = std::exchange(data_.firstPassReward, {}); !first.empty())
		gameUtil::commonShowReward(*this, {.rewards = first, .title = i18nt(890100)}, leave);
	else
		tellLevelThen(leave);
}

// A victory may have brought a new level.
void RewardView::tellLevelThen(std::function<void()> leave)
{
	if (!data_.isWin)
		return leave();
	btnLayout->setVisible(!ctrl<PlayerBaseCtr>().isUpgrade()); // it would shine through the celebration
	// leave is moved into the flow, which runs it when the celebration has ended; by then this
	// function has long returned.
	c().call("level", flow([leave = std::move(leave)](vandoContext &step) -> Flow<> {
				 co_await step.call("shown", flow(gameUtil::tabPlayerUpgrade));
				 leave();
			 }));
}

void RewardView::showTitle()
{
	// A title that comes with the battle goes before the one built from chapter and section.
	if (data_.battleData["title"])
		return setLocalString(child<Label>("labTitle"), data_.battleData["title"]);
	// Without a chapter for the section, the label keeps the text it has.
	int sectionID = data_.battleData["sectionID"].toInt(), chapterID = mainSectionRead::getChapter(sectionID);
	if (!chapterID)
		return;
	// The fourth section of chapter 3 reads "3 - 4".
	std::string number = std::to_string(mainChapterRead::getChapterNumber(chapterID)) + " - " +
						 std::to_string(mainSectionRead::getNumber(sectionID));
	if (mainSectionRead::isAdvSection(sectionID))
		number += "  " + i18n(790109);
	setLocalString(child<Label>("labTitle"),
				   i18nt(130081, {{"num", number}, {"chapterName", i18nt(mainChapterRead::getChapterName(chapterID))}}));
}

// The animations need this view's context, which isn't there before it stands in the scene.
void RewardView::showVictory()
{
	Ref<Node> panel = loadLayout("RewardViewNodeVictoryDetail");
	nodeState->addChild(panel, 100);
	if (data_.rewards.empty()) // all of it is for the first victory: told here, once
		data_.rewards = std::exchange(data_.firstPassReward, {});
	auto victory = panel->as<RewardVictory>();
	victory->init(data_.battleData, data_.rewards);
	showResultWord(panel->find<Label>("wordVictory"), Outcome::victory);
	btnLayout->setCascadeOpacityEnabledEx(true);
	btnLayout->setOpacity(0);
	btnLayout->run(sequence({delay(0.5), fadeIn(0.3)}));
	// The victory panel is held by a ViewRef, and the start is put off by one step so that c() can
	// be used.
	node.after(0, [this, victory = ViewRef<RewardVictory>(victory)] { victory->showWinAni(c()); });
}

void RewardView::showDefeat()
{
	Ref<Node> panel = loadLayout("RewardViewNodeDefeatDetail");
	nodeState->addChild(panel, 100);
	showResultWord(panel->find<Label>("wordDefeat"), Outcome::defeat);
	auto defeat = panel->as<RewardDefeat>();
	// at counts from 1: this is the third field of the first entry in failStaReturn.
	// RewardDefeat::init hides the line unless the amount is above 0.
	Value given = gConfig->getServerConfig("battle_section", data_.battleData["sectionID"], true)["failStaReturn"];
	defeat->init(given.at(1).at(3).toWhole(), [this](RewardDefeat::Way way) {
		switch (way) {
		case RewardDefeat::Way::adjustTeam: return doSelectJump_ToBattleMap(data_.battleData["sectionID"].toInt(), true);
		case RewardDefeat::Way::improveHeroes: return selectJump(JumpID::HERO);
		case RewardDefeat::Way::produceItems: return selectJump(JumpID::PRODUCE);
		case RewardDefeat::Way::package: return selectJump(JumpID::PREFERENTIAL_PACKAGE, Value::table({{"bShowCastle", true}}));
		}
	});
	// A jump to a locked page would only tell why it is locked, so these two cards are taken away
	// beforehand.
	for (auto [card, page] : {std::pair("bgProduceItem", int(JumpID::PRODUCE)), {"nodePackage", JumpID::PREFERENTIAL_PACKAGE}})
		if (!ctrl<SystemJumpCtrl>().isUnlock(page))
			defeat->hide(card);
	defeat->showAni();
	child("labDesc")->setVisible(false);
	btnLayout->setCascadeOpacityEnabledEx(true);
	btnLayout->setOpacity(0);
	btnLayout->run(data_.isRebirth ? sequence({delay(0.75), fadeIn(0.15)}) : sequence({delay(0.3), fadeIn(0.3)}));
	// Comes last, because it overrides what was set above: labDesc is shown again, and nodeReturn
	// is hidden even if stamina comes back.
	if (data_.isRebirth)
		showRebirthOffer();
}

// --- the offer to revive the heroes

void RewardView::showRebirthOffer()
{
	child("nodeReturn")->setVisible(false);
	for (const char *shown : {"labLeft", "labDesc", "btnRevive"})
		child(shown)->setVisible(true);
	bool isRanked = data_.battleType == BattleTypeEnum::ACTIVITY_CHALLENGE_CHAPTER;
	Value question = isRanked ? Value("revive_challenge") : Value(130080);
	// With no revival left there is nothing to ask, and the text just says that all have fallen.
	setLocalString(child<Label>("labDesc"), i18nt(data_.leftRebirthCount > 0 ? question : Value("all_fell")));
	btnRetry->setVisible(true);
	btnRetry->setLocalTitleText(i18nt(160004));
	// The refusal is marked first. In a challenge chapter just the cancel handler runs and the
	// screen makes no jump; elsewhere the jump reaches the same handler through onJumpSelected.
	btnRetry->setClickCallback([this] {
		gBattleMgr->bdb_markIsRebirthCanceled();
		if (data_.battleType == BattleTypeEnum::ACTIVITY_CHALLENGE_CHAPTER)
			cancelRebirth();
		else
			doSelectJump_ToBattleMap(0, false);
	});
	btnNext->setVisible(false);
	btnRevive->setCascadeOpacityEnabledEx(true);
	btnRevive->setOpacity(0);
	btnRevive->run(sequence({delay(0.75), fadeIn(0.15)}));
	btnRevive->setClickCallback([this] { onBtnConfirmRebirth(); });
	if (data_.leftRebirthCount > 0) // whoever leaves pays with the fight, which could have gone on
		for (const char *paying : {"btnRevive", "btnRetry", "btnAdjustTeam", "btnImproveQuality", "btnProduceItem", "btnPackage"})
			child(paying)->as<Pays>();
	showWhatIsLeft();
	// The limits are shown once directly, as the schedule brings its first update after 0.2
	// seconds.
	node.schedule([this](double) { showWhatIsLeft(); }, 0.2);
	updatePrice();
}

// The battle's own limits hold on, and its time runs on: who pays has to know what for.
void RewardView::showWhatIsLeft()
{
	std::string left = i18n(130086, Value::table({{"num", data_.leftRebirthCount}}));
	if (data_.leftRounds > 0)
		left += "   " + i18n("rounds_left", Value::table({{"num", data_.leftRounds}}));
	// With 4.2 seconds left the label is rounded up to 5, but btnRevive is already disabled, since
	// 4.2 is less than forAMove. This is judged again with each update, so the button can go dead
	// while the player is still thinking.
	constexpr double forAMove = 5; // until they stand, and he has made one
	bool isTooLate = false;
	if (gBattleMgr->getIsTimeLimit()) {
		double seconds = std::max(0.0, gBattleMgr->getTimeLimit() - gBattleMgr->getGameplayDuration_Real());
		isTooLate = seconds < forAMove;
		left +=
			"   " + i18n("time_left", Value::table({{"time", ZadaDConvertSecondToStringNoDayNoHour(int(std::ceil(seconds)))}}));
	}
	child<Label>("labLeft")->setString(left);
	btnRevive->setEnabled(data_.leftRebirthCount > 0 && !isTooLate);
}

void RewardView::updatePrice()
{
	// The listeners are there on every reward screen, but without an offer there is no price to
	// draw.
	if (data_.isRebirth)
		showPrice(*btnRevive, data_.cost);
}

void RewardView::onBtnConfirmRebirth()
{
	// The means are compared at the moment of the tap. If they don't suffice, a tip is shown and
	// the offer stays open.
	if (getResourceOrItemNum(data_.cost.id) < data_.cost.count)
		ZadaDShowInsufficientTips(data_.cost.id, data_.cost.count);
	else if (data_.rebirthConfirmHandler)
		data_.rebirthConfirmHandler();
}

void RewardView::cancelRebirth()
{
	// The handler is taken out before it is called, so a jump that follows, or one made by the
	// handler itself, doesn't decline a second time.
	if (auto declined = std::exchange(data_.rebirthCancelHandler, nullptr))
		declined();
}

// --- where to go

int RewardView::mapOf(int battleType)
{
	// Battle types without a case of their own lead to BATTLE.
	switch (battleType) {
	case BattleTypeEnum::ACTIVITY_CHAPTER: return JumpID::ACTIVITYCHAPTER;
	case BattleTypeEnum::ACTIVITY_CHALLENGE_CHAPTER: return JumpID::ACTIVITY_CHALLENGE;
	case BattleTypeEnum::ADVENTURE_CHAPTER: return JumpID::ADVENTURECHAPTER;
	case BattleTypeEnum::NOVICE: return JumpID::NOVICE_ACTIVITY;
	case BattleTypeEnum::HUNT: return JumpID::HUNT;
	default: return JumpID::BATTLE;
	}
}

void RewardView::doSelectJump_ToBattleMap(int sectionID, bool enterTroop)
{
	Value param = Value::table({{"ani", false},
								{"chapterID", data_.battleData["chapterID"]},
								{"enterTroopSelectView", enterTroop},
								{"isVitory", data_.isWin}});
	// 0 stands for no section: the key is then left out instead of being sent as 0.
	if (sectionID)
		param.set("sectionID", sectionID);
	selectJump(mapOf(data_.battleType), param);
}

Ref<Node> RewardView::gameGuide_getTarget(const std::string &item)
{
	if (item != "next")
		return basePanel::gameGuide_getTarget(item);
	// btnHeroMask is lifted after the heroes, who come after the things, so it stands for both
	// lists. Where the layout has none, btnMaskView alone decides; until then the guide gets an
	// empty Ref.
	Ref<Node> shows = node.find("btnHeroMask"); // until all that was won has come
	if (btnMaskView->isVisible() || (shows && shows->isVisible()))
		return {};
	// An offer hides btnNext, so btnRetry takes its part.
	return Ref<Node>((data_.isRebirth ? btnRetry : btnNext).get());
}

} // namespace game
