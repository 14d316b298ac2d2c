#pragma once

#include "engine/node/View.h"

namespace game {

// The one scene of the game: holds the node under which all screens stand, and hears what belongs to no screen, the
// back key and that somebody is there at all.
class MainScene : public View {
public:
	explicit MainScene(Node &scene);

	void creatMainView();         // the city
	void createGlobalClickView(); // the effect of taps
	void createCheatView();       // the way to the developers' panel; players have none
	void hangCurtains();
	void showView();                            // again, after it was hidden
	ViewRef<View> currentSceneShowView() const; // the city's screen, or nothing

private:
	void listenKeys();
};

} // namespace game
