#pragma once

#include "app/common/ui/touchPanel.h"

namespace game {

// What a chapter tells: its land and its story, and for one that is closed what is to be done first.
class ChapterPlotView : public touchPanel {
public:
	struct Args {
		int chapterID = 0;
		static Args from(const Value &data) { return {data["chapterID"].toInt()}; }
	};
	explicit ChapterPlotView(Node &layout);
	void onInit(const Args &args);
	// once it has been opened here
	void setUnlockCallback(std::function<void(int chapterID)> callback) { unlocked_ = std::move(callback); }

private:
	void onBtnDefine();
	void onDestroy(bool cleanup, bool byExit) override;

	int chapterID_ = 0;
	bool isUnlocked_ = false;
	std::function<void(int)> unlocked_;
};

} // namespace game
