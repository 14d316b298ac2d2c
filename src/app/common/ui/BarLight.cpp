#include "app/common/ui/BarLight.h"

namespace game {

BarLight::BarLight(Node &bar) : View(bar), bar_(dynamic_cast<ProgressBar &>(bar))
{
	light_->setBlendFunc(Blend::additive());
	bar.addChild(light_, 1);
	follow();
	bar.schedule([this](double) { follow(); });
}

void BarLight::follow()
{
	constexpr double wide = 0.9, high = 1.6; // of the bar's height
	double share = bar_.getPercent() / 100;
	Size size = bar_.getContentSize();
	light_->setVisible(share > 0 && share < 1);
	light_->setContentSize(wide * size.height, high * size.height);
	light_->setPosition(size.width * (bar_.getDirection() == ProgressBar::fromRight ? 1 - share : share), size.height / 2);
}

} // namespace game
