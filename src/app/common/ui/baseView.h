#pragma once

#include "app/common/gameMessageManager.h"
#include "app/common/tabMachine/vandoContext.h"
#include "engine/node/View.h"

namespace game {

// Base of what stands on a layout: screens, pages, and widgets with a layout of their own.
//
// What is asked for with listen() ends when the node leaves the scene, and is asked for again in
// onMessageListener() when it enters.
class baseView : public View {
public:
	using View::View;

	// Owns what a view has only while it is in use: bus subscriptions, timers.
	Owner &scope();
	// Once a message: a second handler would silence the first, and is reported as a fault.
	void listen(std::string_view message, gameMessageManager::Handler handler);
	void listen(std::string_view message, std::function<void()> handler)
	{
		listen(message, gameMessageManager::Handler([handler = std::move(handler)](const Value &) { handler(); }));
	}
	void listenAgain(); // a cached screen comes back

	void openTestType(); // a gray ground, to see how large it is while one builds it

	// The context of this view's own sequences, on the UI context. It ends when the view leaves the scene.
	vandoContext &c();

protected:
	virtual void onMessageListener() {} // subscriptions to the bus
	virtual void onEnterOther() {}
	virtual void onExitOther() {}
	void dropScope();
	void onEnter() override;
	void onExit() override;

private:
	Hidden<Scope> scope_;
	Ref<vandoContext> controller_;
};

} // namespace game
