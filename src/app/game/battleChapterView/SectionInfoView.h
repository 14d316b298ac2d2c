#pragma once

#include "app/game/commonView/stages/stageBox.h"

namespace game {

// A stage of the campaign before it is fought: where it lies, who waits there, what a victory brings and costs, and how
// strong the player should be. From here the battle begins.
class SectionInfoView : public touchPanel {
public:
	struct Args {
		int sectionID = 0;
		bool isAni = false;
		static Args from(const Value &data) { return {data["sectionID"].toInt(), data["isAni"].toBool()}; }
	};
	explicit SectionInfoView(Node &layout);
	void onInit(const Args &args);

	void startChallenge();
	Value getChapterData() const;

protected:
	void onMessageListener() override;
	void onShow(bool) override { updatePower(); } // heroes may have grown meanwhile
	virtual void updateView();
	int sectionID_ = 0, chapterID_ = 0;
	const double height_ = child("nodeMain")->getContentSize().height; // of the box with one row of rewards
	static constexpr double higher_ = 114;                             // with two

private:
	void updateMonsters();
	void updateRewards();
	void updatePower();
	void updateSweepCount();
	void showField();
	void updateCost();
	void onSweep();
};

// The same for a stage that can be fought once more, harder: with a choice between the two.
class SectionInfoAdvView : public SectionInfoView {
public:
	explicit SectionInfoAdvView(Node &layout);
	void onInit(Args args); // a harder one that is still closed gives way to the other
	void switchDifficult(int sectionID);

private:
	void updateView() override;
	struct Difficulty {
		const char *node;
		int title;
	};
	static constexpr Difficulty difficulties[] = {{"nodeEasySection", 790108}, {"nodeHardSection", 790109}};
	int sectionOf(size_t difficulty) const; // 1: the harder one
};

} // namespace game
