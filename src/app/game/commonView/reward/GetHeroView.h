#pragma once

#include "app/common/ItemInfo.h"
#include "app/common/tabMachine/Flow.h"
#include "app/common/ui/basePanel.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "engine/widget/ScrollView.h"

namespace game {

// A hero who has joined, as a card: portrait, name, stars, and what came with him.
class RwdHeroObj : public View {
public:
	using View::View;
	void init(const ItemInfo &hero);
	void reset() { node.setOpacity(0); } // waits for its turn
	void runAnimation();
	void showAtOnce();
};

// The popup for heroes alone: their cards come one after another, and the list follows them. Of many the rest can be
// skipped; it closes when all have been seen.
class GetHeroView : public basePanel {
public:
	struct Args {
		std::vector<ItemInfo> itemList;
		Value title = {};
		bool unSort = false; // else the rarest first
		bool hideBlurScreenBG = false, hideRTRendering = false, hidePrePanel = false;
		static Args from(const Value &data);
	};
	explicit GetHeroView(Node &layout);
	void onInit(const Args &args);

private:
	void onDestroy(bool cleanup, bool byExit) override;
	void buildStrip(const std::vector<ItemInfo> &heroes);
	Flow<> tabReward(vandoContext &c);
	void letClose();
	void skip();

	Ref<ScrollView> scrollView = child<ScrollView>("scrollViewgetItem");
	Ref<Button> btnSkip = child<Button>("btnSkip");
	std::vector<Ref<Node>> cards_;
};

} // namespace game
