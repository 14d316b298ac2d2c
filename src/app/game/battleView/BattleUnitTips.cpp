/*
 * Tells about a unit in a panel over the battle: who it is, its health and attributes, its skills,
 * buffs and followers. openFor closes the panel that is open and shows the one for a hero or for
 * any other unit. onInit then reads the unit as it is at that moment; nothing here follows what
 * happens to it later. Rows are loaded into containers from layouts, and a container that got none
 * is hidden.
 */
#include "app/game/battleView/BattleUnitTips.h"

#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/gemRead.h"
#include "app/common/read/heroRead.h"
#include "app/common/read/monsterStateRead.h"
#include "app/common/read/resourceRead.h"
#include "app/common/read/skillRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/battleView/BattleChar.h"
#include "app/game/gameFlow/GameGuide.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Layouts.h"
#include "engine/text/Label.h"

namespace game {

using BattleDef::UnitDataType;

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
	// Closed before the guide is asked about, so that an open panel goes away even where no new
	// one may come.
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
	setIsHidePrePanel(false);
	setBlurBGEnable(false);
	// Touches also go on to what lies beneath; swallowed here, they would not reach the battle.
	setSwallowTouches(false);
}

void BattleUnitTips::onInit(const Args &args)
{
	// Without a unit the panel stays as its layout has it.
	if (!args.target)
		return;
	const BattleChar &unit = *args.target;
	bool isHero = unit.data.unitDataType == UnitDataType::Hero;
	Value name = isHero ? heroRead::getHeroName(unit.heroID) : monsterStateRead::getName(unit.heroID);
	// A unit with a reincarnationID is named after that, not after its hero or monster row;
	// showSkills likewise passes over the passives of that row.
	if (unit.reincarnationID)
		name = skillRead::getSkillReincarnationName(unit.reincarnationID);
	// A name is either a number, the ID of a text to look up, or the text itself.
	setLocalString(child<Label>("txtName"), name.isNumber() ? i18nt(name) : name);
	child<Sprite>("iconHead")->setSpriteFrame(resourceRead::getAvatarHeadL(unit.avatarID), false);
	child<Sprite>("bgHead")->setSpriteFrame("bg_herohead_" + gemRead::getElementWord(unit.factionType), false);
	child<Sprite>("iconFaction")->setSpriteFrame(gemRead::get_iconCamp(unit.factionType), false);
	child("txtLevel")->setVisible(isHero);
	setLocalString(child<Label>("txtLevel"), i18nt(100693, {{"lv", unit.data.hero["level"].toInt(1)}}));
	child("nodeRound")->setVisible(!args.cd.empty());
	child<Label>("txtRound")->setString(args.cd);

	// Health below 0 shows as 0. It may also exceed the maximum: 1200 of 1000 gets the better
	// colour, 800 the worse one, and full health keeps the colour of the layout.
	int64_t now = std::max<int64_t>(0, unit.getAttr_healthCurrent()), most = unit.getAttr_healthMax();
	child("nodeHp")->setVisible(!unit.isNoDead);
	child<Label>("txtHp")->setString(ZadaDConvertNumberWithIndentation(static_cast<double>(now)));
	if (now != most)
		child<Label>("txtHp")->setTextColor(now < most ? worse : better);
	child<Label>("txtHpMax")->setString("/" + ZadaDConvertNumberWithIndentation(static_cast<double>(most)));
	showAttribute("txtAttack", unit, "attack", unit.getAttr_attack());
	showAttribute("txtDefense", unit, "defense", unit.getAttr_defense());

	showSkills(unit);
	for (const Value &buff : unit.buffGroup->getBuffDataList().items()) {
		int id = buff["buffID"].toInt(), life = buff["lifeCurrent"].toInt();
		// Only a buff with life left gets a note with that number; at 0 or less the note stays
		// empty.
		addRow("layoutBuff", skillRead::getSkillBuffIconRes(id), skillRead::getSkillBuffName(id), skillRead::getSkillBuffDesc(id),
			   life > 0 ? i18n(991113, Value::table({{"num", life}})) : "");
	}
	Value followers = unit.followerQueue->getFollowerList();
	for (const Value &follower : followers.items()) {
		Ref<Node> shown = loadLayout("battleTipFollower");
		child("layoutFollowers")->addChild(shown);
		shown->find("BattleFollowerNode")->as<BattleFollowerNode>()->init(follower, true);
	}
	child("layoutFollowers")->setVisible(followers.size() > 0);
	// Judged by the rows that are there, as showSkills may find skills and still add none of them.
	child("layoutBuff")->setVisible(!child("layoutBuff")->getChildren().empty());
	child("layoutSkill")->setVisible(!child("layoutSkill")->getChildren().empty());
}

// As it came into the battle, and what has changed since.
void BattleUnitTips::showAttribute(const char *label, const BattleChar &unit, const char *attribute, int64_t now)
{
	// An attack of 500 that is now 620 shows 500 and a better-coloured +120. At 450 it shows -50,
	// where to_string brings the sign. With no change the difference is hidden.
	int64_t before = unit.getOriginalAttr(attribute), change = now - before;
	child<Label>(label)->setString(std::to_string(before));
	auto difference = child<Label>(std::string(label) + "Diff");
	difference->setVisible(change != 0);
	difference->setString((change > 0 ? "+" : "") + std::to_string(change));
	difference->setTextColor(change > 0 ? better : worse);
}

// What it casts, then what it always has. Plain blows aren't told.
void BattleUnitTips::showSkills(const BattleChar &unit)
{
	// The description decides: a group whose active skill has none gets no row.
	for (const Value &group : unit.data.hero["skillGroups"].items())
		if (int id = group["skillGroupID"].toInt(); skillRead::getSkillActiveDesc(id))
			addRow("layoutSkill", skillRead::getSKillActiveIcon(id), skillRead::getSkillActiveName(id), skillRead::getSkillActiveDesc(id));
	if (unit.reincarnationID)
		return;
	bool isHero = unit.data.unitDataType == UnitDataType::Hero;
	Value row = isHero ? heroRead::getTemplateCfg(unit.heroID) : monsterStateRead::getCfg(unit.heroID);
	// A passive stands for a list of buffs, and each of them with a description gets its own row.
	// A buff that comes with two passives is listed twice.
	for (const Value &passive : row["skillPassive"].items())
		for (const Value &buff : skillRead::getSkillPassiveBuffs(passive.toInt()).items())
			if (int id = buff.toInt(); skillRead::getSkillBuffDesc(id))
				addRow("layoutSkill", skillRead::getSkillBuffIconRes(id), skillRead::getSkillBuffName(id), skillRead::getSkillBuffDesc(id));
}

// As high as its text.
void BattleUnitTips::addRow(const char *rows, const std::string &icon, const Value &title, const Value &desc, const std::string &note)
{
	Ref<Node> row = loadLayout("battleTipRow");
	child(rows)->addChild(row);
	childOf<Sprite>(*row, "iconEffect")->setSpriteFrame(icon, false);
	setLocalString(childOf<Label>(*row, "txtTitle"), title);
	childOf<Label>(*row, "txtNote")->setString(note);
	auto text = childOf<Label>(*row, "txtEffectDesc");
	setLocalString(text, desc);
	// A text 50 high makes a row of 90; one of 10 would make 50 and gets the least, 58. The text
	// must be set before this, or its former height would count.
	row->setContentSize(row->getContentSize().width, std::max(58.0, text->getContentSize().height + 40));
}

} // namespace game
