/*
 * Shows the group season by its stage, with the player's own team, the field skill, the time left
 * and, in the fight stage, the list of rivals. What is drawn is read anew from
 * competitionGroupCtrl, whose messages lead back to initView, showStage or updateGroupInfo.
 * initView is the gate: it does nothing while the season is unknown, puts up a notice where the
 * player can't enter, and else calls showStage and asks for the group. showStage redraws the fixed
 * parts and then runs the smaller updates. A tap on a rival travels as a message from the list
 * item to the view, which opens the match screen.
 */
#include "app/game/competition/CompetitionGroupMainView.h"

#include "app/common/button/HintButton.h"
#include "app/common/developer.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/helpers/timeTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/resourceRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/UIUtil.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/ActivityDef.h"
#include "app/constdef/CompetitionConfig.h"
#include "app/constdef/CompetitionDef.h"
#include "app/constdef/HintDef.h"
#include "app/constdef/introduceDef.h"
#include "app/game/commonView/boxes/CommonMsgTip.h"
#include "app/game/commonView/boxes/nodeTips.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/competition/CompetitionMatchInfoView.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/HeroPartyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "app/game/gameFlow/gamePlay.h"
#include "engine/draw/Sprite.h"
#include "engine/widget/Button.h"
#include "server/BattleEnum.h"
#include "server/ResourceEnum.h"

namespace game {

const Screen<CompetitionGroupMainView> competitionGroupMainViewScreen{"CompetitionGroupMainView"};

namespace {

// One lord of the group, with the way to a fight unless he has been beaten.
class GroupFightRankItem : public View {
public:
	using Record = competitionGroupCtrl::Member;
	explicit GroupFightRankItem(Node &on) : View(on)
	{
		// uid_ is read at the tap, so this one callback serves whichever member init has last put
		// into the item. The message carries no more than the uid; the view finds the member by
		// it.
		child<Button>("btnChallenge")->setClickCallback([this] { send("MESSAGE_COMPETITION_GROUP_CHALLENGE", {{"uid", uid_}}); });
	}
	void init(const Record &member, int place)
	{
		uid_ = member.uid;
		bool isSelf = ctrl<PlayerBaseCtr>().isOwn(uid_);
		UIUtil::updateHeadNode(*child("nodeHead"), member.record);
		child<Label>("labPlace")->setString(std::to_string(place));
		child<Label>("txtItemName")->setString(member.nickname);
		setLocalString(child<Label>("txtItemLevel"), i18nt(332003, {{"lv", member.playerLev}}));
		child<Sprite>("iconGender")->setSpriteFrame(CompetitionConfig::SexIcon(member.sex), false);
		child<Label>("txtItemPower")->setString(ZadaDConvertNumberWithIndentation(double(member.defensePower)));
		child<Label>("txtItemRank")->setString(groupThousands(member.score));
		// For a rival exactly one of button and flag is visible, by isWin. The player's own row
		// shows neither.
		child("btnChallenge")->setVisible(!isSelf && !member.isWin);
		child("spWinFlag")->setVisible(!isSelf && member.isWin);
	}

private:
	int64_t uid_ = 0;
};

} // namespace

CompetitionGroupMainView::CompetitionGroupMainView(Node &layout) : topBarPanel(layout)
{
	setTopBarStyle(3, i18nt(730002));
	setTopBarDetail(introduceDef::SystemIntroduceType::GROUPPK);
	setTopBarResType({ResourceIDEnum::CRYSTAL, ResourceIDEnum::PVP_COIN});
	UIUtil::createSpriteResourceTip(child("iconChallenge"), {child("txtChallengeNum")},
									{.title = i18nt(120042), .desc = i18nt(120043)});
	setLocalString(child<Label>("lblSigned"), i18nt("group_signed"));
	child<Button>("btnSignUp")->setClickCallback([] { ctrl<competitionGroupCtrl>().reqSignUpGroupPK(); });
	child<Button>("btnEditParty")->setClickCallback([this] { openTeam(false); });
	child<Button>("btnDefence")->setClickCallback([this] { openTeam(true); });
	for (const char *team : {"btnEditParty", "btnDefence"})
		HintButton::extend(child<Button>(team), gHintType::COMPETITION_GROUP_TEAM);
	child<Button>("btnRecord")->setClickCallback([] { gUIMgr->showBox("CompetitionDairyView"); });
	child<Button>("btnReward")->setClickCallback([] { gUIMgr->showBox("CompetitionRankReward"); });
	child<Button>("btnSkill")->setClickCallback([] { gUIMgr->showBox("CompetitionFieldSkillView"); });
	// Both stay hidden until showStage knows the stage, since initView may return before it gets
	// there.
	for (const char *stage : {"nodeReadyFight", "nodeStartFight"})
		child(stage)->setVisible(false);
	developer::showPanelButton(node);
	node.schedule([this](double) { updateTime(); }, 1);
}

void CompetitionGroupMainView::onMessageListener()
{
	listen("MESSAGE_ACTIVITY_GROUP_SYNC", [this](const Value &) {
		if (!isFighting()) // else when the fight is over
			initView();
	});
	listen("MESSAGE_COMPETITION_GROUP_REGISTER", [this](const Value &) { showStage(); });
	listen("MESSAGE_COMPETITION_CHALLENGE_NUM", [this](const Value &) { showStage(); });
	listen("MESSAGE_COMPETITION_GROUP_INFO", [this](const Value &) { updateGroupInfo(); });
	listen("MESSAGE_COMPETITION_GROUP_SCORE", [this](const Value &) { updateGroupInfo(); });
	listen("MESSAGE_HERO_PARTY_RESET", [this](const Value &) { showStage(); });
	// The member is looked up in the list as it stands when the message comes. If he is no longer
	// in it, the tap does nothing.
	listen("MESSAGE_COMPETITION_GROUP_CHALLENGE", [this](const Value &message) {
		for (const auto &member : ctrl<competitionGroupCtrl>().getGroupPlayerInfo())
			if (message["uid"] == member.uid)
				challenge(member);
	});
}

// Not before it stands there: the box that it may open would lie under it.
void CompetitionGroupMainView::onShow(bool)
{
	initView();
	ctrl<competitionGroupCtrl>().showSeason();
}

void CompetitionGroupMainView::onDestroy(bool cleanup, bool byExit)
{
	// The screen with all competitions listens for this and then fills its cards and asks for
	// their data again.
	send("MESSAGE_COMPETITION_UPDATE_MAIN_VIEW");
	topBarPanel::onDestroy(cleanup, byExit);
}

void CompetitionGroupMainView::initView()
{
	auto &data = ctrl<competitionGroupCtrl>();
	// Nothing is drawn without data. A later MESSAGE_ACTIVITY_GROUP_SYNC leads here again.
	if (!data.isKnown())
		return;
	if (!data.canEnter())
		return closeByCommonMsgTip();
	// notice_ is emptied before its panel closes. The close handler of the notice asks canEnter
	// once more, finds it true by now and leaves this screen open.
	if (auto notice = std::exchange(notice_, {})) // the next season has begun meanwhile
		notice->closePanel();
	showStage();
	// The listener for group info calls updateGroupInfo and not this method, which would send the
	// request again.
	if (data.getSeason().stageCurrent != gActivityGroupState::SIGNUP)
		data.reqGroupInfo(true);
}

void CompetitionGroupMainView::showStage()
{
	auto &data = ctrl<competitionGroupCtrl>();
	int stage = data.getSeason().stageCurrent;
	bool isSignUp = stage == gActivityGroupState::SIGNUP, isFight = stage == gActivityGroupState::FIGHT;
	// The two stage nodes exclude each other: the fight has its own, and every other stage,
	// sign-up as well as preparation, shares nodeReadyFight.
	child("nodeReadyFight")->setVisible(!isFight);
	child("nodeStartFight")->setVisible(isFight);
	child("btnSignUp")->setVisible(isSignUp && !data.getGroupIsRegister());
	child("lblSigned")->setVisible(isSignUp && data.getGroupIsRegister());
	for (const char *ofFights : {"nodeDefensive", "rowChallenges"})
		child(ofFights)->setVisible(!isSignUp);
	// Outside the sign-up it is 730006. During the sign-up it is 730082 for a player who has
	// registered and 730022 for one who still can.
	setLocalString(child<Label>("txtReadyTip"), i18nt(!isSignUp ? 730006 : data.getGroupIsRegister() ? 730082 : 730022));
	child<Label>("txtChallengeNum")
		->setString(std::to_string(data.getGroupChallengeNum()) + "/" + std::to_string(data.getAllChanllengeNum()));
	Value party = ctrl<HeroPartyCtrl>().getParty(HeroPartyCtrl::PartyType::GROUP);
	TeamData team = competitionCtrl::parseTeamData(CompetitionDef::TeamType::TeamSelf, party);
	// The team is the player's own, yet isOpponent is true, so that its heads belong to a team
	// that is looked at and don't open the team choice.
	child("nodeHeroShow")->as<CompetitionTeamInfoView>()->refresh(team, true);
	updateSkill();
	updateTime();
	updateGroupInfo();
}

void CompetitionGroupMainView::updateSkill()
{
	auto &data = ctrl<competitionGroupCtrl>();
	// An empty skill stands for both cases without one: the sign-up is open, or there is no
	// configuration. The three parts are then hidden, and their old icon and texts may stay as
	// they are.
	Value skill = data.getSeason().isOpen(gActivityGroupState::SIGNUP) ? Value() : data.getSkillFieldCfg();
	for (const char *part : {"nodeSkill", "btnSkill", "txtReadySkillDes"})
		child(part)->setVisible(bool(skill));
	if (!skill)
		return;
	child<Sprite>("iconSkill")->setSpriteFrame(resourceRead::getIcon(skill["showIcon"].toWhole()), false);
	setLocalString(child<Label>("txtSkill"), i18nt(skill["name"]));
	setLocalString(child<Label>("txtReadySkillDes"), i18nt(skill["showText"]));
}

void CompetitionGroupMainView::updateTime()
{
	Activity season = ctrl<competitionGroupCtrl>().getSeason();
	int64_t left = season.getNextTimestamp() - ctrl<TimeCtrl>().getServerTime();
	// Without a season, or once the stage has run out, the label keeps its last text until new
	// data brings another stage.
	if (!season || left <= 0)
		return;
	// Sign-up and preparation have texts of their own; any other stage takes 730011.
	int text = season.stageCurrent == gActivityGroupState::SIGNUP    ? 730010
			   : season.stageCurrent == gActivityGroupState::PREPARE ? 730008
																	 : 730011;
	setLocalString(child<Label>("txtTime"), i18nt(text, {{"Time", ZadaDGetRemainTimeString(double(left))}}));
}

void CompetitionGroupMainView::updateGroupInfo()
{
	auto &data = ctrl<competitionGroupCtrl>();
	child<Label>("txtCurrentRank")->setString(std::to_string(data.getMyPlace()));
	child<Label>("txtCurrentPoint")->setString(groupThousands(data.getMyGroupScore()));
	// Place and points are written in any stage, but the list of rivals is built only while the
	// fight is open, because nodeStartFight is hidden before.
	if (data.getSeason().isOpen(gActivityGroupState::FIGHT))
		child<ScrollView>("scrollViewRank")
			->as<commonAutoScrollList>()
			->updateScrollView(cellsOf<GroupFightRankItem>(child("rankItem"), data.getGroupPlayerInfo()),
							   {.appearType = commonAutoScrollList::AppearAniType::FadeAppear});
}

// Both team buttons come here and open the same screen. The one for the defence passes true, which
// goes on as blockEditTeam.
void CompetitionGroupMainView::openTeam(bool isLocked)
{
	Value chapter =
		Value::table({{"chapterID", 0}, {"chapterType", 1}, {"sectionID", 0}, {"battleType", BattleTypeEnum::GROUP_PK}});
	gUIMgr->show("TroopSelectView", Value::table({{"chapterData", chapter}, {"isGroup", true}, {"blockEditTeam", isLocked}}));
}

void CompetitionGroupMainView::challenge(const competitionGroupCtrl::Member &member)
{
	auto &data = ctrl<competitionGroupCtrl>();
	// A fight that has begun may be taken up again without a challenge left. With 0 left and a
	// fight begun against uid 7, a tap on 7 goes on, while a tap on 8 ends with the tip.
	if (data.getGroupChallengeNum() < 1 && data.getBegunFight() != member.uid) {
		ZadaDShowMsgTip(i18nt(730060));
		return;
	}
	// The clone takes the extra field, so the member's own record stays without it.
	Value info = member.record.clone();
	// The match screen reads the number beside the cup from trophyNum, so the group score is
	// handed over under that name.
	info.set("trophyNum", member.score);
	// The fight handler takes the place of the ladder's own start. It holds a copy of the uid, not
	// the reference to the member, which may be gone by the time the player taps.
	gUIMgr->show<CompetitionMatchInfoView>({.opponent = {info, member.record["defenseParty"]},
											.matchType = CompetitionConfig::competitionGroup,
											.fight = [uid = member.uid](competitionCtrl::Told told) {
												ctrl<competitionGroupCtrl>().startFight(uid, std::move(told));
											}});
}

void CompetitionGroupMainView::closeByCommonMsgTip()
{
	// Asked again when the notice closes: the season may have opened while it stood there, and
	// then the player stays.
	auto leave = [this] {
		if (ctrl<competitionGroupCtrl>().canEnter())
			return;
		closePanel(); // first: what stands over it would show it once more
		for (const char *name : {"CompetitionRankReward", "CompetitionDairyView", "CompetitionFieldSkillView", "DescriptionView",
								 "TroopSelectView", "CompetitionMatchInfoView"})
			gUIMgr->closeByName(name);
	};
	Activity season = ctrl<competitionGroupCtrl>().getSeason();
	int64_t next = season.getEndTimestamp() - ctrl<TimeCtrl>().getServerTime(); // one season follows another
	// The time to the next sign-up is told only to a player who missed a season that still runs.
	// One who has registered, or a season that is over, gets the plain text 550066.
	bool isLate = season && next > 0 && !ctrl<competitionGroupCtrl>().getGroupIsRegister();
	Value why = isLate ? i18nt("group_next_signup", {{"time", ZadaDGetRemainTimeString(double(next))}}) : i18nt(550066);
	// Kept in notice_ so that initView can take the notice away when the player may enter after
	// all.
	notice_ = showCommonMsgTip(*this,
							   {.msg = why, .tipType = CommonDef::CommonTipType::Ok, .closeHandler = leave, .showBtnMask = true});
}

} // namespace game
