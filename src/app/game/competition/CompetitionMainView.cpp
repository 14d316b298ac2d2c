/*
 * Lists the competitions as cards and keeps them up to date. initView fills the list from what is
 * known and then asks for news; the messages that answer fill it again. Once a second updateTimes
 * rewrites the countdowns on the cards in use without building the list anew. On a card, type_
 * decides what init shows, what the tick changes and where a tap leads, so it has to be set before
 * anything else runs.
 */
#include "app/game/competition/CompetitionMainView.h"

#include "app/common/button/HintButton.h"
#include "app/common/developer.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/helpers/timeTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/DuelRead.h"
#include "app/common/read/competitionRead.h"
#include "app/common/read/resourceRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/ActivityDef.h"
#include "app/constdef/CompetitionConfig.h"
#include "app/constdef/CompetitionDef.h"
#include "app/constdef/HintDef.h"
#include "app/constdef/JumpDef.h"
#include "app/constdef/SystemDef.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/gameFlow/ctrl/ctrlModule/competition/DuelCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/competition/competitionGroupCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/HeroPartyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemUnlockCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "app/game/gameFlow/gamePlay.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "server/BattleEnum.h"
#include "server/ResourceEnum.h"

namespace game {

const Screen<CompetitionMainView> competitionMainViewScreen{"CompetitionMainView"};
// The same view under a second name, so that a call for either opens it.
const Screen<CompetitionMainView> entrance{"TournamentEntranceView", "CompetitionMainView"};

namespace {

using GroupStage = gActivityGroupState;

int64_t powerOfParty(int partyType)
{
	Value party = ctrl<HeroPartyCtrl>().getParty(partyType);
	// Without a party the power is 0, and parseTeamData isn't asked at all.
	return party ? competitionCtrl::parseTeamData(CompetitionDef::TeamType::TeamSelf, party).power : 0;
}

// One competition (CompetitionConfig::Kind); 0: the card that tells of more to come.
class CompetitionMainItem : public View {
public:
	using Record = int;
	explicit CompetitionMainItem(Node &on) : View(on)
	{
		child<Button>("btnCompetition")->setMovableClickDisabled(true);
		child<Button>("btnCompetition")->setClickCallback([this] { enter(); });
	}
	void init(const int &type, int)
	{
		// Set first, because the show methods and updateReaminTime read it. A card may have served
		// another competition before, so what one kind hides another has to show again.
		type_ = type;
		child("competitionInfo")->setVisible(type != 0);
		child("btnCompetition")->setVisible(type != 0);
		child("txtNoOpen")->setVisible(type == 0);
		// The picture follows from the number: type 0, the card without a competition, takes
		// scene_competition_0.
		child<Sprite>("imgPKlList")->setSpriteFrame("scene_competition_" + std::to_string(type), false);
		if (type == CompetitionConfig::competitionTrophy)
			showLadder();
		if (type == CompetitionConfig::competitionGroup)
			showGroup();
		if (type == CompetitionConfig::competitionDuel)
			showDuel();
		updateReaminTime();
	}
	// Runs at the end of init and then once a second. The group has its own rules, the ladder
	// needs a known time, and the duel and the last card have no countdown to write.
	void updateReaminTime()
	{
		// The date is written on whatever card is in use, but it is seen only on the one of type
		// 0, since init hides txtNoOpen on the others.
		if (developer::isOn("isShowTime"))
			child<Label>("txtNoOpen")->setString(developer::dateText(ctrl<TimeCtrl>().getServerTime()));
		if (type_ == CompetitionConfig::competitionGroup)
			return showGroupTime();
		auto time = ctrl<competitionCtrl>().getCompetitionTime();
		if (type_ != CompetitionConfig::competitionTrophy || !time)
			return;
		// Held at 0 once the time has passed. With dieTime 100 and a server time of 130 the
		// difference of -30 becomes 0, so no negative time is shown before the next state arrives.
		std::string left =
			ZadaDGetRemainTimeString(double(std::max<int64_t>(time->dieTime - ctrl<TimeCtrl>().getServerTime(), 0)));
		setLocalString(child<Label>("txtCountDown"),
					   i18nt(time->state == CompetitionTimeStateEnum::MATCH_CLOSE ? 490023 : 490024, {{"Time", left}}));
	}

private:
	void showLadder()
	{
		auto &data = ctrl<competitionCtrl>();
		setLocalString(child<Label>("txtRankTitle"), i18nt(490001));
		child("nodeStateTip")->setVisible(false);
		for (const char *part : {"nodeIconInfo", "bgCupData", "bgDefenData", "txtCountDown"}) // it may have served another
			child(part)->setVisible(true);
		child<Sprite>("iconCup")->setSpriteFrame(CompetitionConfig::cupIcon(type_), false);
		child<Label>("numCupData")->setString(groupThousands(data.getTrophyNum()));
		child<Sprite>("iconHead")->setSpriteFrame(competitionRead::rank_getRankIcon(data.getCurRankId()), false);
		setLocalString(child<Label>("txtName"), competitionRead::rank_getRankName(data.getCurRankId()));
		child<Label>("numDefen")
			->setString(ZadaDConvertNumberWithIndentation(double(powerOfParty(HeroPartyCtrl::PartyType::PVP))));
		HintButton::extend(child<Button>("btnCompetition"), gHintType::COMPETITION_TROPHY);
	}
	// The season by its stage, and whether the player has signed up for it.
	void showGroup()
	{
		auto &data = ctrl<competitionGroupCtrl>();
		int stage = data.getSeason().stageCurrent;
		// isFight holds only for a player who is in. To anybody else the fight stage looks like a
		// stage with nothing but a tip.
		bool isIn = data.getGroupIsRegister(), isFight = stage == GroupStage::FIGHT && isIn;
		setLocalString(child<Label>("txtRankTitle"), i18nt(730002));
		// The tip gives way only when the player fights in an unlocked system. While the system is
		// locked it stays, since it then tells how to unlock it.
		child("nodeStateTip")->setVisible(!isFight || !isGroupOpen());
		showGroupTip();
		// isFight already includes isIn, so the skill appears for a registered player in the
		// preparation and the fight, and for nobody else.
		Value skill = isIn && (isFight || stage == GroupStage::PREPARE) ? data.getSkillFieldCfg() : Value();
		constexpr double aboveTime = 154, onPaper = 54; // below the picture, where nothing else stands then
		// Set in both cases, because a card that showed the duel before has left the tip at 122.
		// With a skill it moves up to 154 to make room for name and icon.
		child("nodeStateTip")->setPositionY(skill ? aboveTime : onPaper);
		child("nodeIconInfo")->setVisible(bool(skill));
		if (skill) {
			child<Sprite>("iconHead")->setSpriteFrame(resourceRead::getIcon(skill["showIcon"].toWhole()), false);
			setLocalString(child<Label>("txtName"), i18nt(skill["name"]));
		}
		child("bgCupData")->setVisible(isFight);
		child("bgDefenData")->setVisible(isFight);
		child<Sprite>("iconCup")->setSpriteFrame(CompetitionConfig::cupIcon(type_), false);
		child<Label>("numCupData")->setString(groupThousands(data.getMyGroupScore()));
		child<Label>("numDefen")
			->setString(ZadaDConvertNumberWithIndentation(double(powerOfParty(HeroPartyCtrl::PartyType::GROUP))));
		HintButton::extend(child<Button>("btnCompetition"), gHintType::COMPETITION_GROUP);
	}
	void showGroupTip()
	{
		// The lock comes before any stage: while the system is closed its unlock text is shown,
		// whatever the season does.
		if (!isGroupOpen())
			return setLocalString(child<Label>("txtStateTip"),
								  ctrl<SystemUnlockCtrl>().getUnlockDesc(SystemDef::SystemID::GROUPPK));
		auto &data = ctrl<competitionGroupCtrl>();
		int tip = groupTip(data.getSeason().stageCurrent, data.getGroupIsRegister());
		setLocalString(child<Label>("txtStateTip"), i18nt(tip, {{"num", data.getMyPlace()}}));
	}
	static bool isGroupOpen() { return ctrl<SystemUnlockCtrl>().isUnlock(SystemDef::SystemID::GROUPPK); }
	// Chooses the tip from stage and registration. Stage 0 has its own text, the named stages are
	// settled in the switch, and what is left, the counting and whatever comes after it, is
	// settled below.
	static int groupTip(int stage, bool isIn)
	{
		switch (stage) {
		case 0: return 730017;
		case GroupStage::SIGNUP: return isIn ? 730082 : 730022;
		case GroupStage::PREPARE:
		case GroupStage::FIGHT: return isIn ? 730006 : 730019;
		}
		auto &data = ctrl<competitionGroupCtrl>();
		bool isCounting = ctrl<TimeCtrl>().getServerTime() <= data.getCalculateTimeLimit();
		// Being past the time limit isn't enough, a place must be known too. A registered player
		// with place 3 after the limit gets 730081; with place 0, or still within the limit, he
		// gets 730021. Without registration it is 730020 either way.
		return !isIn ? 730020 : isCounting || !data.getMyPlace() ? 730021 : 730081;
	}
	void showGroupTime()
	{
		Activity season = ctrl<competitionGroupCtrl>().getSeason();
		bool isCounted = season.stageCurrent == GroupStage::CALCULATE; // what follows lasts until the next season
		// While the results are counted the countdown runs to the end of the season, otherwise to
		// the next stage.
		int64_t left = (isCounted ? season.endTimestamp : season.getNextTimestamp()) - ctrl<TimeCtrl>().getServerTime();
		int text = season.stageCurrent == GroupStage::SIGNUP    ? 730010
				   : season.stageCurrent == GroupStage::PREPARE ? 730008
				   : season.stageCurrent == GroupStage::FIGHT   ? 730011
																: 730009;
		if (isCounted) // the places are known some time after it has begun
			showGroupTip();
		bool isWithoutHim = (season.stageCurrent == GroupStage::PREPARE || season.stageCurrent == GroupStage::FIGHT) &&
							!ctrl<competitionGroupCtrl>().getGroupIsRegister();
		// The countdown needs a season, time left and an unlocked system. A player who didn't
		// register sees none during preparation and fight, as those stages don't concern him.
		child("txtCountDown")->setVisible(season && left > 0 && isGroupOpen() && !isWithoutHim);
		// Written even when the label is hidden, hence the limit at 0 for a time that has passed.
		setLocalString(child<Label>("txtCountDown"),
					   i18nt(text, {{"Time", ZadaDGetRemainTimeString(double(std::max<int64_t>(left, 0)))}}));
	}
	// The rival of the day, for whom all heroes strike once.
	void showDuel()
	{
		auto &duels = ctrl<DuelCtrl>();
		int duelID = duels.getDailyDuelID();
		auto power = duels.getPower(duelID);
		setLocalString(child<Label>("txtRankTitle"), i18nt(730024));
		setLocalString(child<Label>("txtStateTip"), i18nt(power.isBeaten() ? 730026 : 730025));
		constexpr double onPicture = 122; // at its lower edge
		child("nodeStateTip")->setPositionY(onPicture);
		child("nodeStateTip")->setVisible(true);
		// It stays hidden: updateReaminTime returns for a duel before it touches the label.
		child("txtCountDown")->setVisible(false);
		child("bgCupData")->setVisible(false);
		child("nodeIconInfo")->setVisible(true);
		// Picture and name are both chosen by powerIdx, so they change together when the rival
		// reaches another step of his strength.
		child<Sprite>("iconHead")
			->setSpriteFrame(resourceRead::getAvatarHeadL(DuelRead::rival_get_duelAvatar(duelID, power.powerIdx)), false);
		setLocalString(child<Label>("txtName"), DuelRead::rival_get_duelName(duelID, power.powerIdx));
		child("bgDefenData")->setVisible(true);
		child<Label>("numDefen")->setString(groupThousands(power.leftPower) + "/" + groupThousands(power.maxPower));
		HintButton::extend(child<Button>("btnCompetition"), gHintType::DUEL_NEXT);
	}
	void startDuel()
	{
		auto &duels = ctrl<DuelCtrl>();
		// Asked again at the tap, since the card may have been filled before the rival was beaten.
		if (duels.getPower(duels.getDailyDuelID()).isBeaten())
			ZadaDShowMsgTip(i18nt(730026));
		else
			gGamePlay->startBattle_Duel(Value::table({{"duelID", duels.getDailyDuelID()}}));
	}
	void enter()
	{
		// Duel and ladder leave here first. The card of type 0 has no visible button, so whatever
		// gets past these two is the group.
		if (type_ == CompetitionConfig::competitionDuel)
			return startDuel();
		if (type_ == CompetitionConfig::competitionTrophy) {
			ctrl<SystemJumpCtrl>().JumpTo(JumpDef::JumpID::COMPETITION);
			return;
		}
		auto &data = ctrl<competitionGroupCtrl>();
		int stage = data.getSeason().stageCurrent;
		bool isRunning = stage == GroupStage::PREPARE || stage == GroupStage::FIGHT;
		// The check shows the reason itself, so nothing more is said here.
		if (!ctrl<SystemUnlockCtrl>().isUnlockAndShowTip(SystemDef::SystemID::GROUPPK))
			return;
		// In the sign-up the screen opens for everyone. In preparation and fight it opens for the
		// registered; others get tip 730019. In the remaining stages a registered player gets the
		// box CompetitionLimitView and anybody else tip 730020.
		if (stage == GroupStage::SIGNUP || (isRunning && data.getGroupIsRegister()))
			gUIMgr->show("CompetitionGroupMainView");
		else if (data.getGroupIsRegister())
			gUIMgr->showBox("CompetitionLimitView");
		else
			ZadaDShowMsgTip(i18nt(isRunning ? 730019 : 730020));
	}

	int type_ = 0;
};

} // namespace

CompetitionMainView::CompetitionMainView(Node &layout) : topBarPanel(layout)
{
	setTopBarStyle(3, i18nt(100074));
	setTopBarResType({ResourceIDEnum::GOLD, ResourceIDEnum::FOOD, ResourceIDEnum::FEAT, ResourceIDEnum::CRYSTAL});
	developer::showPanelButton(node);
	node.schedule([this](double) { updateTimes(); }, 1);
}

void CompetitionMainView::onMessageListener()
{
	listen("MESSAGE_COMPETITION_ON_GET_SHOW_INFO", [this] {
		// The message may come while another screen covers this one. The season boxes wait for a
		// visible screen, but the cards are filled in any case.
		if (node.isVisible()) {
			ctrl<competitionCtrl>().showSeason();
			ctrl<competitionGroupCtrl>().showSeason(); // its own screen stays closed until the next one
		}
		fill();
	});
	// These redraw and ask for nothing. With initView instead, the arrival of group info would
	// send the next request for it.
	for (const char *name : {"MESSAGE_COMPETITION_GROUP_INFO", "MESSAGE_COMPETITION_GROUP_REGISTER",
							 "MESSAGE_COMPETITION_GROUP_SCORE", "MESSAGE_DUEL_BATTLE_FINAL", "MESSAGE_DUEL_RESPONSE_INFO"})
		listen(name, [this](const Value &) { fill(); });
	// After these the data held here may be out of date, so the requests are sent again as well.
	for (const char *name : {"MESSAGE_COMPETITION_UPDATE_MAIN_VIEW", "MESSAGE_ACTIVITY_GROUP_SYNC"})
		listen(name, [this](const Value &) { initView(); }); // with what the group has reached
}

void CompetitionMainView::initView()
{
	// Filled before the requests, so that the cards stand there while the answers are on their
	// way.
	fill();
	ctrl<competitionCtrl>().competitionGetShowInfo();
	if (ctrl<competitionGroupCtrl>().getGroupIsRegister())
		ctrl<competitionGroupCtrl>().reqGroupInfo();
}

void CompetitionMainView::fill()
{
	// The order here is the order of the cards; 0 comes last as the one without a competition.
	std::vector<int> cards{CompetitionConfig::competitionTrophy, CompetitionConfig::competitionGroup,
						   CompetitionConfig::competitionDuel, 0};
	child<ScrollView>("scrollViewRank")
		->as<commonAutoScrollList>()
		->updateScrollView(cellsOf<CompetitionMainItem>(child("competitionItem"), cards),
						   {.appearType = commonAutoScrollList::AppearAniType::FadeAppear});
}

void CompetitionMainView::updateTimes()
{
	// The season is followed by this tick, not by the cards, so it goes on whichever of them are
	// in view.
	ctrl<competitionCtrl>().followSeason();
	// A card not in use is left out; it gets its time from init when it is filled. The cast relies
	// on the list holding nothing but CompetitionMainItem.
	for (const Ref<Node> &card : child<ScrollView>("scrollViewRank")->as<commonAutoScrollList>()->getChildrenByUse())
		card->as<CompetitionMainItem>()->updateReaminTime();
}

} // namespace game
