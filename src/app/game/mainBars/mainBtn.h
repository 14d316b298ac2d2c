#pragma once

#include "app/common/ui/baseView.h"

#include <functional>
#include <vector>

namespace game {

// A system whose button does more than open its screen, entered in its controller's .cpp:
//
//	const MainBtnWay button{SystemID::ADREWARD, {.enter = [] { ctrl<AdvertisementCtrl>().onAdClick(); }}};
//
// When one comes or goes by isOver, its feature sends MESSAGE_MAIN_BTN_LIMIT_SHOW_HIDE.
struct MainBtnWay {
	struct Rule {
		std::function<void()> enter = {};
		std::function<int64_t()> until = {};    // the server's time to which the button counts; 0: it doesn't
		std::function<bool()> isOver = {};      // it has no button any more
		std::function<std::string()> skin = {}; // its dressing, where that changes; "": that of its row
		std::vector<const char *> changes = {}; // messages after which the time is another
	};
	MainBtnWay(int systemID, Rule rule);
	static const Rule &of(int systemID); // empty for others
};

// A button of the main screen's sides: a system's symbol and name, its lock, and for an event the time that is left.
class mainBtn : public baseView {
public:
	explicit mainBtn(Node &layout);
	void initData(const Value &row); // of mainUIRead
	// What an activity asks for: {clickHandler, time, isAnnounced}; the time is the server's, at which it ends, or begins if it
	// is only announced.
	void initActivity(const Value &activity);
	void setIsLock(bool locked);
	double getHeight() const; // from its upper edge to that of its plate

private:
	void onMessageListener() override;
	void update();
	void fitPlate();
	std::string skin() const;
	void showTime(double end);
	void listenToWay();
	void enter();

	Value row_, activity_;
};

} // namespace game
