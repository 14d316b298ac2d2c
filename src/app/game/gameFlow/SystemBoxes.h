#pragma once

#include "app/common/tabMachine/Flow.h"
#include "app/constdef/LoginDef.h"
#include "app/game/commonView/boxes/CommonSysMsgBox.h"

#include <deque>

namespace game {

// A question or notice of the root flow: texts are plain or deferred (i18nt).
struct SystemBox {
	int boxType = LoginDef::LoginBoxType::Common;
	Value title = {}, showMsg = {};
	std::optional<Value> yes = {}, no = {}; // a button each, with this text
	bool closeWhenYes = true, closeWhenNo = true;
	std::function<void()> onConfirm = {}; // each time that yes is pressed on a box that stays
};

SystemBox systemBox(int title, int message, int yes); // of these texts, with one button

// Shows the root flow's boxes one at a time, in the order in which they were asked for:
//
//	SystemBoxes::Answer answer = co_await c.call("kickout", boxes.tabShow(box));
//
// It answers true for yes, false for no, and nothing when the box was closed in another way. A box whose
// asker is stopped goes with it, and the next one comes.
class SystemBoxes : public Owner {
public:
	using Answer = std::optional<bool>;
	~SystemBoxes() { endLife(); }

	TabOf<Answer> tabShow(SystemBox box);
	// Something else that stands in the same line, such as the announcement.
	Tab tabInTurn(Tab what);
	void clear(); // whoever still waits for a turn waits for ever; a box on screen stays

private:
	class Turn;
	Flow<Answer> show(Context &c, SystemBox box);
	Flow<> runInTurn(Context &c, Tab what);
	void next();

	std::deque<Turn *> waiting_;
	Turn *current_ = nullptr;
	bool isUpdateUp_ = false; // a box about a new version: one is enough
};

} // namespace game
