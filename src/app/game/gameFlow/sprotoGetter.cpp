/*
 * Keeps one shared schema set per name; a second init() replaces it, while earlier holders keep
 * theirs.
 */
#include "app/game/gameFlow/sprotoGetter.h"

namespace game {

void sprotoGetter::init(const std::string &set, std::string_view folder)
{
	sets_[set] = Schema::ofFolder(folder);
}

std::shared_ptr<const Schema> sprotoGetter::getSchema(const std::string &set) const
{
	auto found = sets_.find(set);
	return found == sets_.end() ? nullptr : found->second;
}

} // namespace game
