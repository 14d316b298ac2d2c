#pragma once

#include "app/common/tabMachine/Flow.h"
#include "app/common/ui/touchPanel.h"

namespace game {

// How an attempt at the line game ended, and what the player wants next. The game opens it, fills it when the server has
// answered, and waits for the choice.
class MiniGameDogResultView : public touchPanel {
public:
	explicit MiniGameDogResultView(Node &layout);
	static ViewRef<MiniGameDogResultView> show(bool isWin);
	static ViewRef<MiniGameDogResultView> shown(bool isWin); // while it is open

	void initData(const Value &record); // {sectionID, isWin, gameplayScore; of the server: score, reward}
	void addNodeScoreForShow(const Ref<Node> &score, Point world); // it flies to its place from there
	TabOf<Value> tabWaitMakeSelection();                           // {retry}, {jumpID, jumpParam}, or nothing

private:
	void onNavigateBack() override { choose({}); }
	void choose(const Value &selection);
	Flow<Value> waitForChoice(Context &c);

	int sectionID_ = 0;
	bool isToldNotKept_ = false; // the answer may still come while the box is open
	std::optional<Value> selection_;
	Ref<vandoContext> waiting_;
};

class MiniGameDogWinView : public MiniGameDogResultView {
public:
	using MiniGameDogResultView::MiniGameDogResultView;
};

class MiniGameDogLoseView : public MiniGameDogResultView {
public:
	using MiniGameDogResultView::MiniGameDogResultView;
};

} // namespace game
