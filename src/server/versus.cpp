#include "server/versus.h"

#include "battle/BattleAssistant.h"
#include "battle/BattleTables.h"
#include "battle/BattleUnitUtils.h"
#include "battle/NRand.h"
#include "server/BattleEnum.h"
#include "server/replay.h"

namespace server {

namespace {

const battle::BattleUnitUtils &unitRules()
{
	static const battle::BattleUnitUtils all(battle::readBattleTables());
	return all;
}

constexpr int highestLevel = 60, levelsOfQuality = 12;

Team trainedAt(Team team, int level)
{
	for (TeamHero &hero : team.heroInfos)
		hero.level = level, hero.quality = 1 + level / levelsOfQuality;
	return team;
}

} // namespace

int64_t powerOf(const Team &team)
{
	const battle::BattleUnitUtils &units = unitRules();
	int64_t power = units.powerOfTeam(units.makewarPartyPackaging(engine::toRecord(team))["teamConfig"].at(1));
	for (const TeamTroop &troop : team.troopInfos)
		power += units.calculateTroopAddPower(troop.troopsID, troop.level);
	return power;
}

Team trainedTo(Team team, int64_t power)
{
	while (team.heroInfos.size() > 1 && powerOf(trainedAt(team, 1)) > power)
		team.heroInfos.pop_back();
	int low = 1, high = highestLevel; // the first level at which it has that power
	while (low < high) {
		int middle = (low + high) / 2;
		powerOf(trainedAt(team, middle)) < power ? void(low = middle + 1) : void(high = middle);
	}
	return trainedAt(std::move(team), low);
}

Team teamAgainst(const Lord &lord, int64_t power, battle::NRand &random)
{
	Team team = strongestTeam(lord);
	double share = static_cast<double>(powerOf(team)) / static_cast<double>(std::max<int64_t>(power, 1));
	return share > 0.7 && share < 1 ? team : trainedTo(std::move(team), power * random.RandomInt(70, 95) / 100);
}

bool beats(const Team &attacker, const Team &defender, int64_t seed)
{
	auto side = [](const Team &team) { return unitRules().makewarPartyPackaging(engine::toRecord(team)); };
	battle::Battle battle(battleConfig(), unitRules().makeVersus(side(attacker), side(defender), seed));
	return battle::BattleAssistant::playOut(battle, *battleConfig());
}

Answer beginVersus(Player &player, const Team &attacker, const std::vector<Item> &cost, Value versus)
{
	Value state = player.state("versus"), open = state["open"];
	if (open && open["battleType"] == versus["battleType"] && open["uid"] == versus["uid"] &&
		open["isRevenge"] == versus["isRevenge"]) {
		versus = open;
	} else {
		loseVersus(player);
		if (!player.pay(cost))
			return Answer::refused("NOT_ENOUGH");
		int64_t count = state["count"].toWhole() + 1;
		state.set("count", count);
		versus.set("randSeed", (player.now() * 37 + player.uid() * 11 + count) % 1'000'000'007);
	}
	Value begin = Value::table();
	for (const char *field : {"randSeed", "defender", "fieldIDs", "elimWeightID", "roundLimit"})
		begin.set(field, versus[field].clone());
	versus.set("attacker", engine::toRecord(attacker));
	versus.set("fight", engine::toRecord(battle::Fight{.team = versus["attacker"].clone(),
													   .defender = begin["defender"].clone(),
													   .setting = begin.clone(),
													   .randSeed = begin["randSeed"].toWhole(),
													   .isMale = player.lord().sex == 1}));
	versus.set("begunAt", player.now());
	state.set("open", versus);
	return Value::table({{"begin", begin}});
}

Value openVersus(Player &player, int battleType)
{
	Value open = player.state("versus")["open"];
	return open["battleType"] == battleType ? open : Value();
}

static std::map<int, VersusKind::Book> &kinds() // by battle type; filled before main()
{
	static std::map<int, VersusKind::Book> all;
	return all;
}

VersusKind::VersusKind(int battleType, Book book, engine::Place place)
{
	engine::claim("kind of fights against stored teams", battleType, place);
	kinds()[battleType] = std::move(book);
}

void loseVersus(Player &player)
{
	Value state = player.state("versus"), open = state["open"];
	if (!open)
		return;
	state.set("open", {});
	kinds().at(open["battleType"].toInt())(player, open, {}, false);
}

Answer endVersus(Player &player, const Value &btResult)
{
	Value state = player.state("versus"), open = state["open"], seed = btResult["randSeed"];
	if (const Value &last = state["last"]; last && last["randSeed"] == seed)
		return last["answer"].clone(); // reported before, but the answer was lost
	if (!open || open["randSeed"] != seed)
		return Answer::refused("WRONG_PARAMETER");
	Value result = checkedReport(player, open, btResult);
	if (!result)
		return Answer::refused("BATTLE_UNSOUND");
	state.set("open", {});
	Value answer =
		kinds().at(open["battleType"].toInt())(player, open, result, result["resultTag"] == int(BattleResultEnum::WIN));
	state.set("last", Value::table({{"randSeed", seed}, {"answer", answer.clone()}}));
	return answer;
}

} // namespace server
