/*
 * Gathers what is chosen in the panel into one batch request and orders it on a tap of btnTest.
 * The constructor fills the settings with presets and even weights, and test() reads them only at
 * the tap. Both sides, the weights and the counters go into the request as JSON texts, so later
 * changes in the panel do not reach a request already made.
 */
#include "app/game/developer/workshop/BattleEmulatorView.h"

#include "app/common/ConfigManager.h"
#include "app/common/read/publicVariableRead.h"
#include "app/game/developer/panel/PlayerCheatCtr.h"
#include "app/game/developer/panel/valueDump.h"
#include "app/game/developer/workshop/aiPresets.h"
#include "battle/BattleUnitUtils.h"
#include "engine/base/Log.h"
#include "engine/files/Json.h"
#include "engine/widget/Button.h"
#include "server/BattleEnum.h"

namespace game::developer {

const Screen<BattleEmulatorView> battleEmulatorViewScreen{"BattleEmulatorView"};

static std::vector<HeroData> sortedHeroes()
{
	// Elements come in rising order and, within one, the higher rarity first, as -5 is less than
	// -4. heroID settles ties, because std::sort does not keep the former order of equal elements.
	std::vector<HeroData> heroes = HeroData::all();
	std::sort(heroes.begin(), heroes.end(), [](auto &a, auto &b) {
		return std::tuple(a.element, -a.rarity, a.heroID) < std::tuple(b.element, -b.rarity, b.heroID);
	});
	return heroes;
}

BattleEmulatorView::BattleEmulatorView(Node &layout)
	: TeamsScreen(layout, sortedHeroes()), eliminateWeightCfg_(battle::evenWeights())
{
	// Cloned, so that changes made to these parameters leave the preset itself as it was.
	if (auto presets = aiPresets::eliminate(); !presets.empty())
		gemBoardAIparam_ = presets.front().clone();
	// A hero without presets gets an empty Value; otherwise the first preset is taken and fitted
	// to the hero's feature.
	choice_.makeAIParam = [](const HeroData &hero) {
		auto presets = aiPresets::ofHero(hero.heroID);
		return presets.empty() ? Value() : aiPresets::makeAIParam(presets.front(), hero.feature);
	};
	auto on = [this](const char *button, std::function<void()> act) {
		child<Button>(button)->setCheckReconnect(false);
		child<Button>(button)->setClickCallback(std::move(act));
	};
	on("btnTest", [this] { test(); });
	on("btnWeightConfigEdit", [this] { isWeightOpen_ = true; });
	on("btnHeroAIEdit", [this] { isHeroOpen_ = true; });
	openWindows();
}

void BattleEmulatorView::onMessageListener()
{
	TeamsScreen::onMessageListener();
	listen("MESSAGE_TEST_BATTLE_AI_ACTIONLIST", [this](const Value &message) {
		// A message without a list leaves the one that came last in place.
		if (message["actionList"])
			actionList_ = message["actionList"];
	});
}

Value BattleEmulatorView::makeTeam(const Team &team)
{
	// Empty slots are skipped and posID counts the units made, so heroes in slots 1 and 3 get
	// posID 1 and 2. The result is a list that holds this one team.
	const battle::BattleUnitUtils &units = BattleTrials::units();
	Value heroInfos = Value::list(), made = Value::list();
	for (const ArmySlot &slot : team.armyInfos)
		if (slot.heroData)
			heroInfos.push(Value::table({{"heroID", slot.heroData->heroID}}));
	// Needs the heroes of the whole team, hence the loop of its own before any unit is created.
	Value families =
		battle::BattleCfgUtils::make_familyInfoMap_from_heroInfos(heroInfos, gConfig->getServerTable("hero_template"));
	for (const ArmySlot &slot : team.armyInfos) {
		if (!slot.heroData)
			continue;
		const HeroData &data = *slot.heroData;
		Value unit = units.createCombatUnit(Value::table({{"unitID", data.heroID},
														  {"level", data.level},
														  {"skillLevel", data.skillLv},
														  {"quality", data.quality},
														  {"positionLv", data.positionLv},
														  {"breakLv", data.breakLv},
														  {"skinID", data.skinID}}),
											{}, families[data.heroID]);
		Value hero = unit["hero"];
		// A custom share of 0 or less means that the hero's own manaInitPer counts. The share is
		// in ten-thousandths of manaMax and comes on top of manaInit: with manaMax 1000 and a
		// share of 2500, 250 is added.
		int share = data.manaInitPer_custom > 0 ? data.manaInitPer_custom : hero["manaInitPer"].toInt();
		hero.set("manaInit", hero["manaInit"].toWhole() + hero["manaMax"].toWhole() * share / 10000);
		unit.set("posID", made.size() + 1);
		made.push(unit);
	}
	Value teams = Value::list({made});
	units.ceilUnitAttributeValue(teams);
	return teams;
}

Value BattleEmulatorView::makeRequest(double times)
{
	constexpr int field = 150200103;
	// Skips empty slots just as makeTeam does, so the n-th entry belongs to the unit with posID n.
	Value heroAIparam = Value::list();
	for (const ArmySlot &slot : choice_.teams.attacker.armyInfos)
		if (slot.heroData)
			heroAIparam.push(slot.AIParam);
	Value attackerRecord = Value::table({{"characterType", CharacterEnum::PLAYER_AI},
										 {"teamConfig", makeTeam(choice_.teams.attacker)},
										 {"itemInfos", Value::list()},
										 {"gemBoardAIparam", gemBoardAIparam_},
										 {"heroAIparam", heroAIparam}});
	// The defender carries no AI parameters; BattleTrials::start makes its plan from the
	// attacker's record alone.
	Value defenderRecord = Value::table({{"characterType", CharacterEnum::AI}, {"teamConfig", makeTeam(choice_.teams.defender)}});
	// BattleTrials::start undoes both steps in reverse, decode and then fromStored, so a change
	// here needs its counterpart there.
	auto json = [](const Value &free) { return Json::encode(Json::toStored(free)); };
	Value request = Value::table({{"weightConfig", json(eliminateWeightCfg_)},
								  {"fieldIDs", Value::list({field})},
								  {"formulaBattleType", FormulaBattleTypeEnum::PVE},
								  {"cdCounterInit", json(Value::list({publicVariableRead::getCdInitPVP()}))},
								  {"attacker", json(attackerRecord)},
								  {"defender", json(defenderRecord)},
								  {"times", times}});
	log("testBattle attacker\n" + dumpString(attackerRecord, 10));
	log("testBattle defender\n" + dumpString(defenderRecord, 10));
	log("testBattle msg\n" + dumpString(request, 10));
	return request;
}

void BattleEmulatorView::test()
{
	ctrl<PlayerCheatCtr>().reqBattleAITest(makeRequest(typedTimes()));
}

} // namespace game::developer
