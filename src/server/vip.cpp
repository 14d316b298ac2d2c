#include "server/vip.h"

#include "server/Feature.h"
#include "server/ResourceEnum.h"
#include "server/login.h"

#include <algorithm>

// VIP comes from play: each crystal that is spent is a point. A level brings a present once and makes miracles more frequent.
namespace server {

namespace {

constexpr Item points{.type = ResourceTypeEnum::VIP_EXP, .id = ResourceIDEnum::VIP_EXP};

void raise(Player &player)
{
	int level = 0;
	for (const Value &row : player.world().table("vip").items())
		level += row["points"].toWhole() <= player.count(points);
	if (level <= player.lord().vipLv)
		return;
	player.lord().vipLv = level;
	tellLord(player);
}

// Crystals that come back after a fight that broke off weren't spent. Their points may have brought a level and its present by
// then, so he keeps them, and as many of the next crystals bring none.
void count(Player &player, int64_t spent)
{
	constexpr const char *ahead = "pointsAhead";
	int64_t had = std::as_const(player).state("vip")[ahead].toWhole(), left = std::max<int64_t>(0, had - spent);
	if (left != had)
		player.state("vip").set(ahead, left);
	if (int64_t gained = spent - (had - left); gained > 0)
		player.give({{points.type, points.id, gained}});
}

void heard(Player &player, const Happening &deed)
{
	if (deed.what == DeedEnum::RESOURCE_SPENT && deed.which == ResourceIDEnum::CRYSTAL)
		count(player, deed.count);
	else if (deed.what == DeedEnum::RESOURCE_GOT && deed.which == ResourceIDEnum::VIP_EXP)
		raise(player);
}

// Who has spent crystals before they counted has his points, too; who was given a level has what it asks for, and has had its
// present.
void load(Player &player)
{
	int given = player.lord().vipLv;
	int64_t least = std::max(player.hasDone(DeedEnum::RESOURCE_SPENT, ResourceIDEnum::CRYSTAL),
							 player.world().table("vip")[given]["points"].toWhole());
	if (!std::as_const(player).state("vipSync")["taken"])
		player.state("vipSync").set("taken", given);
	if (int64_t missing = least - player.count(points); missing > 0)
		player.give({{points.type, points.id, missing}});
}

Answer vipReward(Player &player, const Value &)
{
	std::vector<Item> reward;
	int taken = std::as_const(player).state("vipSync")["taken"].toInt();
	for (int level = taken + 1; level <= player.lord().vipLv; level++)
		addTo(reward, costs(player.world().table("vip")[level]["reward"]));
	player.state("vipSync").set("taken", std::max(taken, player.lord().vipLv));
	player.push("vipSync", player.state("vipSync").clone());
	player.give(reward);
	return Value::table({{"reward", engine::toRecord(reward)}});
}

const Register vip{{.name = "vip", .requests = {{"vipReward", vipReward}}, .load = load, .heard = heard}};

} // namespace

} // namespace server
