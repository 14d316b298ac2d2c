#include "app/game/developer/panel/Marquee.h"

#include "engine/draw/ColorLayer.h"
#include "engine/node/Actions.h"
#include "engine/node/Director.h"
#include "engine/node/View.h"
#include "engine/text/Label.h"

#include <deque>

namespace game::developer::marquee {

namespace {

constexpr const char *name = "marquee";

class Marquee : public View {
public:
	explicit Marquee(Node &strip) : View(strip) {}
	void add(const std::string &text)
	{
		waiting_.push_back(text);
		if (!passing_)
			goOn();
	}
	void clear()
	{
		waiting_.clear();
		if (passing_)
			passing_->removeFromParent();
		passing_ = nullptr;
		node.setVisible(false);
	}

private:
	void goOn()
	{
		constexpr double speed = 120; // points a second
		passing_ = nullptr;
		node.setVisible(!waiting_.empty());
		if (waiting_.empty())
			return;
		Size size = node.getContentSize();
		passing_ = make<Label>(waiting_.front(), 22);
		waiting_.pop_front();
		passing_->setAnchorPoint({0, 0.5});
		passing_->setPosition(size.width, size.height / 2);
		node.addChild(passing_, 1);
		double way = size.width + passing_->getContentSize().width;
		passing_->run(sequence({moveBy(way / speed, {-way, 0}), call([this] { goOn(); }), removeSelf()}));
	}

	std::deque<std::string> waiting_;
	Ref<Label> passing_;
};

Ref<Node> strip(bool isMade)
{
	constexpr int overAll = 9500;
	Node &scene = director().scene();
	Ref<Node> known = scene.childByName(name);
	if (known || !isMade)
		return known;
	Size screen = director().screen().realSize;
	auto made = make<ColorLayer>(Color{0, 0, 0, 170});
	made->setContentSize(screen.width, 36);
	made->setPosition(0, screen.height - 130);
	made->setClippingEnabled(true);
	scene.addChild(made, overAll, name);
	return made;
}

} // namespace

void addMessage(const std::string &text)
{
	strip(true)->as<Marquee>()->add(text);
}

void show(bool isShown)
{
	if (Ref<Node> known = strip(isShown))
		known->setVisible(isShown);
}

void clear()
{
	if (Ref<Node> known = strip(false))
		known->as<Marquee>()->clear();
}

} // namespace game::developer::marquee
