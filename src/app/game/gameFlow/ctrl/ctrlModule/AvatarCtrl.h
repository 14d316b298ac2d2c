#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "engine/draw/Sprite.h"

#include <set>

namespace game {

// The pictures that lords have put in place of the game's heads. They lie with the maker, below the server setting
// avatarAddr, and come when somebody is shown: four at a time, and who was met last is served first.
//
// UIUtil::updateHeadNode() asks for them. A picture that doesn't come leaves the head of the game.
class AvatarCtrl : public CtrlBase {
public:
	// The lord's picture, at once if it has come before. "": he has none, and whatever the sprite waited for is forgotten.
	void showAvatar(const Ref<Sprite> &head, const std::string &avatar);

	void resetData(bool backToLogin) override;

private:
	void startNext();
	void download(const std::string &avatar);

	struct Data {
		std::map<std::string, Ref<SpriteFrame>> known;		   // by the lord's key; empty: there is no such picture
		std::map<std::string, std::vector<Ref<Sprite>>> heads; // that wait for a picture
		std::vector<std::string> queue;						   // the latest last
		std::set<std::string> underWay;
	} data_;
};

} // namespace game
