#pragma once

#include "app/common/Cost.h"
#include "app/common/ui/touchPanel.h"
#include "app/game/TailorSkin/Look.h"
#include "app/game/commonView/figures/gameUnitViews.h"

namespace game {

// The page of one look: who wears it, before its scene, what the kingdom has of it, and what the player can do: have it made,
// go to where it is worn, or read how it is won.
class TailorSkinHandbook : public touchPanel {
public:
	struct Args {
		int64_t skinID = 0, lookID = 0; // the decoration that is offered, and the look that it brings
		static Args from(const Value &data) { return {data["skinID"].toWhole(), data["lookID"].toWhole()}; }
	};
	explicit TailorSkinHandbook(Node &layout);
	void onInit(const Args &args);

private:
	void onMessageListener() override;
	void onShow(bool first) override;
	void onRestore() override;
	void showAll();
	void showFigure();
	void showState();
	void showCost();
	void btnProduce_onClick();
	void btnGet_onClick();
	void btnFullImage_onClick();

	Args args_;
	tailor::Look look_;
	ViewRef<gameUnitBaseView> figure_;
	Point figureAt_, sceneAt_;
	double figureScale_ = 1;
	std::optional<Cost> lacks_;    // the first thing of which there isn't enough, and how much it takes
	std::optional<double> madeAt_; // when one was made here last
	bool isFullImage_ = true;
};

} // namespace game
