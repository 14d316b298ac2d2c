#pragma once

#include "app/game/commonView/lists/commonScrollView.h"

namespace engine {
class Label;
}

namespace game {

// Lets a player pull a list beyond its last record to get more of them, and says so there.
//
//	auto &more = list->add(std::make_unique<ListMore>(*list, [this] { requestNextPage(); }));
//	more.setHasMore(false); // after the last page
class ListMore : public ListPart {
public:
	// Without a tip it asks at every pull; room: kept free for the tip, the usual one unless given. The tip stands at the end
	// that the list grows to, and that is where one pulls, unless another one is given: a gScrollViewDragTipType.
	ListMore(commonScrollView &of, std::function<void()> requestHandler, bool hasTip = true, std::optional<double> room = {},
			 std::optional<int> dragTipType = {});
	void setHasMore(bool hasMore);
	const Ref<Label> &getLabelTip() const { return labelTip_; }

	double roomAtEnd() const override;
	void onLayout() override;
	void onScroll(ScrollEvent event) override;
	void onRest() override;

private:
	ScrollEvent farEnd() const;
	ScrollEvent bounceAtEnd() const; // where the tip is
	double tipRoom() const;
	bool isEndLow() const;
	double pulled() const; // beyond the end

	std::function<void()> requestHandler_;
	Ref<Label> labelTip_;
	std::optional<double> room_;
	std::optional<int> dragTipType_;
	bool hasMore_ = true, isArmed_ = false;
};

} // namespace game
