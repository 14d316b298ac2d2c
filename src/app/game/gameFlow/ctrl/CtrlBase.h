#pragma once

#include "app/common/gameMessageManager.h"
#include "app/common/tabMachine/Flow.h"
#include "app/game/gameFlow/Staged.h"

namespace game {

// Base of every controller: the client's side of one feature's data.
//
// It asks the server, hears its pushes, keeps what the screens read, and says on the bus that something
// has changed. What a logout clears is one struct among its members, emptied in resetData(); what is to stay
// stands beside it. Getters give copies, since screens stay open while the data is cleared.
//
//	const Controller<AcademyCtrl> academyCtrlEntry{"AcademyCtrl", Stage::EARLY};   // in its .cpp
//	ctrl<AcademyCtrl>().reqAcademyBuyPos();                              // anywhere
class CtrlBase : public vandoContext {
public:
	static const StepTable &stepTable(); // s1, event
	const char *className() const override { return ctrlName.c_str(); }

	virtual void initData() { resetData(false); } // at its first and every later login
	virtual void onMessageRegister() {}           // pushes and bus messages, at every login
	virtual void onEnterGame() {}
	virtual void willResetData() {}
	virtual void resetData(bool /*backToLogin*/) {}
	virtual void logout(bool /*backToLogin*/) {}
	virtual void updateTimeCallBack(double /*seconds*/) {} // every frame, when its entry asks for it
	void ctrlLogout(bool backToLogin);

	std::string ctrlName;

protected:
	void push(std::string_view name, std::function<void(const Value &content)> handler); // from the server
	void listen(std::string_view message, gameMessageManager::Handler handler)
	{
		game::listen(*this, message, std::move(handler));
	}
	// The answer's content, once, when the server agreed; refusals have been shown by then.
	void request(std::string_view name, const Value &message, std::function<void(const Value &content)> done = {},
				 std::function<void(int code)> refused = {});
	virtual void s1() { initData(); }
};

template <class T> using Controller = StagedEntry<CtrlBase, T>;

} // namespace game
