#include "app/common/ui/BlurBackground.h"

#include "app/common/ui/UIMgr.h"
#include "engine/draw/ColorLayer.h"
#include "engine/node/Director.h"

namespace game {

using engine::make;
using engine::Node;
using engine::Ref;

constexpr int copySize = 512, blurPasses = 6;
constexpr double blurSize = 5;
constexpr uint8_t veilOpacity = 178;

BlurBackground::BlurBackground(bool blackBlur) : copy_(make<engine::RenderTexture>(copySize, copySize))
{
	setName("blurBG");
	engine::Size screen = engine::director().screen().realSize;
	setContentSize(screen);
	copy_->setKeepMatrix(true);
	copy_->setScale(screen.width / copySize, screen.height / copySize);
	copy_->setPosition(screen.width / 2, screen.height / 2);
	addChild(copy_, 0, "renderTexture0");
	if (blackBlur) {
		auto veil = make<engine::ColorLayer>(engine::Color{0, 0, 0, 255}, screen);
		veil->setOpacity(veilOpacity);
		veil->setTouchEnabled(false);
		addChild(veil, 1000, "colorMask");
	}
	setCascadeOpacityEnabledEx(true);
}

void BlurBackground::customRender(const engine::ViewRef<basePanel> &source)
{
	if (!source)
		return;
	std::vector<Ref<Node>> nodes;
	auto &stack = gUIMgr->getStack();
	for (size_t i = 0; i + 1 < stack.size(); i++)
		if (stack[i] && stack[i] != source && stack[i]->node.isVisible())
			nodes.emplace_back(&stack[i]->node);
	nodes.emplace_back(&source->node);
	for (const char *bar : {"MainTopView", "MainBottomView", "MainMenuView"})
		if (auto view = gUIMgr->getByName(bar); view && view->node.isVisible())
			nodes.emplace_back(&view->node);

	copy_->setVisible(true);
	copy_->begin(engine::Color{0, 0, 0, 255});
	for (auto &node : nodes)
		copy_->draw(node);
	copy_->end();
	copy_->blur(blurSize, blurPasses);
}

void BlurBackground::hideBackground() { copy_->setVisible(false); }

} // namespace game
