/*
 * Turns requests from developer tools into operations of the running battle. Units are looked up
 * in the battle's view to read their present values, but they are never written there: each change
 * goes through send as an operation, and send drops it when no battle runs. The team functions
 * walk the places from 1 to 5 and build on the functions for a single unit. The values sent for
 * health and energy are new totals, not differences.
 */
#include "app/game/developer/workshop/BattleCheatUtils.h"

#include "app/game/battleView/BattleView.h"
#include "app/game/gameFlow/gamePlay/battle/GameBattle.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"

namespace game::developer::BattleCheatUtils {

using BattleDef::OpType;

// Places are counted from 1, so loops over a team run from 1 up to and including this.
constexpr int places = 5;

const std::vector<BattleAttribute> &GetBattleAttributes()
{
	// Built once and never changed afterwards, so callers may keep pointers to its elements.
	static const std::vector<BattleAttribute> all = [] {
		// in the order of the rules' own list
		constexpr std::pair<const char *, const char *> texts[] = {
			{"当前生命", "现在的生命值"},
			{"生命上限", "基础生命上限"},
			{"生命百分比", "生命上限加成，万分比"},
			{"生命附加", "生命上限附加值"},
			{"当前能量", "现在的能量值"},
			{"能量上限", "释放技能所需能量"},
			{"回能速度", "能量获取加成，万分比"},
			{"阵营", "1火 2冰 3自然 4暗 5光"},
			{"攻击", "基础攻击"},
			{"攻击百分比", "攻击加成，万分比"},
			{"攻击附加", "攻击附加值"},
			{"防御", "基础防御"},
			{"防御百分比", "防御加成，万分比"},
			{"防御附加", "防御附加值"},
			{"暴击率", "万分比"},
			{"暴击伤害", "万分比"},
			{"命中率", "万分比"},
			{"闪避率", "万分比"},
			{"伤害加成", "造成的伤害，万分比"},
			{"受伤加成", "受到的伤害，万分比"},
			{"宝石伤害加成", "宝石造成的伤害，万分比"},
			{"治疗加成", "治疗他人，万分比"},
			{"被治疗加成", "被他人治疗，万分比"},
			{"反射率", "万分比"},
			{"护盾", "还能抵挡的伤害"},
			{"抗buff率", "万分比"},
			{"嘲讽", "大于0时吸引攻击"},
			{"沉默", "大于0时不能释放技能"},
			{"混乱", "大于0时攻击队友"},
			{"缴械", "大于0时不能普通攻击"},
			{"禁疗", "大于0时不能被治疗"},
			{"禁能", "大于0时不能获得能量"},
		};
		// Texts and keys are joined by index alone. This catches a missing or surplus text, but
		// not two that are swapped: a new attribute needs its text at the same position as its
		// key.
		static_assert(std::size(texts) == battle::BattleUnitAttributeEnum::COUNT);
		std::vector<BattleAttribute> list;
		for (int i = 0; i < battle::BattleUnitAttributeEnum::COUNT; i++)
			list.push_back({battle::BattleUnitAttributeEnum::key(i), texts[i].first, texts[i].second});
		return list;
	}();
	return all;
}

ViewRef<BattleChar> GM_GetBattleUnitByIndex(const std::string &side, int index)
{
	// The battle is asked for first, so the manager's view is used only while one runs. The result
	// is null without a battle or a view too, not just for an empty place.
	auto view = GameBattle::current() ? gBattleMgr->battleView() : nullptr;
	return view ? view->getCharByIndex(index, side) : nullptr;
}

static void send(int opType, Value opParam)
{
	if (auto battle = GameBattle::current())
		battle->sendOperation(opType, opParam);
}

void GM_SendGMPropChange(const std::string &side, int index, const std::string &attrKey, int64_t value)
{
	send(OpType::GM_PROP_CHANGE,
		 Value::table({{"battleSide", side}, {"index", index}, {"attrKey", attrKey}, {"attrValue", value}}));
}

void GM_SendGMBuffChange(const std::string &side, int index, BuffChange change, std::optional<int> buffID,
						 std::optional<int> life)
{
	// An id or life that was not given is left out of the table instead of being sent as 0.
	Value opParam = Value::table({{"battleSide", side}, {"index", index}, {"changeType", int(change)}});
	if (buffID)
		opParam.set("buffID", *buffID);
	if (life)
		opParam.set("life", *life);
	send(OpType::GM_BUFF_CHANGE, opParam);
}

void GM_AddHealthOfTeam(const std::string &side, int64_t health)
{
	for (int i = 1; i <= places; i++)
		if (auto unit = GM_GetBattleUnitByIndex(side, i); unit && !unit->isLogicDead) {
			// Both values are read before anything is sent, so the second sum does not depend on
			// when the first operation takes effect. With 3000 health, 500 added and 100000 to
			// give, healthAdd becomes 100500 and then healthCurrent 103000.
			int64_t now = unit->getAttr_healthCurrent(), added = unit->getProperty("healthAdd");
			GM_SendGMPropChange(side, i, "healthAdd", added + health); // room for it
			GM_SendGMPropChange(side, i, "healthCurrent", now + health);
		}
}

void GM_AddManaToFull(const std::string &side, int index)
{
	// The limit is read from the unit at the moment of the call, so earlier changes of manaMax
	// that have reached the view count.
	if (auto unit = GM_GetBattleUnitByIndex(side, index))
		GM_SendGMPropChange(side, index, "manaCurrent", unit->getProperty("manaMax"));
}

void GM_AddManaToFullOfTeam(const std::string &side)
{
	for (int i = 1; i <= places; i++)
		GM_AddManaToFull(side, i);
}

} // namespace game::developer::BattleCheatUtils
