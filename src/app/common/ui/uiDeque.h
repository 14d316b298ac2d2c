#pragma once

#include "engine/base/Owner.h"
#include "engine/node/Scheduler.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace game {

// Popups that the game opens by itself, one after another, while the player idles in the city: no screen over it and no
// guide running.
//
// An opener gets its entry's id and must give it back when its popup has closed or when it shows none, since until then
// nothing else opens. An entry whose owner has ended counts as given back.
//
//	gUiDeque->addPopup(*this, [this](int id) { openOffer([id] { gUiDeque->closeDeque(id); }); }, uiDequeTypeTab::LIMITGIFT);
class uiDeque : public Owner {
public:
	using Opener = std::function<void(int queueID)>;

	uiDeque();
	~uiDeque();

	int addDeque(const Owner &owner, double priority, Opener opener); // smaller ones open first
	// What the player must learn: all of it opens, before any offer. What waits already, or is open, isn't told twice.
	void addNews(const Owner &owner, const std::string &what, Opener opener);
	// Offers and reminders, in the bands below: 0 when the popup's band has no room for it, and it is never seen then.
	// Without a key it goes behind all others.
	int addPopup(const Owner &owner, Opener opener, std::optional<int> key = {});
	void closeDeque(int queueID);
	bool checkDeque(int queueID) const; // waits, or is open
	std::optional<int> idOf(int key) const;
	bool hasBand(int band) const;
	int lastKey() const; // the largest one, and at least the first of POP_2
	bool isOpen() const { return openKey_.has_value(); }
	int lastOpened() const { return uiDequeObjID_; } // 0 before any
	void clean();

	std::function<bool()> isGuiding; // a guide leads the player

private:
	struct Entry {
		int id;
		double priority;
		bool isPopup; // its priority is a key
		Life owner;
		Opener opener;
		std::string news = {};
	};
	int add(const Owner &owner, double priority, bool isPopup, Opener opener);
	void poll();

	std::vector<Entry> entries_; // by priority, then by id
	std::optional<int> openKey_;
	int uiDequeObjID_ = 0;
};

extern uiDeque *gUiDeque;

// Keys lie in bands of a thousand. POP_1 holds each key once, the others one popup at a time.
struct uiDequeType {
	enum Number : int { POP_0, POP_1, POP_2 };
};
inline constexpr int UIBOXMAX = 1000;
struct uiDequeTypeTab {
	enum Number : int {
		AGREEMENT = 1,
		NEWWEEKCARD = 1000,
		LORDLVUP,
		CASTLELVUP,
		SEVENGIFT,
		BREAKICE = 2001,
		GROWUPFUND,
		KINGBACK,
		RATESTAR,
		KINGRISE,
		CELEBRATE,
		NOVICEGIFT,
		DAILYGOOD,
		ACTIVITY,
		RECHARGE,
		CRAZYTRIO,
		RAMADANCEREMONY,
		CRAZYRAMADAN,
		LIMITGIFT,
	};
};

} // namespace game
