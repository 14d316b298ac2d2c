#pragma once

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
		static Args from(const engine::Value &data) { return {data["sectionID"].toInt()}; }
	};
	explicit SectionSweepView(engine::Node &layout, bool isFree = false);
	void onInit(const Args &args);

private:
	void onMessageListener() override;
	void updateSweepMax(bool init = false);
	void updateSweep(int count);
	void onEdit();
	void onBtnDefine();

	const bool isFree_;
	int sectionID_ = 0, sweepMax_ = 0, count_ = 1; // as it was accepted last
	engine::Ref<engine::EditBox> editBox = child<engine::EditBox>("editBox");
	engine::Ref<engine::Slider> sliderSweep = child<engine::Slider>("sliderSweep");
};

class SectionSweepFreeView : public SectionSweepView {
public:
	explicit SectionSweepFreeView(engine::Node &layout) : SectionSweepView(layout, true) {}
};

} // namespace game
