/*
 * Answers what alliances may choose from and what their members may do, straight from the tables.
 * Badges and languages come as lists or by number, and the limits through rule(). Permissions are
 * worked out from the row of a member's position.
 */
#include "app/common/read/allianceRead.h"

#include "app/common/ConfigManager.h"
#include "app/common/read/resourceRead.h"

#include <algorithm>

namespace game::allianceRead {

static std::vector<int> numbersOf(const char *table)
{
	// Collects the index column in the order in which the table gives its rows.
	std::vector<int> numbers;
	for (const Value &row : gConfig->getServerTable(table).items())
		numbers.push_back(row["index"].toInt());
	return numbers;
}

Value rule(const char *name)
{
	return gConfig->getServerConfig("alliance_variable", 1, true)[name];
}

std::string getFlag(int flagID)
{
	return resourceRead::getIcon(gConfig->getServerTable("alliance_flag")[flagID]["flagID"].toWhole());
}
std::string getPattern(int patternID)
{
	return resourceRead::getIcon(gConfig->getServerTable("alliance_pattern")[patternID]["patternID"].toWhole());
}
std::vector<int> getFlagList()
{
	return numbersOf("alliance_flag");
}
std::vector<int> getPatternList()
{
	return numbersOf("alliance_pattern");
}

std::vector<Language> getLanguageList()
{
	std::vector<Language> all;
	for (const Value &row : gConfig->getServerTable("alliance_language").items())
		all.push_back({row["id"].toInt(), row["language"].toText(), row["text"]});
	return all;
}
std::string getLanguage(int id)
{
	return gConfig->getServerTable("alliance_language")[id]["language"].toText();
}
Value getLanguageText(int id)
{
	return gConfig->getServerTable("alliance_language")[id]["text"];
}
int getLanguageIDByName(const std::string &language)
{
	// The name must match exactly, capitals included; the first match wins.
	for (const Language &one : getLanguageList())
		if (one.language == language)
			return one.id;
	return 0;
}
int getSystemLanguageID()
{
	int id = getLanguageIDByName(gConfig->getLanguage());
	// A client language that isn't in the list falls back to the language with ID 1.
	return id ? id : 1;
}

static Value rank(int position)
{
	return gConfig->getClientTable("alliance_rank")[position];
}

Value getRankName(int position)
{
	return rank(position)["rankName"];
}

bool hasPermission(int position, int permission, int targetPosition)
{
	// An entry is [permission, positions over which it holds]. If position 2 has [5, [3, 4]],
	// permission 5 holds over target 3 but not over target 2.
	for (const Value &right : rank(position)["permissions"].items()) {
		if (right.at(1) != permission)
			continue;
		// Without a target it is enough to have the permission at all, even one limited to some
		// positions.
		if (!targetPosition)
			return true;
		for (const Value &target : right.at(2).items())
			if (target == targetPosition)
				return true;
	}
	return false;
}

bool hasPermissionByList(int position, const std::vector<int> &permissions, int targetPosition)
{
	// One granted permission is enough; an empty list grants nothing.
	return std::any_of(permissions.begin(), permissions.end(),
					   [&](int one) { return hasPermission(position, one, targetPosition); });
}

} // namespace game::allianceRead
