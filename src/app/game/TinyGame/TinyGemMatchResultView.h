#pragma once

#include "app/common/tabMachine/Flow.h"
#include "app/common/ui/basePanel.h"

namespace game {

// A banner that tells how the gem game ended. It leaves by itself; after a second a tap hurries it.
class TinyGemMatchResultView : public basePanel {
public:
	struct Args {
		bool isWin = false;
		static Args from(const Value &data) { return {data["isWin"].toBool()}; }
	};
	explicit TinyGemMatchResultView(Node &layout);
	void onInit(const Args &args);

private:
	bool canClose_ = false;
};

// The same with a button that leads back to the campaign once the game has closed.
class TinyGemMatchRewardView : public basePanel {
public:
	using Args = TinyGemMatchResultView::Args;
	explicit TinyGemMatchRewardView(Node &layout);
	void onInit(const Args &args);
	Tab tabWaitSelectJump(); // ends when the player has chosen

private:
	void onClick_btnBackToMap();
	Ref<Node> nodeState_ = child("nodeState"), mask_ = child("btnMaskView");
	bool isChosen_ = false;
};

} // namespace game
