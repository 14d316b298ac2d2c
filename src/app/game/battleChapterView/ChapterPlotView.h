#pragma once

#include "app/common/ui/touchPanel.h"

namespace game {

// What a chapter tells: its land and its story.
class ChapterPlotView : public touchPanel {
public:
	struct Args {
		int chapterID = 0;
		static Args from(const Value &data) { return {data["chapterID"].toInt()}; }
	};
	explicit ChapterPlotView(Node &layout);
	void onInit(const Args &args);
};

} // namespace game
