#pragma once

#include "app/common/Hero.h"
#include "app/game/gameFlow/ctrl/GameCtrl.h"

namespace game {

// The player's heroes. What it gives stays as it was when it was asked for.
class heroCtrl : public CtrlBase {
public:
	std::vector<HeroPtr> getHeroArray() const; // in the order in which they came
	HeroPtr getHeroInfoByID(int heroID) const; // null: the player hasn't got it
	bool isHeroHas(int heroID) const { return bool(getHeroInfoByID(heroID)); }
	int getHeroID(int64_t uniqueID) const;                       // 0: none
	std::vector<HeroPtr> getStrongestHeroes(size_t count) const; // the strongest first
	int getHeroTopFiveTotalPower() const;                        // of the five strongest
	static int getHeroPower(const Hero &hero);                   // anybody's, alone, by the rules of battles
	int getHeroAvatarID(int heroID) const;                       // also of heroes that the player hasn't got

	bool canLevelUp(const Hero &hero) const;        // the player owns it and can pay for its next level
	bool isNextToGrow(const Hero &hero) const;      // can, and isn't far ahead of another who can: a party falls with its weakest
	void reqHeroLevelUp(int heroID, int count = 1); // so many levels, or as many as can be paid; then MESSAGE_HERO_LEVELUP

	void onMessageRegister() override;
	void resetData(bool backToLogin) override;

private:
	void change(const Value &content);
	std::map<int64_t, HeroPtr> heroes_; // by unique id, which grows
};

} // namespace game
