#include "app/game/gameFlow/ctrl/CtrlBase.h"

#include "app/common/helpers/timers.h"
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
	constexpr double patience = 30; // as long as the waiting sign is shown
	checkExpired(*this, name);
	auto timer = std::make_shared<TimerHandle>(0); // while somebody waits to hear of a refusal
	auto answered = [this, done = std::move(done), refused, timer](const Value &content, int code) {
		bool isAwaited = *timer;
		ZadaDManagerRemoveTimer(*this, std::exchange(*timer, 0));
		if (code == 0 && done)
			done(content);
		else if (code != 0 && isAwaited)
			refused(code);
	};
	bool isSent = gGameServer->request(*this, name, message, std::move(answered)).has_value();
	if (!isSent && refused)
		refused(MsgCenter::notSent);
	else if (refused) // whoever has locked something until then goes on
		*timer = ZadaDCreateDelayTimer(
			*this,
			[this, refused, timer] {
				ZadaDManagerRemoveTimer(*this, std::exchange(*timer, 0));
				refused(MsgCenter::linkLost);
			},
			patience);
}

} // namespace game
