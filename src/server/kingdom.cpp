#include "server/Feature.h"
#include "server/ServerEnum.h"

// The kingdom as a whole: its power, and its level, which grows with the player's experience.
namespace server {

namespace {

void countPower(Player &player)
{
	Value power = player.state("kingdomPowerSync");
	int64_t heroes = player.lord().combat();
	power.set("powers", Value::list({Value::table({{"type", KingdomPowerEnum::HERO}, {"value", heroes}})}));
	power.set("highest", std::max(heroes, power["highest"].toWhole()));
}

void tellPower(Player &player)
{
	countPower(player);
	player.push("kingdomPowerSync", player.state("kingdomPowerSync").clone());
}

void giveExp(Player &player, const Item &item)
{
	Lord &lord = player.lord();
	lord.exp += std::max<int64_t>(item.count, 0);
	for (;;) {
		int64_t need = player.world().table("player_level")[lord.playerLev]["levelUpExp"].toWhole();
		if (need <= 0 || lord.exp < need)
			break;
		lord.exp -= need;
		lord.playerLev++;
	}
	player.push("playerLevelSync", Value::table({{"level", lord.playerLev}, {"exp", lord.exp}}));
}

const Register kingdom{{.name = "kingdom",
						.load = countPower,
						.heroesChanged = tellPower,
						.gives = {{ResourceTypeEnum::PLAYER_EXP, giveExp}}}};

} // namespace

} // namespace server
