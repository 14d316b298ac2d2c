#pragma once

#include "app/common/ItemInfo.h"
#include "app/common/ui/touchPanel.h"
#include "app/game/commonView/items/owned.h"

namespace game {

// Base of boxes that say something about a few things: a title, a sentence, the things in rows. Their layouts stand on
// thingsBox.
class thingsPanel : public touchPanel {
public:
	struct Args {
		std::vector<ItemInfo> things;
		static Args from(const Value &list);
	};
	explicit thingsPanel(Node &layout);
	void onInit(const Args &args) { showThings(args.things); }

protected:
	void showThings(const std::vector<ItemInfo> &things, bool unSort = false); // else as rewards stand
};

// What comes instead of a thing that the player owns already.
class ResourceReplace : public thingsPanel {
public:
	using thingsPanel::thingsPanel;
};

// Which things have come to their end. ResourceExpiredMgr opens it.
class ResourceExpired : public thingsPanel {
public:
	using thingsPanel::thingsPanel;
};

// What a goal brings, before it is reached and after. The opener takes the reward when its button is pressed:
//
//	gUIMgr->showBox<CommonRewardPreview>({.rewards = chest, .describe = i18nt(...), .progressTxt = i18nt(...)});
class CommonRewardPreview : public thingsPanel {
public:
	enum StateTypes { Lock = 1, Get, HasGet };
	struct Args {
		std::vector<ItemInfo> rewards;
		Value describe = {}, progressTxt = {}, btnOkTxt = {}; // texts or deferred ones
		int stateType = Lock;                                 // Get: there is a button to take it
		OwnedCall<> getHandler = {};                          // pressed; the box closes
		static Args from(const Value &data);
	};
	explicit CommonRewardPreview(Node &layout);
	void onInit(const Args &args);
	// Called when it leaves the screen, by whatever way.
	void setHandle(const Owner &owner, std::function<void()> handler) { left_ = owned(owner, std::move(handler)); }

private:
	void onExitPanel() override;
	OwnedCall<> get_;
	std::function<void()> left_;
};

} // namespace game
