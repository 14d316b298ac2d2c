/*
 * Holds what controllers share: the order of a logout and the guarded ways to the game server.
 * push() and request() act in the controller's name and throw once isExpired is set.
 */
#include "app/game/gameFlow/ctrl/CtrlBase.h"

#include "app/game/gameFlow/GameServer.h"

namespace game {

static void checkExpired(const CtrlBase &ctrl, std::string_view asked)
{
	if (ctrl.v["isExpired"].toBool())
		throw std::logic_error(ctrl.ctrlName + " ctrl is expired!!!(read) " + std::string(asked));
}

const StepTable &CtrlBase::stepTable()
{
	static const StepTable table({GAME_EACH(CtrlBase, s1, event)});
	return table;
}

void CtrlBase::ctrlLogout(bool backToLogin)
{
	// Listeners go first, so no bus message reaches a controller that is half cleared.
	// willResetData() still finds the old data.
	gMessage->remove(*this);
	willResetData();
	resetData(backToLogin);
	logout(backToLogin);
}

void CtrlBase::push(std::string_view name, std::function<void(const Value &content)> handler)
{
	checkExpired(*this, name);
	if (gGameServer) // those of the first stage come before it and register again later
		gGameServer->register_(*this, name, [handler = std::move(handler)](const Value &content, int) { handler(content); });
}

void CtrlBase::request(std::string_view name, const Value &message, std::function<void(const Value &content)> done,
					   std::function<void(int code)> refused)
{
	checkExpired(*this, name);
	// refused is copied, not moved, since it is needed below if nothing could be sent. It then
	// runs before request() returns, so a caller must be ready for it.
	auto answered = [done = std::move(done), refused](const Value &content, int code) {
		if (code == 0 && done)
			done(content);
		else if (code != 0 && refused)
			refused(code);
	};
	if (!gGameServer->request(*this, name, message, std::move(answered)) && refused)
		refused(MsgCenter::notSent);
}

} // namespace game
