/*
 * Queues whatever wants the player's attention as Turn objects, which live inside the flows that
 * show something. A flow makes its Turn, awaits wait(), shows its screen, and by ending destroys
 * the Turn, which passes the line on. waiting_ holds those not yet called and current_ the one
 * whose turn it is; next() moves a Turn from the first to the second.
 */
#include "app/game/gameFlow/SystemBoxes.h"

#include "app/common/localized/i18n.h"
#include "app/common/tabMachine/tabActionEx.h"
#include "app/common/ui/UIMgr.h"
#include "engine/base/AtEnd.h"
#include "engine/node/Director.h"

namespace game {

using LoginDef::LoginBoxType;

// A place in the line, as long as it lives. Who can't be shown at once awaits wait().
class SystemBoxes::Turn {
public:
	// Joins the line, and is called at once if it is free. If others already wait while current_
	// is null, a next() is scheduled and takes them in order.
	explicit Turn(SystemBoxes &boxes) : boxes_(&boxes)
	{
		boxes.waiting_.push_back(this);
		if (!boxes.current_ && boxes.waiting_.size() == 1)
			boxes.next();
	}
	~Turn()
	{
		// A flow stopped before its turn came must not leave its pointer in the line.
		std::erase(boxes_->waiting_, this);
		if (boxes_->current_ != this)
			return;
		boxes_->current_ = nullptr; // a frame later, since this one's screen is still closing
		// Someone who joined an empty line in the meantime is current_ already, hence the second
		// look.
		director().scheduler().after(*boxes_, 0, [boxes = boxes_] {
			if (!boxes->current_)
				boxes->next();
		});
	}
	Turn(const Turn &) = delete;

	Tab wait()
	{
		return Tab{{"s1",
					[this](Context &c) {
						// come() may have run in the constructor, before there was a context to
						// stop.
						if (isMine_)
							c.stop();
						else
							waits_ = Ref<vandoContext>(&c);
					}},
				   {"event", g_t::empty_event}};
	}
	void come()
	{
		isMine_ = true;
		if (Ref<vandoContext> waits = std::exchange(waits_, nullptr))
			waits->stop();
	}

private:
	SystemBoxes *boxes_;
	Ref<vandoContext> waits_;
	bool isMine_ = false;
};

void SystemBoxes::next()
{
	if (waiting_.empty())
		return;
	current_ = waiting_.front();
	waiting_.pop_front();
	current_->come();
}

void SystemBoxes::clear()
{
	// The Turns live on in their flows; when one ends later it is no longer current_ and calls
	// nobody.
	waiting_.clear();
	current_ = nullptr;
}

TabOf<SystemBoxes::Answer> SystemBoxes::tabShow(SystemBox box)
{
	return flow(this, &SystemBoxes::show, std::move(box));
}
Tab SystemBoxes::tabInTurn(Tab what)
{
	return flow(this, &SystemBoxes::runInTurn, std::move(what));
}

Flow<> SystemBoxes::runInTurn(Context &c, Tab what)
{
	Turn turn(*this);
	co_await c.call("turn", turn.wait());
	co_await c.call("what", what);
}

Flow<SystemBoxes::Answer> SystemBoxes::show(Context &c, SystemBox box)
{
	bool isUpdate = box.boxType == LoginBoxType::ForceUpdateBox;
	if (isUpdate && isUpdateUp_)
		co_await g_t::tabError();
	Turn turn(*this);
	co_await c.call("turn", turn.wait());

	isUpdateUp_ = isUpdateUp_ || isUpdate;
	// Runs however the flow ends, a stop by the asker included; a box of another kind leaves the
	// flag as it was.
	AtEnd updateOver{[this, isUpdate] { isUpdateUp_ = isUpdateUp_ && !isUpdate; }};

	auto textOf = [](const Value &text) {
		return text ? std::optional((text.isTable() ? i18nt_parse(text) : text).toText()) : std::nullopt;
	};
	auto button = [&](const std::optional<Value> &text) {
		return text ? std::optional(CommonSysMsgBox::BtnData{textOf(*text), {}}) : std::nullopt;
	};
	const char *name = isUpdate ? "UpdateView" : "CommonSysMsgBox";
	gUIMgr->closeByName(name, true); // one that nobody asks any more would stay as it is
	auto args =
		ScreenArgs::of(CommonSysMsgBox::Args{textOf(box.title), textOf(box.showMsg), button(box.yes), button(box.no), true});
	ViewRef<CommonSysMsgBox> view(static_cast<CommonSysMsgBox *>(gUIMgr->showSysBox(name, args).get()));
	if (!view)
		co_return {};
	AtEnd over{[&view] {
		if (!view->isClosed())
			view->closePanel();
	}};

	// select tells which ended first: 1 is yes, 2 is no, and anything else means that the view was
	// closed. A button that doesn't close the box leads round to a new wait on the same view.
	for (;;) {
		auto first = g_t::select(g_t::click(view->btnOk, true), g_t::click(view->btnCancel, true), view->tabWaitClose2());
		int answer = co_await c.call("answer", first);
		switch (answer) {
		case 1:
			if (box.closeWhenYes)
				co_return true;
			if (box.onConfirm)
				box.onConfirm();
			break;
		case 2:
			if (box.closeWhenNo)
				co_return false;
			break;
		default: co_return {};
		}
	}
}

SystemBox systemBox(int title, int message, int yes)
{
	return {.title = i18nt(title), .showMsg = i18nt(message), .yes = i18nt(yes)};
}

} // namespace game
