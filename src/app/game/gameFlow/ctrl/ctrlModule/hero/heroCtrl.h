#pragma once

#include "app/common/Hero.h"
#include "app/game/gameFlow/ctrl/GameCtrl.h"

namespace game {

// What it says when one of the player's heroes has grown, whose power or skill is then another.
inline constexpr const char *heroGrown[] = {"MESSAGE_HERO_LEVELUP", "MESSAGE_HERO_QUALITYUP",
											"MESSAGE_HERO_UI_SKILLUP_VIEW_SKILLUP", "MESSAGE_HERO_BREAK_UP",
											"MESSAGE_HERO_TALENT_LVUP"};

// The player's heroes. What it gives stays as it was when it was asked for.
class heroCtrl : public CtrlBase {
public:
	std::vector<HeroPtr> getHeroArray() const; // in the order in which they came
	HeroPtr getHeroInfoByID(int heroID) const; // null: the player hasn't got it
	bool isHeroHas(int heroID) const { return bool(getHeroInfoByID(heroID)); }
	int getHeroID(int64_t uniqueID) const;                       // 0: none
	std::vector<HeroPtr> getStrongestHeroes(size_t count) const; // the strongest first
	std::vector<HeroPtr> getBestTeam() const;                    // the five who should fight together
	int getHeroTopFiveTotalPower() const;                        // of that team
	static int getHeroPower(const Hero &hero);                   // anybody's, alone, by the rules of battles
	int getHeroAvatarID(int heroID) const;                       // also of heroes that the player hasn't got

	bool canLevelUp(const Hero &hero) const; // the player owns it and can pay for its next level, which its quality allows
	// Can rise in level or quality, and isn't far ahead of another who can: a party falls with its weakest.
	bool isNextToGrow(const Hero &hero) const;
	void reqHeroLevelUp(int heroID, int count = 1); // so many levels, or as many as can be paid; then MESSAGE_HERO_LEVELUP

	void onMessageRegister() override;
	void resetData(bool backToLogin) override;

private:
	void change(const Value &content);
	std::map<int64_t, HeroPtr> heroes_; // by unique id, which grows
};

} // namespace game
