/*
 * Runs the main screen of the challenge, where stages, ranking and rewards are three pages for one
 * chapter and one chosen level. The tab and level controls only store their choice and call
 * updateContent, which puts pages to rest and activates the one wanted. Answers from the server
 * arrive as messages and refresh just the parts they concern. The event is looked up again on a
 * sync and on every return, and the screen closes once it is gone. Choosing a stage leads to the
 * team choice, and a reward for passing a level is followed by the closing story if it hasn't been
 * told.
 */
#include "app/game/activityChapter/ActivityChallengeView.h"

#include "app/common/Cd/LiveText.h"
#include "app/common/developer.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/helpers/settings.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/activityChallengeRead.h"
#include "app/common/read/plotRead.h"
#include "app/common/read/resourceRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/labelDecorations.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/ActivityDef.h"
#include "app/constdef/ChapterDef.h"
#include "app/constdef/introduceDef.h"
#include "app/game/activityChapter/levelTabs.h"
#include "app/game/commonView/boxes/DescriptionView.h"
#include "app/game/commonView/events/EventCards.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/commonView/teams/teamWidgets.h"
#include "app/game/gameFlow/GameGuide.h"
#include "app/game/gameFlow/ctrl/ctrlModule/alliance/AllianceCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Container.h"
#include "engine/layout/Layouts.h"
#include "server/BattleEnum.h"
#include "server/ResourceEnum.h"

#include <algorithm>

namespace game {

const Screen<ActivityChallengeView> activityChallengeViewScreen{"ActivityChallengeView"};

using State = gActivityChallengeState;

// Levels count from 1, as do the buttons btnLv1 to btnLv3 and the keys of selfRanks_.
constexpr int levelCount = 3;

ActivityChallengeView::ActivityChallengeView(Node &layout) : topBarPanel(layout)
{
	setTopBarStyle(3, i18nt(981030));
	setTopBarResType({ResourceIDEnum::PVE_STA, ResourceIDEnum::CRYSTAL});
	setTopBarDetail(introduceDef::SystemIntroduceType::ACTIVITY_CHALLENGE);
}

void ActivityChallengeView::onMessageListener()
{
	auto &data = ctrl<ActivityChallengeCtrl>();
	listen("MESSAGE_CHALLENGE_SECTION_INFO", [this, &data] {
		bool wasPaid = false; // by the server, or before the game ended without the story
		for (int level = 1; level <= levelCount; level++)
			wasPaid |= data.isLevelRewarded(level);
		// If the reward was received on this screen, onPassReward tells the story after its box.
		// Starting it here as well would bring it up too early.
		if (!isPaid_ && wasPaid)
			tellEnd();
		// The check for the story runs on every tab; the rest concerns only the page of stages.
		if (tab_ != STAGE)
			return;
		stages_->setInfo();
		showRecommended();
		// The reward needs no touch: it is requested as soon as it is available, and the answer
		// reaches onPassReward.
		if (data.getPassedRewardAvailable(chapterID_, level_))
			data.requestChallengeLevelPassReward(chapterID_, level_);
	});
	listen("MESSAGE_CHALLENGE_UPDATE_SECTIONINFO", [this] {
		if (tab_ == STAGE)
			stages_->setInfo();
	});
	listen("MESSAGE_RANK_CHALLENGE_LIST", [this](const Value &message) { ranking_->setInfo(message["rankData"]); });
	listen("MESSAGE_CHALLENGE_SELF_RANKINFO", [this](const Value &message) {
		selfRanks_.clear();
		// Each level first gets an entry of zeros, so a level that the server leaves out counts as
		// answered without a rank. showMyInfo takes a missing entry to mean that no answer has
		// come yet.
		for (int level = 1; level <= levelCount; level++)
			selfRanks_[level] = Value::table({{"rank", 0}, {"score", 0}});
		for (const Value &one : message["rankData"]["rankingData"].items())
			selfRanks_[one["level"].toInt()] = one;
		showMyInfo();
	});
	listen("MESSAGE_CHALLENGE_LEVEL_PASSREWARD", [this](const Value &message) { onPassReward(message["rewards"]); });
	listen("MESSAGE_ACTIVITY_CHALLENGE_SYNC", [this] { onChallengeSync(); });
	listen("MESSAGE_PVE_STAMTAIN_SYNC", [this] {
		if (tab_ == STAGE)
			stages_->refreshStamina();
	});
	listen("MESSAGE_ACTIVITY_MONTHLY_MAIN_CLOSE", [this] { closePanel(); });
}

void ActivityChallengeView::onInit(const Args &args)
{
	auto open = ctrl<ActivityChallengeCtrl>().getActivityList();
	// A given chapter wins. Without one the first of the list is taken, and with an empty list the
	// number stays 0.
	chapterID_ = args.chapterID || open.empty() ? args.chapterID : open.front().chapterID;
	if (!event()) {
		ZadaDShowMsgTip(i18nt(550066));
		return closePanel();
	}
	// A section without a level falls back to 1, and the clamp keeps the rest within 1 to 3.
	level_ = std::clamp(activityChallengeRead::getSectionCfg(args.sectionID)["level"].toInt(1), 1, levelCount);
	// Has to precede showStage, which works with the tabs set up here.
	build();
	showStage();
	showRecommended();
	ctrl<ActivityChallengeCtrl>().requestSelfRankingInfo();
	// The answer is still needed after the stages have closed, because its listener decides
	// whether the closing story is due.
	if (event().stageCurrent > State::OPEN) // no page of stages asks for them now
		ctrl<ActivityChallengeCtrl>().requestActivityChallengeSectionInfo(chapterID_);
	// Put off until this call has returned, so that the team choice opens on top of the finished
	// screen.
	if (args.enterTroopSelectView)
		node.after(0, [this, args] { startChallenge({.sectionID = args.sectionID, .chapterID = chapterID_}); });
}

// Each challenge has a look of its own.
void ActivityChallengeView::build()
{
	Ref<Node> place = child("nodeChallenge");
	place->removeAllChildren();
	// Added before the lookups that follow, so that nodes belonging to the look can be found by
	// them.
	if (Ref<Node> look = loadLayout(activityChallengeRead::getChallengeView(chapterID_)))
		place->addChild(look);
	Value row = activityChallengeRead::getChapterCfg(chapterID_);
	setLocalString(child<Label>("labTittle"), i18nt(row["name"]));
	child<Sprite>("nodeScene")->setSpriteFrame(resourceRead::getIcon(row["theme"].toWhole()), false);
	stages_ = child("nodeSection")->as<ActivityChallengeSectionPage>();
	ranking_ = child("nodeRank")->as<ActivityChallengeRankingPage>();
	rewards_ = child("nodeReward")->as<ActivityChallengeRewardNode>();
	stages_->init(chapterID_, [this](const ActivityChallengeCtrl::Section &section) { startChallenge(section); });
	levels_.init(levelTabs(child("nodeDifficult"), level_, row["chosenScript"].toText(), row["unchosenScript"].toText(),
						   [this](int level) {
							   // Stored first, since updateContent reads it to fill the page.
							   level_ = level;
							   updateContent();
						   }));
	// Once the event is past its open stage, the screen starts on the ranking.
	tabs_.init({.parent = child("tabControl"),
				.selectedIndex = event().stageCurrent == State::OPEN ? STAGE : RANKING,
				.tableChangleCallback = [this](int tab, auto) {
					tab_ = tab;
					updateContent();
				}});
}

void ActivityChallengeView::updateContent(bool force)
{
	// Nothing can be filled before build has found the pages.
	if (!stages_)
		return;
	// The page of stages isn't put to rest while it is the chosen one, so a change of level
	// refreshes it in place. The other two are put to rest every time and activated anew.
	if (tab_ != STAGE)
		stages_->disactivePage();
	ranking_->disactivePage();
	rewards_->disactivePage();
	if (developer::canClearStages())
		developer::showButton(node, "一键通关", {node.getContentSize().width - 100, node.getContentSize().height - 130}, [this] {
			// The stage after the last one passed: with 4 passed, index 5 is looked up. A section
			// number of 0 means that there is none left.
			int next = ctrl<ActivityChallengeCtrl>().getPassedSectionIndex(chapterID_, level_) + 1;
			if (int sectionID = activityChallengeRead::getSectionIDByIndex(chapterID_, level_, next))
				developer::cheat("activityChallengePveChapter", {{"sectionID", sectionID}});
			else
				ZadaDShowMsgTip("已通关");
		});
	if (tab_ == STAGE)
		stages_->activePage(level_, force);
	else if (tab_ == RANKING)
		ranking_->activePage(level_);
	else
		rewards_->activePage(chapterID_, level_);
	// When forced, the ranks are requested anew and shown when the answer comes; otherwise those
	// already received are enough.
	if (force)
		ctrl<ActivityChallengeCtrl>().requestSelfRankingInfo();
	else
		showMyInfo();
}

void ActivityChallengeView::onRestore()
{
	// Forced, because results may have changed while another screen was in front.
	event() ? updateContent(true) : closePanel();
}

// --- the event's course

void ActivityChallengeView::showStage()
{
	bool isOpen = event().stageCurrent == State::OPEN;
	// The stages tab is left before its button disappears, so that the player isn't kept on a page
	// without a button.
	if (!isOpen && tab_ == STAGE)
		tabs_.setSelectedIndex(RANKING);
	child("tabButton1")->setVisible(isOpen);
	// The event is read again inside the function, so the text follows a change of stage instead
	// of keeping the one from now.
	child("labTime")->as<LiveText>()->show([this] {
		Activity now = event();
		return eventTimeText(now.stageCurrent, now.getNextTimestamp());
	});
}

void ActivityChallengeView::onChallengeSync()
{
	if (Activity now = event(); now && !now.isEnd()) {
		showStage();
		return showRecommended();
	}
	ZadaDShowMsgTip(i18nt(550066));
	closePanel();
}

// --- the player

void ActivityChallengeView::showMyInfo()
{
	auto own = selfRanks_.find(level_);
	if (own == selfRanks_.end())
		return;
	// The score known from the stages goes first, and the one from the ranking fills in only when
	// that is 0: with 0 and 900, 900 is shown.
	int64_t score = ctrl<ActivityChallengeCtrl>().getLevelScore(chapterID_, level_);
	int rank = own->second["rank"].toInt();
	child<Label>("txtMyInfoTitle")->setString(ctrl<PlayerBaseCtr>().getPlayerName());
	setLocalString(child<Label>("numMyData"),
				   i18nt(730095, {{"num", ZadaDGetThousandsDivideStr(double(score ? score : own->second["score"].toWhole()))}}));
	// A rank of 0 means not ranked and shows as "999+".
	child<Label>("txtMyRankValue")->setString(rank > 0 ? std::to_string(rank) : "999+");
	auto alliance = child<Label>("txtAllianceName");
	alliance->as<LabelOmission>();
	alliance->setString(allianceText(ctrl<AllianceCtrl>().getAllianceName()));
}

// The hardest level that suits the player's five strongest; for an easier one the rarest heroes don't count.
void ActivityChallengeView::showRecommended()
{
	constexpr size_t partySize = 5;
	// Hidden first, so that every way out without a suitable level leaves no mark.
	child("nodeRecommend")->setVisible(false);
	if (event().stageCurrent >= State::CALCULATING || !ctrl<ActivityChallengeCtrl>().hasCachedSectionInfo(chapterID_))
		return; // over, or it isn't known yet which levels still have a stage
	// Goes from the hardest level down and stops at the first that fits, so at most one is marked.
	for (int level = levelCount; level >= 1; level--) {
		std::vector<int64_t> powers;
		for (const HeroPtr &hero : ctrl<heroCtrl>().getHeroArray())
			if (hero->getRarity() <= level + 2)
				powers.push_back(heroCtrl::getHeroPower(*hero));
		// Reverse iterators sort the strongest to the front. Of 900, 800, 700, 600, 500 and 400
		// the first five count, which makes 3500; with fewer than five heroes all that qualify are
		// added.
		std::sort(powers.rbegin(), powers.rend());
		int64_t sum = 0;
		for (size_t i = 0; i < std::min(partySize, powers.size()); i++)
			sum += powers[i];
		int next = ctrl<ActivityChallengeCtrl>().getPassedSectionIndex(chapterID_, level) + 1;
		auto [low, high] = activityChallengeRead::getChapterPowerRec(chapterID_, level);
		// The level must still have a stage to pass, and the sum must lie within the range, both
		// ends included: 3500 suits 3000 to 3500.
		if (!activityChallengeRead::getSectionIDByIndex(chapterID_, level, next) || sum < low || sum > high)
			continue;
		Ref<Node> mark = child("nodeRecommend"), over = child("btnLv" + std::to_string(level));
		mark->setVisible(true);
		forceDoLayout(*child("nodeDifficult")); // the screen may just have been made
		// The mark goes to the middle of the button's top edge. The point passes through world
		// coordinates because button and mark may have different parents.
		mark->setPosition(
			mark->getParent()->toNode(over->toWorld({over->getContentSize().width / 2, over->getContentSize().height})));
		return;
	}
}

void ActivityChallengeView::onPassReward(const Value &rewards)
{
	// Set before the box opens, so that section info arriving meanwhile doesn't start the story
	// behind it.
	isPaid_ = true;
	gameUtil::commonShowReward(*this, {.rewards = rewards}, [this] { tellEnd(); });
}

// The story of the challenge's end is told once each time it comes.
void ActivityChallengeView::tellEnd()
{
	Activity now = event();
	if (!now)
		return;
	// Activity and round are both part of the key, so the next round of the same activity tells
	// its story again.
	std::string key = "Game:ActivityChallengeView:IsShowedEndPlot_activityID" + std::to_string(now.id) + "Round" +
					  std::to_string(now.getRoundCurrent()) + "-bool";
	int64_t plot = activityChallengeRead::getPlotED(chapterID_);
	if (!plot || ZadaDConfigGet(key, {.byUID = true}).toBool())
		return;
	gGameGuide->startPlot(ctrl<ActivityChallengeCtrl>(), plotRead::gender_getPlotID(plot), [key](const Value &told) {
		// Remembered only if the story was really told; otherwise a later call tries again.
		if (told)
			ZadaDConfigSet(key, true, {.byUID = true});
	});
}

void ActivityChallengeView::startChallenge(const ActivityChallengeCtrl::Section &section)
{
	// Checked at the moment of the touch, as the stage may have closed while the screen was open.
	// The chapter is that of the section passed in.
	Activity now = ctrl<ActivityChallengeCtrl>().getActivityChapterByID(section.chapterID);
	if (!now || now.getStageCurrent() != State::OPEN) {
		// The error sound is played only if the activity still exists but isn't open; the message
		// comes in both cases.
		if (now)
			soundAux->playName("sound_common_error");
		ZadaDShowMsgTip(i18nt(450010));
		return;
	}
	Value data = Value::table({{"sectionID", section.sectionID},
							   {"chapterID", section.chapterID},
							   {"chapterType", ChapterDef::ChapterType::BATTLE_ACTIVITY},
							   {"battleType", BattleTypeEnum::ACTIVITY_CHALLENGE_CHAPTER},
							   {"title", activityChallengeRead::getSectionTitle(section.sectionID)}});
	gUIMgr->show(
		"ActivityChapterTroopSelectView",
		Value::table({{"chapterData", data}, {"power", activityChallengeRead::getSectionCfg(section.sectionID)["powerSug"]}}));
}

} // namespace game
