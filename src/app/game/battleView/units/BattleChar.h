#pragma once

#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/baseView.h"
#include "app/game/battleView/BattleDef.h"
#include "app/game/battleView/BattleTexts.h"
#include "app/game/battleView/units/BattleBuffGroup.h"
#include "app/game/battleView/units/BattleFollowerQueue.h"

#include <optional>
#include <set>

namespace engine {
class Skeleton;
}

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
	void showCheatInfo();
	void setBattleView(BattleView &view) { battleView = &view; }

	// --- who it is
	int getUnitUniqueID() const { return uniqueID; }
	int getIndex() const { return index; }
	const std::string &getBattleSide() const { return data.battleSide; }
	// how actions name it
	Value getIDInfo() const { return Value::table({{"battleSide", data.battleSide}, {"uniqueID", uniqueID}}); }

	// --- attributes, by the keys of BattleUnitAttributeEnum; a missing one is 0
	int64_t getProperty(std::string_view key) const;
	void setProperty(const std::string &key, int64_t value) { properties_[key] = value; }
	void addProperty(const std::string &key, int64_t delta) { properties_[key] += delta; }
	void subtractProperty(const std::string &key, int64_t delta); // within what is possible
	int64_t getAttr_healthCurrent() const { return getProperty("healthCurrent"); }
	int64_t getAttr_manaCurrent() const { return getProperty("manaCurrent"); }
	int64_t getAttr_healthMax() const { return effective("health"); }
	int64_t getAttr_attack() const { return effective("attack"); }
	int64_t getAttr_defense() const { return effective("defense"); }
	// "health", "attack"... when it came
	int64_t getOriginalAttr(const std::string &attribute) const { return effective(attribute, originalAttrs_); }
	Value getActiveSkillName(int skillGroupID = 0) const; // a text's id
	void syncActiveSkillNeedMana();

	// --- health and mana; the view is told apart
	void change_HP(int64_t delta) { changeTo_HP(getAttr_healthCurrent() + delta); }
	void changeTo_HP(int64_t value);
	virtual void updateView_HP(bool /*isNeedAction*/) {}
	void change_MP(int64_t delta) { changeTo_MP(getAttr_manaCurrent() + delta); }
	void changeTo_MP(int64_t value);
	virtual void updateView_MP(bool /*isNeedAction*/) {}
	virtual void onAttrChange_ManaCurrent() {}
	void updateView_Shield(); // what shields still take, over its health

	// --- life
	void setIsDead(bool dead) { isDead = dead; }
	void setIsLogicDead(bool dead) { isLogicDead = dead; }
	void doRevival() { isDead = isLogicDead = false; }
	Tab tabPlayDeadAnim(); // once at a time: a second one ends at once
	virtual void playRevivalAnim() {}
	void becomeGhost(); // it shines through until as many ends have come
	void ghostOver();

	// --- another form: {reincarnationInfo or originInfo, tempAttrInfo, skillGroups}, as the actions bring them
	Tab tabAddReincarnation(const Value &actParam);
	Tab tabRemoveReincarnation(const Value &actParam);
	int reincarnationID = 0;

	// --- states
	bool state_canUseSkill() const; // nothing forbids it to cast
	bool state_isTauntStatus() const { return getProperty("tauntStatus") > 0; }
	void updateView_TauntStatus(); // a mark over who draws all blows on itself

	// --- what lies on it, and who fights at its side
	ViewRef<BattleBuffGroup> buffGroup;
	ViewRef<BattleFollowerQueue> followerQueue;
	virtual void showBuffSpecial(int /*buffID*/) {} // of a buff that has a place of its own
	virtual void hideBuffSpecial(int /*buffID*/) {}
	void playTalentBuffTrigger(int buffID); // a plate with its name

	// --- being hit, casting
	virtual void playAttacked(const Value & /*flash*/ = {}) {} // {flashTime, flashFadeTime}: of a skill that has its own
	virtual void playAttackedByElimination() { playAttacked(); }
	virtual void increaseWeakCount() {} // a gem has struck its weak point
	virtual void playAttackedBySkill(const Value &flash = {}) { playAttacked(flash); }
	virtual void playDogeAnim() {}
	void playOnHurt(double flashTime = 1 / 30.0, double flashFadeTime = 1 / 12.0); // cries out, and flashes
	virtual Tab tabPlaySkillEfxShow() { return g_t::delay(0.1); }
	virtual Tab tabPlaySkillEfxFinish() { return {}; }
	virtual Tab tabNormalAttackAnimation() { return g_t::delay(0.1); }
	virtual Tab tabSkillAttackAnimation(int /*skillGroupID*/) { return g_t::delay(0.1); }
	void onSkillEffectBegin(); // it takes part in a skill: above those who don't
	virtual void onSkillEffectEnd();
	void setUseTarget(bool isTarget); // a thing may be used on it: it stays lit while the player chooses

	// --- texts that rise from it: effect is the record of an action, faction the word of a gem's element
	// A kind of text that has a notice ("Critical") shows it once until resetFloatTextNoticeCD(); the number always shows.
	void playEffectLabel(const Value &effect, const std::string &faction = {});
	void playEffectLabelOnQueue(const Value &effect, Point offset = {}, const std::string &faction = {}); // one after another
	void directPlayNoticeLabel(int textID, double scale = 1);
	void playEffectLabelWithBuffAlert(int buffID); // what has been laid on it
	FloatTextParam getPlayEffectLabelParam(const Value &effect, const std::string &faction = {}) const;
	virtual Point getOffsetOfGemAttackedEffectLabel(const Value & /*gem*/) const { return {}; }
	virtual Rect floatTextArea(int curveType) const = 0; // where texts begin, from its feet

	// --- where effects aim, in the space of the battle's content node
	virtual Rect getCharacterRect() const { return {-50, 0, 100, 120}; } // in its own space, from its feet
	Point getHitPoint() const;
	Point getPositionByType(int areaPositionType) const;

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
	void addQueues(Node &to);  // buffs and followers: in every kind's constructor
	virtual Flow<> deadAnimation(Context &c);
	void playVoice(const char *selector);                                // "pain", "death", "attack", as such a character sounds
	Tab tabWaitBlow(Ref<Skeleton> figure, const std::string &animation); // until it lands, or the movement has ended
	virtual void flashOnAttacked(double /*hold*/, double /*fade*/) {}
	virtual void updateCharacterAvatarView() {} // avatarID has changed
	virtual Ref<Node> figureNode() const = 0;
	virtual void updateLight(); // whether it is drawn above what makes the others dark

private:
	using Properties = std::map<std::string, int64_t, std::less<>>;
	int64_t effective(const std::string &attribute) const { return effective(attribute, properties_); }
	static int64_t effective(const std::string &attribute, const Properties &properties);
	Point getFloatTextPosByType(int floatTextType) const;
	std::optional<FloatTextParam> takeNotice(int floatTextType); // nothing when it has been shown
	std::optional<FloatTextParam> noticeOf(int textID, double scale) const;
	void changeCharacterByInfo(const Value &info, const Value &before);
	Tab tabTakeForm(const Value &actParam, int formID);

	Properties properties_, originalAttrs_;
	std::set<int> floatTextNoticeCD_; // kinds of text whose notice has been shown
	double nextLabelAt_ = 0;          // on the battle's clock
	bool isDying_ = false, isUseTarget_ = false, isLit_ = false;
	int ghostCount_ = 0, originalAvatarID_ = 0;
	std::optional<int> oldOrder_; // while it takes part in a skill
	Scheduler::Handle lightEnds_ = 0;
	Ref<Node> tauntMark_;
};

} // namespace game
