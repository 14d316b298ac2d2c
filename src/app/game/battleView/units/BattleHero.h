#pragma once

#include "app/game/battleView/boxes/CommonBarQuest.h"
#include "app/game/battleView/units/BattleChar.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

namespace game {

// One of the player's heroes: a card with head, element, health and mana in the row below the board. A tap on a hero
// with full mana casts its skill.
class BattleHero : public BattleChar {
public:
	explicit BattleHero(Node &card);

	bool canPlaySkill() const;  // alive, full of mana, and nothing forbids it
	bool checkAndUseSkill();    // joins the queue of casts; false: not now
	Tab tabUseSkill();          // the cast itself, run by the queue
	void playBackEnergyStart(); // the energy of a gem arrives
	Point getCampPos() const;   // where it arrives, in the content node's space

	void updateView_HP(bool isNeedAction) override;
	void updateView_MP(bool isNeedAction) override;
	void playAttacked(const Value &flash) override;
	void playDogeAnim() override;
	void playRevivalAnim() override;
	Tab tabSkillAttackAnimation(int skillGroupID) override;
	void onSkillEffectEnd() override;
	Rect getCharacterRect() const override { return {-56, 0, 112, 160}; }

private:
	void initData() override;
	Flow<> deadAnimation(Context &c) override;
	void flashOnAttacked(double hold, double fade) override;
	void updateCharacterAvatarView() override;
	Rect floatTextArea(int curveType) const override;
	Ref<Node> figureNode() const override { return headAni_; }
	void breathe();
	void onClick_BtnHero();
	void setVisibleOfMpFullEfx(bool isFull);
	void setDeadGray(bool gray);
	Value getopData_useSkill() const;

	CommonBarQuest hpBar_, mpBar_;
	bool isLow_ = false; // on its last quarter of health
	Ref<Node> headAni_ = child("headAni"), energyReady_ = child("energyReady"), energyReadyFg_ = child("energyReadyFg");
	Ref<Label> num_hp_ = child<Label>("num_hp");
	bool innerFlag_isUseSkill_ = false; // its mana is on the way out
};

} // namespace game
