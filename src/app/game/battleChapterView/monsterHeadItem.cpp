/*
 * Draws one monster's head with the frame, camp icon and boss mark that fit it, and explains its
 * skills when it is clicked. init() takes the look from the monster's config row and keeps the
 * monster's ID; showTip() reads the config again by that ID, so init() has to come first.
 */
#include "app/game/battleChapterView/monsterHeadItem.h"

#include "app/common/ConfigManager.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/heroRead.h"
#include "app/common/read/monsterStateRead.h"
#include "app/common/read/resourceRead.h"
#include "app/common/read/skillRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/commonView/ResourceTips.h"
#include "engine/draw/Sprite.h"
#include "engine/widget/Button.h"

namespace game {


// In the order of the factions 1 to 5, so faction 1 reads index 0 and faction 5 index 4. init()
// checks that range before it looks here.
constexpr const char *monAimTypeImg[] = {"icon_camp_fire_01", "icon_camp_ice_01", "icon_camp_nature_01", "icon_camp_dark_01", "icon_camp_holy_01"};

monsterHeadItem::monsterHeadItem(Node &layout) : View(layout)
{
	auto button = child<Button>("btnHead");
	button->setActionTarget(Ref<Node>(&node));
	button->setClickCallback([this] { showTip(); });
}

void monsterHeadItem::init(const Record &record, int)
{
	monster_ = record.monster;
	Value row = monsterStateRead::getCfg(monster_);
	int faction = row["faction"].toInt();
	// Scale and boss frame are set for both cases, so a second record leaves nothing of the first
	// behind.
	node.setScale(record.isBoss ? 1.12 : 0.95);
	child<Sprite>("bgCampMonster02")->setSpriteFrame(heroRead::getHeroFrameSColor(faction), false);
	child<Sprite>("bgCampMonster01")->setSpriteFrame(heroRead::getHeroFrameS(faction), false);
	std::string head = resourceRead::getAvatarHeadL(row["avatarID"].toInt());
	child<Sprite>("avatarMonster")->setSpriteFrame(head.empty() ? "icon_skull" : head, false);
	child("iconMonsterTag")->setVisible(faction > 0);
	if (faction > 0 && faction <= 5)
		child<Sprite>("iconMonsterTag")->setSpriteFrame(monAimTypeImg[faction - 1], false);
	child("frameMonsterBoss")->setVisible(record.isBoss);
}

void monsterHeadItem::showTip()
{
	// Joins the names of the active skills with commas and leaves out normal attacks; with none
	// left the text stays empty.
	std::string skills;
	for (const Value &skill : monsterStateRead::getCfg(monster_)["skillActive"].items())
		if (!skillRead::getSkillActiveIsNormalAttack(skill.toInt()))
			skills += (skills.empty() ? "" : ", ") + i18n(skillRead::getSkillActiveName(skill.toInt()));
	if (auto tip = gUIMgr->showBox<ResourceTips>())
		tip->show({.title = monsterStateRead::getName(monster_), .desc = 130053, .descParam = Value::table({{"skill", skills}})}, node);
}

} // namespace game
