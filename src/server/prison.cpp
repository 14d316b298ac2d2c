/*
 * Keeps caught prisoners until their term is over, then judges them and gives the player their
 * fine. imprison adds a prisoner and sets a timer; the timer and each load run judgeWhoHasWaited,
 * which judges whoever is due. Each Prison is a separate copy of the saved state, so a change
 * lasts only after keep(), and two copies open at once would overwrite each other.
 */
#include "server/prison.h"

#include "server/Commands.h"
#include "server/Feature.h"
#include "server/ResourceEnum.h"

#include <algorithm>

// The prison: nobody stays for ever.
namespace server {

namespace {

struct Prisoner {
	int64_t id = 0, prisonerID = 0, caughtTime = 0;
	FIELDS(id, prisonerID, caughtTime)
};

// Worked out from the table each time: caught at 1000 with a term of 600, he is due at 1600.
int64_t judgeTime(Player &player, const Prisoner &one)
{
	return one.caughtTime + player.world().table("prisoner")[one.prisonerID]["term"].toWhole();
}

// What "prisonSync" tells, opened for one answer. keep() writes it back and tells it.
struct Prison {
	std::vector<Prisoner> prisoners;
	int maxNum = 0;
	std::vector<Item> autoReward; // what the judgements have brought that he hasn't been shown yet
	int64_t newUnlockID = 0;      // who was caught in the campaign just now
	FIELDS(prisoners, maxNum, autoReward, newUnlockID)

	explicit Prison(Player &of) : player(of)
	{
		eachField(*this,
				  [state = of.state("prisonSync")](const char *name, auto &field) { engine::readRecord(state[name], field); });
		newUnlockID = 0; // told once
		// The fines not yet shown are read from "untold", which replaces whatever prisonSync held;
		// keep() writes them to both.
		autoReward = engine::fromRecord<std::vector<Item>>(std::as_const(of).state("untold")["fines"]);
	}
	void keep() const
	{
		Value state = player.state("prisonSync");
		eachField(*this, [&](const char *name, auto &field) { state.set(name, engine::toRecord(field)); });
		player.state("untold").set("fines", autoReward.empty() ? Value() : engine::toRecord(autoReward));
		player.push("prisonSync", state.clone());
	}

	Player &player;
};

// The fine is given here. The returned list is for showing only and must not be given again.
std::vector<Item> judge(Player &player, int64_t prisonerID)
{
	std::vector<Item> fine = costs(player.world().table("prisoner")[prisonerID]["fine"]);
	player.give(fine);
	player.happened({.what = DeedEnum::PRISONER_TRIED, .which = prisonerID});
	return fine;
}

void judgeWhoHasWaited(Player &player)
{
	Prison prison(player);
	auto waits = [&](const Prisoner &one) { return judgeTime(player, one) > player.now(); };
	// Those still waiting move to the front in their old order. Whoever is due exactly now counts
	// as judged.
	auto judged = std::stable_partition(prison.prisoners.begin(), prison.prisoners.end(), waits);
	for (auto one = judged; one != prison.prisoners.end(); ++one)
		addTo(prison.autoReward, judge(player, one->prisonerID));
	prison.prisoners.erase(judged, prison.prisoners.end());
	prison.keep();
}

void comeBackIn(Player &player, int64_t seconds)
{
	World &world = player.world();
	// The timer holds the uid and looks the player up when it fires, so it does nothing if he
	// isn't found. It names no prisoner: a timer that comes after its prisoner has gone merely
	// finds nobody due.
	world.later(seconds, [&world, uid = player.uid()] {
		if (Player *lord = world.player(uid))
			judgeWhoHasWaited(*lord);
	});
}

void load(Player &player)
{
	if (Value former = player.state("prison"); former["reward"]) { // where it waited in older kingdoms
		// This copy is kept before judgeWhoHasWaited opens its own, which therefore includes the
		// old reward.
		Prison prison(player);
		addTo(prison.autoReward, costs(former["reward"]));
		prison.keep();
		former.set("reward", {});
	}
	judgeWhoHasWaited(player);
	// Whoever is left has time to serve, so each delay is above zero.
	for (const Prisoner &one : Prison(player).prisoners)
		comeBackIn(player, judgeTime(player, one) - player.now());
}

// Some stages of the campaign are held by one who is wanted: he is caught with the first victory.
void passStage(Player &player, const Happening &deed)
{
	if (deed.what != DeedEnum::STAGE_PASSED)
		return;
	for (auto [id, row] : player.world().table("prisoner").entries()) {
		if (row["sectionID"] != deed.which)
			continue;
		std::vector<Item> fine = imprison(player, id.toWhole());
		// Opened only after imprison has saved its own copy; opened earlier, keep() would write
		// back a list without the new prisoner.
		Prison prison(player);
		prison.newUnlockID = id.toWhole();
		addTo(prison.autoReward, fine);
		prison.keep();
	}
}

// --- for developers

Answer clearPrison(Player &player, const Value &)
{
	Prison prison(player);
	prison.prisoners.clear();
	prison.autoReward.clear();
	prison.keep();
	return {};
}
const Command clear{"clearPrison", "", clearPrison};

const Register prison{
	{.name = "prison",
	 .load = load,
	 .gives = {{ResourceTypeEnum::PRISONER, [](Player &player, const Item &item) { imprison(player, item.id); }}},
	 .heard = passStage}};

} // namespace

bool isPrisonFull(Player &player)
{
	Prison prison(player);
	// With maxNum at 0 even an empty prison is full, and whoever is caught is judged at once.
	return int(prison.prisoners.size()) >= prison.maxNum;
}

bool isInPrison(Player &player, int64_t prisonerID)
{
	return std::ranges::count(Prison(player).prisoners, prisonerID, &Prisoner::prisonerID) > 0;
}

std::vector<Item> imprison(Player &player, int64_t prisonerID)
{
	player.happened({.what = DeedEnum::PRISONER_CAUGHT, .which = prisonerID});
	if (isPrisonFull(player))
		return judge(player, prisonerID);
	Prison prison(player);
	// The new id is one above the highest present: 2 and 5 give 6, an empty prison gives 1.
	int64_t last = 0;
	for (const Prisoner &one : prison.prisoners)
		last = std::max(last, one.id);
	prison.prisoners.push_back({.id = last + 1, .prisonerID = prisonerID, .caughtTime = player.now()});
	prison.keep();
	comeBackIn(player, judgeTime(player, prison.prisoners.back()) - player.now());
	return {};
}

} // namespace server
