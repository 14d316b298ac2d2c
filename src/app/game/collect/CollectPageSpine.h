#pragma once

#include "app/game/collect/CollectPageContent.h"
#include "engine/draw/MeshNode.h"

namespace game {

// The cloth of a banner: it hangs from its node in the wind, flutters when it is tapped, and glints now and then.
class CollectPageSpine : public View {
public:
	explicit CollectPageSpine(Node &holder) : View(holder) {}

	void setTarget(const Ref<Node> &effects) { effects_ = effects; }    // holds nodeIdleAni and nodeSwayAni
	void setCollectType(int type) { type_ = type; }                     // CollectionTypeEnum
	void setContent(CollectPageContent &content);                       // what is on the cloth
	void setAnimationMgr(const Ref<Node> &layout) { layout_ = layout; } // whose timelines make it glint
	void startIdle();
	void stopAnimation();
	void showCollectSuc(); // it has been tapped

private:
	void wave(double seconds);
	double shiftAt(double down) const; // 0: at the upper edge, 1: at the lower one
	void glint();

	int type_ = 1;
	Ref<Node> effects_, layout_;
	Ref<MeshNode> cloth_;
	CollectPageContent *content_ = nullptr; // of the same banner
	double time_ = 0, gust_ = 0;
	Scheduler::Handle waving_ = 0;
};

} // namespace game
