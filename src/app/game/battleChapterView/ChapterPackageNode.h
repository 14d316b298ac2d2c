#pragma once

#include "app/common/ui/baseView.h"

namespace game {

// The way to the goods that won chapters have put on sale: of the chapter that is seen, or of all. It is there while there is
// something to buy.
class ChapterPackageNode : public baseView {
public:
	explicit ChapterPackageNode(Node &layout);
	void setChapterID(int chapterID); // 0: the whole map is seen

private:
	void onMessageListener() override;
	void update();
	int chapterID_ = 0;
};

} // namespace game
