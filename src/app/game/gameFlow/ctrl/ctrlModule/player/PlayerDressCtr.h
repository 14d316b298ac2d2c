#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"

namespace game {

// What lords look like: the pictures that belong to the dress in their records. Screens mostly hand the whole record to
// UIUtil::updateHeadNode() or gameUnitViewsUtils::createAvatarPlayerView().
class PlayerDressCtr : public CtrlBase {
public:
	std::string getMyHeadIcon() const;
	std::string getMyHeadBoxRes() const;
	// A head that was put on by itself, else the one of the suit, else of the image chosen at the beginning. "": no dress at all.
	static std::string getHeadIconFromDress(int64_t headID, int64_t suitID, int64_t imageHeadID);
	static std::string getHeadBoxRes(int64_t headFrameID);
	static int getAvatarIDCompatible(int64_t suitID, int64_t imageHeadID); // always one
	int getMyAvatarID() const;
	int getMyAvatarIn(int64_t suitID) const;                // 0: that is no suit
	std::optional<int64_t> getCurDress(int skinType) const; // SkinTypeEnum; nothing: the player wears none of that kind
	int64_t getBackgroundID() const;
	std::string getBackgroundImage() const; // where the player has himself shown
};

} // namespace game
