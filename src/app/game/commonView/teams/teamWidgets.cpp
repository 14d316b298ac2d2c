/*
 * Shows teams in rows of numbered places, with what a tap on a place does, and has helpers for the
 * figures, names and profiles around them. The views turn a party into TeamData through
 * competitionCtrl::parseTeamData and then fill the places one by one by number. Lists of heroes
 * and troops may have gaps, so a missing number means an empty place. The constructors connect the
 * buttons once, and filling changes only what they lead to.
 */
#include "app/game/commonView/teams/teamWidgets.h"

#include "app/common/helpers/richText.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/guardRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/UIUtil.h"
#include "app/common/ui/labelDecorations.h"
#include "app/constdef/CompetitionDef.h"
#include "app/constdef/GuardDef.h"
#include "app/game/commonView/boxes/nodeTips.h"
#include "app/game/commonView/figures/gameUnitViews.h"
#include "app/game/commonView/heads/heroHeadBox.h"
#include "app/game/commonView/items/heroQualityItem.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/HeroPartyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerDressCtr.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"

namespace game {

namespace {

// Places count from 1, so the nodes are place1, place2 and so on.
Ref<Node> placeOf(const View &row, int place)
{
	return row.child("place" + std::to_string(place));
}

void showHero(const View &row, const TeamData &team, int place)
{
	auto found = team.heroObjList.find(place);
	auto head = View::childOf<Node>(*placeOf(row, place), "heroInfo")->as<heroHeadBox>();
	head->enabledDetail(false); // btnSelect is tapped, which lies over it
	// An empty place is passed on as null, so a hero who stood there before doesn't stay in the
	// head.
	head->init(found == team.heroObjList.end() ? nullptr : found->second);
}

} // namespace

CompetitionTeamInfoView::CompetitionTeamInfoView(Node &row) : View(row)
{
	for (int place = 1; place <= HeroPartyCtrl::places; place++) {
		auto button = childOf<Button>(*placeOf(*this, place), "btnSelect");
		button->passDrags();
		button->setClickCallback([this, place] { onSelect(place); });
	}
}

void CompetitionTeamInfoView::init(const int &formation, int)
{
	// onSelect needs the formation for the player's own team. refresh() alone doesn't set it, so a
	// row filled only that way keeps the former number.
	formation_ = formation;
	refresh(competitionCtrl::parseTeamData(CompetitionDef::TeamType::TeamSelf,
										   ctrl<HeroPartyCtrl>().getParty(HeroPartyCtrl::PartyType::CUSTOMIZE, formation)));
}

void CompetitionTeamInfoView::refresh(const TeamData &team, bool isOpponent)
{
	isOpponent_ = isOpponent;
	for (int place = 1; place <= HeroPartyCtrl::places; place++)
		showHero(*this, team, place);
}

void CompetitionTeamInfoView::setScroll(const Ref<ScrollView> &scroll)
{
	for (int place = 1; place <= HeroPartyCtrl::places; place++)
		childOf<Button>(*placeOf(*this, place), "btnSelect")->setCheckScroll(scroll);
}

void CompetitionTeamInfoView::setIsBlockClickHead(bool isBlocked)
{
	// The head's own detail is switched off by showHero, so without this button a tap on the place
	// leads nowhere.
	for (int place = 1; place <= HeroPartyCtrl::places; place++)
		childOf<Node>(*placeOf(*this, place), "btnSelect")->setVisible(!isBlocked);
}

void CompetitionTeamInfoView::onSelect(int place)
{
	// An opponent's hero can only be looked at; the player's own place opens the choice of a hero
	// for that place and formation.
	if (isOpponent_)
		childOf<Node>(*placeOf(*this, place), "heroInfo")->as<heroHeadBox>()->showDetail();
	else
		gUIMgr->show("TrophyTroopSelectView", Value::table({{"selectHeroPos", place}, {"selectGroupID", formation_}}));
}

CompetitionTeamNode::CompetitionTeamNode(Node &on) : View(on)
{
	for (int place = 1; place <= HeroPartyCtrl::places; place++) {
		childOf<Button>(*placeOf(*this, place), "btnSelect")->setClickCallback([place] {
			gUIMgr->show("PvpTroopSelectView", Value::table({{"selectHeroPos", place}}));
		});
		childOf<Button>(*placeOf(*this, place), "btnDetail")->setClickCallback([this, place] {
			childOf<Node>(*placeOf(*this, place), "heroInfo")->as<heroHeadBox>()->showDetail();
		});
	}
}

void CompetitionTeamNode::init(const TeamData &team)
{
	for (int place = 1; place <= HeroPartyCtrl::places; place++) {
		showHero(*this, team, place);
		// The details need a hero, so the button is missing on an empty place, while btnSelect
		// stays to fill it.
		childOf<Node>(*placeOf(*this, place), "btnDetail")->setVisible(team.heroObjList.contains(place));
		auto guard = childOf<Node>(*placeOf(*this, place), "nodeGuard");
		auto found = team.troopObjList.find(place);
		guard->setVisible(found != team.troopObjList.end());
		// Beyond this line found is read, which it mustn't be when the place has no troop.
		if (found == team.troopObjList.end())
			continue;
		Value row = GuardRead::getGuardBaseCfg(found->second.troopsID);
		// The camp is the index into both tables of pictures below, so it has to lie within them.
		int camp = row["camp"].toInt();
		childOf<Sprite>(*guard, "bgGuard")->setSpriteFrame(GuardDef::GuardHeadBgIcon[camp], false);
		childOf<Sprite>(*guard, "imgGuard")->setSpriteFrame(row["troopIcon"].toText(), false);
		childOf<Sprite>(*guard, "frameGuard")->setSpriteFrame(GuardDef::GuardHeadFrameIcon[camp], false);
		childOf<Node>(*guard, "nodeStar")->as<heroQualityItem>()->init({.rarity = row["rarity"].toInt(), .forceDoLayout = true});
		setLocalString(childOf<Label>(*guard, "labNum"), i18nt(332003, {{"lv", found->second.level}}));
	}
}

void CompetitionTeamNode::setItemsTouchEnabled(bool enable)
{
	for (int place = 1; place <= HeroPartyCtrl::places; place++)
		for (const char *button : {"btnSelect", "btnDetail"})
			childOf<Button>(*placeOf(*this, place), button)->setTouchEnabled(enable);
}

void CompetitionMatchPageItem::init(const int &formation, int)
{
	Value party = ctrl<HeroPartyCtrl>().getParty(HeroPartyCtrl::PartyType::CUSTOMIZE, formation);
	child("bgTeamInfo")
		->as<CompetitionTeamNode>()
		->init(competitionCtrl::parseTeamData(CompetitionDef::TeamType::TeamSelf, party));
}

void showLordFigure(Node &place, const Value &dress, bool isMirrored)
{
	// Without a dress the figure is made for avatar 0.
	int avatarID = dress ? PlayerDressCtr::getAvatarIDCompatible(dress["suitID"].toWhole(), dress["imageHeadID"].toWhole()) : 0;
	// The former figure goes first, so a second call replaces it instead of adding another.
	place.removeAllChildren();
	auto figure = gameUnitViewsUtils::createAvatarPlayerView(avatarID);
	figure->setViewFlip(isMirrored);
	place.addChild(figure->getNode());
}

// A player without an alliance gets text 332859 in brackets, so the line isn't left blank.
std::string allianceText(const std::string &name)
{
	return name.empty() ? "[" + i18n(332859) + "]" : name;
}

void showName(const Node &on, const char *label, const char *button, const std::string &name)
{
	auto text = View::childOf<Label>(on, label);
	auto over = View::childOf<Button>(on, button);
	auto cut = text->as<LabelOmission>();
	text->setString(name);
	// Asked after setString, so the answer is about the new name. Only a name that was cut makes
	// the button take taps, and these then show it whole.
	over->setTouchEnabled(cut->isOmission());
	// The button is held as a bare pointer, because a Ref inside its own callback would keep it
	// from being freed. The name is escaped so that signs of markup in it are shown as they are.
	over->setClickCallback([name, over = over.get()] { UIUtil::showDesListTip({escapeMarkup(name)}, *over); });
}

Value robotProfile(const Opponent &robot)
{
	// Made from a clone, so the keys set below don't get into the robot's own info.
	Value profile = robot.info.clone(), heroes = Value::list();
	// The robot's power and heroes are worked out from its team, and its login time is put under
	// the key lastLoginTime that the profile uses.
	TeamData team = competitionCtrl::parseTeamData(CompetitionDef::TeamType::TeamOpponent, robot.team);
	for (auto &[place, hero] : team.heroObjList)
		heroes.push(toRecord(*hero));
	profile.set("strongLineup", heroes);
	profile.set("combat", team.power);
	profile.set("lastLoginTime", robot.info["loginTime"]);
	return profile;
}

} // namespace game
