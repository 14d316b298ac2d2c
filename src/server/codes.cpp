#include "server/codes.h"

#include "server/Feature.h"
#include "server/datedRows.h"
#include "server/invitation.h"

#include <algorithm>

// Codes: words that somebody hears or reads elsewhere, and types for a present.
namespace server {

namespace {

constexpr size_t longest = 32;
constexpr int mostMisses = 5; // then even the right one has to wait, so that guessing doesn't help
constexpr int64_t missesLast = 3600;

struct Codes {
	std::vector<std::string> had; // for good, also when their rows are gone
	int misses = 0;
	int64_t missedSince = 0;
	FIELDS(had, misses, missedSince)
};

bool isOn(const Player &player, const Value &row)
{
	return beganOn(row, player.world().today()).has_value();
}

Value rowOf(const Player &player, const std::string &code)
{
	for (auto [name, row] : player.world().table("redeem_code").entries())
		if (name.toText() == code) // it may be a number
			return row;
	return {};
}

Redeemed judge(const Player &player, Codes &own, const std::string &code)
{
	if (player.now() - own.missedSince >= missesLast)
		own.misses = 0;
	if (own.misses >= mostMisses)
		return Redeemed::tooManyTries;
	if (std::ranges::find(own.had, code) != own.had.end())
		return Redeemed::hadAlready;
	if (code.size() <= longest) {
		if (Value row = rowOf(player, code))
			return isOn(player, row) ? Redeemed::given : Redeemed::notToday;
		if (ownerOf(player.world(), code))
			return Redeemed::ofFriend;
	}
	if (!own.misses++)
		own.missedSince = player.now();
	return Redeemed::unknown;
}

Answer redeemCode(Player &player, const Value &asked)
{
	auto own = engine::fromRecord<Codes>(std::as_const(player).state("codes"));
	std::string code = readCode(asked["code"].toText());
	Redeemed result = judge(player, own, code);
	std::vector<Item> reward;
	if (result == Redeemed::given) {
		reward = costs(rowOf(player, code)["reward"]);
		player.give(reward);
		own.had.push_back(code);
	}
	engine::writeRecord(player.state("codes"), own);
	return Value::table({{"result", int(result)}, {"reward", engine::toRecord(reward)}}); // a refusal would forget the misses
}

void tell(Player &player)
{
	bool isOpen = false;
	for (auto [code, row] : player.world().table("redeem_code").entries())
		isOpen = isOpen || isOn(player, row);
	player.push("codesSync", Value::table({{"isOpen", isOpen}}));
}

const Register codes{{.name = "codes", .requests = {{"redeemCode", redeemCode}}, .load = tell, .playerNewDay = tell}};

} // namespace

} // namespace server
