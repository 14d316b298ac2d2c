#pragma once

#include "app/common/ui/touchPanel.h"

namespace game {

// Celebrates a new level on the path of prosperity. It can be closed when the level is shown, after the video.
class PathProsperityLvUp : public touchPanel {
public:
	struct Args {
		int level = 1;
		static Args from(const Value &data) { return {data.toInt(1)}; }
	};
	explicit PathProsperityLvUp(Node &layout);
	void onInit(const Args &args);
	void updateLevel(int level); // another one has come meanwhile

private:
	void playVideo();
	void showLevel();
	bool isShown_ = false;
};

} // namespace game
