/*
 * Reads chapters of the campaign from main_chapter, nearly always one field of the row that getCfg
 * fetches. Questions that start from a stage first ask mainSectionRead for its chapter. The link
 * between normal and advanced stages is kept once, in the field advanced of the chapter, and is
 * read here in both directions.
 */
#include "app/common/read/mainChapterRead.h"

#include "app/common/ConfigManager.h"
#include "app/common/read/mainSectionRead.h"

#include <algorithm>

namespace game::mainChapterRead {

Value getCfg(int chapterID)
{
	return gConfig->getServerConfig("main_chapter", chapterID, true);
}

std::vector<int> getChaptersByWorld(int world)
{
	std::vector<int> chapters;
	for (auto [id, row] : gConfig->getServerTable("main_chapter").entries())
		if (row["world"] == world)
			chapters.push_back(id.toInt());
	// The ids give the order of play, and the order of the table's entries is not relied on.
	std::sort(chapters.begin(), chapters.end());
	return chapters;
}

std::vector<int> getSectionPrg(int chapterID)
{
	std::vector<int> sections;
	for (const Value &section : getCfg(chapterID)["sectionPrg"].items())
		sections.push_back(section.toInt());
	return sections;
}

int getNextSectionEx(int chapterID, int sectionID)
{
	auto sections = getSectionPrg(chapterID);
	auto found = std::find(sections.begin(), sections.end(), sectionID);
	// With stages 101, 102 and 103, 102 gives 103 and 103 gives 0. A stage that isn't in the
	// chapter gives 0 too, so 0 alone doesn't prove that it is the last. The test for the end must
	// come first, as found + 1 is not allowed there.
	return found == sections.end() || found + 1 == sections.end() ? 0 : *(found + 1);
}

int getChapterWorld(int chapterID)
{
	return getCfg(chapterID)["world"].toInt();
}
int getChapterNumber(int chapterID)
{
	return getCfg(chapterID)["num"].toInt();
}
int getChapterName(int chapterID)
{
	return getCfg(chapterID)["name"].toInt();
}
bool isToBeContinued(int chapterID)
{
	return getCfg(chapterID)["isToBeContinued"].toInt() != 0;
}
int64_t getPlotOpenID(int chapterID)
{
	return getCfg(chapterID)["plotOpen"].toWhole();
}
Value getProgressReward(int chapterID)
{
	return getCfg(chapterID)["progressReward"];
}

double getPassZoom(int chapterID, double fallback)
{
	Value percent = getCfg(chapterID)["passZoom"];
	// The table has percent, callers work with factors: 150 becomes 1.5. The fallback is already a
	// factor and isn't divided.
	return percent ? percent.toReal() / 100 : fallback;
}

double getSectionTimes(int chapterID)
{
	// A chapter without an entry gets the factor 1.
	return getCfg(chapterID)["sectionTimes"].toReal(1);
}

static Color colorOf(const Value &entry)
{
	// A missing part counts as 255, so a chapter without a colour gets white. Parts have to be 0
	// to 255; the conversion keeps only the lowest eight bits.
	auto part = [&](const char *name) { return uint8_t(entry[name].toInt(255)); };
	return {part("r"), part("g"), part("b")};
}

Color getPassedLineColor(int chapterID)
{
	return colorOf(getCfg(chapterID)["passedLineColor"]);
}
Color getUnpassedLineColor(int chapterID)
{
	return colorOf(getCfg(chapterID)["unpassedLineColor"]);
}
Value getRewardTokenType(int chapterID)
{
	return getCfg(chapterID)["rewardToken"];
}

int getAdvancedBySection(int sectionID)
{
	// The keys of advanced are texts, so the number has to be turned into one to be found.
	return getCfg(mainSectionRead::getChapter(sectionID))["advanced"][std::to_string(sectionID)].toInt();
}

int getSectionByAdvanced(int advancedSectionID)
{
	// The field leads from normal to advanced, so the way back is a search through its entries. It
	// works only if mainSectionRead puts the advanced stage in the same chapter as the normal one.
	for (auto [normal, advanced] : getCfg(mainSectionRead::getChapter(advancedSectionID))["advanced"].entries())
		if (advanced == advancedSectionID)
			return normal.toInt();
	return 0;
}

} // namespace game::mainChapterRead
