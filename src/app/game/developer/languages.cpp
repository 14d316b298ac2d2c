/*
 * Writes sample texts for further languages into a folder of their own, enters them in the game's
 * table of languages, and switches to a language on request.
 */
#include "app/game/developer/languages.h"

#include "app/common/ConfigManager.h"
#include "app/game/developer/aids/aids.h"
#include "app/play/SampleTexts.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Json.h"

#include <algorithm>

namespace game::developer {

void offerSampleLanguages()
{
	constexpr int firstRow = 1000;
	std::string folder = files().writablePath() + "sampleTexts/";
	// The search path itself tells that the work is done, so later calls return here.
	if (std::ranges::count(files().searchPaths(), folder))
		return;
	files().removeFolder(folder); // an earlier run's
	Value rows = Value::table();
	for (const std::string &language : SampleTexts::languages()) {
		SampleTexts(language).write(folder);
		int64_t id = firstRow + int64_t(rows.size());
		rows.set(std::to_string(id), Value::table({{"id", id}, {"language", language}, {"name", language + " (sample)"}}));
	}
	files().write(folder + "tables/client/setting_language/samples.json", Json::encode(rows));
	files().addSearchPath(folder);
	// Lookups made before the folder was added must be forgotten before loadTable searches for the
	// new rows.
	files().purgeCachedEntries();
	gConfig->loadTable("setting_language", "client", true);
}

bool speak(const std::string &language)
{
	offerSampleLanguages();
	// A failed call and a fallback to another language both give false.
	return ZadaDSafeCall([&language] { gConfig->setLanguage(language); }) && gConfig->getLanguage() == language;
}

} // namespace game::developer
