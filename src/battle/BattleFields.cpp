/*
 * Runs the skills that belong to the battlefield and the followers that stand in for a unit.
 * enterFields() settles which field skills are active and when they first go off; fieldRound()
 * then counts them down and sets off those that are due. Followers join at the back in
 * createFollowers(), soak up damage from the front in followersTake() and strike in turn in
 * followersAttack(). What happens is added as action nodes under the given parent.
 */
#include "battle/Battle.h"

using engine::Value;

// The battlefield's own skills, and the followers that walk before their unit.
namespace battle {

static constexpr size_t mostFollowers = 5;

void Battle::enterFields(ActionNode &parent)
{
	std::vector<int> ids;
	if (const std::vector<int> *skills = config_->fieldSkillsOf(record_["fieldIDs"].at(wave_).toInt()))
		ids = *skills;
	for (const Value &id : record_["fieldSkills"].items())
		ids.push_back(id.toInt());
	std::vector<Field> kept;
	bool changed = false;
	for (int id : ids) {
		// A skill that is already running is taken over with its countdown and trigger count,
		// rather than started afresh.
		auto running = std::find_if(fields_.begin(), fields_.end(), [&](const Field &field) { return field.row->id == id; });
		if (running != fields_.end()) {
			kept.push_back(*running);
		} else if (const FieldSkillRow *row = config_->fieldSkill(id)) {
			Field field{row};
			// The number of enemies picks the length of the loop, with 2 rounds as the least; a
			// number outside the table leaves the field's default.
			size_t enemies = waves_.front().size();
			if (enemies >= 1 && enemies <= row->loopRounds.size())
				field.loopRound = std::max(2, row->loopRounds[enemies - 1]);
			// The offset shortens the first wait: a loop of 4 with offset 1 starts at 3, with
			// offset 4 at 0 and so at 4. The clamp catches larger ones: offset 9 gives -5, then
			// -1, then 1.
			field.leftRound = field.loopRound - row->offset;
			if (field.leftRound <= 0)
				field.leftRound += field.loopRound;
			field.leftRound = std::clamp(field.leftRound, 1, field.loopRound);
			kept.push_back(field);
			changed = true;
		}
	}
	// The size also differs when a skill has ended without a new one coming, which the loop above
	// can't notice.
	changed = changed || kept.size() != fields_.size();
	fields_ = std::move(kept);
	if (!changed)
		return;
	Value list = Value::list();
	for (const Field &field : fields_)
		list.push(field.row->id);
	parent.add(ActionEnum::FIELD_SKILL_LIST_SYNC, Value::table({{"skillIDList", list}}));
	for (const Field &field : fields_)
		tellRounds(field, parent);
}

void Battle::tellRounds(const Field &field, ActionNode &parent)
{
	parent.add(ActionEnum::FIELD_SKILL_ROUND_SYNC,
			   Value::table({{"skillFieldID", field.row->id}, {"loopRound", field.loopRound}, {"leftRound", field.leftRound}}));
}

void Battle::fieldRound(ActionNode &parent)
{
	for (Field &field : fields_) {
		// With a loop of 3, the rounds left are told as 2, 1, and then 3 again in the round in
		// which the skill goes off.
		if (--field.leftRound <= 0) {
			field.leftRound = field.loopRound;
			Value param = Value::table({{"skillFieldID", field.row->id}, {"triggerTimes", ++field.triggerTimes}});
			if (field.row->type == FieldSkillType::ATTRIBUTE) {
				ActionNode sync = parent.add(ActionEnum::FIELD_SKILL_ATTR_SYNC, param);
				// For this type the row's effect is the id of a buff; for the other it is the id
				// of a skill effect.
				if (const BuffRow *buff = config_->buff(field.row->effect))
					for (int side : {0, 1})
						for (Unit &unit : team(side))
							if (unit.reachable())
								addBuff(unit, *buff, nullptr, 0, sync);
			} else {
				ActionNode group = parent.add(ActionEnum::FIELD_SKILL_GROUP, param);
				const SkillEffectRow *effect = config_->skillEffect(field.row->effect);
				bool isAmongLords =
					std::ranges::any_of(team(1), [](const Unit &unit) { return unit.unitDataType == UnitDataType::Hero; });
				// Side 0 gets its turn just when heroes stand in team 1. An effect on the board
				// runs for side 1 alone, as there is one board and it would otherwise be changed
				// twice.
				for (int side : {1, 0}) // all heroes are its enemies, on whichever side they fight
					if (side == 1 || (isAmongLords && effect && effect->target.side != TargetRow::board)) {
						Cast cast{.side = side};
						runEffects({{field.row->effect, 1}}, cast, group);
					}
			}
		}
		tellRounds(field, parent);
	}
}

void Battle::createFollowers(Unit &owner, const EffectRow &effect, const Cast &, ActionNode &parent)
{
	const FollowerRow *row = config_->follower(effect.id);
	if (!row || !owner.reachable())
		return;
	Cast own{.caster = &owner, .side = owner.side};
	size_t count = static_cast<size_t>(std::clamp(effect.count, 1, int(mostFollowers)));
	// The oldest make room at the front: with 4 followers and 3 new ones, 4 + 3 - 5 = 2 leave. As
	// count is at most 5, no more can leave than are there.
	size_t leave = owner.followers.size() + count > mostFollowers ? owner.followers.size() + count - mostFollowers : 0;
	owner.followers.erase(owner.followers.begin(), owner.followers.begin() + static_cast<long>(leave));
	Value list = Value::list();
	for (size_t i = 0; i < count; i++) {
		owner.followers.push_back({row, std::max<int64_t>(1, amountOf(row->health, own, owner))});
		list.push(Value::table({{"followerID", row->id}, {"hp", owner.followers.back().hp}}));
	}
	parent.add(ActionEnum::FOLLOWER_CREATE,
			   Value::table({{"target", owner.reference()}, {"newFollowerList", list}, {"removeNum", leave}}));
}

// The one in front takes the blow, then the next. Gives what gets through.
int64_t Battle::followersTake(Unit &owner, int64_t damage, ActionNode &parent)
{
	if (owner.followers.empty() || damage <= 0)
		return damage;
	int fallen = 0;
	// With followers of 30 and 40 HP, a damage of 50 fells the first and leaves the second 20;
	// nothing gets through, and the action tells 1 removed and a top HP of 20.
	while (damage > 0 && !owner.followers.empty()) {
		int64_t taken = std::min(damage, owner.followers.front().hp);
		damage -= taken;
		if ((owner.followers.front().hp -= taken) == 0) {
			owner.followers.pop_front();
			fallen++;
		}
	}
	parent.add(ActionEnum::FOLLOWER_TOP_HP_SYNC,
			   Value::table({{"target", owner.reference()},
							 {"removeNum", fallen},
							 {"topHp", owner.followers.empty() ? 0 : owner.followers.front().hp}}));
	return damage;
}

void Battle::followersAttack(Unit &owner, ActionNode &parent)
{
	// The list's size and the owner's state are read again before each follower, since the effects
	// just run may have changed them.
	for (size_t i = 0; i < owner.followers.size() && !owner.dead; i++)
		if (int effect = owner.followers[i].row->effect) {
			ActionNode group = parent.add(
				ActionEnum::FOLLOWER_SKILL_GROUP,
				Value::table({{"target", owner.reference()}, {"caster", owner.reference()}, {"followerIndex", i + 1}}));
			Cast cast{.caster = &owner, .side = owner.side};
			runEffects({{effect, 1}}, cast, group);
		}
}

} // namespace battle
