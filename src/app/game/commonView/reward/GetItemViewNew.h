#pragma once

#include "app/common/ItemInfo.h"
#include "app/common/ui/basePanel.h"
#include "app/game/commonView/items/owned.h"
#include "engine/widget/ScrollView.h"

namespace game {

class CommonItemBase;

// The popup that celebrates what was won: under light and a banner the rare things first, then the others, five to a
// row, cell after cell. A tap beside them closes it.
//
// gameUtil::commonShowReward() opens it and goes on when it has closed. It is made once and kept.
class GetItemViewNew : public basePanel {
public:
	struct Args {
		std::vector<ItemInfo> itemList; // a thing's tag follows it as a thing of its own
		Value title = {};               // deferred or plain; "Rewards" without one
		bool hideBlurScreenBG = false;
		bool hideRTRendering = false; // the blurred screen behind stands still
		bool hidePrePanel = false;
		bool customCloseAni = false; // resources fly to the top bar
		static Args from(const Value &data);
	};
	explicit GetItemViewNew(Node &layout);
	void onInit(const Args &args);
	void setHandle(const Owner &owner, std::function<void()> handler) { closed_ = owned(owner, std::move(handler)); }

private:
	void onDestroy(bool cleanup, bool byExit) override;
	void fillList(const std::vector<ItemInfo> &things);
	double addSection(const std::vector<ItemInfo> &things, bool isRare, double top, double titleAt, double thingsAt);
	static void reveal(Node &hidden, double after);
	bool flyHome();

	Ref<ScrollView> scrollView = child<ScrollView>("scrollView");
	Ref<Node> nodeMain = child("nodeMain"), nodeBottomTips = child("nodeBottomTips");
	std::vector<ViewRef<CommonItemBase>> cells_;
	std::function<void()> closed_;
	bool flies_ = false;
};

} // namespace game
