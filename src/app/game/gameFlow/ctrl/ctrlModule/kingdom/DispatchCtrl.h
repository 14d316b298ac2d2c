#pragma once

#include "app/constdef/DispatchDef.h"
#include "app/game/gameFlow/ctrl/GameCtrl.h"

#include <map>

namespace game {

// Heroes who look after the kingdom's houses, each in one place (gDispatchType). What they add there grows with their post in the
// council.
class DispatchCtrl : public CtrlBase {
public:
	int getDispatchHero(int dispatchType) const;          // 0: nobody
	Value getDispatchDataForType(int dispatchType) const; // {heroID, dispatchType}, or nothing
	Value getDispatchDataForID(int heroID) const;         // the same
	int
	getRepresentDispatchType(int systemID) const; // the place whose hero stands for the house: the first that isn't free; 0: none
	// What a hero of that post adds to the place, as a deferred text; nothing for a place that adds nothing.
	static Value getDispatchEffectTxt(int dispatchType, int post);
	int getPlaceShare(int dispatchType) const;   // percent that the hero there adds; 0: nobody is there
	int getHouseShare(int systemID) const;       // percent that all heroes there add together
	Value getHouseEffectTxt(int systemID) const; // the same as a text; nothing without any

	// Hero 0 calls home who is there. Then MESSAGE_HERO_OCCUPATION_DISPATCHHERO or _UNDISPATCH {occupations}.
	void take(const Value &changed); // places [{dispatchType, heroID}] as an answer tells of them
	void reqDispatch(int heroID, int dispatchType);

	void onMessageRegister() override;
	void resetData(bool) override { heroes_.clear(); }

private:
	std::map<int, int> heroes_; // by place
};

} // namespace game
