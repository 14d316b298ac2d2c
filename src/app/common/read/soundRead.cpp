/*
 * Searches sound_config, where each entry is a sheet with its list of cues. Lookups by cue or
 * group walk over the sheets, those by sheet go straight to its entry.
 */
#include "app/common/read/soundRead.h"

#include "app/common/ConfigManager.h"

namespace game::soundRead {

const Value &getAll()
{
	return gConfig->getClientTable("sound_config");
}

std::string getCueFileName(std::string_view cue)
{
	std::string family; // of a row such as "sound_skill*"
	for (auto [sheet, config] : getAll().entries())
		for (const Value &row : config["cueList"].items()) {
			std::string_view name = row["name"].text();
			if (name == cue)
				return sheet.toText();
			// A row "sound_skill*" fits "sound_skill_12" and also "sound_skill" itself. The search
			// goes on, since an exact name in a later sheet wins; among several such families the
			// last one found stays.
			if (name.ends_with('*') && cue.starts_with(name.substr(0, name.size() - 1)))
				family = sheet.toText();
		}
	return family;
}

Value getSheetConfig(std::string_view sheet)
{
	return getAll()[sheet];
}

std::vector<std::string> getSheetsOf(std::string_view group)
{
	std::vector<std::string> sheets;
	for (auto [sheet, config] : getAll().entries())
		if (config["group"] == group)
			sheets.push_back(sheet.toText());
	return sheets;
}

std::optional<int> getSheetType(std::string_view sheet)
{
	Value config = getSheetConfig(sheet);
	if (!config)
		return {};
	return config["musicType"].toInt();
}

std::string getSelectorCueName(std::string_view sheet, std::string_view selector)
{
	// An empty selector finds nothing, whatever the rows hold.
	for (const Value &row : getAll()[sheet]["cueList"].items())
		if (!selector.empty() && row["selector"] == selector)
			return row["name"].toText();
	return {};
}

} // namespace game::soundRead
