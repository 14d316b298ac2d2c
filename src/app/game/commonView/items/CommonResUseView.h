#pragma once

#include "app/common/helpers/itemAllocation.h"
#include "app/game/commonView/items/owned.h"
#include "app/game/commonView/items/thingsPanel.h"

namespace game {

// An action costs more gold, food or feats than the player has, but his bag holds enough of it: opens what is needed, then
// does it.
//
//	if (!showResourceTopUp(*this, cost, [this] { request(); }))
//		ctrl<InsufficientTipsCtrl>().showInsufficientTips(...);
class CommonResUseView : public thingsPanel {
public:
	struct Args {
		ItemInfo costResource;
		OwnedCall<> confirmCallBack = {}; // when they have been opened
		static Args from(const Value &data) { return {ItemInfo::from(data)}; }
	};
	explicit CommonResUseView(Node &layout);
	void onInit(const Args &args);

	static std::vector<CoinEntry> packagesOf(const ItemInfo &cost); // of the bag, with how many of each are to be opened

private:
	void onMessageListener() override;
	void onStackTop() override { update(); }
	void update();
	void onOk();

	Args args_;
	std::vector<CoinEntry> costItems_;
	bool isAsking_ = false;
};
// False, and nothing opens: the bag hasn't got enough either.
bool showResourceTopUp(const Owner &owner, const ItemInfo &cost, std::function<void()> confirmCallBack);

} // namespace game
