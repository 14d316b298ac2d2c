#include "app/common/ui/RisingTips.h"

#include "engine/node/Actions.h"
#include "engine/node/Director.h"

namespace game {

constexpr double TIP_MOVE_TIME = 0.2, RISING_DELAY_TIME = 0.3, RISING_FADEOUT_TIME = 0.2, TIP_NEXT_DELAY_TIME = 0.14;
constexpr int kAction_msgTipMove = 10001;
constexpr double rise = 90, lineHeight = 45;

void RisingTips::add(std::function<Tip()> make)
{
	waiting_.push_back(std::move(make));
	if (!run_) {
		run_ = std::make_unique<Scope>();
		next();
	}
}

void RisingTips::next()
{
	if (waiting_.empty()) {
		run_.reset();
		return;
	}
	auto make = std::move(waiting_.front());
	waiting_.pop_front();
	director().scheduler().after(*run_, TIP_NEXT_DELAY_TIME, [this] { next(); });

	Tip tip = make();
	std::erase_if(shown_, [](auto &old) { return !old.node; });
	shown_.insert(shown_.begin(), tip);
	tip.node->setPosition(place_);
	tip.node->setOpacity(startOpacity_);
	tip.node->run(sequence({fadeIn(TIP_MOVE_TIME), delay(RISING_DELAY_TIME), fadeOut(RISING_FADEOUT_TIME), removeSelf()}));
	restack();
}

void RisingTips::restack()
{
	double y = rise;
	for (size_t i = 0; i < shown_.size(); i++) {
		if (i > 0)
			y += lineHeight + (shown_[i].extra + shown_[i - 1].extra) / 2;
		Node &node = *shown_[i].node;
		node.stopActionByTag(kAction_msgTipMove);
		node.run(moveTo(TIP_MOVE_TIME, place_ + Point{0, y}), kAction_msgTipMove);
	}
}

void RisingTips::removeAllTip()
{
	run_.reset();
	waiting_.clear();
	for (auto &tip : std::exchange(shown_, {}))
		if (tip.node)
			tip.node->removeFromParent();
}

} // namespace game
