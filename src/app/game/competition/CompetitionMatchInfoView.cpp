/*
 * Sets the player and one opponent side by side, lets him choose a party, look for somebody else,
 * and start the fight. match_ keeps what the screen was opened with; a message with a new opponent
 * copies it, replaces the opponent and runs initMatchInfo again. A search shows through matching_
 * or isChanging_, and endSearch ends both. A fight goes from challenge through startFight to the
 * told callback, which either frees the screen again or leads to leaveForFight. isFighting_ stays
 * set on that way and holds off the buttons and the way back.
 */
#include "app/game/competition/CompetitionMatchInfoView.h"

#include "app/common/ConfigManager.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/competitionRead.h"
#include "app/common/read/mainSectionRead.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/labelDecorations.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/CompetitionConfig.h"
#include "app/constdef/CompetitionDef.h"
#include "app/game/FriendsViews/PlayerInfoView.h"
#include "app/game/commonView/boxes/CommonMsgTip.h"
#include "app/game/commonView/controls/priceButton.h"
#include "app/game/commonView/items/purchase.h"
#include "app/game/competition/CompetitionBeforeBattleView.h"
#include "app/game/gameFlow/ctrl/ctrlModule/competition/competitionGroupCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/HeroPartyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/InsufficientTipsCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/sdk/videoMgr.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Alignment.h"
#include "engine/node/Actions.h"
#include "server/ResourceEnum.h"

namespace game {

const Screen<CompetitionMatchInfoView> competitionMatchInfoViewScreen{"CompetitionMatchInfoView"};

namespace {

constexpr int nobodyThere = 330853;

void showLord(const Node &side, const std::string &name, const std::string &alliance, int level, int rank, int64_t trophies)
{
	// Both sides contain labels of the same names, so they are looked up below the given side and
	// not in the whole screen.
	View::childOf<Label>(side, "labPlayerName")->setString(name);
	View::childOf<Label>(side, "labGuild")->setString(allianceText(alliance));
	setLocalString(View::childOf<Label>(side, "labLevel"), i18nt(332003, {{"lv", level}}));
	setLocalString(View::childOf<Label>(side, "labGlobalRanking"), i18nt(490078, {{"rank", rank}}));
	View::childOf<Label>(side, "numCup")->setString("x" + groupThousands(trophies));
}

} // namespace

CompetitionMatchInfoView::CompetitionMatchInfoView(Node &layout) : topBarPanel(layout)
{
	setTopBarStyle(2, i18nt(981015));
	setTopBarResType({ResourceIDEnum::GOLD, ResourceIDEnum::FOOD, ResourceIDEnum::PVP_STA, ResourceIDEnum::TROPHY});
	for (const char *side : {"nodePlayer", "nodeOpponent"})
		for (const char *name : {"labPlayerName", "labGuild"})
			childOf<Label>(*child(side), name)->as<LabelOmission>();
	pages_ = child<PageView>("partyPageView")->as<commonPageView>();
	child<Button>("btnReplace")->setClickCallback([this] { change(); });
	child<Button>("btnChallenge")->setClickCallback([this] { challenge(); });
	child<Button>("btnTeamEdit")->setClickCallback([this] {
		// Once the fight is being started the party must stay as it is, so the way to the editor
		// is closed.
		if (!isFighting_)
			gUIMgr->show("TrophyTroopSelectView", Value::table({{"selectGroupID", pages_->getSelectPageIndex()}}));
	});
	child<Button>("btnPlayerDetail")->setClickCallback([this] {
		if (!isFighting_)
			gUIMgr->showBox<PlayerInfoView>({.uid = Value(ctrl<PlayerBaseCtr>().getPlayerID()).toWhole()});
	});
	child<Button>("btnOpponentDetail")->setClickCallback([this] { showOpponentDetail(); });
}

void CompetitionMatchInfoView::onInit(const Args &args)
{
	// The screen may still carry the state of its last use: the flags of a fight and the opacity
	// that leaveForFight has faded out. With formation_ at 0 showSelf takes the party that was
	// saved.
	isFighting_ = isBlockBtnChange_ = false;
	formation_ = 0;
	node.setOpacity(255);
	initMatchInfo(args);
}

void CompetitionMatchInfoView::onMessageListener()
{
	auto &data = ctrl<competitionCtrl>();
	listen("MESSAGE_COMPETITION_ON_GET_SHOW_INFO", [this](const Value &) { showSelf(); });
	listen("MESSAGE_COMPETITION_RETRY", [this](const Value &) { showSelf(); });
	listen("MESSAGE_HERO_PARTY_RESET", [this](const Value &) { showSelf(); });
	listen("MESSAGE_COMPETITION_ON_MATCH_OPPONENT", [this, &data](const Value &message) {
		// The search ends on any answer, also when this screen shows another kind of match and
		// leaves the opponent to others.
		endSearch();
		if (match_.matchType != CompetitionConfig::competitionTrophy)
			return;
		Args next = match_; // after a lost link it may be somebody else, too
		next.opponent = data.getCurrOpponent();
		initMatchInfo(next);
		// The change is played only if another opponent was asked for; a first or repeated answer
		// just fills the side.
		if (message["isChangeOpponent"].toBool())
			playSwitch();
	});
	listen("MESSAGE_CHAPTER_PVP_GET_SHOW_INFO", [this, &data](const Value &message) {
		endSearch();
		// Taken only by the screen for the same section. Without a section of its own, sectionID
		// 0, the screen ignores the message.
		if (!match_.sectionID || message["sectionID"] != match_.sectionID)
			return;
		Args next = match_;
		next.opponent = data.getCurrOpponent();
		initMatchInfo(next);
		playSwitch();
	});
	listen("MESSAGE_COMPETITION_MATCH_FAIL", [this](const Value &) { endSearch(); });
	listen("MESSAGE_COMPETITION_NOMATCHDATA", [this](const Value &) {
		ZadaDShowMsgTip(i18nt(nobodyThere));
		endSearch();
		closePanel();
	});
	listen("MESSAGE_COMPETITION_MATCH_RETRY", [this](const Value &message) { retry(message); });
	for (const char *name : {"MESSAGE_RESOURCE_INFO_SYNC", "MESSAGE_RESOURCE_CHANGE_SYNC", "MESSAGE_WAREHOUSE_RESOURCE_SYNC",
							 "MESSAGE_PVP_STAMTAIN_SYNC"})
		listen(name, [this](const Value &) { updateCost(); });
}

void CompetitionMatchInfoView::onShow(bool first)
{
	// The first time onInit has already filled the side.
	if (!first)
		showSelf(); // the party may have been changed
}

// --- both sides

bool CompetitionMatchInfoView::isForTrophies() const
{
	// Every kind but the group counts as a match for trophies, with rank, rewards and a price for
	// the fight.
	return match_.matchType != CompetitionConfig::competitionGroup;
}

void CompetitionMatchInfoView::initMatchInfo(const Args &args)
{
	match_ = args;
	bool isLadder = isForTrophies();
	// The name of a section comes first; without one the title is 981015 for the ladder and 730002
	// for the group.
	setTopBarTitle(i18nt(args.sectionID ? mainSectionRead::getName(args.sectionID) : isLadder ? 981015 : 730002));
	// Filling the screen also ends a search, so challenge and change don't stay blocked by one
	// that has brought its result.
	matching_.show(false);
	showChangeOpponent(false);
	// A revenge or a repeated fight is tied to its opponent, and in a group he was picked from the
	// list, so there is nobody to exchange.
	child("btnReplace")->setVisible(!args.isRevenge && !args.isRetryBattle && isLadder);
	showSelf();
	updateCost();
	for (const char *side : {"nodePlayer", "nodeOpponent"})
		childOf<Sprite>(*child(side), "iconCup")->setSpriteFrame(CompetitionConfig::cupIcon(args.matchType), false);

	const Value &info = args.opponent.info;
	Ref<Node> side = child("nodeOpponent");
	showLord(*side, info["nickname"].toText(), info["allianceName"].toText(), info["playerLev"].toInt(), info["rank"].toInt(),
			 info["trophyNum"].toWhole());
	childOf<Node>(*side, "labGlobalRanking")->setVisible(isLadder);
	showLordFigure(*childOf<Node>(*side, "imgHero"), info, false);
	TeamData team = competitionCtrl::parseTeamData(CompetitionDef::TeamType::TeamOpponent, args.opponent.team);
	childOf<Label>(*side, "numPower")->setString(ZadaDConvertNumberWithIndentation(double(team.power)));
	childOf<Node>(*side, "bgTeamInfo")->as<CompetitionTeamInfoView>()->refresh(team, true);

	auto &data = ctrl<competitionCtrl>();
	child("bgCupReward")->setVisible(isLadder);
	for (auto [label, kind] : {std::pair("numCoin", ResourceTypeEnum::GOLD),
							   {"numBread", ResourceTypeEnum::FOOD},
							   {"numTroops", ResourceTypeEnum::FEAT}})
		child<Label>(label)->setString("+" + groupThousands(data.getGrabRes(kind)));
	// Gain and loss are two labels read as one text. With 30 to win the first reads "+30/", and
	// the loss follows in the second, to which no sign is added here.
	child<Label>("numCupAdd")->setString("+" + std::to_string(data.getSuccessTrophyUpNum()) + "/");
	child<Label>("numCupReduce")->setString(std::to_string(data.getFailTrophyUpNum()));
	// The entrance plays for the first opponent on this screen. hasEntered_ is true from then on,
	// and later ones come in through playSwitch.
	if (!std::exchange(hasEntered_, true))
		playEnter();
}

void CompetitionMatchInfoView::showSelf()
{
	auto &player = ctrl<PlayerBaseCtr>();
	auto &data = ctrl<competitionCtrl>();
	Ref<Node> side = child("nodePlayer");
	bool isLadder = isForTrophies(); // in a group season both sides show its points
	showLord(*side, player.getPlayerName(), player.getAllianceName(), player.getLevel(), data.getRank(),
			 isLadder ? data.getTrophyNum() : ctrl<competitionGroupCtrl>().getMyGroupScore());
	childOf<Node>(*side, "labGlobalRanking")->setVisible(isLadder);
	// Many messages lead here, so the figure is built only while its place is still empty.
	if (childOf<Node>(*side, "imgHero")->getChildren().empty())
		showLordFigure(*childOf<Node>(*side, "imgHero"), {}, true);
	std::vector<int> formations;
	// Parties are counted from 1, which leaves 0 in formation_ free to mean that none has been
	// chosen here yet.
	for (int i = 1; i <= HeroPartyCtrl::getPartySeatNum(); i++)
		formations.push_back(i);
	// The pages are built anew at each call. Passing formation_ keeps the player on the page where
	// he was, for example on party 3 after he has edited it, and without a choice the saved one is
	// used.
	pages_->initData(cellsOf<CompetitionTeamInfoView>(child("nodePageItem"), formations),
					 {.numberView = child("nodeDots"),
					  .selectPageIndex = formation_ ? formation_ : data.getSelectedFormationIndex(),
					  .selectPageHandler = [this](int formation) { selectFormation(formation); }});
}

void CompetitionMatchInfoView::selectFormation(int formation)
{
	auto &parties = ctrl<HeroPartyCtrl>();
	Value party = parties.getParty(HeroPartyCtrl::PartyType::CUSTOMIZE, formation);
	formation_ = formation; // also an empty one: it may be filled for this fight
	// An empty party is shown but not saved as the selection. If 1 is saved and the player turns
	// to an empty 3, formation_ becomes 3 and the saved one stays 1.
	if (party)
		ctrl<competitionCtrl>().setSelectedFormationIndex(formation);
	// challenge judges by selfTeam_, so it has to follow the page that is shown.
	selfTeam_ = competitionCtrl::parseTeamData(CompetitionDef::TeamType::TeamSelf, party);
	Ref<Node> side = child("nodePlayer");
	childOf<Label>(*side, "numPower")->setString(ZadaDConvertNumberWithIndentation(double(selfTeam_.power)));
	setLocalString(childOf<Label>(*side, "labTeamName"), parties.getPartyName(HeroPartyCtrl::PartyType::CUSTOMIZE, formation));
}

void CompetitionMatchInfoView::updateCost()
{
	auto need = competitionRead::variable_competitionNeed();
	// A group fight takes no stamina, and a fight that has begun is continued without a price; the
	// button then gets an empty Cost. canPayFight goes by the same rule, so the two have to change
	// together.
	bool costs = isForTrophies() && !ctrl<competitionCtrl>().hasFightBegun();
	showPrice(*child<Button>("btnChallenge"), costs ? Cost{need.type, need.id, need.count} : Cost());
	showPrice(*child<Button>("btnReplace"), Cost::from(ctrl<competitionCtrl>().getCurLevelCfg()["rematchCost"]));
}

// A robot is nobody's account: what is known of him is all that there is.
void CompetitionMatchInfoView::showOpponentDetail()
{
	const Value &info = match_.opponent.info;
	if (isFighting_ || !info)
		return;
	if (!info["isRobot"].toBool()) {
		gUIMgr->showBox<PlayerInfoView>({.uid = info["uid"].toWhole()});
		return;
	}
	// The box is opened for a robot and filled from here by a direct call, with a profile made
	// from the opponent's own data.
	gUIMgr->showBox<PlayerInfoView>({.uid = info["uid"].toWhole(), .isRobot = true})
		->onPlayerInfo({}, robotProfile(match_.opponent));
}

// --- another opponent

void CompetitionMatchInfoView::change()
{
	Value price = ctrl<competitionCtrl>().getCurLevelCfg()["rematchCost"];
	// One search at a time, none during a fight, and none where the level sets no price for a
	// rematch.
	if (matching_.isOn() || isChanging_ || isBlockBtnChange_ || isFighting_ || !price)
		return;
	// Checked before the question below, so that nobody agrees to lose a fight and then learns
	// that he can't pay.
	if (Cost cost = Cost::from(price); getResourceOrItemNum(cost.id) < cost.count)
		return ZadaDShowInsufficientTips(cost.id, cost.count);
	if (ctrl<competitionCtrl>().hasFightBegun()) // it broke off, and would be lost
		showCommonMsgTip(*this, {.msg = i18nt(490056), .callBack = [this] { searchAnother(); }});
	else
		searchAnother();
}

void CompetitionMatchInfoView::searchAnother()
{
	showChangeOpponent(true);
	// Replace stays blocked beyond the end of the search: endSearch lifts this flag half a second
	// later than the others.
	isBlockBtnChange_ = true;
	if (match_.sectionID)
		ctrl<competitionCtrl>().outpostMatchOpponent(match_.sectionID, true);
	else
		ctrl<competitionCtrl>().competitionChangeOpponent();
}

// The server found nobody yet. After a pause of a second the same request goes out again, with the
// number of tries so far, until MatchingSign gives up and the screen closes.
void CompetitionMatchInfoView::retry(const Value &message)
{
	int times = message["matchTimes"].toInt();
	bool isChange = message["isChangeOpponent"].toBool();
	if (!isChange && !matching_.isOn())
		return; // another screen searches
	if (MatchingSign::givesUp(times)) {
		endSearch();
		closePanel();
		return;
	}
	node.after(1, [this, times, isChange] {
		// The flag from the message decides both the sign and the request, so an exchange goes on
		// as an exchange and a first search as a first search.
		isChange ? showChangeOpponent(true) : matching_.show(true);
		isChange ? ctrl<competitionCtrl>().competitionChangeOpponent(times)
				 : ctrl<competitionCtrl>().competitionMatchOpponent(times);
	});
}

void CompetitionMatchInfoView::endSearch()
{
	matching_.show(false);
	showChangeOpponent(false);
	constexpr double seen = 0.5; // the second of two quick taps doesn't mean who has just come
	node.after(seen, [this] { isBlockBtnChange_ = false; });
}

void CompetitionMatchInfoView::onRestore()
{
	// The group opponent was handed over with the arguments, so there is nothing to ask for.
	if (!isForTrophies())
		return;
	// Set only if the screen was left for a fight, which took the top bar away.
	if (std::exchange(isFighting_, false))
		recoverTopBar();
	node.setOpacity(255);
	// Until the answer arrives challenge and change return at once, so nobody fights the opponent
	// of before.
	matching_.show(true);
	auto &data = ctrl<competitionCtrl>();
	// The section comes first, then a fixed opponent by his report, and last the ladder's current
	// one. The answer comes as a message and fills the screen.
	if (match_.sectionID)
		data.outpostMatchOpponent(match_.sectionID);
	else if (match_.isRetryBattle || match_.isRevenge)
		data.competitionRemainOpponent(match_.reportID, match_.isRevenge);
	else
		data.competitionGetOpponentInfo();
}

Ref<Node> CompetitionMatchInfoView::gameGuide_getTarget(const std::string &item)
{
	if (item != "fight")
		return topBarPanel::gameGuide_getTarget(item);
	auto need = competitionRead::variable_competitionNeed();
	// Without enough for the fight the guide gets no target and so doesn't point at a button that
	// would only show a shortage.
	return getResourceOrItemNum(need.id) >= need.count ? child("btnChallenge") : Ref<Node>();
}

// --- the fight

bool canPayFight()
{
	auto &shortage = ctrl<InsufficientTipsCtrl>();
	constexpr int spirit = InsufficientTipsCtrl::TIPS_ID::PVP_STA;
	// A fight that has begun is asked about first, so it can be continued with no stamina left.
	if (ctrl<competitionCtrl>().hasFightBegun() || shortage.checkCount(spirit, competitionRead::variable_competitionNeed().count))
		return true;
	shortage.showInsufficientTips(spirit);
	return false;
}

void CompetitionMatchInfoView::challenge()
{
	// The checks run from state to price to team, and the first that fails ends the tap. The
	// question about a team with gaps comes last, when nothing else stands in the way.
	if (matching_.isOn() || isChanging_ || isFighting_)
		return;
	if (isForTrophies() && !canPayFight())
		return;
	if (selfTeam_.heroObjList.empty()) {
		ZadaDShowMsgTip(i18nt(490054));
		return;
	}
	// A full team starts at once. If places is 5, a team of 5 goes straight on and one of 3 is
	// asked about first.
	if (selfTeam_.heroObjList.size() >= HeroPartyCtrl::places)
		return startFight();
	// Confirming starts with the gaps; cancelling opens the editor on the party that is shown.
	showCommonMsgTip(
		*this,
		{.msg = i18nt(490052),
		 .title = i18nt(140081),
		 .okTxt = i18nt(490053),
		 .cancelTxt = i18nt(480011),
		 .callBack = [this] { startFight(); },
		 .cancelHandler =
			 [this] { gUIMgr->show("TrophyTroopSelectView", Value::table({{"selectGroupID", pages_->getSelectPageIndex()}})); }});
}

void CompetitionMatchInfoView::startFight(bool isSure)
{
	int64_t begun = match_.matchType == CompetitionConfig::competitionGroup ? ctrl<competitionGroupCtrl>().getBegunFight() : 0;
	// With a fight begun against uid 7, choosing 9 asks first, and the answer comes back with
	// isSure true and passes. Choosing 7 again, or a begun value of 0, goes on without a question.
	if (!isSure && begun && match_.opponent.info["uid"] != begun) { // that one broke off, and would be lost
		showCommonMsgTip(*this, {.msg = i18nt(490056), .callBack = [this] { startFight(true); }});
		return;
	}
	// From here a second call returns at once, until told reports a refusal or the screen is left.
	if (std::exchange(isFighting_, true))
		return;
	// The answer may come after the screen has gone, so the callback holds a ViewRef and returns
	// an empty Tab then. On a refusal isFighting_ becomes false and the buttons work again. If the
	// fight has begun, the Tab lasts until both lords have faced each other.
	auto told = [view = ViewRef<CompetitionMatchInfoView>(this)](bool hasBegun) {
		if (!view)
			return Tab();
		view->matching_.show(false);
		view->isFighting_ = hasBegun;
		return hasBegun ? view->leaveForFight() : Tab();
	};
	// A handler given with the arguments replaces the ladder's start; the group passes one. Both
	// receive the same callback.
	match_.fight ? match_.fight(told) : ctrl<competitionCtrl>().startFight(told, match_.isRevenge);
}

Tab CompetitionMatchInfoView::leaveForFight()
{
	constexpr double fade = 0.3;
	node.setCascadeOpacityEnabledEx(true); // the teams' heads too, which came later
	node.run(fadeOut(fade));
	UIMgrAux::showTopView(false, true);
	// Shown now, while this screen fades; the flow below merely waits for it to end.
	Tab versus = CompetitionBeforeBattleView::tabAgainst(match_.opponent.info);
	return flow([view = ViewRef<CompetitionMatchInfoView>(this), versus](Context &c) -> Flow<> {
		co_await c.call("faceOff", versus);
		// The screen may have been closed during the wait, hence the ViewRef in place of this.
		if (view)
			view->closePanel();
	});
}

void CompetitionMatchInfoView::onNavigateBack()
{
	// Leaving while the start is under way would take the screen from the callback that still has
	// to move on to the fight.
	if (!isFighting_)
		closePanel();
}

// --- how it looks

void CompetitionMatchInfoView::showChangeOpponent(bool isOn)
{
	auto side = child("nodeOpponentColor");
	auto loading = child("nodeLoading");
	// Asking for it again while it is on changes nothing, so the fading in doesn't start over.
	// Turning it off runs in any case and does no harm when it was off.
	if (isOn && !isChanging_) {
		side->setCascadeColorEnabledEx(true);
		side->setColor({179, 179, 179});
		loading->setVisible(true);
		loading->setOpacity(0);
		// The wheel waits 0.3 seconds before it fades in, so a quick answer comes before anything
		// of it is seen.
		loading->run(sequence({delay(0.3), fadeIn(0.3)}));
		childOf<Node>(*loading, "iconLoading")->run(forever(rotateBy(1, 360)));
	} else if (!isOn) {
		side->setColor({255, 255, 255});
		loading->stopAllActions();
		childOf<Node>(*loading, "iconLoading")->stopAllActions();
		loading->setVisible(false);
	}
	isChanging_ = isOn;
}

// It appears on the way to its place, also when it still slides there.
static void slideIn(const Ref<Node> &part, double from, double wait = 0)
{
	constexpr double seconds = 0.3;
	// Stopped and aligned before home is read. A part on its way from 500 to 200 might stand at
	// 350, and without the alignment 350 would become its new home.
	part->stopAllActions();
	part->as<Aligned>()->align();
	Point home = part->getPosition();
	part->setPosition(home.x + from, home.y);
	part->setCascadeOpacityEnabledEx(true);
	part->setOpacity(0);
	part->run(sequence({delay(wait), together({moveTo(seconds, home), fadeIn(seconds)})}));
}

// Both sides slide in, and swords clash between them.
void CompetitionMatchInfoView::playEnter()
{
	// The rewards have no distance to cover: with 0 they fade in at their place.
	for (auto [name, from] : {std::pair("nodePlayer", -300.0), {"nodeOpponent", 300.0}, {"bgCupReward", 0.0}})
		slideIn(child(name), from);
	// The light loops for as long as the screen stands, while the clash added after it plays once
	// and removes itself.
	auto light = videoMgr->newVideo(*this, {.name = {"vfx_competition_pk02"}, .isLoop = true});
	light->setCascadeOpacityEnabledEx(true);
	light->setOpacity(0);
	light->run(fadeIn(1));
	child("nodeVSLight")->addChild(light);
	child("nodeVSVideo")->addChild(videoMgr->newVideo(*this, {.name = {"vfx_competition_pk01"}, .isAutoRemove = true}));
	Ref<Node> versus = child("iconVS");
	versus->setScale(5);
	versus->setOpacity(0);
	// The sign shrinks from five times its size to its own within 0.3 seconds, stands for 0.4 and
	// fades, so after about a second the middle is free again.
	versus->run(sequence({delay(0.03), together({scaleTo(0.3, 1), fadeIn(0.3)}), delay(0.4), fadeOut(0.3)}));
}

void CompetitionMatchInfoView::playSwitch()
{
	// On a quick second change the video of the first may still be playing; it goes before the new
	// one is added.
	child("nodeSwitchVideo")->removeAllChildren();
	child("nodeSwitchVideo")
		->addChild(videoMgr->newVideo(*this, {.name = {"vfx_competition_pk03"}, .isAutoRemove = true, .isAdditive = true}));
	constexpr double wait = 0.03;
	// Only the opponent and the rewards come in again; the player's side stays where it is, as
	// nothing on it has changed hands.
	slideIn(child("nodeOpponent"), 300, wait);
	slideIn(child("bgCupReward"), 0, wait);
}

} // namespace game
