#pragma once

#include "app/common/tabMachine/vandoContext.h"

namespace game {

// The long-lived home of the user interface's own sequences, found and stopped there by name, and the
// watcher of the application's moves between foreground and background.
class UIContext : public vandoContext {
public:
	STEPS(UIContext, s1, event)

	void onEnterForeground();
	void onEnterBackground();
	int64_t getAppInBackgroudTime() const; // the last stay, in seconds
	void cleanEnterTime() { enterForegroundTime_ = enterBackGroudTime_ = 0; }

private:
	void s1();
	void tell(int groundType);
	int64_t enterForegroundTime_ = 0, enterBackGroudTime_ = 0;
};

extern UIContext *gUIContext;
extern bool gIsGameInFront;

} // namespace game
