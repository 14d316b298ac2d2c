#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "engine/draw/Sprite.h"

namespace game {

// The pictures that lords have put in place of the game's heads. They lie with the maker, below the server setting
// avatarAddr, and come when somebody is shown (PictureCtrl). Heads that are shown large have pictures of their own, below
// bigAvatarAddr. A phone whose server names no address brings them in its own way.
//
// UIUtil::updateHeadNode() asks for them. A picture that doesn't come leaves the head of the game.
class AvatarCtrl : public CtrlBase {
public:
	// The lord's picture, at once if it has come before. "": he has none, and whatever the sprite waited for is forgotten.
	void showAvatar(const Ref<Sprite> &head, const std::string &avatar, bool isBig = false);

	bool hasAvatar(const std::string &avatar, bool isBig = false) const { return data_.known.contains({avatar, isBig}); } // here
	void ZadaDSetHeadToManager(const std::string &avatar, const std::string &file, bool isBig = false); // it has come another way

	void phoneAnswered(); // with a small picture or without: it can bring another one

	void resetData(bool backToLogin) override;

private:
	struct Wanted {
		std::string avatar; // the lord's key
		bool isBig;
		auto operator<=>(const Wanted &) const = default;
	};
	void take(const Wanted &picture, const std::string &file);
	void askPhone(const Wanted &picture);
	void askForNext();

	struct Data {
		std::map<Wanted, Ref<SpriteFrame>> known;
		std::map<Wanted, std::vector<Ref<Sprite>>> heads; // that wait for a picture
		std::vector<std::string> queue;                   // small ones that the phone is still to be asked for, the latest last
		int underWay = 0;
	} data_;
};

} // namespace game
