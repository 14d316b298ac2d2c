#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"

#include <set>

namespace game {

// What the player owns of dresses, scenes, heads and their frames, by the ids of their decorations. Dressing is done by
// others.
class SkinCtrl : public CtrlBase {
public:
	bool haveSkin(int64_t lookID) const;         // also one that ends some day
	Value getSkinData(int64_t lookID) const;     // {lookID, type, timestamp of its end, 0: for good}; nothing: it isn't owned
	std::vector<Value> getSkins(int type) const; // SkinTypeEnum

	bool isNewSkin(int64_t lookID) const { return new_.contains(lookID); }
	void popNewSkin(int64_t lookID) { new_.erase(lookID); } // it has been shown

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
