/*
 * Gathers the helpers for map geometry, typed ids, text checks, table reshaping and a short log
 * kept in memory. Ids arrive as Values, are read by number and then looked up in the sorted ranges
 * of ID_RANGE, on which the army methods rest. Text checks cut a string into characters first and
 * test them one by one. Lists are counted from 1 through Value::at, while the vectors here count
 * from 0. The kept lines are shared: print adds to them, and getLoginFailType and printed read
 * them.
 */
#include "app/common/helpers/serviceTools.h"

#include "app/common/helpers/serviceFunctions.h"
#include "app/common/util/util_utf8.h"
#include "engine/base/Errors.h"
#include "engine/base/Log.h"
#include "engine/base/Pattern.h"

#include <cctype>
#include <cstdio>
#include <cstdlib>
#include <stdexcept>

namespace game {

namespace {

constexpr int64_t tiers = 10'000'000;
const char *const unfitting = "配置表和分割数不对应";

std::optional<int64_t> number(const Value &id)
{
	// Read twice with different fallbacks, since a single one could not tell a real -1 from an id
	// that is no whole number. Only the latter gives -1 and then 0.
	int64_t read = id.toWhole(-1);
	return read == -1 && id.toWhole(0) == 0 ? std::nullopt : std::optional(read);
}

bool isOrdered(const Value &a, const Value &b)
{
	// Two numbers go by value, so 9 comes before 10; as texts, "10" would come before "9".
	return a.isNumber() && b.isNumber() ? a.toReal() < b.toReal() : a.toText() < b.toText();
}

} // namespace

const std::vector<IDRange> &ID_RANGE()
{
	// Built once, on first use. The ranges must stay ascending and apart, because rangeOf searches
	// them by halves; a new one belongs at its place in the order, not at the end.
	static const std::vector<IDRange> ranges = [] {
		std::vector<IDRange> made;
		for (int64_t hundred : {400, 500, 600, 700})
			made.push_back({hundred + 1, hundred + 10, gIDType::ARMY});
		made.push_back({801, 899, gIDType::TRAP});
		made.push_back({906, 910, gIDType::ARMY});
		made.push_back({10001, 10999, gIDType::RESOURCE});
		for (int tier = 0; tier < 10; tier++)
			for (int64_t hundred : {400, 500, 600, 700}) {
				int64_t base = tiers + tier * 1000 + hundred;
				// The first four tiers have 10 ids for each hundred, the next five 11 and the last
				// one 12, so the last tier's first range is 10009401 to 10009412.
				made.push_back({base + 1, base + (tier < 4 ? 10 : tier < 9 ? 11 : 12), gIDType::ARMY});
			}
		made.push_back({200'000'000, 299'999'999, gIDType::ITEM});
		return made;
	}();
	return ranges;
}

std::optional<bool> VellDisInList(const Value &data, const Value &dataList)
{
	if (!dataList.isList() && !dataList.isTable()) {
		log("dataList is not a table value !");
		return false;
	}
	if (data.isList() || data.isTable()) {
		// Collections may nest, as each member is asked for in the same way. An empty one counts
		// as contained.
		for (const Value &item : data.items())
			if (VellDisInList(item, dataList) == std::optional(false))
				return false;
		return true;
	}
	if (!data.isNumber() && !data.isText()) {
		log("data is invalid !");
		return {};
	}
	for (const Value &item : dataList.items())
		if (item == data)
			return true;
	return false;
}

Value ZadaDSortMessTable(const Value &table)
{
	std::vector<std::pair<Value, Value>> sorted;
	for (auto [key, value] : table.entries())
		sorted.emplace_back(key, value);
	// The keys only decide the order and are dropped afterwards; the result holds the values
	// alone.
	std::stable_sort(sorted.begin(), sorted.end(), [](auto &a, auto &b) { return isOrdered(a.first, b.first); });
	Value list = Value::list();
	for (auto &entry : sorted)
		list.push(entry.second);
	return list;
}

KeyValues VellDchangeToMap(const Value &list)
{
	if (!list.isList() || list.size() % 2 != 0) {
		log(list.isList() ? "list is invalid !" : "list is not a table value !");
		return {false, list};
	}
	// Steps over pairs from place 1: the list a, 1, b, 2 gives two records, with keys a and b. The
	// even size checked above keeps i + 1 inside the list.
	Value pairs = Value::list();
	for (int64_t i = 1; i < int64_t(list.size()); i += 2)
		pairs.push(Value::table({{"key", list.at(i)}, {"value", list.at(i + 1)}}));
	return {true, pairs};
}

} // namespace game

namespace game::serviceFunctions {

// --- the world map

HitPoint getHitPoint(Point p1, Point p2, Point p3, Point p4)
{
	auto slope = [](Point a, Point b) { return (a.y - b.y) / (a.x - b.x); };
	auto rounded = [](double value) { // so that an end counts as met
		char digits[40];
		std::snprintf(digits, sizeof digits, "%.14g", value);
		return std::strtod(digits, nullptr);
	};
	// An upright line has no slope, and the division would be by 0, so it is kept apart and its x
	// is put into the other line's equation.
	bool isUpright1 = p1.x == p2.x, isUpright2 = p3.x == p4.x;
	if (isUpright1 && isUpright2)
		return {};
	// Lines as y = k * x + b. For (0,0)-(4,4) and (0,4)-(4,0), k is 1 and -1 and b is 0 and 4, so
	// they meet at x = 4 / 2 = 2 and y = 4 / 2 = 2.
	double k1 = isUpright1 ? 0 : slope(p1, p2), k2 = isUpright2 ? 0 : slope(p3, p4), b1 = p1.y - k1 * p1.x, b2 = p3.y - k2 * p3.x;
	Point at;
	if (isUpright1)
		at = {p1.x, k2 * p1.x + b2};
	else if (isUpright2)
		at = {p3.x, k1 * p3.x + b1};
	else if (k1 == k2)
		return {{}, true};
	else
		at = {-(b1 - b2) / (k1 - k2), (k1 * b2 - k2 * b1) / (k1 - k2)};
	// Must come before the test of the ends: 0.30000000000000004 becomes 0.3 and so still meets an
	// end at 0.3.
	at = {rounded(at.x), rounded(at.y)};
	// The point already lies on both endless lines, so being within the box around a segment's
	// ends is enough to lie on the segment. The ends may come in either order.
	auto isWithin = [at](Point a, Point b) {
		return at.x >= std::min(a.x, b.x) && at.x <= std::max(a.x, b.x) && at.y >= std::min(a.y, b.y) &&
			   at.y <= std::max(a.y, b.y);
	};
	if (!isWithin(p1, p2) || !isWithin(p3, p4))
		return {};
	return {at, false};
}

bool lineIntersectRang(Point p1, Point p2, const MapRect &rect)
{
	const auto &[left, low, right, high] = rect;
	// The first corner is repeated to close the outline. Only the four sides are tested, so a
	// segment wholly inside the rectangle gives false.
	const Point corners[] = {{left, low}, {right, low}, {right, high}, {left, high}, {left, low}};
	for (int i = 0; i < 4; i++)
		if (getHitPoint(p1, p2, corners[i], corners[i + 1]).point)
			return true;
	char line[400];
	std::snprintf(
		line, sizeof line,
		"serviceFunctions.lineIntersectRang false,x=%.0f,y=%.0f,x1=%.0f,y1=%.0f,startX=%.0f,startY=%.0f,endX=%.0f,endY=%.0f",
		p1.x, p1.y, p2.x, p2.y, left, low, right, high);
	log(line);
	return false;
}

double getTwoPointDistance(double x1, double y1, double x2, double y2)
{
	return std::hypot(x2 - x1, y2 - y1);
}

// The distance to the segment, not to the endless line: beyond an end it is the distance to that
// end.
double pointToLine(double x1, double y1, double x2, double y2, double x0, double y0)
{
	constexpr double tiny = 0.000001;
	double a = getTwoPointDistance(x1, y1, x2, y2), b = getTwoPointDistance(x1, y1, x0, y0),
		   c = getTwoPointDistance(x2, y2, x0, y0);
	if (b <= tiny || c <= tiny)
		return 0;
	// By Pythagoras, this holds when the angle at the first end is 90 degrees or more, so that end
	// is nearest. A segment without length is treated as its first point, which also keeps the
	// division by a below from being one by 0.
	if (a <= tiny || c * c >= a * a + b * b)
		return b;
	if (b * b >= a * a + c * c)
		return c;
	double p = (a + b + c) / 2;
	// Heron's area, doubled and divided by the base, is the height. With a = 5, b = 3, c = 4: p =
	// 6, the area is 6 and the distance 12 / 5 = 2.4.
	return 2 * std::sqrt(std::max(0.0, p * (p - a) * (p - b) * (p - c))) / a; // a point on the line may come out below 0
}

Point getPosFromMapKey(int64_t key)
{
	// The key is x * 10000 + y, so y must stay below 10000: 1230045 is x 123, y 45.
	return {double(key / 10000), double(key % 10000)};
}

int getMapObjSizeByMapType(gMapObjTypeDef kind)
{
	switch (kind) {
	case gMapObjTypeDef::mapObjTypeCastale: return gCastleSize;
	case gMapObjTypeDef::mapObjTypeBattery: return gBatterySize;
	case gMapObjTypeDef::mapObjTypePlayer: return gCitySize;
	case gMapObjTypeDef::mapObjTypeRelics: return gRelicsSize;
	}
	return gMapObjDefaultSize;
}

std::string getKingdomFormatName(const std::string &name, const Value &kingdomID)
{
	return (name.empty() ? "Kingdom" : name) + "#" + kingdomID.toText();
}

// --- ids

namespace {

const IDRange *rangeOf(int64_t id)
{
	auto &ranges = ID_RANGE();
	// Finds the first range that starts after the id; only the one before it can hold the id. For
	// 411 that is 401 to 410, whose END is too low, so there is none.
	auto next = std::upper_bound(ranges.begin(), ranges.end(), id,
								 [](int64_t wanted, const IDRange &range) { return wanted < range.START; });
	return next != ranges.begin() && id <= std::prev(next)->END ? &*std::prev(next) : nullptr;
}

bool isOfType(const Value &id, gIDType type)
{
	// An id that can't be read is of no type, and nothing is logged, unlike in getIDType.
	auto read = number(id);
	const IDRange *range = read ? rangeOf(*read) : nullptr;
	return range && range->IDTYPE == type;
}

} // namespace

bool isArmyID(const Value &id)
{
	return isOfType(id, gIDType::ARMY);
}

bool isTrapID(const Value &id)
{
	return isOfType(id, gIDType::TRAP);
}

std::optional<gIDType> getIDType(const Value &id)
{
	// Nothing at all is a quiet miss; only an id that is there but fits no range gets a line in
	// the log.
	if (id.isNothing())
		return {};
	auto read = number(id);
	if (const IDRange *range = read ? rangeOf(*read) : nullptr)
		return range->IDTYPE;
	log("invalid id:" + id.toText());
	return {};
}

bool isResourceID(const Value &id)
{
	int64_t read = number(id).value_or(0);
	// Goes by the values of gIDDef, not by the RESOURCE range of ID_RANGE.
	return (read >= int64_t(gIDDef::FOOD) && read <= int64_t(gIDDef::MITHRIL)) || read == int64_t(gIDDef::STEEL) ||
		   read == int64_t(gIDDef::CRYSTAL);
}

int armyType(int64_t armyID)
{
	// The hundreds digit tells the type: 401 gives 1 and 10002705 gives 7 - 3 = 4, while 906 has a
	// 9 and gives 13. Anything but an army gives 0.
	int64_t hundred = armyID % 1000 / 100;
	return !isArmyID(armyID) ? 0 : hundred == 9 ? 13 : int(hundred - 3);
}

Value transformArmyID(const Value &armyID, int tier)
{
	auto id = number(armyID);
	if (!id || tier < 1)
		return armyID;
	// Keeps the last three digits and replaces the tier: 403 at tier 2 becomes 10001403. What is
	// no army id after this, such as 10000906 from 906, makes the method return the id it was
	// given.
	int64_t changed = tiers + (tier - 1) * int64_t(1000) + *id % 1000;
	if (!isArmyID(changed))
		return armyID;
	log("army log: serviceFunctions.transformArmyID  oldArmyID(" + armyID.toText() + ") -> newArmyID(" + std::to_string(changed) +
		"), wlv(" + std::to_string(tier) + ")");
	return changed;
}

std::map<int, int> getArmyPercentData(const std::vector<ArmyEntry> &list, const std::function<int(int64_t)> &typeOf)
{
	std::map<int, int64_t> counts;
	int64_t total = 0;
	for (auto [id, num] : list) {
		// Entries without a real id or number get type 0, which the next line leaves out of the
		// total too, and typeOf is not asked about them.
		int type = id > 0 && num > 0 ? typeOf(id) : 0;
		if ((type >= 1 && type <= 8) || type == 13) {
			counts[type] += num;
			total += num;
		}
	}
	std::map<int, int> shares;
	// Shares are cut to whole percents, so three equal types give 33 each and 99 together. The
	// total can't be 0 here, since a type is listed only after a positive number was added.
	for (auto [type, count] : counts)
		shares[type] = int(count * 100 / total);
	return shares;
}

// --- texts

namespace {

std::string lower(std::string_view text)
{
	std::string small(text);
	for (char &c : small)
		c = char(std::tolower(uint8_t(c)));
	return small;
}

bool isAscii(char c, int (*kind)(int))
{
	// Bytes from 128 up belong to longer UTF-8 characters. They are refused before kind sees them,
	// whatever the locale would say of them.
	return uint8_t(c) < 128 && kind(c);
}

} // namespace

int vagueCompare(const Value &typed, const Value &reference)
{
	if (!typed.isText() || !reference.isText())
		return 0;
	if (typed == reference)
		return 1;
	// The typed text has to be the beginning: "al" fits "Alice", "ice" does not. Texts that differ
	// only in case also give 2, as 1 is for equal ones.
	return lower(reference.text()).starts_with(lower(typed.text())) ? 2 : 0;
}

std::vector<std::string> formatStr2Table(std::string_view text)
{
	std::vector<std::string> runs;
	bool isRun = false;
	for (char c : text) {
		bool isPart = isAscii(c, std::isalnum);
		// A run opens only where a letter or digit follows something else, so back() below has one
		// to add to. "ab-12" gives "ab" and "12".
		if (isPart && !isRun)
			runs.emplace_back();
		if (isPart)
			runs.back() += c;
		isRun = isPart;
	}
	return runs;
}

std::vector<std::string> split(const Value &value, std::string_view separator)
{
	if (!value.isText())
		return {};
	std::string_view text = value.text();
	std::vector<std::string> fields;
	size_t from = 0;
	while (!separator.empty()) {
		auto found = findPattern(text, separator, from);
		// An empty match would leave from where it is and the loop would never end, so it counts
		// as no match. The separator is a pattern, and its special characters act as such.
		if (!found || found->end == found->begin)
			break;
		fields.emplace_back(text.substr(from, found->begin - from));
		from = found->end;
	}
	// The rest after the last separator is a field even when empty, so a text gives at least one
	// field.
	fields.emplace_back(text.substr(from));
	return fields;
}

bool isEmojiCodePoint(int64_t code)
{
	static constexpr std::pair<int, int> ranges[] = {{0x2000, 0x200F}, {0x2028, 0x202F}, {0x203C, 0x203C}, {0x2049, 0x2049},
													 {0x205F, 0x205F}, {0x2065, 0x206F}, {0x2100, 0x214F}, {0x2300, 0x23FF},
													 {0x2600, 0x27BF}, {0x2900, 0x297F}, {0x2B00, 0x2BFF}, {0x303D, 0x303D},
													 {0x3200, 0x32FF}, {0xD800, 0xDFFF}, {0xE000, 0xF8FF}, {0xFE00, 0xFE0F}};
	return code >= 0x10000 || std::any_of(std::begin(ranges), std::end(ranges),
										  [code](auto range) { return code >= range.first && code <= range.second; });
}

std::optional<int64_t> utf8_decode(std::string_view character)
{
	if (character.empty())
		return {};
	auto lead = uint8_t(character[0]);
	if (lead < 128)
		return character.size() == 1 ? std::optional<int64_t>(lead) : std::nullopt;
	// How many bytes follow the lead. Continuation bytes and leads from 0xF8 up can't begin a
	// character and give 0, which the next line refuses, as it does a text of more than one
	// character.
	size_t more = lead >= 0xF8 ? 0 : lead >= 0xF0 ? 3 : lead >= 0xE0 ? 2 : lead >= 0xC0 ? 1 : 0;
	if (more == 0 || character.size() != more + 1)
		return {};
	// The mask leaves the lead's own bits: 5, 4 or 3 of them for 1, 2 or 3 more bytes. C3 A9 gives
	// 3, then 3 << 6 | 0x29 = 0xE9.
	int64_t code = lead & (0x3F >> more);
	for (char c : character.substr(1)) {
		if ((uint8_t(c) & 0xC0) != 0x80)
			return {};
		code = code << 6 | (uint8_t(c) & 0x3F);
	}
	constexpr int64_t shorter[] = {0, 0x7F, 0x7FF, 0xFFFF}; // what fewer bytes can say must not take more
	return code > shorter[more] && code <= 0x10FFFF ? std::optional(code) : std::nullopt;
}

std::optional<bool> isEmojiChar(std::string_view character)
{
	auto code = utf8_decode(character);
	return code ? std::optional(isEmojiCodePoint(*code)) : std::nullopt;
}

std::vector<std::string> convertStringToArray(std::string_view text)
{
	return SplitStringUTF8ToCharList(text);
}

bool isMatchPerfectly(std::string_view text, const std::function<bool(std::string_view)> &test)
{
	auto characters = convertStringToArray(text);
	// An empty text does not match, though all_of alone would say that it does; an empty test
	// gives false instead of being called.
	return test && !characters.empty() && std::all_of(characters.begin(), characters.end(), test);
}

bool isMatchEnNumAndArPerfectly(std::string_view text)
{
	return isMatchPerfectly(
		text, [](std::string_view one) { return isArAlphabet(one) || isEnAlphabet(one) || isAscii(one[0], std::isdigit); });
}

bool isArAlphabet(std::string_view character)
{
	// Lead bytes 216 to 219 with one continuation byte cover U+0600 to U+06FF, so the digits and
	// marks of that block pass as well as its letters.
	return character.size() == 2 && uint8_t(character[0]) >= 216 && uint8_t(character[0]) <= 219 &&
		   (uint8_t(character[1]) & 0xC0) == 0x80;
}

bool isEnAlphabet(std::string_view character)
{
	return std::any_of(character.begin(), character.end(), [](char c) { return isAscii(c, std::isalpha); });
}

// --- tables

Value tableFormat(const Value &flat, const std::vector<std::string> &names)
{
	// Comes first, as the remainder below would divide by 0 without names.
	if (names.empty())
		return flat;
	if (flat.size() % names.size() != 0)
		throw std::logic_error(unfitting);
	Value records = Value::list();
	// One record for each names.size() values: 1, 2, 3, 4 with the names "id" and "num" give two
	// records. The + 1 turns the offset into a place for at, which counts from 1.
	for (size_t from = 0; from < flat.size(); from += names.size()) {
		Value record = Value::table();
		for (size_t i = 0; i < names.size(); i++)
			record.set(names[i], flat.at(int64_t(from + i) + 1));
		records.push(record);
	}
	return records;
}

Value tableFormatToMap(const Value &flat)
{
	if (flat.size() % 2 != 0)
		throw std::logic_error(unfitting);
	Value map = Value::table();
	for (int64_t i = 1; i < int64_t(flat.size()); i += 2)
		map.set(flat.at(i), flat.at(i + 1));
	return map;
}

Value mapConvertArrayAndSort(const Value &map, std::function<bool(const Value &, const Value &)> compare)
{
	ValueList sorted;
	for (const Value &item : map.items())
		sorted.push_back(item);
	// A compare of the caller's must be a strict order, false for equal items, as std::stable_sort
	// demands. Equal items keep the order in which the map gave them.
	std::stable_sort(sorted.begin(), sorted.end(), compare ? compare : isOrdered);
	return sorted;
}

void deepMerge(Value &destination, const Value &source)
{
	for (auto [key, value] : source.entries()) {
		bool isTable = value.isTable() || value.isList();
		Value there = destination[key];
		// A plain value replaces whatever is there, even a table, and a missing key is taken over
		// whole. Only a table that meets a table is merged key by key; one that meets a plain
		// value is logged and leaves it as it was.
		if (!isTable || there.isNothing()) {
			destination.set(key, value);
		} else if (there.isTable() || there.isList()) {
			deepMerge(there, value);
			// Set again so that the result does not depend on whether there shares its content
			// with the destination.
			destination.set(key, there);
		} else {
			log("serviceFunctions.deepMerge type not same");
		}
	}
}

// --- diagnosis

namespace {

std::vector<std::string> &lines()
{
	static std::vector<std::string> kept;
	return kept;
}

} // namespace

void print(const ValueList &values)
{
	constexpr size_t most = 200;
	auto &kept = lines();
	// Trimmed before the new line is added, so up to 201 lines are kept, and the oldest go first.
	if (kept.size() > most)
		kept.erase(kept.begin(), kept.end() - most);
	std::string line = std::to_string(deviceTime());
	// Values follow the time and each other without a space; callers that want one must pass it.
	for (const Value &value : values)
		line += value.isText() ? value.toText() : value.dump();
	kept.push_back(line);
}

const std::vector<std::string> &printed()
{
	return lines();
}

std::string getLoginFailType(const std::string &type)
{
	std::string told = type + ":";
	for (size_t i = 0; i < lines().size(); i++)
		told += " " + std::to_string(i + 1) + " " + lines()[i] + "\r\n";
	return told;
}

void exception(const std::string &message)
{
	const std::string line(59, '=');
	log(line);
	log("PEX EXCEPTION: " + message + "\n");
	log(stackTrace(1));
	log(line);
}

} // namespace game::serviceFunctions
