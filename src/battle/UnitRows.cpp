/*
 * Looks through the tables of heroes, enemies, skills and stages and gathers a line of text for
 * each reference that leads nowhere. The class goes table by table, notes in one shared string
 * which row it stands at and lets small helpers test that row. These report through one method,
 * which puts the string in front, so the place has to be set before a helper is called.
 */
#include "battle/UnitRows.h"

#include "engine/files/Table.h"

#include <algorithm>
#include <set>

using engine::Value;

namespace battle {

namespace {

class Check {
public:
	Check(const Value &tables, const Value &avatars, const Value &texts) : tables_(tables), avatars_(avatars), texts_(texts)
	{
		// A skill may be named by its row or by its activeID, so a reference passes when it meets
		// either.
		for (auto [id, row] : tables["skill_active"].entries()) {
			skills_.insert(id.toInt());
			skills_.insert(row["activeID"].toInt());
		}
	}

	std::vector<std::string> problems()
	{
		for (auto [id, row] : tables_["hero_template"].entries()) {
			where_ = "hero_template " + id.toText();
			skill(row["skillNormal"]);
			unit(row, row["avatar"]);
			need(row["heroID"] == id, "its heroID is", row["heroID"]);
			need(row["faction"].toInt() >= 1 && row["faction"].toInt() <= 5, "no element", row["faction"]);
		}
		for (const char *table : {"monster_state", "boss_state"})
			for (auto [id, row] : tables_[table].entries()) {
				where_ = std::string(table) + " " + id.toText();
				unit(row, row["avatarID"]);
			}
		for (const char *table : {"skill_active", "skill_buff"})
			for (auto [id, row] : tables_[table].entries()) {
				where_ = std::string(table) + " " + id.toText();
				for (const char *field : {"name", "desc"})
					text(row[field]);
			}
		for (auto [id, row] : tables_["battle_section"].entries())
			stage(id, row);
		// Moves the lines out, so an object gives its findings once.
		return std::move(lines_);
	}

private:
	void need(bool isThere, const char *what, const Value &which)
	{
		if (!isThere)
			lines_.push_back(where_ + ": " + what + " " + which.toText());
	}
	// An absent id passes here and in text(): they complain of wrong references, not of missing
	// ones.
	void skill(const Value &id) { need(!id || skills_.contains(id.toInt()), "no skill_active", id); }
	void text(const Value &id) { need(!id || texts_.has(id), "no text", id); }
	void unit(const Value &row, const Value &avatar)
	{
		const Value &active = row["skillActive"];
		if (active.isNumber())
			skill(active);
		for (const Value &id : active.items())
			skill(id);
		for (const Value &id : row["skillPassive"].items())
			need(tables_["skill_passive"].has(id), "no skill_passive", id);
		need(avatars_.has(avatar), "no avatar", avatar);
		// A missing name is told here, because text() lets an absent id pass.
		need(bool(row["name"]), "no name", {});
		text(row["name"]);
	}
	void stage(const Value &id, const Value &row)
	{
		where_ = "battle_section " + id.toText();
		need(!row["waves"].empty(), "no waves", {});
		if (const Value &weights = row["elimWeightID"])
			need(tables_["elim_weight"].has(weights), "no elim_weight", weights);
		int number = 0;
		for (const Value &wave : row["waves"].items()) {
			where_ = "battle_section " + id.toText() + " wave " + std::to_string(++number);
			need(!wave["monsters"].empty(), "no monsters", {});
			if (const Value &field = wave["fieldID"])
				need(tables_["field_state"].has(field), "no field_state", field);
			for (const Value &place : wave["monsters"].items())
				need(tables_["monster_state"].has(place["id"]) || tables_["boss_state"].has(place["id"]), "no enemy",
					 place["id"]);
		}
	}

	// References, not copies: the tables have to outlive the check, as they do where it is made
	// and used within one expression.
	const Value &tables_, &avatars_, &texts_;
	std::set<int> skills_; // by row and by group
	std::string where_;
	std::vector<std::string> lines_;
};

} // namespace

std::vector<std::string> unitProblems(const Value &tables, const Value &avatars, const Value &texts)
{
	return Check(tables, avatars, texts).problems();
}

std::vector<std::string> unitProblems(const Value &tables)
{
	// Both tables are temporaries that live until the call has returned, which is as long as the
	// check needs them.
	return unitProblems(tables, engine::readTable("tables/client/avatar"), engine::readTable("texts/en"));
}

} // namespace battle
