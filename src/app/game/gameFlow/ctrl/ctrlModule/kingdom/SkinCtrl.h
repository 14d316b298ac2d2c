#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "app/game/gameFlow/ctrl/OneAtATime.h"

#include <set>

namespace game {

// What the player owns of suits, scenes, heads and looks, by their looks' ids (skinRead); and through whom the tailor makes them
// and they are put on. What is worn stands with who wears it: the lord's dress, a hero, a partner.
class SkinCtrl : public OneAtATime<CtrlBase> {
public:
	bool haveSkin(int64_t lookID) const;         // also one that ends some day
	Value getSkinData(int64_t lookID) const;     // {lookID, type, timestamp of its end, 0: for good}; nothing: it isn't owned
	std::vector<Value> getSkins(int type) const; // SkinTypeEnum

	bool popNewSkin(int64_t lookID) { return new_.erase(lookID); } // it is shown now; whether that is the first time

	void reqSkinUnlock(int64_t skinID); // a decoration that the tailor makes: it is paid for; then MESSAGE_SKIN_UNLOCK
	void reqWear(int64_t lookID, bool isOn);

	// Rewards as they have come: for each skin that was owned already stands what the server gave instead. Once.
	Value withReplacements(const Value &rewards);

	void onMessageRegister() override;
	void resetData(bool backToLogin) override;

private:
	std::map<int64_t, Value> skins_;
	std::set<int64_t> new_;
	std::multimap<int64_t, Value> instead_; // things that came for a skin, until they have been shown
};

} // namespace game
