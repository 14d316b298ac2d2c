#include "server/council.h"

#include <algorithm>

namespace server {

std::vector<Minister> ministers(Player &player)
{
	return engine::fromRecord<std::vector<Minister>>(player.state("councilSync")["ministers"]);
}

void addKnowledge(Player &player, int heroID, int64_t knowledge)
{
	auto all = ministers(player);
	auto minister = std::find_if(all.begin(), all.end(), [&](const Minister &one) { return one.heroID == heroID; });
	if (minister == all.end())
		minister = all.insert(all.end(), Minister{heroID});
	minister->heroLv += knowledge;
	player.push("councilChange", Value::table({{"ministers", Value::list({engine::toRecord(*minister)})}}));
	player.state("councilSync").set("ministers", engine::toRecord(all));
	player.happened({.what = DeedEnum::KNOWLEDGE_GOT, .count = knowledge, .which = heroID});
}

} // namespace server
