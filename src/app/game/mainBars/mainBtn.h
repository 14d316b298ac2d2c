#pragma once

#include "app/common/ui/baseView.h"

namespace game {

class TimeText;

// A button of the main screen's sides: a system's symbol and name, its lock, and for an event the time that is left.
class mainBtn : public baseView {
public:
	explicit mainBtn(Node &layout);
	void initData(const Value &row); // of mainUIRead
	// What an activity asks for: {clickHandler, time}; the time is the server's, at which it ends.
	void initActivity(const Value &activity);
	void setIsLock(bool locked);

private:
	void onMessageListener() override;
	void update();
	void fitPlate();
	void enter();

	Value row_, activity_;
};

} // namespace game
