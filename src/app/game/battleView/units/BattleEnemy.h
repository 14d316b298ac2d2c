#pragma once

#include "app/game/battleView/boxes/CommonBarQuest.h"
#include "app/game/battleView/units/BattleChar.h"
#include "app/game/commonView/figures/gameUnitViews.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

namespace game {

// An enemy of the wave: its figure on a circle of its element, health, mana and the rounds until it strikes. A tap makes it
// the target of the next skills.
class BattleEnemy : public BattleChar {
public:
	explicit BattleEnemy(Node &layout);

	virtual Tab tabShowJoinIn();
	void setBgSelectVisible(bool visible);
	void setHitRangeX(int xMin, int xMax) { hitRange_xMin = xMin, hitRange_xMax = xMax; }
	virtual double getGemHitOffsetY() const { return 50; } // where gems strike
	bool getCurIsNormalAttack() const { return isNormalAttack_; }
	int hitRange_xMin = 1, hitRange_xMax = 7; // the board's columns in which it is reached
	double enemyPosX = 0, enemyPosY = 0;

	void updateView_HP(bool isNeedAction) override;
	void updateView_MP(bool isNeedAction) override;
	void playAttacked(const Value &flash) override;
	void playAttackedBySkill(const Value &flash) override;
	void playDogeAnim() override;
	void showBuffSpecial(int buffID) override;
	void hideBuffSpecial(int buffID) override;
	virtual void updateWeakPointPos(double /*x*/, int /*column*/) {} // x in the content node's space
	void playRevivalAnim() override;
	Tab tabPlaySkillEfxShow() override;
	Tab tabPlaySkillEfxFinish() override;
	Tab tabNormalAttackAnimation() override;
	Tab tabSkillAttackAnimation(int skillGroupID) override;
	void updateCDCounter() override;
	void onBattleAction_RoundBegin(int round, bool isAttacker) override;
	Rect getCharacterRect() const override;
	const ViewRef<gameUnitBaseView> &avatarView() const { return avatarView_; }

protected:
	void initData() override;
	Flow<> deadAnimation(Context &c) override;
	void flashOnAttacked(double hold, double fade) override;
	void updateCharacterAvatarView() override;
	void updateLight() override;
	Rect floatTextArea(int curveType) const override;
	Ref<Node> figureNode() const override { return nodeSpineRoot_; }
	Point hitPointInside() const { return {0, getCharacterRect().height / 2}; }
	virtual double shownHealth();                                           // the share of its bar that is full
	void playInside(const std::string &layout, Point at, double scale = 1); // an effect over it
	CommonBarQuest hpBar_, mpBar_;
	double circleScale_ = 1, figureScale_ = 1;
	Ref<Node> nodeSpineRoot_ = child("nodeSpineRoot"), bottomColorNode_ = child("bottomColorNode"),
			  nodeBars_ = child("nodeMonsterHMP");
	ViewRef<gameUnitBaseView> avatarView_;

private:
	void onBtnSelectEnemy();
	Tab attack(const std::string &animation);
	void recoil(double strength);
	void fitFormation();
	void initEfxCircle();
	void puffs(int count);
	void fadeOutNodesOnDead();
	void flareCircle(double after, double grows);
	NodeList attachments() const; // all but the figure
	void liftBars(bool lift);     // over all figures, so that who stands in front hides no life and no counter

	// How it dies, by its configuration's dieType
	Flow<> dieNormal();
	Flow<> dieElite();
	Flow<> dieBoss();
	Flow<> dieDissolve();

	void showReadiness();

	Ref<Node> casting_; // what shines behind it while it casts
	int cdCounter_ = 0, buffSpecialID_ = 0;
	bool isNormalAttack_ = true, isTipOpen_ = false;
	bool isManaDue_ = true; // that of its next round
};

} // namespace game
