#pragma once

#include "engine/widget/Widget.h"

#include <array>

namespace engine {

class Sprite;

enum class SliderEvent { percentChanged = 0 };

// A bar with a ball that the finger moves, from 0 at the left to 100. A touch anywhere on the bar brings the ball there.
class Slider : public Widget {
public:
	enum Part { bar, progress, ball, ballPressed, ballDisabled };

	Slider();
	Slider(std::string_view barPicture, std::string_view progressPicture, std::string_view ballPicture);
	~Slider() override;
	const char *kind() const override { return "Slider"; }

	void loadTexture(Part part, std::string_view picture);          // "": none
	const Ref<Sprite> &getRenderer(Part part);                      // made when it is asked for the first time
	void setPercent(double percent) { setFraction(percent / 100); } // tells nobody
	int getPercent() const { return static_cast<int>(std::lround(fraction_ * 100)); }
	void setFraction(double fraction); // 0 to 1
	double getFraction() const { return fraction_; }
	void setContentSize(Size size) override;
	using Node::setContentSize;

	// One listener: what the player has done.
	void addSliderEventListener(std::function<void(Slider &, SliderEvent)> callback) { callback_ = std::move(callback); }

protected:
	bool takes(const Touch &touch) const override;
	bool liftedOn(const Touch &) const override { return isShown(); }
	void onTouch(TouchPhase phase, const Touch &touch) override;
	void onEnabled() override { place(); }
	void onDispose() override;
	Ref<Node> makeClone() const override { return make<Slider>(); }
	void copyTo(Node &copy) const override;

private:
	void place();
	double fractionAt(Point world) const;

	std::array<Ref<Sprite>, 5> pictures_;
	std::function<void(Slider &, SliderEvent)> callback_;
	double fraction_ = 0, grip_ = 0; // how far from the ball's middle the finger holds it
	bool down_ = false;
};

} // namespace engine
