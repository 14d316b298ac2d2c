/*
 * Builds heroes from their templates, puts them into two teams of five and shows both heroes and
 * places. HeroData is the workshop's own record; hero() and power() turn it into what the game's
 * views and the battle's reckoning take. TeamChoice holds the place that is being filled, and
 * tapHero() changes that place and moves on to the next free one. The item views only show such
 * records and pass clicks to handlers set from outside.
 */
#include "app/game/developer/workshop/teams.h"

#include "app/common/ConfigManager.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/heroGrowthRead.h"
#include "app/common/read/heroRead.h"
#include "app/game/commonView/heads/heroHeadBox.h"
#include "app/game/developer/workshop/BattleTrials.h"
#include "battle/BattleUnitUtils.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

namespace game::developer {

HeroData HeroData::of(int heroID)
{
	// Level and quality fall back to 1 where the template has none, the other numbers to toInt's
	// own default.
	Value row = heroRead::getTemplateCfg(heroID);
	return {.heroID = heroID,
			.element = row["faction"].toInt(),
			.rarity = row["rarity"].toInt(),
			.level = row["level"].toInt(1),
			.quality = row["quality"].toInt(1),
			.feature = row["feature"].toInt(),
			.name = i18n(row["name"])};
}

std::vector<HeroData> HeroData::all()
{
	std::vector<HeroData> heroes;
	for (int heroID : heroRead::getAllHeroIDs())
		heroes.push_back(of(heroID));
	return heroes;
}

Hero HeroData::hero() const
{
	// feature and manaInitPer_custom are not carried over, as they belong to the workshop's
	// record.
	Hero made = Hero::of(heroID);
	made.level = level;
	made.quality = quality;
	made.skillLv = skillLv;
	made.breakLv = breakLv;
	made.positionLv = positionLv;
	made.skinID = skinID;
	return made;
}

int64_t HeroData::power() const
{
	// Skill level and skin are not passed on, so changing them leaves this number as it is.
	return BattleTrials::units().powerOf(
		{.heroID = heroID, .level = level, .quality = quality, .breakLv = breakLv, .positionLv = positionLv});
}

int64_t Team::power() const
{
	int64_t sum = 0;
	for (const ArmySlot &slot : armyInfos)
		sum += slot.heroData ? slot.heroData->power() : 0;
	return sum;
}

void TeamChoice::tapHero(const HeroData &hero)
{
	ArmySlot *place = chosen();
	if (!place)
		return;
	// The emptied place stays chosen, so the next tap fills it again.
	if (heroID() == hero.heroID) {
		*place = {};
		return;
	}
	std::vector<ArmySlot> &team = teams.of(side).armyInfos;
	for (const ArmySlot &other : team)
		if (other.heroData && other.heroData->heroID == hero.heroID)
			return;
	*place = {hero, makeAIParam ? makeAIParam(hero) : Value()};
	// slot counts from 1, so as an index it already means the place after the chosen one. From
	// slot 4 the search looks at places 5, 1, 2, 3 and at last 4 itself, which has just been
	// filled. In a full team nothing is found and slot stays.
	for (int i = 0; i < ArmyCountOfTeam; i++)
		if (int next = (slot + i) % ArmyCountOfTeam; !team[size_t(next)].heroData) {
			slot = next + 1;
			return;
		}
}

BattleEmulatorHeroItem::BattleEmulatorHeroItem(Node &cell) : View(cell)
{
	child("heroInfo")->as<heroHeadBox>()->enabledDetail(false);
	auto button = child<Button>("btnHero");
	button->passDrags();
	button->setCheckReconnect(false);
}

void BattleEmulatorHeroItem::init(const HeroData &hero, int)
{
	child("heroInfo")->as<heroHeadBox>()->setHeroHead(hero.hero());
	child<Label>("labName")->setString(hero.name);
	auto quality = child<Label>("iconQuality");
	quality->setString("+" + std::to_string(hero.quality));
	// Quality 1 is the lowest default, so "+1" is not shown.
	quality->setVisible(hero.quality > 1);
}

void BattleEmulatorHeroItem::setClickHandle(std::function<void()> handle)
{
	child<Button>("btnHero")->setClickCallback(std::move(handle));
}

BattleEmulatorTeamSlotItem::BattleEmulatorTeamSlotItem(Node &cell) : View(cell)
{
	child("nodeHero")->as<BattleEmulatorHeroItem>();
	// Starts as an empty place, whatever the layout shows.
	initData({});
}

void BattleEmulatorTeamSlotItem::initData(const ArmySlot &slot)
{
	child("itemHero")->setVisible(slot.heroData.has_value());
	child("imgSlotNoHero")->setVisible(!slot.heroData);
	if (slot.heroData)
		child("nodeHero")->as<BattleEmulatorHeroItem>()->init(*slot.heroData);
}

void BattleEmulatorTeamSlotItem::setHeroClickHandle(std::function<void()> handle)
{
	child("nodeHero")->as<BattleEmulatorHeroItem>()->setClickHandle(std::move(handle));
}

std::vector<ViewRef<BattleEmulatorTeamSlotItem>> buildSlots(Node &line, Node &slotTemplate)
{
	constexpr double width = 120;
	std::vector<ViewRef<BattleEmulatorTeamSlotItem>> slots;
	for (int i = 1; i <= ArmyCountOfTeam; i++) {
		Ref<Node> slot = slotTemplate.clone();
		slot->setVisible(true);
		// Centred on the line's origin: -240, -120, 0, 120 and 240.
		slot->setPosition((i - 3) * width, 0);
		line.addChild(slot, 0, "slot" + std::to_string(i));
		slots.push_back(slot->as<BattleEmulatorTeamSlotItem>());
	}
	return slots;
}

} // namespace game::developer
