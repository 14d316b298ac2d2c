#include "server/Feature.h"
#include "server/campaign.h"

#include <algorithm>
#include <cmath>

// The line game: which stages a player has won, and with how much. Each rewards once.
namespace server {

namespace {

constexpr int lineGame = 82; // its row of unlock_config

// No line is quicker or shorter than none.
int64_t highestScore(World &world, const Value &row)
{
	const Value &factors = world.table("dog_chapter")[row["chapterID"]]["scoreFactorTable"];
	double time = factors.at(1).toReal(1) * row["timeMax"].toReal(),
		   length = row["lengthMax"].toReal() > 0 ? factors.at(2).toReal(1) : 0;
	return int64_t(std::ceil(row["passScore"].toReal() + time + length));
}

Answer miniGameDogPass(Player &player, const Value &asked)
{
	int64_t sectionID = asked["sectionID"].toWhole(), score = asked["score"].toWhole();
	const Value &row = player.world().table("dog_section")[sectionID];
	Value state = player.state("miniGameDogSync"), sections = listIn(state, "sections");
	if (!row)
		return Answer::refused("WRONG_PARAMETER");
	Value won;
	for (const Value &one : sections.items())
		if (one["sectionID"] == Value(sectionID))
			won = one;
	bool isOpen = isUnlocked(player, lineGame) && sectionID <= state["passSectionID"].toWhole() + 1;
	for (const Value &condition : row["unlock"].items())
		isOpen = isOpen && isMet(player, condition);
	if (!isOpen)
		return Answer::refused("MINIGAME_NOT_OPEN");
	if (!asked["isWin"].toBool())
		return Value::table({{"sectionID", sectionID}, {"score", won["score"].toWhole()}});
	if (score < row["passScore"].toWhole() || score > highestScore(player.world(), row))
		return Answer::refused("WRONG_PARAMETER");
	std::vector<Item> reward;
	if (!won) {
		Value last = player.state("lineGame"); // a stage opens with the victory before, and then the wasps take their time
		if (player.now() - last["wonAt"].toWhole() < row["winCondition"].at(1).toWhole(10))
			return Answer::refused("WRONG_PARAMETER");
		last.set("wonAt", player.now());
		won = Value::table({{"sectionID", sectionID}, {"score", 0}});
		sections.push(won);
		state.set("passSectionID", sectionID);
		reward = costs(row["reward"]);
		player.give(reward);
	}
	won.set("score", std::max(score, won["score"].toWhole()));
	return Value::table({{"sectionID", sectionID}, {"score", won["score"]}, {"reward", engine::toRecord(reward)}});
}

} // namespace

const Register minigame{{.name = "minigame", .requests = {{"miniGameDogPass", miniGameDogPass}}}};

} // namespace server
