#pragma once

#include "engine/base/Geometry.h"
#include "engine/base/Value.h"

#include <optional>

// Older tools of the world map, of ids and of texts and tables. Each is a plain function; only the log keeps anything.
namespace game {

enum class gIDType { ARMY = 1, TRAP, RESOURCE, ITEM };
enum class gMapObjTypeDef { mapObjTypeCastale = 1, mapObjTypeBattery, mapObjTypePlayer, mapObjTypeRelics };
constexpr int gCastleSize = 4, gBatterySize = 2, gCitySize = 2, gRelicsSize = 2, gMapObjDefaultSize = 1; // in tiles

enum class gIDDef { FOOD = 1002, WOOD, IRON, MITHRIL, STEEL = 1027, CRYSTAL };

struct IDRange {
	int64_t START, END;
	gIDType IDTYPE;
};
const std::vector<IDRange> &ID_RANGE(); // ascending, none in another

// Numbers and texts: whether the list has it. Lists: whether it has all of them.
std::optional<bool> VellDisInList(const Value &data, const Value &dataList);
Value ZadaDSortMessTable(const Value &table); // its values by their keys
struct KeyValues {
	bool isSound;
	Value result; // {{key, value}, ...}, or what was given
};
KeyValues VellDchangeToMap(const Value &list);

} // namespace game

namespace game::serviceFunctions {

// --- the world map
struct HitPoint {
	std::optional<Point> point;
	bool isParallel = false; // two upright ones aren't told
};
HitPoint getHitPoint(Point p1, Point p2, Point p3, Point p4);
struct MapRect {
	double startX, startY, endX, endY;
};
bool lineIntersectRang(Point p1, Point p2, const MapRect &rect); // meets an edge; one that lies inside doesn't
double getTwoPointDistance(double x1, double y1, double x2, double y2);
inline double lineSpace(double x1, double y1, double x2, double y2)
{
	return getTwoPointDistance(x1, y1, x2, y2);
}
inline double getMapDistance(double x1, double y1, double x2, double y2)
{
	return getTwoPointDistance(x1, y1, x2, y2) * 100;
}
double pointToLine(double x1, double y1, double x2, double y2, double x0, double y0); // from (x0, y0) to the segment
inline bool isPointSame(Point a, Point b)
{
	return a == b;
}
// The key of a tile; each place is from 0 to 9999.
inline int64_t getMapKey(int x, int y)
{
	return int64_t(x) * 10000 + y;
}
Point getPosFromMapKey(int64_t key);
int getMapObjSizeByMapType(gMapObjTypeDef kind);
std::string getKingdomFormatName(const std::string &name, const Value &kingdomID); // "Name#7"

// --- ids; numbers, or texts of them
bool isArmyID(const Value &id);
bool isTrapID(const Value &id);
bool isResourceID(const Value &id);                   // one of gIDDef
int armyType(int64_t armyID);                         // 1 to 4, 13 for what only guards; 0: no army
Value transformArmyID(const Value &armyID, int tier); // the same unit of another tier, from 1; itself where there is none
std::optional<gIDType> getIDType(const Value &id);
struct ArmyEntry {
	int64_t id, num;
};
// Whole percents by the army's type, rounded down.
std::map<int, int> getArmyPercentData(const std::vector<ArmyEntry> &list,
									  const std::function<int(int64_t id)> &typeOf = armyType);

// --- texts
int vagueCompare(const Value &typed, const Value &reference);    // 1: the same; 2: its beginning, in any case; 0: neither
std::vector<std::string> formatStr2Table(std::string_view text); // its runs of letters and digits
std::vector<std::string> split(const Value &text, std::string_view separator); // a pattern, as findPattern() reads it
bool isEmojiCodePoint(int64_t code);
std::optional<int64_t> utf8_decode(std::string_view character); // of exactly one
std::optional<bool> isEmojiChar(std::string_view character);
std::vector<std::string> convertStringToArray(std::string_view text); // its characters
bool isMatchPerfectly(std::string_view text,
					  const std::function<bool(std::string_view)> &test); // all characters, and there are some
bool isMatchEnNumAndArPerfectly(std::string_view text);                   // Arabic and English letters and digits
bool isArAlphabet(std::string_view character);
bool isEnAlphabet(std::string_view character);

// --- tables
inline Value table_copy_table(const Value &table)
{
	return table.isTable() || table.isList() ? table.clone() : Value();
}
Value tableFormat(const Value &flat, const std::vector<std::string> &names); // records of so many values each
Value tableFormatToMap(const Value &flat);                                   // key, value, key, value...
Value mapConvertArrayAndSort(const Value &map, std::function<bool(const Value &, const Value &)> compare = {});
void deepMerge(Value &destination, const Value &source);

// --- diagnosis: the last 201 lines, told with the reason of a failed login
void print(const ValueList &values);
const std::vector<std::string> &printed();
std::string getLoginFailType(const std::string &type);
void exception(const std::string &message); // on the console, with who has called

} // namespace game::serviceFunctions
