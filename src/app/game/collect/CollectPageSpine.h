#pragma once

#include "app/game/collect/CollectPageContent.h"

namespace game {

// The cloth of a banner: a figure that hangs from its node in the wind, flutters when it is tapped, and glints now and then.
class CollectPageSpine : public View {
public:
	explicit CollectPageSpine(Node &holder) : View(holder) {}

	void setCollectType(int type);                                      // CollectionTypeEnum: which cloth
	void setTarget(const Ref<Node> &effects);                           // holds nodeIdleAni, nodeSwayAni and others
	void setAnimationMgr(const Ref<Node> &layout) { layout_ = layout; } // whose timelines make it glint
	const Ref<engine::Skeleton> &getFlag() const { return flag_; }
	std::string getFile() const;
	void startIdle();
	void stopAnimation();
	void showCollectSuc(); // it has been tapped

private:
	void glint();

	int type_ = 1;
	Ref<Node> effects_, layout_;
	Ref<engine::Skeleton> flag_;
	bool isFluttering_ = false;
};

} // namespace game
