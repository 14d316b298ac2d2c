/*
 * Reads the rows of dog_section and dog_chapter. Stages are played in ascending order of their
 * ids, which getSections establishes by sorting; a stage's place and its successor are both worked
 * out from that list.
 */
#include "app/common/read/miniGameDogRead.h"

#include "app/common/ConfigManager.h"

#include <algorithm>

namespace game::miniGameDogRead {

Value getSectionCfg(int sectionID)
{
	return gConfig->getServerConfig("dog_section", sectionID, true);
}
Value getChapterCfg(int chapterID)
{
	return gConfig->getServerConfig("dog_chapter", chapterID, true);
}

std::vector<int> getSections()
{
	std::vector<int> ids;
	for (auto [id, row] : gConfig->getServerTable("dog_section").entries())
		ids.push_back(id.toInt());
	std::sort(ids.begin(), ids.end());
	return ids;
}

std::vector<Value> getSectionCfgs()
{
	std::vector<Value> rows;
	for (int id : getSections()) {
		// Cloned before sectionID is added, so that the configuration's own row stays as it is.
		rows.push_back(getSectionCfg(id).clone());
		rows.back().set("sectionID", id);
	}
	return rows;
}

int getSectionNum(int sectionID)
{
	std::vector<int> ids = getSections();
	auto found = std::find(ids.begin(), ids.end(), sectionID);
	return found == ids.end() ? 0 : int(found - ids.begin()) + 1;
}

// Finds the first greater id, for which the list must be sorted. The given id need not exist: with
// stages 1, 2 and 5, both 2 and 3 lead to 5.
int getNextSection(int sectionID)
{
	std::vector<int> ids = getSections();
	auto next = std::upper_bound(ids.begin(), ids.end(), sectionID);
	return next == ids.end() ? 0 : *next;
}

} // namespace game::miniGameDogRead
