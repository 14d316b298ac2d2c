#pragma once

#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/baseView.h"
#include "app/game/battleView/BattleDef.h"

namespace game {

class BattleView;

// What one unit is built from: an entry of a team, as TEAM_ENTER brings it.
struct BattleUnitData {
	std::string battleSide;
	int unitDataType = 0, avatarID = 0, heroID = 0, index = 1, waveRound = 1;
	Value hero; // its attributes; the very record of the team
};

// Base of everybody who fights: a hero's card in the row below the board, an enemy on the battlefield. It lives on a copy
// of a template node of the battle's layout.
//
// The rules decide; a unit keeps what they have told (its attributes by key, two ways of being dead) and shows it. What a
// kind does not override shows nothing, or waits for a moment.
class BattleChar : public baseView {
public:
	using baseView::baseView;

	void init(const BattleUnitData &record);
	void setBattleView(BattleView &view) { battleView = &view; }

	// --- who it is
	int getUnitUniqueID() const { return uniqueID; }
	int getIndex() const { return index; }
	const std::string &getBattleSide() const { return data.battleSide; }
	Value getIDInfo() const { return Value::table({{"battleSide", data.battleSide}, {"uniqueID", uniqueID}}); } // how actions name it

	// --- attributes, by the keys of BattleUnitAttributeEnum; a missing one is 0
	int64_t getProperty(std::string_view key) const;
	void setProperty(const std::string &key, int64_t value) { properties_[key] = value; }
	void addProperty(const std::string &key, int64_t delta) { properties_[key] += delta; }
	int64_t getAttr_healthCurrent() const { return getProperty("healthCurrent"); }
	int64_t getAttr_manaCurrent() const { return getProperty("manaCurrent"); }
	int64_t getAttr_healthMax() const { return effective("health"); }
	int64_t getAttr_attack() const { return effective("attack"); }
	int64_t getAttr_defense() const { return effective("defense"); }
	Value getActiveSkillName(int skillGroupID = 0) const; // a text's id, or a plain name
	void syncActiveSkillNeedMana();

	// --- health and mana; the view is told apart
	void change_HP(int64_t delta) { changeTo_HP(getAttr_healthCurrent() + delta); }
	void changeTo_HP(int64_t value);
	virtual void updateView_HP(bool /*isNeedAction*/) {}
	void change_MP(int64_t delta) { changeTo_MP(getAttr_manaCurrent() + delta); }
	void changeTo_MP(int64_t value);
	virtual void updateView_MP(bool /*isNeedAction*/) {}
	virtual void onAttrChange_ManaCurrent() {}

	// --- life
	void setIsDead(bool dead) { isDead = dead; }
	void setIsLogicDead(bool dead) { isLogicDead = dead; }
	void doRevival() { isDead = isLogicDead = false; }
	virtual Tab tabPlayDeadAnim() { return {}; }
	virtual void playRevivalAnim() {}

	// --- states
	bool state_canUseSkill() const; // nothing forbids it to cast
	bool state_isTauntStatus() const { return getProperty("tauntStatus") > 0; }
	virtual void updateView_TauntStatus() {}

	// --- being hit, casting
	virtual void playAttacked() {}
	virtual void playAttackedByElimination() { playAttacked(); }
	virtual void playAttackedBySkill() { playAttacked(); }
	virtual void playDogeAnim() {}
	virtual Tab tabPlaySkillEfxShow() { return g_t::delay(0.1); }
	virtual Tab tabPlaySkillEfxFinish() { return {}; }
	virtual Tab tabNormalAttackAnimation() { return g_t::delay(0.1); }
	virtual Tab tabSkillAttackAnimation(int /*skillGroupID*/) { return g_t::delay(0.1); }
	virtual void onSkillEffectBegin() {} // it takes part in a skill
	virtual void onSkillEffectEnd() {}

	// --- texts that rise from it: effect is the record of an action, faction the word of a gem's element
	void playEffectLabel(const Value &effect, const std::string &faction = {});
	void playEffectLabelOnQueue(const Value &effect, engine::Point offset = {}, const std::string &faction = {}); // one after another
	void directPlayNoticeLabel(int textID);

	// --- where effects aim, in the space of the battle's content node
	virtual engine::Rect getCharacterRect() const { return {-50, 0, 100, 120}; } // in its own space, from its feet
	engine::Point getHitPoint() const;
	engine::Point getPositionByType(int areaPositionType) const;

	// --- the battle's moments, for those who are alive
	virtual void onBattleAction_RoundBegin(int /*round*/, bool /*isAttacker*/) {}
	virtual void onPreprocess_BattleAction_RoundBegin(int /*round*/, bool /*isAttacker*/) {}
	virtual void onPreprocess_BattleAction_RoundEnd(int /*round*/, bool /*isAttacker*/) {}
	virtual void onMsg_inputSuccess() {}
	virtual void updateCDCounter() {}
	void resetFloatTextNoticeCD() { floatTextNoticeCD_.clear(); }

	BattleUnitData data;
	BattleView *battleView = nullptr; // which it stands on
	int index = 1, uniqueID = 0, heroID = 0, factionType = 0, quality = 0, avatarID = 0;
	bool isDead = false, isLogicDead = false; // as played; as decided
	bool isMPFull = false, isNeedShowMPFull = false, isNoDead = false;

protected:
	virtual void initData() {} // builds the look from data

private:
	int64_t effective(const std::string &attribute) const;

	std::map<std::string, int64_t, std::less<>> properties_;
	std::map<int, bool> floatTextNoticeCD_;
	double nextLabelAt_ = 0; // on the battle's clock
};

} // namespace game
