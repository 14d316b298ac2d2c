#include "app/game/gameFlow/update/UpdateTrial.h"

#include "app/common/ui/UIMgr.h"
#include "app/game/gameFlow/GameServer.h"
#include "app/game/gameFlow/Native.h"
#include "app/game/gameFlow/gameFlow.h"

#include <exception>

namespace game {

constexpr double longEnoughAtLogin = 30;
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

// Once a start: he has tried to log in, or has stood before the login screen for a while.
void UpdateTrial::watchLogin(double seconds)
{
	using Refusal = gameFlowContext::Refusal;
	const auto &flow = *gGameFlowContext;
	bool isWaiting = flow.lastRefusal != Refusal::ofKingdom && !flow.isUpdating() && native::hasNetwork();
	stood_ = isWaiting ? stood_ + seconds : 0;
	if (isInVain_ || !(flow.lastRefusal == Refusal::ofClient || stood_ > longEnoughAtLogin))
		return;
	isInVain_ = true;
	update_.noteInVain();
}

bool UpdateTrial::goOn(double seconds)
{
	if (isOver_)
		return true;
	bool isLoggedIn = gGameServer && gGameServer->isServerLogined;
	bool hasAll = isLoggedIn && !g_gameFlow->isOnLogin;
	bool isInside = hasAll && gGameFlowContext->bEnterGame && !gUIMgr->getByName("QXLoginView");
	setEntering(isLoggedIn);
	if (!isLoggedIn && gGameFlowContext && g_gameFlow->startsGame())
		watchLogin(seconds);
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
