#include "app/common/ui/BlurBackground.h"

#include "app/common/ui/ScreenRoot.h"
#include "app/common/ui/UIMgr.h"
#include "engine/base/Log.h"
#include "engine/draw/ColorLayer.h"
#include "engine/node/Director.h"

namespace game {

constexpr int blurPasses = 6;
constexpr double blurSize = 5;
constexpr uint8_t veilOpacity = 178;

static int copySize()
{
	return gUIMgr->isWeakDevice ? 256 : 512;
}

namespace {

void cover(RenderTexture &picture, Size area)
{
	picture.setScale(area.width / picture.getTexture()->width(), area.height / picture.getTexture()->height());
	picture.setPosition(area.width / 2, area.height / 2);
}

// Copy and veil cover the screen when the window has another size, too.
struct CoversScreen : View {
	using View::View;
	void onResize() override
	{
		if (Ref<RenderTexture> copy = node.find<RenderTexture>("renderTexture0"))
			cover(*copy, node.getContentSize());
		if (Ref<Node> veil = node.childByName("colorMask"))
			veil->setContentSize(node.getContentSize());
	}
};

} // namespace

BlurBackground::BlurBackground(bool blackBlur) : copy_(RenderTextureUtil::createFullScreenRenderTexture(copySize(), copySize()))
{
	setName("blurBG");
	copy_->setWaiting(false);
	Size screen = director().screen().realSize;
	setContentSize(screen);
	addChild(copy_, 0, "renderTexture0");
	if (blackBlur) {
		auto veil = make<ColorLayer>(Color{0, 0, 0, 255}, screen);
		veil->setOpacity(veilOpacity);
		veil->setTouchEnabled(false);
		addChild(veil, 1000, "colorMask");
	}
	setCascadeOpacityEnabledEx(true);
	as<CoversScreen>();
}

void BlurBackground::customRender(const ViewRef<basePanel> &source)
{
	if (!source)
		return;
	if (director().scene().childByName("World3D")) {
		renderCapture();
		return;
	}
	std::vector<ViewRef<basePanel>> views;
	auto add = [&](const ViewRef<basePanel> &view) {
		if (view && std::none_of(views.begin(), views.end(), [&](auto &other) { return other->_name == view->_name; }))
			views.push_back(view);
	};
	auto &stack = gUIMgr->getStack();
	for (size_t i = 0; i + 1 < stack.size(); i++)
		if (stack[i] && stack[i]->node.isVisible())
			add(stack[i]);
	add(source);
	if (source->topBarVisble)
		add(gUIMgr->getByName("MainTopView"));
	if (source->bottomBarVisible)
		add(gUIMgr->getByName("MainBottomView"));
	if (source->_name == "MainCityView" || source->_name == "ChapterMapView")
		for (const char *side : {"MainMenuView", "BountyChestMainView"})
			add(gUIMgr->getByName(side));
	for (const char *plot : {"gamePlotView", "videoPlotView"})
		add(gUIMgr->getByName(plot));

	// A box may open in the frame in which the page below it comes. It can't be copied later: by then it may be hidden.
	if (auto *root = dynamic_cast<ScreenRoot *>(&source->node))
		root->awaitPictures();
	copy_->setVisible(true);
	copy_->begin(Color{0, 0, 0, 255});
	for (auto &view : views)
		copy_->draw(Ref<Node>(&view->node));
	copy_->end();
	blur();
}

// A 3D world can't be drawn by its nodes: the whole screen is copied, once.
void BlurBackground::renderCapture()
{
	if (std::exchange(onRendering_, true))
		return;
	captureScreen(*this, "CaptureScreen_Battle_Blur.png", [this](bool ok, const Ref<Texture> &texture) {
		if (!ok) {
			log("Capture screen failed.");
			return;
		}
		auto picture = make<Sprite>(texture);
		picture->setContentSize(getContentSize());
		picture->setPosition(getContentSize().width / 2, getContentSize().height / 2);
		copy_->setVisible(true);
		copy_->drawOnce(picture);
		blur();
	});
}

void BlurBackground::blur() const
{
	copy_->blur(blurSize, blurPasses);
}

void BlurBackground::hideBackground()
{
	copy_->setVisible(false);
}

// --- frosted glass

constexpr int softPasses = 4;
constexpr double softSize = 1.5;

MaskBlurBackground::MaskBlurBackground(const Ref<Sprite> &mask, double blackValue) : BlurBackground(false)
{
	auto shade = static_cast<uint8_t>(std::clamp(blackValue, 0.0, 1.0) * 255);
	copy_->setColor({shade, shade, shade});
	if (!mask)
		return;
	mask->setVisible(false);
	addChild(mask);
	copy_->setMask(mask);
	copy_->setMaskCascadeEx(true, true);
}

void MaskBlurBackground::blur() const
{
	copy_->blur(softSize, softPasses);
}

// --- pictures of the screen

namespace RenderTextureUtil {

Ref<RenderTexture> createFullScreenRenderTexture(int width, int height)
{
	auto picture = make<RenderTexture>(width, height);
	picture->setKeepMatrix(true);
	cover(*picture, director().screen().realSize);
	return picture;
}

Ref<RenderTexture> createScreenshotRenderTexture(int width, int height)
{
	auto picture = createFullScreenRenderTexture(width, height);
	picture->drawOnce(Ref<Node>(&director().scene()));
	return picture;
}

Ref<RenderTexture> createBlurScreenshot(double downScale)
{
	Size screen = director().screen().realSize;
	double factor = std::max(downScale, 1.0);
	auto picture = createScreenshotRenderTexture(int(std::ceil(screen.width / factor)), int(std::ceil(screen.height / factor)));
	picture->blur(softSize, softPasses);
	return picture;
}

} // namespace RenderTextureUtil

} // namespace game
