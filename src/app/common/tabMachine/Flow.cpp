#include "app/common/tabMachine/Flow.h"

#include "app/common/tabMachine/vandoTabMachine.h"

namespace game {

vandoContext &FlowPromise::self() const
{
	return *context;
}

// A stopped flow waits for ever, so that it does no more; its locals go as soon as it waits.
bool FlowPromise::mayGoOn(const Ref<vandoContext> &child) const
{
	return !context->isStopped() && (!child.get() || child->isStopped());
}

void FlowPromise::await(const Ref<vandoContext> &child)
{
	if (context->isStopped())
		return;
	bool isOwn = !child.get() || child->p() == context; // what runs elsewhere in the tree is awaited through a proxy
	context->awaited_ = isOwn ? child : context->call("await", child->tabProxy()).context;
}

void FlowPromise::giveOut(Value result)
{
	context->output(result);
}

Tab FlowContext::tab(Starter starter, Life owner, bool isOwned)
{
	return Tab(nullptr, [starter = std::move(starter), owner = std::move(owner), isOwned]() -> vandoContext * {
		return new FlowContext(starter, owner, isOwned);
	});
}

void FlowContext::begin(Arguments)
{
	if (isStopped())
		return;
	if (isOwned_ && owner_.expired()) {
		stop();
		return;
	}
	_addEnterCount(); // until the flow has ended
	isRunning_ = true;
	bool made = tm->guarded(*this, [&] {
		frame_ = starter_(*this);
		if (!frame_.handle)
			throw std::logic_error("a flow was started a second time");
		frame_.promise->context = this;
	});
	isRunning_ = false;
	if (made && !isStopped()) {
		resume();
	} else {
		drop();
		_decEnterCount();
	}
}

void FlowContext::resume()
{
	Ref<vandoContext> self(this);
	if (isOwned_ && owner_.expired()) {
		stop();
		return;
	}
	isRunning_ = true;
	tm->guarded(*this, [&] {
		frame_.handle.resume();
		if (frame_.promise->error)
			std::rethrow_exception(std::exchange(frame_.promise->error, nullptr));
	});
	isRunning_ = false;
	if (isStopped())
		drop();
	else if (frame_.handle.done()) {
		std::exchange(frame_, FlowFrame()); // children that it didn't wait for may still use the rest
		_decEnterCount();
	}
}

// In this order: the flow's locals may use the captures of the function that made it, and the object itself.
void FlowContext::drop()
{
	std::exchange(frame_, FlowFrame());
	std::exchange(starter_, nullptr);
	std::exchange(kept_, Value());
}

void FlowContext::onSubStopped(vandoContext &sub)
{
	if (awaited_ == &sub) {
		awaited_ = nullptr;
		resume();
	}
}

void FlowContext::onFinalize()
{
	awaited_ = nullptr;
	if (!isRunning_) // else when it next waits
		drop();
}

} // namespace game
