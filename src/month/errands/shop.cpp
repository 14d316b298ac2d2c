#include "month/Errand.h"
#include "month/Steward.h"
#include "server/heroShards.h"

#include <algorithm>

namespace month {

// In the shop for coins he takes what is free, and buys the Tome of Knowledge and a shard of the hero who lacks fewest.
static void shop(Steward &lord)
{
	constexpr int shopSystem = 15;
	constexpr int64_t tome = 226080001;
	if (!lord.isOpen(shopSystem))
		return;
	std::vector<server::HeroShards> missing = server::missingHeroes(lord.player());
	std::ranges::sort(missing, {}, &server::HeroShards::lacks);
	const Value shelves = lord.player().state("shopSync")["shelves"].clone();
	double seconds = 15;                                                      // for all of it
	auto buy = [&](const std::function<bool(const Value &goods)> &isWished) { // the first; false: there is none
		for (const Value &shelf : shelves.items())
			for (const Value &goods : shelf["goods"].items())
				if (isWished(goods) && goods["bought"].toWhole() < goods["limit"].toWhole()) {
					Value wish = goods.clone();
					wish.set("shelf", shelf["shelf"]);
					wish.set("day", shelf["day"]);
					if (lord.ask("shopBuy", wish, seconds))
						seconds = 0;
					return true;
				}
		return false;
	};
	buy([](const Value &goods) { return !goods["price"]["count"].toWhole(); });
	buy([](const Value &goods) { return goods["thing"]["id"] == tome; });
	for (const server::HeroShards &one : missing)
		if (buy([&](const Value &goods) { return goods["thing"]["id"] == one.shardID; }))
			break;
}
const Errand shopping{Errand::Time::shop, shop};

} // namespace month
