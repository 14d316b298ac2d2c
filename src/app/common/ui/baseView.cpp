/*
 * Ties a view's subscriptions and sequences to its stay in the scene: entering subscribes, leaving
 * stops the context and drops the scope, and both are made on first use.
 */
#include "app/common/ui/baseView.h"

#include "app/common/tabMachine/g_t.h"
#include "app/game/gameFlow/UIContext.h"
#include "engine/base/Errors.h"
#include "engine/base/Faults.h"
#include "engine/layout/Panel.h"

namespace game {

Owner &baseView::scope()
{
	if (!scope_)
		scope_ = std::make_unique<Scope>();
	return *scope_;
}

void baseView::listen(std::string_view message, gameMessageManager::Handler handler)
{
	if (gMessage->isListening(scope(), message))
		reportFault(std::string(message) + " is listened to twice: only the last handler is called\n" + stackTrace(1));
	game::listen(scope(), message, std::move(handler));
}

void baseView::listenAgain()
{
	// Dropped first, since listen() would otherwise find the old subscriptions and report the
	// repeated messages as faults.
	dropScope();
	onMessageListener();
}

void baseView::dropScope()
{
	scope_.reset();
}

void baseView::openTestType()
{
	auto ground = make<Panel>(node.getContentSize());
	ground->setBackGround(204, {100, 100, 100});
	ground->setAnchorPoint({0, 0});
	node.addChild(ground, -1);
}

vandoContext &baseView::c()
{
	if (!controller_ || controller_->isStopped())
		controller_ = gUIContext->call(node.getName(), Tab{{"event", g_t::empty_event}}).context;
	return *controller_;
}

void baseView::onEnter()
{
	onMessageListener();
	onEnterOther();
}

void baseView::onExit()
{
	// controller_ is already empty while stop() runs, so code set off by the stop doesn't find the
	// ending context there.
	if (controller_)
		std::exchange(controller_, nullptr)->stop();
	dropScope();
	onExitOther();
}

} // namespace game
