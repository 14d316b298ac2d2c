/*
 * Draws a monster's head from its row and, at a tap, composes a tip about its skills. init keeps
 * the record, and showTip reads the row again by it, so the tip is put together only when it is
 * asked for. The stage in the record matters for the tip alone, where its strength scales the
 * attack that the descriptions are given.
 */
#include "app/game/commonView/stages/monsterHeadItem.h"

#include "app/common/ConfigManager.h"
#include "app/common/helpers/richText.h"
#include "app/common/localized/i18n.h"
#include "app/common/math/Color.h"
#include "app/common/read/gemRead.h"
#include "app/common/read/heroRead.h"
#include "app/common/read/monsterStateRead.h"
#include "app/common/read/resourceRead.h"
#include "app/common/read/skillRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/commonView/boxes/ResourceTips.h"
#include "engine/draw/Sprite.h"
#include "engine/widget/Button.h"

namespace game {

monsterHeadItem::monsterHeadItem(Node &layout) : View(layout)
{
	auto button = child<Button>("btnHead");
	button->setActionTarget(Ref<Node>(&node));
	button->setClickCallback([this] { showTip(); });
}

void monsterHeadItem::init(const Record &record, int)
{
	shown_ = record;
	Value row = monsterStateRead::getCfg(record.monster);
	int faction = row["faction"].toInt();
	// Set for both kinds, so a cell that showed a boss shrinks again when it gets a common
	// monster.
	node.setScale(record.isBoss ? 1.12 : 0.95);
	child<Sprite>("bgCampMonster02")->setSpriteFrame(heroRead::getHeroFrameSColor(faction), false);
	child<Sprite>("bgCampMonster01")->setSpriteFrame(heroRead::getHeroFrameS(faction), false);
	std::string head = resourceRead::getAvatarHeadL(row["avatarID"].toInt());
	// A monster whose avatar has no picture gets a skull.
	child<Sprite>("avatarMonster")->setSpriteFrame(head.empty() ? "icon_skull" : head, false);
	// A faction of 0 hides the tag. Those from 1 to 5 have a picture of their own; a higher one
	// leaves the tag with the picture it has.
	child("iconMonsterTag")->setVisible(faction > 0);
	if (faction > 0 && faction <= 5)
		child<Sprite>("iconMonsterTag")->setSpriteFrame(gemRead::get_iconCamp(faction) + "_01", false);
	child("frameMonsterBoss")->setVisible(record.isBoss);
}

// Its name, and what it does besides plain blows, with the numbers that it has there.
void monsterHeadItem::showTip()
{
	Value row = monsterStateRead::getCfg(shown_.monster);
	// A stage without a strength counts as 10000, which leaves the attack as the row has it.
	int strength = gConfig->getServerConfig("battle_section", shown_.sectionID, true)["strength"].toInt(10000);
	// Strength is in ten-thousandths: an attack of 250 at 12000 is 3000000 / 10000 = 300. The
	// product has to come first, as 250 / 10000 in whole numbers would be 0.
	int64_t attack = row["attack"].toWhole() * strength / 10000;
	Value inElement = Value::table(
		{{"__default", Value::table({{"color", math::RGB2HtmlColor(gemRead::getColorTips(row["faction"].toInt()))}})}});
	std::string lines;
	// Adds a title and, on the next line, its description. The break before the title is left out
	// for the first entry, so the tip doesn't begin with an empty line.
	auto tell = [&](const Value &title, const Value &name, const Value &text) {
		lines += (lines.empty() ? "" : "\n") + i18n_html(title, Value::table({{"skill", i18n(name)}}), inElement) + "\n" +
				 i18nt_parse(text).toText();
	};
	// Normal attacks are skipped. A monster that has nothing else gets a tip with its name and no
	// text.
	for (const Value &skill : row["skillActive"].items())
		if (int id = skill.toInt(); !skillRead::getSkillActiveIsNormalAttack(id)) {
			tell(130053, skillRead::getSkillActiveName(id), skillRead::getSkillActiveShowDesc(id, attack));
			// The buffs that a skill lays follow it directly and are told with the same scaled
			// attack. Their title is the bare name, without the wording that text 130053 puts
			// around a skill's.
			for (int buff : skillRead::getSkillLaidBuffs(id))
				tell("%{skill}", skillRead::getSkillBuffName(buff), skillRead::getSkillBuffShowDesc(buff, attack));
		}
	// The box may not open, and then the lines are dropped.
	if (auto tip = gUIMgr->showBox<ResourceTips>())
		tip->show({.title = monsterStateRead::getName(shown_.monster), .desc = lines}, node);
}

} // namespace game
