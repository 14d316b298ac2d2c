#include "app/game/battleView/BattleBackground.h"
#include "app/game/developer/testPanel.h"
#include "engine/media/DeviceFacts.h"
#include "engine/node/Director.h"
#include "engine/node/Touch.h"

// A land in seven layers, which moves as the device is tilted; on a desktop a finger pushes it.
namespace game::developer {

class testLayeredScene : public testPanel {
public:
	explicit testLayeredScene(Node &layout) : testPanel(layout)
	{
		director().touches().listen(*child("mapLayer"), {.began =
															 [this](const Touch &touch) {
																 last_ = touch.current;
																 return device().isDesktop();
															 },
														 .moved = [this](const Touch &touch) { onTouche(touch); }});
	}

private:
	void onTouche(const Touch &touch)
	{
		land_->push((touch.current - last_) * 0.1, {10, 3});
		last_ = touch.current;
	}

	BattleBackground *land_ = node.as<BattleBackground>();
	Point last_;
};

const Screen<testLayeredScene> testLayeredSceneScreen{"testLayeredScene"};

} // namespace game::developer
