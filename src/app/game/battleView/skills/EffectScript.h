#pragma once

#include "app/game/battleView/skills/SkillGroupAction.h"

#include <set>

namespace game {

// Plays the record of a sub-skill's effect: what its caster does, what flies or strikes, what is seen on those who are
// hit. The record's template (SkillEffectTemplateID) says in which order, and when each target is told.
class EffectScript {
public:
	// Nothing for a record without a known template. Dumps of the flows show the effect by its id.
	static Tab of(const std::string &efxResID, const Value &record, SkillAction &player);
	static Tab ofGroup(const std::string &efxResID, const Value &record,
					   SkillGroupAction &player); // of Main_SequenceDelay, which plays a whole group

	struct Kind;
	EffectScript(Value record, SkillAction &player, const Kind &kind);

private:
	Flow<> show(Context &c);
	Flow<> strikeOne(Context &c, int target, std::optional<double> rotation);
	Flow<> strikeArea(Context &c, std::optional<double> rotation);
	Flow<> strikeLink(Context &c, int target); // of a chain, from the one before
	void strikeLinksOf(int target);
	int chainedFrom(int target) const;                  // 0: it is struck first
	void strikeAllForShow(int target, double rotation); // a blow that does no harm yet
	Flow<> showHit(Context &c, int target, std::optional<double> rotation);
	void strikeOnce(int place, std::optional<double> rotation); // of the order, unless it has been struck
	void strikeAll(std::optional<double> rotation);
	void strikeByAndBy();
	void onFrameEvent(const std::string &event, int target, double rotation, int rules);
	void onHit(int target, double rotation);
	void onStagger(const std::string &event, double rotation);
	TabOf<double> phase(const std::string &block, int target, std::optional<double> rotation, int rules);
	void attacked(int target);                 // plays its reaction and is told
	void react(int target, const char *flash); // a block of the record; target 0: all
	void startAlong(const Tab &tab);

	Value record_;
	SkillAction &player_;
	const Kind &kind_;
	Context *script_ = nullptr;
	std::vector<int> order_;                  // in which targets are struck
	std::set<int> struck_;                    // places of it
	std::map<std::string, double> soundedAt_; // when each block was heard last
	double struckAt_ = -1;                    // when all were struck last
	int count_ = 0, hitCount_ = 0;
};

} // namespace game
