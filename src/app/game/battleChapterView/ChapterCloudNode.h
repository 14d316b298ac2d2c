#pragma once

#include "engine/node/View.h"

namespace game {

// Clouds that drift over a chapter's land. They are the node's children, each at its own pace.
class ChapterCloudNode : public View {
public:
	using View::View;
	void play();
	void stop();
};

} // namespace game
