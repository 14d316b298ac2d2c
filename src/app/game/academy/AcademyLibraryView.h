#pragma once

#include "app/game/academy/LibrarySeat.h"
#include "app/game/commonView/boxes/QuickUnlockTip.h"
#include "app/game/commonView/lists/ScrollMap.h"
#include "app/game/mainBars/topBarPanel.h"

namespace game {

// The academy's reading room: ten seats in a room that pans sideways. Heroes are sent to read one by one or all at
// a touch, and bring home what they have learnt; further seats can be bought.
class AcademyLibraryView : public topBarPanel {
public:
	explicit AcademyLibraryView(Node &layout);
	void onInit(const Args &);

	void moveToSeat(int pos, bool isAnimation);
	Ref<Button> getSeatAddBtn(int pos = 1) const;                    // for the tutorial
	Ref<Button> getSeatCompleteBtn(int pos = 1) const;               // nothing while there is nothing to collect
	Ref<Node> gameGuide_getTarget(const std::string &item) override; // "seat": the first free one's plus

private:
	void onShow(bool first) override;
	void onMessageListener() override;
	void onRestore() override;
	void onDestroy(bool cleanup, bool byExit) override;
	void buildRoom();
	void initAllSeat();

	void refresh();
	void refreshSeatCount();
	void updateQuickButtons();
	void updateSubscribeButton();
	academy::LibrarySeat *seat(int pos) const;

	void readAll();
	void buySeat();
	void askSubscription();

	void playStart(const Value &started);
	void playNewSeat();
	void playReward(const Value &over);

	ScrollMap &map = *child("container")->as<ScrollMap>();
	QuickUnlockTip &quickTip = *child("nodeQuickUnlockTip")->as<QuickUnlockTip>();
	Ref<Button> btnOneRead = child<Button>("btnOneRead"), btnOneComplete = child<Button>("btnOneComplete"),
				btnAddSeat = child<Button>("btnAddSeat");
	std::vector<academy::LibrarySeat *> seats_; // they end with the room
	Scheduler::Handle countdown_ = 0;
};

} // namespace game
