#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"

namespace game {

// Who the player is: his look and his name. A new lord chooses them before anything else; later he can change his name, and what
// he says of himself.
class ProfileCtrl : public CtrlBase {
public:
	static constexpr int alreadyChosen = 811, nameTaken = 812; // why the server refuses

	// What a new lord has chosen so far. It lies on this device until he takes the throne, so that he finds it again whatever has
	// come between.
	struct Choice {
		int imageHeadID = 1; // of player_image
		std::string name;
		bool isDrawn = true;   // the name is the game's, not his own
		bool isNaming = false; // he has chosen his look, and is asked for his name
		int sex() const;
		void drawName(); // one that fits him or her
	};
	static Choice getChoice();
	static void keep(const Choice &choice);
	void reqChoose(const Choice &choice, std::function<void(int code)> refused); // playerBaseSync tells of success

	static bool isGoodName(const std::string &name); // for others to read; else he is told what is wrong with it

	int64_t getNamePrice() const; // in crystals; 0: he may change his name for nothing
	bool isNamedToday() const;    // then he has to wait until tomorrow
	void reqRename(const std::string &name);
	void reqSign(const std::string &sign); // what he says of himself; "": nothing

	void onEnterGame() override { rememberName(); }
	void onMessageRegister() override;
	void resetData(bool backToLogin) override;

private:
	static void rememberName();

	int64_t changes_ = 0; // how often he has changed his name
	int64_t lastDay_ = 0; // on which he did so last
};

} // namespace game
