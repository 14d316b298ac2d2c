#include "app/common/ui/baseView.h"

#include "app/common/singleHandlers.h"
#include "app/common/tabMachine/g_t.h"
#include "app/game/gameFlow/UIContext.h"

namespace game {

void baseView::listenAgain()
{
	dropScope();
	SingleHandlers each;
	onMessageListener();
}

void baseView::dropScope()
{
	scope_.reset();
}

vandoContext &baseView::c()
{
	if (!controller_ || controller_->isStopped())
		controller_ = gUIContext->call(node.getName(), Tab{{"event", g_t::empty_event}}).context;
	return *controller_;
}

void baseView::onEnter()
{
	{
		SingleHandlers each;
		onMessageListener();
	}
	onEnterOther();
}

void baseView::onExit()
{
	if (controller_)
		std::exchange(controller_, nullptr)->stop();
	dropScope();
	onExitOther();
}

} // namespace game
