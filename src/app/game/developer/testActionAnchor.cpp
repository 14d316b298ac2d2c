#include "app/game/developer/testPanel.h"
#include "engine/layout/Timeline.h"

// Plays the first timeline of its layout again and again, to see how it moves a node about its anchor.
namespace game::developer {

namespace {

class testActionAnchor : public testPanel {
public:
	explicit testActionAnchor(Node &layout) : testPanel(layout)
	{
		on("btnPlay", [this] {
			auto moved = child("nodeAni");
			moved->stopAllActions();
			auto manager = child<AnimationManager>("_animationManager");
			auto names = manager->getAnimationNames();
			if (names.empty())
				return;
			Ref<Timeline> moves = manager->getAnimation(names.front());
			moved->run(moves);
			moves->play();
		});
	}
};

const Screen<testActionAnchor> testActionAnchorScreen{"testActionAnchor"};

} // namespace

} // namespace game::developer
