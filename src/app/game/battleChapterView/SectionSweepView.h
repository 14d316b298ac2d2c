#pragma once

#include "app/common/Cd/TimeText.h"
#include "app/common/ui/touchPanel.h"
#include "engine/widget/EditBox.h"
#include "engine/widget/Slider.h"

namespace game {

// Wins a won stage again without a fight, as often as the player chooses and can pay: with tickets, or as the free sweeps that
// come back by themselves (SectionSweepFreeView). It stays open for more.
class SectionSweepView : public touchPanel {
public:
	struct Args {
		int sectionID = 0;
		static Args from(const Value &data) { return {data["sectionID"].toInt()}; }
	};
	explicit SectionSweepView(Node &layout, bool isFree = false);
	void onInit(const Args &args);

private:
	void onMessageListener() override;
	void onRestore() override { updateSweepMax(); }
	void onShow(bool first) override; // what it costs stands above it, with ways to more
	void onDestroy(bool cleanup, bool byExit) override;
	void updateSweepMax(bool init = false);
	void updateSweep(int count);
	void onEdit();
	void onBtnDefine();
	bool checkCostEnough() const;
	void askForRoom();
	void sweep();
	void showTickets();

	const bool isFree_;
	int sectionID_ = 0, sweepMax_ = 0, count_ = 1; // as it was accepted last
	Ref<EditBox> editBox = child<EditBox>("editBox");
	STACdTimeText *time_ = child("recoverTime")->as<STACdTimeText>();
	Ref<Slider> sliderSweep = child<Slider>("sliderSweep");
};

class SectionSweepFreeView : public SectionSweepView {
public:
	explicit SectionSweepFreeView(Node &layout) : SectionSweepView(layout, true) {}
};

} // namespace game
