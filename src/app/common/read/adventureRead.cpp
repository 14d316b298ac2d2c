/*
 * Looks up columns of adventure_chapter and adventure_section and turns them into the plain types
 * that callers use. Nothing is kept here between calls: each getter goes through its namespace's
 * getCfg() with the ID, so the calls need no order. Lists in the tables count from 1, hence the
 * at(1) for a first entry. The two halves meet in the section IDs that a chapter lists.
 */
#include "app/common/read/adventureRead.h"

#include "app/common/ConfigManager.h"
#include "app/common/read/resourceRead.h"
#include "app/common/things.h"
#include "engine/base/Fields.h"
#include "server/ResourceEnum.h"

namespace game {

namespace adventureChapterRead {

Value getCfg(int chapterID)
{
	return gConfig->getServerConfig("adventure_chapter", chapterID, true);
}
Value getName(int chapterID)
{
	// A chapter without a name gets the number 141119 in its place.
	return getCfg(chapterID)["name"] ? getCfg(chapterID)["name"] : Value(141119);
}
std::string getNameArt(int chapterID)
{
	return getCfg(chapterID)["nameArt"].toText();
}
Point getNameOffset(int chapterID)
{
	Value offset = getCfg(chapterID)["nameOffset"];
	// The column holds x first, then y.
	return {offset.at(1).toReal(), offset.at(2).toReal()};
}
std::string getLineType(int chapterID)
{
	return getCfg(chapterID)["lineType"].toText();
}

Companion getShowNPC(int chapterID)
{
	Value row = getCfg(chapterID)["showNPC"];
	// The default avatar applies only when the whole column is empty; once it has entries, the
	// avatar is read from the first one as it stands.
	return row.empty() ? Companion()
					   : Companion{row.at(1).toInt(), row.at(2).toReal(1), {row.at(3).toReal(), row.at(4).toReal()}};
}

std::string getBackground(int chapterID)
{
	return resourceRead::getIcon(getCfg(chapterID)["background"].toWhole());
}
std::string getSkinID(int chapterID)
{
	Value skin = getCfg(chapterID)["skinID"];
	// The table writes 0 for no skin; it must become "", since the text "0" would pass for a
	// skin's ID.
	return skin == 0 ? "" : skin.toText();
}
int getAdventureStaminaMax(int chapterID)
{
	return getCfg(chapterID)["staminaMax"].toInt();
}

static std::pair<std::string, std::string> pairOf(const Value &two)
{
	// The order of the two entries is kept, so first and second mean what the table's column means
	// by them.
	return {two.at(1).toText(), two.at(2).toText()};
}
int64_t getResetType(int chapterID)
{
	Value type = getCfg(chapterID)["resetType"];
	// Without a type of its own, a chapter falls back to the adventure stamina.
	return type ? type.toWhole() : int64_t(ResourceIDEnum::ADVENTURE_STA);
}
std::pair<std::string, std::string> getResetIcon(int chapterID)
{
	return pairOf(getCfg(chapterID)["resetIcon"]);
}
std::pair<std::string, std::string> getNameFont(int chapterID)
{
	return pairOf(getCfg(chapterID)["nameFont"]);
}

int64_t getPlotOP(int chapterID)
{
	return getCfg(chapterID)["plotOP"].toWhole();
}
int64_t getPlotED(int chapterID)
{
	return getCfg(chapterID)["plotED"].toWhole();
}
std::vector<int> getSections(int chapterID)
{
	return engine::fromRecord<std::vector<int>>(getCfg(chapterID)["sections"]);
}

int getSectionIndex(int chapterID, int sectionID)
{
	// Counts along the chapter's list: with sections 11, 12, 13 the section 12 gives 2. Since
	// places start at 1, 0 is free to say that the section isn't in this chapter.
	int index = 0;
	for (int one : getSections(chapterID)) {
		index++;
		if (one == sectionID)
			return index;
	}
	return 0;
}

} // namespace adventureChapterRead

namespace adventureSectionRead {

Value getCfg(int sectionID)
{
	return gConfig->getServerConfig("adventure_section", sectionID, true);
}
int getChapter(int sectionID)
{
	return getCfg(sectionID)["chapterID"].toInt();
}
int getName(int sectionID)
{
	return getCfg(sectionID)["name"].toInt();
}
bool isRepeat(int sectionID)
{
	return getCfg(sectionID)["isRepeat"].toInt() != 0;
}
bool isStory(int sectionID)
{
	return getCfg(sectionID)["isStory"].toInt() != 0;
}
// With what every victory brings.
static std::vector<ItemInfo> rewardOf(int sectionID, const char *column)
{
	Value row = getCfg(sectionID);
	// The rewards of the asked column come first, those of rewardShow after them. Nothing is
	// merged here, so an item that both columns name stays in the list twice.
	std::vector<ItemInfo> things = thingsOf(row[column]), always = thingsOf(row["rewardShow"]);
	things.insert(things.end(), always.begin(), always.end());
	return things;
}
std::vector<ItemInfo> getRewardFDShow(int sectionID)
{
	return rewardOf(sectionID, "rewardFDShow");
}
std::vector<ItemInfo> getRewardRepeatShow(int sectionID)
{
	return rewardOf(sectionID, "rewardRepeatShow");
}
ItemInfo getChallengeNeed(int sectionID)
{
	// Just the first entry of the column counts.
	ItemInfo need = ItemInfo::from(getCfg(sectionID)["challengeNeed"].at(1));
	// Whether a challenge is free stands in battle_section, under the same section ID. Then the
	// count alone is cleared and the rest of the item stays as it was.
	if (gConfig->getServerConfig("battle_section", sectionID, true)["isChallengeFree"].toInt())
		need.count = 0;
	return need;
}
int64_t getBattleBeforePlot(int sectionID)
{
	return getCfg(sectionID)["battleBeforePlot"].toWhole();
}
int64_t getPlotGroup(int sectionID)
{
	return getCfg(sectionID)["plotGroup"].toWhole();
}

} // namespace adventureSectionRead

} // namespace game
