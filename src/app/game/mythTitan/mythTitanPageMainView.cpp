/*
 * Runs the titan event's first page: the titan with his skills and countdown, the player's teams,
 * the scores, and the way into battle. What it shows is read from the titan and party controllers;
 * the page itself remembers the chosen team, the scores already drawn and which one-time steps are
 * done. Messages lead to a full show or to showTeamNews, which redraws the teams alone. An attack
 * goes from openChooser through the difficulty box to strike, which builds the battle and starts
 * it.
 */
#include "app/common/Cd/TimeText.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/helpers/richText.h"
#include "app/common/helpers/timeTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/MythTitanRead.h"
#include "app/common/read/gemRead.h"
#include "app/common/read/monsterStateRead.h"
#include "app/common/read/resourceRead.h"
#include "app/common/read/skillRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/entryAnimations.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/MythTitanDef.h"
#include "app/game/commonView/boxes/CommonMsgTip.h"
#include "app/game/commonView/controls/commonScore.h"
#include "app/game/commonView/figures/gameUnitViews.h"
#include "app/game/commonView/heads/heroHeadBox.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/HeroPartyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"
#include "app/game/mythTitan/MythTitanDifficulty.h"
#include "app/game/mythTitan/SkillTips.h"
#include "app/game/mythTitan/titanPages.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"
#include "engine/widget/Button.h"

#include <algorithm>
#include <set>

namespace game {

using MythTitanDef::ActivityStage, MythTitanDef::RankType;
using PartyType = HeroPartyCtrl::PartyType;

using titan::data;

// Where the table has no row for the grade, the sprites keep their pictures; callers hide the
// badge themselves if need be.
void showTitanGrading(const View &on, const char *border, const char *pic, int titanID, int grading)
{
	if (auto row = MythTitanRead::getBossGradingActivityCfg(titanID, grading)) {
		on.child<Sprite>(border)->setSpriteFrame(row->border, false);
		on.child<Sprite>(pic)->setSpriteFrame(row->pic, false);
	}
}

void showTitanFigure(gameUnitBaseView &figure, int titanID)
{
	auto place = MythTitanRead::getMythBossThemeOffset(titanID);
	gameUnitViewsUtils::updateAvatarPalaceView(figure, MythTitanRead::getMythBossThemeAvatar(titanID));
	// The table gives the scale in percent: 100 is the figure's natural size.
	figure.getNode()->setScale(place.scale / 100);
	figure.getNode()->setPosition(place.x, place.y);
}

mythTitanPageMainView::mythTitanPageMainView(Node &on) : TitanPage(on), figure_(gameUnitViewsUtils::createAvatarPalaceView())
{
	// The controller may remember a team from before, which is chosen again on return. It is then
	// forgotten, so the next page built without a new one starts with team 1.
	team_ = data().getBattleTeamIdx().value_or(1);
	data().resetBattleTeamIdx();
	figure_->setPlaySpeed(0);
	child("nodeFigure")->addChild(figure_->getNode());
	ZadaDChangeTextToHtml(child<Label>("labBestName"));
	for (int team = 1; team <= teamsCount(); team++) {
		Ref<Node> button = child("btnTeam" + std::to_string(team));
		// Both labels carry the same number, as showTeams shows one or the other.
		for (const char *label : {"labChosen", "labOther"})
			setLocalString(childOf<Label>(*button, label), i18nt(140077, {{"Num", team}}));
		childOf<Button>(*button, "btnClick")->setClickCallback([this, team] { chooseTeam(team); });
	}
	for (int at = 1; at <= HeroPartyCtrl::places; at++) {
		Ref<Node> place = child("place" + std::to_string(at)), head = childOf<Node>(*place, "heroInfo");
		auto button = childOf<Button>(*place, "btnSelect");
		button->setClickCallback([this] { editTeam(); });
		button->setLongPressCallback([head](Button &, TouchPhase phase) { // his page
			// An empty place has its head hidden and would have no hero to tell of. Checking for
			// began keeps the page from opening again at later phases of the same press.
			if (phase == TouchPhase::began && head->isVisible())
				head->as<heroHeadBox>()->showDetail();
		});
	}
	child<Button>("btnClear")->setClickCallback([this] { clearTeams(); });
	child<Button>("btnAttack")->setClickCallback([this] { openChooser(); });
	child<Button>("btnSkill")->setClickCallback([this] { showSkills(); });
	// When the countdown runs out, showTime reads the activity again and sets up the stage that
	// has come.
	child<Label>("labTime")->as<TimeText>()->setTimeEndCallback([this] { showTime(); });
}

int mythTitanPageMainView::teamsCount() const
{
	// The layout decides how many teams there are. Its row must hold the buttons btnTeam1,
	// btnTeam2 and so on without a gap, since the loops find them by these names.
	return int(child("rowTeams")->getChildren().size());
}

void mythTitanPageMainView::onMessageListener()
{
	// Main info alone passes true, which lets the scores roll.
	listen("MESSAGE_MYTHTITAN_MAIN_INFO", [this] { show(true); });
	for (const char *changed : {"MESSAGE_MYTHTITAN_ATTACK_TEAM", "MESSAGE_MYTHTITAN_ATTACK_TEAM_DATA"})
		listen(changed, [this] { showTeamNews(); });
	listen("MESSAGE_ACTIVITY_MYTH_BOSS_SYNC", [this] {
		showTime();
		showTeams();
	});
}

// What has nothing to do with the teams stays as it is, and scores go on rolling.
void mythTitanPageMainView::showTeamNews()
{
	// Without a titan or a grade the page hasn't been filled yet; the main info will do that in
	// full.
	if (!data().getTitanID() || !data().getGrading())
		return;
	showTeams();
	showTeam();
	child<Label>("labTeamsDamage")->setString(groupThousands(data().getTeamDamage()));
}

void mythTitanPageMainView::onRestore()
{
	// Scores that changed meanwhile are set without rolling. The new main info is asked for by the
	// main view, not here.
	show(false);
}

void mythTitanPageMainView::show(bool isInfoSync)
{
	// A hidden page neither asks nor draws, so its request and its fade-in are saved for when it
	// is seen.
	if (!node.isVisible())
		return;
	// exchange returns the old flag and sets it, so the request goes out at the first visible show
	// and not again.
	if (!std::exchange(isAsked_, true))
		data().requestMythBossGetMainInfo();
	showWhatIsKnown(isInfoSync);
	if (!std::exchange(hasAppeared_, true)) { // last, since what is added to a group later doesn't fade in with it
		// The groups follow one another, starting after 0.01, 0.11, 0.21 and 0.31 seconds.
		double delay = 0.01;
		for (const char *group : {"nodeRecord", "nodeAlliance", "nodeTeams", "nodeAttack"}) {
			UIUtil::fadeInShowNode(child(group), {.fadeInTime = 0.3, .delayTime = delay});
			delay += 0.1;
		}
	}
}

// Works in two steps, because the titan can be known before the player's standing is. The figure
// and the countdown need just his id; teams and scores wait for the grade. The grade is tested for
// being there, not for its value, so a player at grade 0 sees them as well.
void mythTitanPageMainView::showWhatIsKnown(bool isInfoSync)
{
	if (!data().getTitanID())
		return;
	showTitan();
	showTime();
	if (!data().getGrading())
		return;
	showTeams();
	showTeam();
	// The order of the two conditions matters: a show without main info stops at the first and
	// doesn't use up the one roll.
	showScores(isInfoSync && !std::exchange(hasRolled_, true));
}

// --- the titan

void mythTitanPageMainView::showTitan()
{
	int titanID = data().getTitanID();
	// Name, camp and skills are taken from the row of difficulty 1, whichever difficulty is fought
	// later.
	auto boss = MythTitanRead::getBossActivityCfg(titanID, 1);
	if (!boss)
		return;
	Value monster = monsterStateRead::getCfg(boss->groupID);
	setLocalString(child<Label>("labName"), i18nt(monsterStateRead::getName(boss->groupID)));
	child<Sprite>("iconCamp")->setSpriteFrame(gemRead::get_iconCamp(monster["faction"].toInt()), false);
	showTitanFigure(*figure_, titanID);
	// A titan may lack either kind of skill. Its row is hidden then, and the checks below keep the
	// first element of an empty list from being read.
	child("rowActive")->setVisible(!boss->skillActive.empty());
	child("rowPassive")->setVisible(!boss->skillPassive.empty());
	if (!boss->skillActive.empty())
		setLocalString(child<Label>("labActive"), i18nt(skillRead::getSkillActiveName(boss->skillActive[0])));
	if (!boss->skillPassive.empty())
		setLocalString(child<Label>("labPassive"), i18nt(skillRead::getSkillPassiveCfgByID(boss->skillPassive[0])["name"]));
}

void mythTitanPageMainView::showSkills()
{
	int titanID = data().getTitanID();
	auto boss = MythTitanRead::getBossActivityCfg(titanID, 1);
	if (!boss)
		return;
	SkillTips::Args args;
	for (int id : boss->skillActive)
		args.skillList.push_back({.id = id, .type = SkillTips::active});
	for (int id : boss->skillPassive)
		args.skillList.push_back({.id = id, .type = SkillTips::passive});
	// The descriptions reckon with the titan's own attack, not with that of the player's heroes.
	args.attack = monsterStateRead::getCfg(boss->groupID)["attack"].toWhole();
	if (auto tips = gUIMgr->showTip<SkillTips>(args))
		tips->adjustTips(*child("btnSkill"));
}

// Sets what depends on the stage: attacking and clearing are for BEGIN, and the countdown appears
// once NOTICE is past. It is run again by syncs and by the end of each countdown.
void mythTitanPageMainView::showTime()
{
	Activity now = data().getTitanActivity();
	int stage = now.stageCurrent;
	child<Button>("btnAttack")->setEnabled(stage == ActivityStage::BEGIN);
	child("btnClear")->setVisible(stage == ActivityStage::BEGIN);
	child("rowTime")->setVisible(stage > ActivityStage::NOTICE);
	if (stage <= ActivityStage::NOTICE)
		return;
	auto label = child<Label>("labTime");
	// The stage is copied into the lambda, so the wording stays that of the stage the countdown
	// was started for until showTime replaces it. The time is held at 0 from below, so that a late
	// tick shows no negative rest.
	label->as<TimeText>()->setInfo([label, stage](double seconds) {
		std::string left = ZadaDGetRemainTimeString(std::max(0.0, seconds));
		setLocalString(label, stage == ActivityStage::BEGIN    ? Value(left)
							  : stage == ActivityStage::SETTLE ? i18nt(723126, {{"time", left}})
															   : i18nt(550004, {{"Time", left}}));
	});
	label->as<TimeText>()->startTimestamp(double(now.getNextTimestamp()));
}

// --- teams

static bool hasFreeHero() // each goes with one team
{
	// Gathers the heroes of all titan parties, not just of the chosen one. One hero outside this
	// set is enough for true; a player without heroes gets false.
	std::set<int64_t> busy;
	for (auto [number, party] : ctrl<HeroPartyCtrl>().getHeroPartyByType(PartyType::TITAN).entries())
		for (const Value &place : party["heroInfos"].items())
			busy.insert(place["heroID"].toWhole());
	return std::ranges::any_of(ctrl<heroCtrl>().getStrongestHeroes(1000),
							   [&](const HeroPtr &hero) { return !busy.contains(hero->getHeroID()); });
}

void mythTitanPageMainView::showTeams()
{
	// A sync of the activity can come here before the grade is known. It counts as 0 then, and
	// teams that need more show as locked.
	int grading = data().getGrading().value_or(0);
	// Worked out once before the loop, as it goes through all parties and heroes and is the same
	// for each team.
	bool canFill = data().getTitanActivity().isOpen(ActivityStage::BEGIN) && hasFreeHero();
	for (int team = 1; team <= teamsCount(); team++) {
		// The needed grade itself is enough: a team that needs 3 is locked at 2 and open at 3.
		bool isOpen = MythTitanRead::getTeamUnlcok(data().getTitanID(), team) <= grading, isChosen = team == team_;
		Ref<Node> button = child("btnTeam" + std::to_string(team));
		childOf<Node>(*button, "imgChosen")->setVisible(isOpen && isChosen);
		childOf<Node>(*button, "labChosen")->setVisible(isOpen && isChosen);
		childOf<Node>(*button, "labOther")->setVisible(isOpen && !isChosen);
		childOf<Node>(*button, "iconLock")->setVisible(!isOpen);
		// The dot calls for action, so it needs an open and empty team, a hero to spare and a
		// stage in which he can fight.
		childOf<Node>(*button, "iconRed")
			->setVisible(isOpen && canFill && ctrl<HeroPartyCtrl>().getParty(PartyType::TITAN, team)["heroInfos"].empty());
	}
}

void mythTitanPageMainView::showTeam()
{
	Value party = HeroPartyCtrl::getBattleParty(ctrl<HeroPartyCtrl>().getParty(PartyType::TITAN, team_));
	// Sorted by posID, since the list may have gaps: a lone hero with posID 3 belongs in place3,
	// and the other places show as empty.
	std::map<int, Value> heroes;
	for (const Value &hero : party["heroInfos"].items())
		heroes[hero["posID"].toInt()] = hero;
	for (int at = 1; at <= HeroPartyCtrl::places; at++) {
		Ref<Node> place = child("place" + std::to_string(at));
		auto hero = heroes.find(at);
		bool isFree = hero == heroes.end();
		childOf<Node>(*place, "imgEmpty")->setVisible(isFree);
		childOf<Node>(*place, "heroInfo")->setVisible(!isFree);
		if (!isFree)
			childOf<Node>(*place, "heroInfo")->as<heroHeadBox>()->setHeroHead(fromRecord<Hero>(hero->second));
	}
	child<Label>("labTeamDamage")->setString(groupThousands(data().getTeamInfo(team_).damage));
}

void mythTitanPageMainView::chooseTeam(int team)
{
	int titanID = data().getTitanID(), needed = MythTitanRead::getTeamUnlcok(titanID, team);
	// An unknown titan or grade ends it here, which also makes the dereference of the grade below
	// valid.
	if (!titanID || !data().getGrading() || team == team_)
		return;
	if (needed > *data().getGrading()) {
		// The message names the grade that opens the team. If the table lacks it, the name is left
		// empty.
		auto row = MythTitanRead::getBossGradingActivityCfg(titanID, needed);
		return ZadaDShowMsgTip(i18nt(900021, {{"name", row ? i18n(row->name) : std::string()}}));
	}
	// Set before the two calls, since both read it.
	team_ = team;
	showTeams();
	showTeam();
}

void mythTitanPageMainView::editTeam()
{
	// team_ is read when this runs, which may be after the question below has been answered.
	auto open = [this] { gUIMgr->show("TitanTroopSelectView", Value::table({{"selectGroupID", team_}})); };
	// An empty team opens for editing at once; one with heroes asks first.
	if (ctrl<HeroPartyCtrl>().getParty(PartyType::TITAN, team_)["heroInfos"].empty())
		return open();
	showCommonMsgTip(*this, {.msg = i18nt(900071), .sTip = i18nt(900072), .alignment = HAlign::left, .callBack = open});
}

void mythTitanPageMainView::clearTeams()
{
	// Nothing on the page changes here. The request goes out on consent, and the page redraws when
	// a message brings the news.
	showCommonMsgTip(*this, {.msg = i18nt(900069), .sTip = i18nt(900070), .alignment = HAlign::left, .callBack = [] {
								 data().requestMythBossResetAllTeam();
							 }});
}

// --- what they have done

void mythTitanPageMainView::showRank(const char *caption, const char *value, int rankType, int rank, int count)
{
	// A rank of 0 means none: the caption changes its wording and the value is hidden.
	setLocalString(child<Label>(caption), i18nt(rank ? 900073 : 900068));
	child(value)->setVisible(rank > 0);
	if (rank)
		setLocalString(child<Label>(value), MythTitanRead::shownRank(data().getTitanID(), rankType, rank, count));
}

void mythTitanPageMainView::showScores(bool isRolling)
{
	auto &now = data();
	int grading = now.getGrading().value_or(0);
	// Hidden at grade 0, where showTitanGrading may find no row and leave old pictures in place.
	child("nodeBadge")->setVisible(grading > 0);
	showTitanGrading(*this, "imgBorder", "imgBadge", now.getTitanID(), grading);
	showRank("txtRank", "labRank", RankType::PERSONAL, now.getRank(), now.getTotalCount());
	showRank("txtARank", "labARank", RankType::ALLIANCE, now.getARank(), now.getATotalCount());
	// Both a name and some damage are needed, otherwise the label says that there is no best yet.
	bool hasBest = !now.getBestName().empty() && now.getBestDamage() > 0;
	setLocalString(child<Label>("labBestName"),
				   hasBest ? i18nt_rich_html(900074, Value::table({{"name", now.getBestName()}})) : i18nt(900054));
	child<Label>("labBestDamage")->setString(groupThousands(now.getBestDamage()));
	child<Label>("labTeamsDamage")->setString(groupThousands(now.getTeamDamage()));
	for (auto [name, damage, isShort] :
		 {std::tuple("labTotalDamage", now.getTotalDamage(), false), {"labADamage", now.getADamage(), true}}) {
		// A score already drawn with the same number is left alone, so that a refresh doesn't
		// break off its rolling. If 5000 is drawn and 5000 comes again, it is skipped; 6000 is
		// drawn. A rolling call goes ahead regardless.
		if (auto shown = scores_.find(name); !isRolling && shown != scores_.end() && shown->second == damage)
			continue;
		scores_[name] = damage;
		auto label = child<Label>(name);
		auto score = ZadaDCreateScoreLabel(label);
		score->setFormatHandle([isShort = isShort](int64_t number) {
			return isShort ? ZadaDConvertNumberWithUnit(double(number)) : ZadaDGetThousandsDivideStr(double(number));
		});
		bool rolls = isRolling && damage > 0;
		// Without rolling, start and end are the same and the time is 0, so the number stands at
		// once.
		score->runScoreAnimation(rolls ? 0 : double(damage), double(damage), rolls ? 0.7 : 0);
		// Growing takes 0.2 seconds and the pause 0.5, together the 0.7 of the rolling; the label
		// shrinks back as the number comes to rest.
		if (rolls)
			label->run(sequence({scaleTo(0.2, 1.2), delay(0.5), scaleTo(0.1, 1)}));
	}
}

// --- the attack

void mythTitanPageMainView::openChooser()
{
	if (data().getTitanActivity().stageCurrent != ActivityStage::BEGIN)
		return;
	if (ctrl<HeroPartyCtrl>().getParty(PartyType::TITAN, team_)["heroInfos"].empty())
		return ZadaDShowMsgTip(i18nt(130056));
	// The callback is given after showBox, because the chooser's onInit clears it.
	if (auto chooser = gUIMgr->showBox<MythTitanDifficulty>())
		chooser->setClickCallback(*this, [this](int difficulty) { strike(difficulty); });
}

void mythTitanPageMainView::strike(int difficulty)
{
	// Checked again, as the stage may have ended while the chooser stood open.
	if (!data().getTitanActivity().isOpen(ActivityStage::BEGIN))
		return ZadaDShowMsgTip(i18nt(550066));
	// A difficulty of 0 is taken as 1.
	auto boss = MythTitanRead::getBossActivityCfg(data().getTitanID(), difficulty ? difficulty : 1);
	if (!boss)
		return;
	Value battle = data().genBattleData_PVE_MythBoss(boss->titanActivity, team_, boss->hard);
	// Must be set before the battle is started, as it receives the outcome of that start. It
	// captures nothing, so it doesn't depend on this page still being there.
	battle.set("tabProcessFunc", ValueFunction([](const ValueList &result) -> Value {
				   if (result[0] == int(BattleDef::StartBattleErrorCode::Success))
					   gUIMgr->closeByName("MythTitanDifficulty", true); // else he may try again
				   return {};
			   }));
	gBattleMgr->StartPVEBattle(battle);
}

} // namespace game
