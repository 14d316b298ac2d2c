#pragma once

#include "app/game/battleView/units/BattleEnemy.h"

namespace game {

// A boss: larger than the others, with its name, health and buffs at the top of the screen. Some have a weak point over one
// column of the board: blows from there hurt more, and three in a round stun it. The health of the greatest is told segment by
// segment: the bar empties several times.
class BattleBoss : public BattleEnemy {
public:
	explicit BattleBoss(Node &layout);
	~BattleBoss() override;

	Tab tabShowJoinIn() override;
	void updateView_HP(bool isNeedAction) override;
	void updateWeakPointPos(double x, int column) override;
	void increaseWeakCount() override;
	void onBattleAction_RoundBegin(int round, bool isAttacker) override;
	void onMsg_inputSuccess() override;
	void changeCumulativeDamage(int64_t damage); // what it has taken, in place of its health, of one who can't fall
	bool isStunned() const { return isInWeakPointHitStunState_; }
	void playRevivalAnim() override;
	double getGemHitOffsetY() const override;                                 // a giant's feet are far from its body
	Point getOffsetOfGemAttackedEffectLabel(const Value &gem) const override; // above the gem's column

private:
	void initData() override;
	Flow<> deadAnimation(Context &c) override;
	void setStunned(bool stunned);
	void riseFromMist();
	double shownHealth() override;
	void showSegments(int left);

	const Ref<Node> bar_, nodeWeak_; // at the top of the screen; over its body
	int64_t cumulativeDamage_ = 0;
	int segments_ = 1, segmentsLeft_ = 0;
	int weakPointHitCount_ = 0, weakPointPos_ = 0, round_ = 0, stunRound_ = 0;
	bool isInWeakPointHitStunState_ = false;
};

} // namespace game
