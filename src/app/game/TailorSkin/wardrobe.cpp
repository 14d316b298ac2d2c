/*
 * Groups the server's decorations by kind and by the look they bring, keeps the kinds that the
 * client's wardrobe table knows, and sorts the looks by SkinCtrl's word on which are owned.
 */
#include "app/game/TailorSkin/wardrobe.h"

#include "app/common/ConfigManager.h"
#include "app/common/read/skinRead.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/SkinCtrl.h"

#include <algorithm>
#include <map>

namespace game::tailor {

int64_t Kept::shown() const
{
	// The smallest limitTime wins, and of equals the later one: 7, 0, 3 gives the one with 0.
	// Without decorations the result is 0.
	int64_t chosen = 0, least = 0;
	for (int64_t id : decorations)
		if (int64_t days = skinRead::getDecorate(id)["limitTime"].toWhole(); !chosen || days <= least) {
			chosen = id;
			least = days;
		}
	return chosen;
}

std::vector<Section> getSections(int kind)
{
	std::map<int, std::map<int64_t, std::vector<int64_t>>> kinds; // by kind, by look
	for (auto [id, row] : gConfig->getServerTable("decorate").entries())
		if (int of = row["type"].toInt(); (!kind || of == kind) && TailorRead::getWardrobeCfg(of))
			kinds[of][row["lookID"].toWhole()].push_back(id.toWhole());

	std::vector<Section> sections;
	for (auto &[of, looks] : kinds) {
		Section section{.kind = of, .looks = {}};
		for (auto &[lookID, decorations] : looks)
			section.looks.push_back({Look::of(lookID), decorations, ctrl<SkinCtrl>().haveSkin(lookID)});
		// False sorts before true and rarity is negated, so owned looks and high rarities come
		// first.
		auto place = [](const Kept &one) {
			return std::tuple(!one.isOwned, -one.look.rarity, one.look.element, one.look.gender, one.look.lookID);
		};
		std::ranges::sort(section.looks, {}, place);
		sections.push_back(std::move(section));
	}
	// Stable, so kinds with the same order stay sorted by number, as the map gave them.
	std::ranges::stable_sort(sections, {},
							 [](const Section &one) { return TailorRead::getWardrobeCfg(one.kind)["order"].toInt(); });
	return sections;
}

Value TailorRead::getWardrobeCfg(int kind)
{
	return gConfig->getClientConfig("wardrobe", kind, true);
}

} // namespace game::tailor
