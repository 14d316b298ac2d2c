#pragma once

#include "engine/node/View.h"

#include <functional>

namespace game {

// A chapter's sign on the whole map: its name, how many stars its first victories have brought, and what it is to the
// player: won, the one to go on with, or one that can be opened.
//
// The layout nodeChpaterItem. The world's container makes one for each chapter and says when it may have changed.
class ChapterItem : public View {
public:
	explicit ChapterItem(Node &layout);
	void init(int chapterID, std::function<void()> clicked);
	void updateStatus();
	void updateFirstReward();
	void setTouchEnabled(bool enabled);

	static constexpr double CONTENT_SCALE = 1.5; // so that it can be read while the whole map is seen

private:
	int chapterID_ = 0, world_ = 0;
};

} // namespace game
