#include "app/game/gameFlow/update/UpdateTrial.h"

#include "app/common/ui/UIMgr.h"
#include "app/game/gameFlow/GameServer.h"
#include "app/game/gameFlow/gameFlow.h"

#include <exception>

namespace game {

constexpr double longestLogin = 90; // for all that a kingdom begins with the login itself waits a minute
constexpr double longestWait = 15;  // then only the city has to open
constexpr double longEnough = 3;    // the city has come by then, with all that opens by itself

UpdateTrial::~UpdateTrial()
{
	if (!std::uncaught_exceptions()) // else the program ends by an error
		setEntering(false);
}

void UpdateTrial::setEntering(bool isEntering)
{
	if (std::exchange(isEntering_, isEntering) != isEntering)
		update_.setEntering(isEntering);
}

bool UpdateTrial::goOn(double seconds)
{
	if (isOver_)
		return true;
	bool isLoggedIn = gGameServer && gGameServer->isServerLogined;
	bool hasAll = isLoggedIn && !g_gameFlow->isOnLogin;
	bool isInside = hasAll && gGameFlowContext->bEnterGame && !gUIMgr->getByName("QXLoginView");
	setEntering(isLoggedIn);
	bool isNextStep = std::exchange(hasAll_, hasAll) != hasAll;
	waited_ = isLoggedIn && !isInside && !isNextStep ? waited_ + seconds : 0;
	played_ = isInside ? played_ + seconds : 0;
	if (played_ < longEnough)
		return waited_ < (hasAll ? longestWait : longestLogin);
	isOver_ = true;
	isEntering_ = false;
	update_.prove();
	return true;
}

} // namespace game
