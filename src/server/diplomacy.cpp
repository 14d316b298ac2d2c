#include "server/Commands.h"
#include "server/DiplomacyEnum.h"
#include "server/Feature.h"
#include "server/ResourceEnum.h"
#include "server/academy.h"
#include "server/campaign.h"
#include "server/council.h"
#include "server/luck.h"

#include <algorithm>

// Diplomacy: three carriages take tributes abroad, each with a hero, and come back with presents. After that a carriage rests
// until its next tribute has been made ready.
namespace server {

namespace {

constexpr int carriages = 3;

struct Carriage {
	int index = 0, tributeID = 0, heroID = 0; // hero 0: none has been sent yet
	int64_t endTimeStamp = 0;                 // when the hero is back; without one: when the tribute is ready
	FIELDS(index, tributeID, heroID, endTimeStamp)
};

int postOf(int index)
{
	return DiplomacyPostEnum::DIPLOMACY_ONE + index - 1;
}

bool isOpen(Player &player, int index)
{
	return isUnlocked(player, postOf(index));
}

// The better the tribute, the rarer it comes.
int nextTribute(Player &player)
{
	Value state = player.state("diplomacy");
	int64_t count = state["count"].toWhole() + 1;
	state.set("count", count);
	std::vector<int> kinds, weights;
	for (auto [id, row] : player.world().table("tribute").entries()) {
		kinds.push_back(id.toInt());
		weights.push_back(row["weight"].toInt());
	}
	battle::NRand luck = luckOf(player, "tribute", count);
	return kinds[drawByWeight(luck, weights)];
}

std::vector<Carriage> all(Player &player)
{
	return engine::fromRecord<std::vector<Carriage>>(std::as_const(player).state("diplomacySync")["queues"]);
}

Value keep(Player &player, const Carriage &carriage)
{
	auto queues = all(player);
	auto old = std::ranges::find(queues, carriage.index, &Carriage::index);
	if (old == queues.end())
		queues.push_back(carriage);
	else
		*old = carriage;
	player.state("diplomacySync").set("queues", engine::toRecord(queues));
	return engine::toRecord(carriage);
}

// Those that the lord may use by now and hasn't got yet.
bool openCarriages(Player &player)
{
	bool isNew = false;
	auto queues = all(player);
	for (int index = 1; index <= carriages; index++)
		if (std::ranges::find(queues, index, &Carriage::index) == queues.end() && isOpen(player, index)) {
			keep(player, {.index = index, .tributeID = nextTribute(player)});
			isNew = true;
		}
	return isNew;
}

void heard(Player &player, const Happening &deed)
{
	if (deed.what == DeedEnum::PLAYER_LEVEL && openCarriages(player))
		player.push("diplomacySync", player.state("diplomacySync").clone());
}

std::optional<Carriage> carriageOf(Player &player, const Value &asked)
{
	for (const Carriage &one : all(player))
		if (one.index == asked["queueIndex"].toInt())
			return one;
	return {};
}

Answer diplomacyDispatch(Player &player, const Value &asked)
{
	auto carriage = carriageOf(player, asked);
	int heroID = asked["heroID"].toInt();
	if (!carriage || !player.lord().hero(heroID))
		return Answer::refused("WRONG_PARAMETER");
	if (carriage->heroID || carriage->endTimeStamp > player.now())
		return Answer::refused("CARRIAGE_NOT_READY");
	if (placeOf(player, heroID) >= DiplomacyPostEnum::DIPLOMACY_ONE || isOnTour(player, heroID))
		return Answer::refused("HERO_ABROAD");
	carriage->heroID = heroID;
	carriage->endTimeStamp = player.now() + player.world().table("tribute")[carriage->tributeID]["timeNeed"].toWhole();
	Value changed = sendHero(player, postOf(carriage->index), heroID);
	player.happened({.what = DeedEnum::DISPATCHED, .which = heroID});
	return Value::table({{"queue", keep(player, *carriage)}, {"dispatchs", changed}});
}

Answer diplomacyQuickFinish(Player &player, const Value &asked)
{
	constexpr int64_t hour = 3600;
	auto carriage = carriageOf(player, asked);
	int64_t left = carriage && carriage->heroID ? carriage->endTimeStamp - player.now() : 0;
	if (left <= 0)
		return Answer::refused("CARRIAGE_NOT_READY");
	int64_t price = (left + hour - 1) / hour * player.world().table("public_variable")[1]["quickDiplomacyHourNeed"].toWhole();
	if (!player.pay({{ResourceTypeEnum::CRYSTAL, ResourceIDEnum::CRYSTAL, price}}))
		return Answer::refused("NOT_ENOUGH");
	carriage->endTimeStamp = player.now();
	return Value::table({{"queue", keep(player, *carriage)}});
}

Answer diplomacyOpen(Player &player, const Value &asked)
{
	auto carriage = carriageOf(player, asked);
	if (!carriage || !carriage->heroID || carriage->endTimeStamp > player.now())
		return Answer::refused("CARRIAGE_NOT_READY");
	const Value &tribute = player.world().table("tribute")[carriage->tributeID];
	std::vector<Item> presents = costs(tribute["reward"]);
	player.give(presents);
	Value changed = sendHero(player, postOf(carriage->index), 0);
	*carriage = {
		.index = carriage->index, .tributeID = nextTribute(player), .endTimeStamp = player.now() + tribute["restTime"].toWhole()};
	return Value::table({{"queue", keep(player, *carriage)}, {"dispatchs", changed}, {"resources", engine::toRecord(presents)}});
}

// --- for developers

Answer sendCarriage(Player &player, const Value &args) // whoever has time goes with it
{
	Value asked = Value::table({{"queueIndex", argument(args, 1, "index")}});
	for (const Hero &hero : player.lord().heroInfos)
		if (!placeOf(player, hero.heroID) && !isOnTour(player, hero.heroID)) {
			asked.set("heroID", hero.heroID);
			break;
		}
	Answer sent = diplomacyDispatch(player, asked);
	if (sent.error.empty())
		player.push("diplomacySync", player.state("diplomacySync").clone());
	return sent.error.empty() ? Answer() : sent;
}
const Command carriage{"sendCarriage", "{index = N}", sendCarriage};

const Register diplomacy{{.name = "diplomacy",
						  .requests = {{"diplomacyDispatch", diplomacyDispatch},
									   {"diplomacyQuickFinish", diplomacyQuickFinish},
									   {"diplomacyOpen", diplomacyOpen}},
						  .load = [](Player &player) { openCarriages(player); },
						  .heard = heard}};

} // namespace

} // namespace server
