#pragma once

#include "app/common/ItemInfo.h"
#include "app/common/ui/touchPanel.h"
#include "app/common/ui/valueAnimations.h"
#include "app/game/guards/GuardTroopsItem.h"

namespace game {

// Base of the two ways to a higher level: shows the troop as it is and what it would become, and celebrates what it has become.
class GuardRaiseView : public touchPanel {
public:
	struct Args {
		GuardTroop troop;
		static Args from(const Value &data) // the troop's record, or a table with it as its content
		{
			return {fromRecord<GuardTroop>(data.has("content") ? data["content"] : data)};
		}
	};
	explicit GuardRaiseView(Node &layout);

protected:
	void setTroop(const GuardTroop &troop);
	void preview(int64_t exp, bool isRolling = false); // what so much would make of it
	int64_t room() const { return guards::roomFor(troop_.troopsID, {troop_.level, troop_.levelExp}); }
	void flyToTroop(const Node &from); // a light that takes flies seconds
	static constexpr double flies = 0.6;
	void celebrate(const Value &content, const char *fullSound = nullptr); // of the message: the troop's record with oldLevel
	bool canGrow() const;                                                  // else it has told so
	void onDisconnect() override { child("btnBlock")->setVisible(false); }
	void onRestore() override; // the troop may be another one by now
	virtual void refill() = 0; // what it can grow by
	GuardTroop troop_;
	bool showsFilled_ = false; // what just fills a level: its full bar, else the empty one of the next

private:
	static constexpr const char *growing = "GuardMergeBarAni";
	void showGrowth(const guards::Growth &then);
	guards::Growth shown_; // by the bar
};

// One troop annexes others of its camp.
class GuardMergeView : public GuardRaiseView {
public:
	explicit GuardMergeView(Node &layout);
	void onInit(const Args &args);

private:
	void onMessageListener() override;
	void refill() override;
	void updateAnnexationList();
	void pick(const GuardTroopsItem::Record &card);
	void pickNow(int64_t uniqueID);
	void showPick();
	void onMerge();
	void sendMerge();
	void playAnnexed();

	std::vector<int64_t> picked_; // unique ids
	int64_t exp_ = 0;             // that they give
	std::vector<ItemInfo> cost_;
};

// A troop is trained for feats.
class GuardResourceView : public GuardRaiseView {
public:
	explicit GuardResourceView(Node &layout);
	void onInit(const Args &args);

private:
	void onMessageListener() override;
	void refill() override { fill(0); }
	void fill(int64_t chosen); // 0: what takes it to the next level
	void onTrain();
	int64_t feats_ = 0; // the merit that it shows
	int64_t first_ = 0; // the merit that was chosen at first
};

} // namespace game
