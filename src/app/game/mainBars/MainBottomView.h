#pragma once

#include "app/common/ui/basePanel.h"
#include "app/constdef/SkinDef.h"

namespace game {

// The tabs along the lower edge, through which the player goes from one part of the kingdom to another.
class MainBottomView : public basePanel {
public:
	explicit MainBottomView(Node &layout);

	void playShowAction();
	void playHideAction();
	void showDirectly();
	// One of gMainMenuBottomTab. With cacheActive the tab before stays remembered for setIMForeActive().
	void setActive(int index, bool cacheActive = false);
	void setStyle(int style); // 2: without its ground, over scenes that reach the edge
	void setIMForeActive();   // the chat is gone: the tab before it is lit again

private:
	void choose(int index);
	void addEffect(Node &tab, const SkinDef::ButtonEffect &effect);

	Ref<Node> nodeBar = child("nodeBar");
	int active_ = 0, before_ = 0;
};

} // namespace game
