/*
 * Fills the tips panel that tells about one unit of the battle: name, health, attack, defense,
 * skills, buffs and followers. openFor picks the screen for a hero or an enemy; both are filled by
 * the same onInit, which branches on the kind of unit where the layouts differ. The rows go into
 * three lists, and once these are full the empty ones are hidden and fit brings the box onto the
 * screen. The panel is a snapshot: nothing here refreshes it while it is open.
 */
#include "app/game/battleView/units/BattleUnitTips.h"

#include "app/common/ConfigManager.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/gemRead.h"
#include "app/common/read/heroGrowthRead.h"
#include "app/common/read/heroRead.h"
#include "app/common/read/monsterStateRead.h"
#include "app/common/read/resourceRead.h"
#include "app/common/read/skillRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/constdef/heroDef.h"
#include "app/game/battleView/units/BattleChar.h"
#include "app/game/commonView/items/heroQualityItem.h"
#include "app/game/gameFlow/GameGuide.h"
#include "app/game/gameFlow/gamePlay/battle/GameBattle.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"
#include "battle/BattleUnitUtils.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Container.h"
#include "engine/layout/Layouts.h"
#include "engine/text/Label.h"

namespace game {

using BattleDef::UnitDataType;

// closeAll closes the panels by these same names, so a change here has to be made there too.
const Screen<BattleHeroTips> heroTips{"BattleHeroTips"};
const Screen<BattleEnemyTips> enemyTips{"BattleEnemyTips"};

constexpr Color better{0, 102, 38}, worse{143, 26, 26};

void BattleUnitTips::closeAll()
{
	for (const char *name : {"BattleEnemyTips", "BattleHeroTips"})
		gUIMgr->closeByName(name);
}

void BattleUnitTips::openFor(BattleChar &unit, const std::string &cd)
{
	// Comes before the check for the guide, so an open panel goes away even where a new one isn't
	// allowed.
	closeAll();
	if (gGameGuide->hasGuide() && gGameGuide->isLocalBattleSection(gBattleMgr->getSectionID()))
		return;
	if (unit.data.unitDataType == UnitDataType::Hero)
		gUIMgr->show<BattleHeroTips>({ViewRef<BattleChar>(&unit), cd});
	else
		gUIMgr->show<BattleEnemyTips>({ViewRef<BattleChar>(&unit), cd});
}

BattleUnitTips::BattleUnitTips(Node &layout) : basePanel(layout)
{
	// The battle stays in sight behind the panel, unblurred, and touches pass on to it.
	setIsHidePrePanel(false);
	setBlurBGEnable(false);
	setSwallowTouches(false);
}

void BattleUnitTips::onExitPanel()
{
	// The member is emptied before the call, so the callback runs once at most, even if it leads
	// to another exit.
	if (auto hidden = std::exchange(hideHandel_, {}))
		hidden();
}

void BattleUnitTips::onInit(const Args &args)
{
	// Kept before the target is checked, so whoever asked for the panel hears of its closing even
	// if the unit is gone.
	hideHandel_ = args.hideHandel;
	if (!args.target)
		return;
	const BattleChar &unit = *args.target;
	bool isHero = unit.data.unitDataType == UnitDataType::Hero;
	Value name = isHero ? heroRead::getHeroName(unit.heroID) : monsterStateRead::getName(unit.heroID);
	// A reincarnated unit keeps its usual name when the new form has none. The title has no such
	// fallback and is then left empty.
	if (Value reborn = skillRead::getSkillReincarnationName(unit.reincarnationID))
		name = reborn;
	setLocalString(child<Label>("txtName"), i18nt(name));
	if (isHero) {
		Value title = unit.reincarnationID ? skillRead::getSkillReincarnationTitle(unit.reincarnationID)
										   : heroRead::getHeroTitle(unit.heroID);
		setLocalString(child<Label>("labHeroTitle"), title ? i18nt(title) : Value(""));
	}
	child<Sprite>("iconHead")->setSpriteFrame(resourceRead::getAvatarHeadL(unit.avatarID), false);
	child<Sprite>("bgHead")->setSpriteFrame("bg_herohead_" + gemRead::getElementWord(unit.factionType), false);
	child<Sprite>("iconFaction")->setSpriteFrame(gemRead::get_iconCamp(unit.factionType), false);
	child("txtLevel")->setVisible(isHero);
	setLocalString(child<Label>("txtLevel"), i18nt(100693, {{"lv", unit.data.hero["level"].toInt(1)}}));
	if (isHero)
		showHero(unit);
	child("nodeRound")->setVisible(!isHero && !args.cd.empty()); // a hero's stars stand there
	child<Label>("txtRound")->setString(args.cd);
	if (args.cd == "1" || args.cd == "S") // about to strike, or to cast
		child<Label>("txtRound")->setTextColor({255, 90, 60});

	// Health below zero is told as 0. With 1200 of 1000 the number gets a plus and the better
	// colour, with 800 the worse one, and at exactly 1000 the colour of the layout stays.
	int64_t now = std::max<int64_t>(0, unit.getAttr_healthCurrent()), most = unit.getAttr_healthMax();
	child("nodeHp")->setVisible(!unit.isNoDead);
	auto number = [&](int64_t value) {
		return isHero ? ZadaDGetThousandsDivideStr(double(value)) : ZadaDConvertNumberWithIndentation(double(value));
	};
	child<Label>("txtHp")->setString((now > most ? "+" : "") + number(now));
	if (now != most)
		child<Label>("txtHp")->setTextColor(now < most ? worse : better);
	child<Label>("txtHpMax")->setString("/" + number(most));
	// The last argument is the value now, with all that has changed it; showAttribute looks up the
	// one from the start itself.
	showAttribute("txtAttack", unit, "attack", unit.getAttr_attack());
	showAttribute("txtDefense", unit, "defense", unit.getAttr_defense());

	showSkills(unit);
	for (const Value &buff : unit.buffGroup->getBuffDataList().items()) {
		// A buff whose lifeCurrent is 0 or less gets no note about its remaining life.
		int id = buff["buffID"].toInt(), life = buff["lifeCurrent"].toInt();
		const Value &strength = buff["templateInfo"];
		addRow("layoutBuff", skillRead::getSkillBuffIconRes(id), i18nt(skillRead::getSkillBuffName(id)),
			   skillRead::getSkillBuffShowDesc(id, strength["attack"].toWhole(), strength["shield"].toWhole()),
			   life > 0 ? i18n(991113, Value::table({{"num", life}})) : "");
	}
	Value followers = unit.followerQueue->getFollowerList();
	for (const Value &follower : followers.items()) {
		Ref<Node> shown = loadLayout("battleTipFollower");
		child("layoutFollowers")->addChild(shown);
		// Here the followers show their health in numbers, which the row beside the unit leaves
		// out.
		shown->find("BattleFollowerNode")->as<BattleFollowerNode>()->init(follower, true);
	}
	child("layoutFollowers")->setVisible(followers.size() > 0);
	// The title below reads whether this list is visible, so this has to be settled first.
	child("layoutBuff")->setVisible(!child("layoutBuff")->getChildren().empty());
	child("labStatusTitle")->setVisible(child("layoutBuff")->isVisible() || followers.size() > 0);
	child("layoutSkill")->setVisible(!child("layoutSkill")->getChildren().empty());
	// Last, since the height of the box depends on which rows and lists are left.
	fit();
}

// Who has very much lying on him is told of in smaller print.
void BattleUnitTips::fit()
{
	constexpr double margin = 20;
	Ref<Node> box = child("nodeMain");
	// The rows have only just been added, and without this the box would still report its former
	// height.
	forceDoLayout(*box);
	double room = node.getContentSize().height - 2 * margin, height = box->getContentSize().height,
		   middle = node.getContentSize().height / 2;
	// Shrinks but never enlarges: on a panel 1000 high there is room for 960, so a box of 1200 is
	// drawn at 0.8. The 1.0 below the line keeps an empty box from dividing by zero.
	box->setScale(std::min(1.0, room / std::max(1.0, height)));
	double half = height * box->getScale() / 2;
	// A box 400 high may stand with its middle between 220 and 780. One that fills the room has a
	// single place left, the middle; taking that into both limits keeps the lower from passing the
	// upper, which std::clamp doesn't allow.
	box->setPositionY(std::clamp(box->getPositionY(), std::min(middle, margin + half),
								 std::max(middle, node.getContentSize().height - margin - half)));
}

// As it came into the battle, and what has changed since.
void BattleUnitTips::showAttribute(const char *label, const BattleChar &unit, const char *attribute, int64_t now)
{
	// The main number stays the one from the start: 500 that has grown to 620 reads 500, with +120
	// beside it. Without a change the difference is hidden.
	int64_t before = unit.getOriginalAttr(attribute), change = now - before;
	child<Label>(label)->setString(groupThousands(before));
	auto difference = child<Label>(std::string(label) + "Diff");
	difference->setVisible(change != 0);
	difference->setString((change > 0 ? "+" : "") + groupThousands(change));
	difference->setTextColor(change > 0 ? better : worse);
}

// How rare and how fine it is, and after how many gems of its element it casts.
void BattleUnitTips::showHero(const BattleChar &unit)
{
	child("nodeStar")->as<heroQualityItem>()->init({.heroID = unit.heroID, .forceDoLayout = true});
	child<Sprite>("bgHeroQuality")->setSpriteFrame("frame_herohead_" + std::to_string(std::max(1, unit.quality)), false);
	auto host = GameBattle::current();
	// Without a running battle the count is 0, and the line about casting is hidden.
	int gems = host ? host->getGemsUntilCast(unit.getProperty("manaSpeed")) : 0;
	child("nodeCast")->setVisible(gems > 0);
	setLocalString(child<Label>("labCastRate"), i18nt("cast_rate", {{"num", gems}}));
}

// What it casts, then what it always has. Plain blows aren't told.
void BattleUnitTips::showSkills(const BattleChar &unit)
{
	bool isHero = unit.data.unitDataType == UnitDataType::Hero;
	Value hero; // as it was sent here
	// Searched in the team of the unit's own side and wave; if several share the ID, the last one
	// counts. If none is found, hero stays empty: the skill level falls back to 1, and talent and
	// family number to 0.
	for (const Value &sent : gBattleMgr->bdb_getGameBattleTeamOfWave(unit.data.battleSide, unit.data.waveRound).items())
		if (sent["hero"]["heroID"] == unit.heroID)
			hero = sent["hero"];
	// The attack from the start, not the current one, so the numbers in the descriptions don't
	// move with the buffs.
	int64_t attack = unit.getOriginalAttr("attack");
	int skillLevel = hero["skillLevel"].toInt(1);
	int64_t cast = skillRead::getCastAttack(attack, skillLevel);
	auto named = [isHero](const Value &name, bool isCast) { // of an enemy it says too whether it is cast or always there
		return isHero ? i18nt(name) : i18nt(isCast ? 130053 : 550059, {{"skill", i18nt(name)}});
	};
	for (const Value &group : unit.data.hero["skillGroups"].items())
		if (int id = group["skillGroupID"].toInt(); skillRead::getSkillActiveDesc(id)) {
			Value level = Value::table({{"num1", skillLevel}, {"num2", heroRead::getMaxSkillLv(unit.heroID)}});
			Ref<Node> row =
				addRow("layoutSkill", skillRead::getSKillActiveIcon(id), named(skillRead::getSkillActiveName(id), true),
					   skillRead::getSkillActiveShowDesc(id, cast), isHero ? i18n("skill_level", level) : "");
			childOf<Label>(*row, "txtTitle")->setTextColor(gemRead::getColorTips(unit.factionType));
			childOf<Sprite>(*row, "imgLink")->setVisible(skillRead::getSkillActiveCfgWithID(id)["resonance"] == 1);
			childOf<Sprite>(*row, "imgLink")->setSpriteFrame(gHeroDef::ResonanceIcons[unit.factionType], false);
			// What the skill lays on its targets follows right below it. The shield is worked out
			// from the attack of the cast, the rest from the plain attack.
			for (int buff : skillRead::getSkillLaidBuffs(id))
				addRow("layoutSkill", skillRead::getSkillBuffIconRes(buff), i18nt(skillRead::getSkillBuffName(buff)),
					   skillRead::getSkillBuffShowDesc(buff, attack, skillRead::getSkillBuffShield(buff, cast)));
		}
	Value familyID = heroRead::getTemplateCfg(unit.heroID)["familyID"], family = i18nt("hero_family_" + familyID.toText());
	int members = 0;
	// Each comparison adds 1 or 0, which gives the size of the family in the whole table, not in
	// the team. The bonus texts use it as their maximum.
	for (const Value::Entry &other : gConfig->getServerTable("hero_template").entries())
		members += other.value["familyID"] == familyID;
	// A bonus without a share gets no row. The share is divided as a whole number, so 1500 reads
	// 15 and 1550 reads 15 too.
	auto addBonus = [&](const char *icon, const char *title, int number, int share) {
		if (share > 0)
			addRow("layoutSkill", icon, i18nt(title, {{"num", number}, {"max", members}, {"name", family}}),
				   i18nt("skill_bonus", {{"share", share / 100}}));
	};
	addBonus("icon_buff_star", "skill_talent", hero["talentLv"].toInt(),
			 battle::BattleUnitUtils::talentShare(hero["talentLv"].toInt()));
	// Leaving here skips the passive skills below as well as the family bonus.
	if (unit.reincarnationID) // another form has no family
		return;
	addBonus("icon_buff_heart", "skill_family", hero["familyNum"].toInt(),
			 battle::BattleUnitUtils::familyShare(hero["familyNum"].toInt()));
	Value row = isHero ? heroRead::getTemplateCfg(unit.heroID) : monsterStateRead::getCfg(unit.heroID);
	// The unit's row names its passive skills and each of these names its buffs. A buff without a
	// description is passed over.
	for (const Value &passive : row["skillPassive"].items())
		for (const Value &buff : skillRead::getSkillPassiveBuffs(passive.toInt()).items())
			if (int id = buff.toInt(); skillRead::getSkillBuffDesc(id)) {
				Ref<Node> shown =
					addRow("layoutSkill", skillRead::getSkillBuffIconRes(id), named(skillRead::getSkillBuffName(id), false),
						   skillRead::getSkillBuffShowDesc(id, attack));
				// An enemy's passive titles take the colour of its element, as cast skills do for
				// both sides; a hero's keep that of the layout.
				if (!isHero)
					childOf<Label>(*shown, "txtTitle")->setTextColor(gemRead::getColorTips(unit.factionType));
			}
}

// As high as its text.
Ref<Node> BattleUnitTips::addRow(const char *rows, const std::string &icon, const Value &title, const Value &desc,
								 const std::string &note)
{
	Ref<Node> row = loadLayout("battleTipRow");
	child(rows)->addChild(row);
	childOf<Sprite>(*row, "iconEffect")->setSpriteFrame(icon, false);
	setLocalString(childOf<Label>(*row, "txtTitle"), title);
	childOf<Label>(*row, "txtNote")->setString(note);
	auto text = childOf<Label>(*row, "txtEffectDesc");
	setLocalString(text, desc);
	// The text has to be set before it is measured: one 80 high makes a row of 120, and one 10
	// high still gets the least height, 58.
	row->setContentSize(row->getContentSize().width, std::max(58.0, text->getContentSize().height + 40));
	return row;
}

} // namespace game
