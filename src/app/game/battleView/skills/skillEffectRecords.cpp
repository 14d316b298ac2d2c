/*
 * Finds the rows of skill_show by effect id and puts an element's word in place of the wildcard. A
 * row is looked up by the exact id first, then by the id with its element word turned back into
 * the wildcard; ids() goes the other way and spells such rows out. problems() sends each of these
 * ids through of() and hands the filled record to a Checker, which gathers lines of text instead
 * of stopping at the first mistake. Records are built anew on each call, and the table itself
 * stays as it is.
 */
#include "app/game/battleView/skills/skillEffectRecords.h"

#include "app/common/ConfigManager.h"
#include "app/common/read/soundRead.h"
#include "app/constdef/CommonDef.h"
#include "app/game/battleView/BattleDef.h"
#include "engine/layout/Layouts.h"
#include "engine/media/VideoSprite.h"

#include <set>

namespace game::skillEffectRecords {

namespace {

constexpr std::string_view wildcard = "{element}";
// The order is that of the element numbers: of() takes number 1 as "fire" and 5 as "holy".
constexpr const char *words[] = {"fire", "ice", "nature", "dark", "holy"};

std::string replaced(std::string text, std::string_view what, std::string_view with)
{
	// The search goes on behind the inserted text, so a replacement that contains the searched
	// word is not replaced again. The searched word must not be empty, or the loop would not end.
	for (size_t at = text.find(what); at != std::string::npos; at = text.find(what, at + with.size()))
		text.replace(at, what.size(), with);
	return text;
}

// Walks through lists and tables and builds new ones, so the configured row is not changed. Keys
// stay as they are; wildcards are filled in values alone.
Value filled(const Value &record, const std::string &word)
{
	if (record.isText())
		return replaced(record.toText(), wildcard, word);
	if (record.isList()) {
		Value list = Value::list();
		for (const Value &item : record.items())
			list.push(filled(item, word));
		return list;
	}
	if (!record.isTable())
		return record;
	Value table = Value::table();
	for (auto [key, value] : record.entries())
		table.set(key, filled(value, word));
	return table;
}

Value rows()
{
	return gConfig->getClientTable("skill_show");
}

// --- the check

// Which blocks a template can't do without.
const std::map<std::string, std::vector<const char *>, std::less<>> &templates()
{
	static const std::map<std::string, std::vector<const char *>, std::less<>> needed = [] {
		std::map<std::string, std::vector<const char *>, std::less<>> all;
		// Each known template gets an entry, at first with an empty list. Checker::check can
		// therefore tell an unknown template by its absence from the map.
		for (auto &member : membersOf<BattleDef::SkillEffectTemplateID>())
			all[std::string(member.name)];
		// These names must be spelled as in the enum: a new spelling would enter the map as one
		// more known template.
		all["Sub_SingleBullet"] = {"attackParam", "hitParam"};
		for (const char *name : {"Sub_SplashPointTo", "Sub_SplashFakeAttacks", "Sub_FullScreenPointTo", "Sub_AllFakeAttacks",
								 "Sub_AllMutipleBullet"})
			all[name] = {"attackParam"};
		all["Sub_SplashStaggerAttack"] = {"castParam"};
		return all;
	}();
	return needed;
}

class Checker {
public:
	// The list is held by reference and must outlive the checker.
	explicit Checker(std::vector<std::string> &problems) : problems_(problems) {}
	void check(const std::string &id, const Value &record);

private:
	void block(const std::string &where, const Value &param);
	void frameEvents(const std::string &where, const Value &events);
	void tell(const std::string &where, const std::string &what) { problems_.push_back("skill_show " + where + ": " + what); }
	template <class Enum> void member(const std::string &where, const Value &param, const char *field)
	{
		// A missing field is fine, as these types are optional. A name that the enum lacks is
		// told.
		if (param[field] && !membersOf<Enum>().value(param[field].text()))
			tell(where, std::string(field) + " " + param[field].toText() + " is unknown");
	}
	std::vector<std::string> &problems_;
};

void Checker::check(const std::string &id, const Value &record)
{
	static const std::set<std::string, std::less<>> known{
		"efxTemplateID",    "noAttackedAction", "subDelay",    "castParam",    "attackParam", "hitParam",
		"chainAttackParam", "chainHitParam",    "damageParam", "fakeHitParam", "blackParam",  "shakeParam"};
	// Without a known template it is not clear which blocks are needed, so the check of this
	// record ends here.
	auto needed = templates().find(record["efxTemplateID"].text());
	if (needed == templates().end())
		return tell(id, "efxTemplateID " + record["efxTemplateID"].toText() + " is unknown");
	for (const char *field : needed->second)
		if (!record[field])
			tell(id, std::string("has no ") + field);
	for (auto [key, value] : record.entries())
		if (!known.contains(key.text()))
			tell(id, key.toText() + " is unknown");
	// A block with a staggerTriggerInterval and no efxName merely sets the timing. It shows no
	// effect and is left out of the check.
	for (const char *field : {"castParam", "attackParam", "hitParam", "chainAttackParam", "chainHitParam"})
		if (const Value &param = record[field]; param && !(param.size() && param["staggerTriggerInterval"] && !param["efxName"]))
			block(id + " " + field, param);
}

void Checker::block(const std::string &where, const Value &param)
{
	std::string name = param["efxName"].toText();
	bool isVideo = param["efxIsVideo"].toBool();
	// Without a name there is nothing to look up, and the block's other fields are not checked.
	if (name.empty())
		return tell(where, "has no efxName");
	if (isVideo ? !isVideoThere(videoPath(name)) : layouts().path(name).empty())
		tell(where, (isVideo ? "no video " : "no layout ") + name);
	if (std::string cue = param["sfxName"].toText(); !cue.empty() && soundRead::getCueFileName(cue).empty())
		tell(where, "no sound " + cue);
	for (const char *field : {"efxPosType", "efxEndPosType"})
		if (param[field] && !BattleDef::SkillEffectPositionType(param[field].text()))
			tell(where, std::string(field) + " " + param[field].toText() + " is unknown");
	member<BattleDef::SkillEffectRotationType>(where, param, "efxRotationType");
	member<BattleDef::SkillEffectFlipXType>(where, param, "efxFlipXType");
	member<BattleDef::SkillEffectFlipYType>(where, param, "efxFlipYType");
	member<BattleDef::SkillEffectScaleXType>(where, param, "efxScaleXType");
	member<BattleDef::SkillEffectScaleYType>(where, param, "efxScaleYType");
	// An offset has to give both numbers. The place itself may be missing.
	for (const char *field : {"offset", "nodeAniOffset"})
		if (const Value &place = param[field]; place && !(place["x"].isNumber() && place["y"].isNumber()))
			tell(where, std::string(field) + " has no x or no y");
	frameEvents(where, param["vfxFrameEvents"]);
}

void Checker::frameEvents(const std::string &where, const Value &events)
{
	static const std::set<std::string, std::less<>> keywords{"Next", "Shake", "Hurt", "Hit", "Stagger"};
	for (const Value &event : events.items()) {
		if (event["frame"].toInt() < 1)
			tell(where, "a frame event is told before the first frame");
		std::string name = event["name"].toText();
		// Names are keywords joined by "_", each with digits after it if need be. "Hit2_Shake"
		// gives "Hit2", cut to "Hit", then from = 5 gives "Shake", and from = 11 ends the loop.
		// Because of the "<=", an empty name or a "_" at the end yields an empty word, which is
		// told as unknown.
		for (size_t from = 0; from <= name.size();) {
			size_t to = std::min(name.find('_', from), name.size());
			std::string word = name.substr(from, to - from);
			// A word made of digits alone has no last other character; npos + 1 is 0, so the whole
			// word is erased.
			word.erase(word.find_last_not_of("0123456789") + 1);
			if (!keywords.contains(word))
				tell(where, "nobody knows the frame event " + name);
			from = to + 1;
		}
	}
}

} // namespace

Value of(const std::string &efxResID, int element)
{
	// Numbers outside 1 to 5 are drawn to the nearest end, so 0 gives "fire" and 9 gives "holy".
	std::string casters = words[std::clamp(element, 1, 5) - 1];
	if (const Value row = rows()[efxResID])
		return filled(row, casters);
	// "bolt_ice" is looked up as "bolt_{element}" and filled with "ice", whatever the caster's
	// element. A word may also be found by chance: "device_dark" first becomes
	// "dev{element}_dark", and if there is no such row, the loop goes on to "dark".
	for (const char *word : words)
		if (efxResID.find(word) != std::string::npos)
			if (const Value row = rows()[replaced(efxResID, word, wildcard)])
				return filled(row, word);
	return {};
}

std::vector<std::string> ids()
{
	std::vector<std::string> all;
	// A row with the wildcard in its id yields five ids, one for each word.
	for (auto [key, row] : rows().entries())
		if (std::string id = key.toText(); id.find(wildcard) == std::string::npos)
			all.push_back(id);
		else
			for (const char *word : words)
				all.push_back(replaced(id, wildcard, word));
	return all;
}

std::vector<std::string> problems()
{
	std::vector<std::string> lines;
	Checker checker(lines);
	// Such a row is checked once per element, because its layouts, videos and sounds can differ by
	// element and one of them may be absent.
	for (const std::string &id : ids())
		checker.check(id, of(id));
	return lines;
}

} // namespace game::skillEffectRecords
