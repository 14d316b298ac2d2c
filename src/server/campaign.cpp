#include "server/campaign.h"

#include "server/Feature.h"

#include <algorithm>

// The campaign: chapters, and the stage that comes next in each.
namespace server {

namespace {

enum Status { BATTLE_NONE, BATTLE_ING, BATTLE_COMPLETE };

Value chapterOf(Player &player, int chapterID)
{
	for (Value chapter : player.state("pveSync")["chapters"].items())
		if (chapter["chapterID"] == chapterID)
			return chapter;
	return {};
}

} // namespace

bool isSectionOpen(Player &player, int sectionID)
{
	const Value &row = player.world().table("main_section")[sectionID];
	return row && sectionID <= chapterOf(player, row["chapterID"].toInt())["sectionID"].toInt();
}

bool passSection(Player &player, int sectionID)
{
	int chapterID = player.world().table("main_section")[sectionID]["chapterID"].toInt();
	Value chapter = chapterOf(player, chapterID);
	if (chapter["sectionID"] != sectionID || chapter["status"] == int(BATTLE_COMPLETE))
		return false;
	int next = 0, nextChapter = 0;
	for (auto [id, row] : player.world().table("main_section").entries())
		if (id.toInt() > sectionID && (!next || id.toInt() < next)) {
			next = id.toInt();
			nextChapter = row["chapterID"].toInt();
		}
	if (next && nextChapter == chapterID) {
		chapter.set("sectionID", next);
	} else {
		chapter.set("status", int(BATTLE_COMPLETE));
		if (next && !chapterOf(player, nextChapter))
			Value(player.state("pveSync")["chapters"]).push(Value::table({{"chapterID", nextChapter}, {"sectionID", next}, {"status", int(BATTLE_ING)}}));
	}
	player.lord().battleGress = std::max(player.lord().battleGress, sectionID);
	player.push("pveSync", player.state("pveSync").clone());
	return true;
}

} // namespace server
