/*
 * Reads names of sounds from the custom table soundDataList, one by its key or a whole category.
 */
#include "app/constdef/soundDataList.h"

#include "app/common/ConfigManager.h"

namespace game {

std::string gSoundDataList(std::string_view category, const Value &index)
{
	return gConfig->getCustomTable("soundDataList")[category][index.toText()].toText();
}

std::vector<std::string> gSoundsOf(std::string_view category)
{
	std::vector<std::string> names;
	// Empty names are left out, so the result can be shorter than the category.
	for (auto [key, name] : gConfig->getCustomTable("soundDataList")[category].entries())
		if (!name.toText().empty())
			names.push_back(name.toText());
	return names;
}

} // namespace game
