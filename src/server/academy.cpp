#include "server/Errors.h"
#include "server/Feature.h"

namespace server {

namespace {

constexpr int maxSeat = 10;

Answer academyBuyPos(Player &player, const Value &)
{
	Value academy = player.state("academyDataAllNtc");
	int seat = academy["posNum"].toInt() + 1;
	if (seat > maxSeat)
		return Answer::refused(WRONG_PARAMETER);
	std::vector<Item> price;
	for (const Value &cost : player.world().table("academy_pos_value")[seat]["unlockNeed"].items())
		price.push_back({cost.at(1).toInt(), cost.at(2).toWhole(), cost.at(3).toWhole()});
	if (!player.pay(price))
		return Answer::refused(NOT_ENOUGH);
	academy.set("posNum", seat);
	return Value::table({{"posNum", seat}});
}

const Register academy{{.name = "academy", .requests = {{"academyBuyPos", academyBuyPos}}}};

} // namespace

} // namespace server
