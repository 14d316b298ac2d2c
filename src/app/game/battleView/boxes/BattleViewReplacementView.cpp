#include "app/common/ui/basePanel.h"
#include "engine/base/Log.h"
#include "engine/draw/RenderTexture.h"
#include "engine/draw/Sprite.h"

namespace game {

namespace {

// Takes the place of a battle that is over: a still picture of it, made when this opens, lies behind what it has brought.
class BattleViewReplacementView : public basePanel {
public:
	explicit BattleViewReplacementView(Node &layout) : basePanel(layout)
	{
		constexpr const char *name = "CaptureScreen_Battle_GameOver";
		setIsHidePrePanel(false);
		setBlurBGEnable(false);
		setCantNavigateBack();
		captureScreen(*this, std::string(name) + ".png", [this](bool ok, const Ref<Texture> &texture) {
			if (!ok)
				return log("Capture screen failed.");
			auto picture = make<Sprite>(texture);
			Size size = node.getContentSize();
			picture->setContentSize(size);
			picture->setPosition(size.width / 2, size.height / 2);
			node.addChild(picture, 100, name);
		});
	}
};
const Screen<BattleViewReplacementView> battleViewReplacementViewScreen{"BattleViewReplacementView"};

} // namespace

} // namespace game
