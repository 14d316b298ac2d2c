#include "battle/NRand.h"
#include "server/Feature.h"
#include "server/ServerEnum.h"

// The player's partners, and the children that are born now and then.
namespace server {

namespace {

constexpr int64_t secondsOfDay = 86400;
constexpr int elements = 5, characters = 5;

Value partnerOf(Player &player, int64_t partnerID) // shared with the state; a new one for whom the player didn't know
{
	Value partners = player.state("beautySync")["partners"];
	for (Value partner : partners.items())
		if (partner["partnerID"] == partnerID)
			return partner;
	int sex = player.lord().sex == SexEnum::MALE ? SexEnum::FEMALE : SexEnum::MALE;
	Value partner = Value::table({{"partnerID", partnerID}, {"isGet", false}, {"sex", sex}, {"intimateLv", 1}, {"lookID", 1}, {"senceID", 1}});
	partners.push(partner);
	return partner;
}

void givePartner(Player &player, const Item &item)
{
	if (!player.world().table("partner")[item.id])
		return;
	Value partner = partnerOf(player, item.id);
	partner.set("isGet", true);
	if (item.extra)
		partner.set("sex", *item.extra);
	player.push("beautyChange", Value::table({{"partners", Value::list({partner.clone()})}}));
}

Value newborn(Player &player, const Value &partner, int64_t uniqueID)
{
	battle::NRand random(static_cast<uint64_t>(player.now() + player.lord().uid));
	const Value &parent = player.world().table("partner")[partner["partnerID"]];
	int sex = random.RandomInt(1, 2), rarity = random.RandomInt(1, parent["rarity"].toInt(1));
	const Value &names = player.world().table("child_birth")[1]["names"].at(sex);
	Value talent = Value::list({random.RandomInt(1, 5), random.RandomInt(1, 5), random.RandomInt(1, 5)});
	return Value::table({{"uniqueID", uniqueID},
						 {"name", names.at(random.RandomInt(1, int(names.size())))},
						 {"sex", sex},
						 {"rarity", rarity},
						 {"faction", random.chance(5000) ? parent["faction"].toInt() : random.RandomInt(1, elements)},
						 {"character", random.RandomInt(1, characters)},
						 {"partnerID", partner["partnerID"]},
						 {"partnerSex", partner["sex"]},
						 {"phase", 1},
						 {"level", 1},
						 {"talent", talent}});
}

// One at a time, at the first login after the time has come.
void giveBirth(Player &player)
{
	Value birth = player.state("birth"), children = player.state("childSync");
	int64_t pause = player.world().table("child_birth")[1]["days"].toWhole() * secondsOfDay;
	if (!birth["next"])
		birth.set("next", player.now() + pause);
	std::vector<Value> parents;
	for (const Value &partner : player.state("beautySync")["partners"].items())
		if (partner["isGet"].toBool())
			parents.push_back(partner);
	if (player.now() < birth["next"].toWhole() || parents.empty() || int64_t(children["childs"].size()) >= children["bagUnlockNum"].toWhole())
		return;
	int64_t count = birth["count"].toWhole() + 1;
	birth.set("count", count);
	birth.set("next", player.now() + pause);
	Value child = newborn(player, parents[size_t(count) % parents.size()], count);
	Value(children["childs"]).push(child);
	player.push("childBorn", Value::table({{"child", child.clone()}}));
}

const Register beauty{{.name = "beauty", .load = giveBirth, .gives = {{ResourceTypeEnum::PARTNER, givePartner}}}};

} // namespace

} // namespace server
