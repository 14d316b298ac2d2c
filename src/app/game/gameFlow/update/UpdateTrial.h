#pragma once

#include "engine/files/InstalledUpdate.h"

namespace game {

// Watches whether the player gets into the game with a new update, whose files can all be read and may still be wrong.
//
// When the program dies on the way from the login into the city, the next start finds that noted. So it does when nobody can log
// in, as with a login screen without a button, or with settings that name a server nobody knows.
class UpdateTrial {
public:
	explicit UpdateTrial(engine::InstalledUpdate &update) : update_(update), isOver_(!update.isOnTrial()) {}
	~UpdateTrial();            // who only closes the window has no complaint
	bool goOn(double seconds); // each frame; false: he has waited for too long

private:
	void setEntering(bool isEntering);
	void watchLogin(double seconds);

	engine::InstalledUpdate &update_;
	bool isOver_, isEntering_ = false, hasAll_ = false, isInVain_ = false;
	double stood_ = 0, waited_ = 0, played_ = 0; // seconds
};

} // namespace game
