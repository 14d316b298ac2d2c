#pragma once

#include "app/common/ui/touchPanel.h"

namespace game {

// A stage of the campaign before it is fought: where it lies, who waits there, what a victory brings and costs, and how
// strong the player should be. From here the battle begins.
class SectionInfoView : public touchPanel {
public:
	struct Args {
		int sectionID = 0;
		bool isAni = false;
		static Args from(const engine::Value &data) { return {data["sectionID"].toInt(), data["isAni"].toBool()}; }
	};
	explicit SectionInfoView(engine::Node &layout);
	void onInit(const Args &args);

	void startChallenge();
	engine::Value getChapterData() const;

private:
	void onMessageListener() override;
	void updateView();
	void updateMonsters();
	void updateRewards();
	void updatePower();
	void updateCost();
	void onSweep();

	int sectionID_ = 0, chapterID_ = 0;
};

} // namespace game
