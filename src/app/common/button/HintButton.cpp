/*
 * Keeps a red dot in step with the count that HintCtrl gives for a hint type and parameter.
 * Setters, clicks and the type's messages all end in forceUpdate, which asks for the count again
 * and shows, hides or first creates the dot.
 */
#include "app/common/button/HintButton.h"

#include "app/common/read/tipsConfigRead.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "engine/layout/Layouts.h"
#include "engine/text/Label.h"

namespace game {

HintButton &HintButton::extend(const Ref<Button> &button, int hintType, const Ref<Node> &place)
{
	HintButton &hint = *button->as<HintButton>();
	// Must come before setFunctionType, which updates at once and may already put the dot there.
	hint.place_ = place;
	hint.setFunctionType(hintType);
	return hint;
}

void HintButton::setFunctionType(int hintType)
{
	hintType_ = hintType;
	// Which messages matter depends on the type, so a running node has to choose them anew.
	if (node.isRunning())
		listenAgain();
	forceUpdate();
}

void HintButton::setHintConditionParam(const Value &param)
{
	param_ = param;
	forceUpdate();
}

void HintButton::onMessageListener()
{
	for (const char *message : ctrl<HintCtrl>().getMessages(hintType_))
		listen(message, [this] { forceUpdate(); });
	forceUpdate();
}

void HintButton::forceUpdate()
{
	int count = ctrl<HintCtrl>().getCount(hintType_, param_);
	// With nothing to show, no dot is made just to be hidden; one that exists already must still
	// be hidden.
	if (count <= 0 && !dot_ && !(place_ ? *place_ : node).childByName("nodeHint")) // a clone brings its original's
		return;
	getOrCreateRedPoint()->setVisible(count > 0);
	// A count of 120 reads "99"; types that don't show numbers get an empty text.
	if (auto txtNum = dot_->find<Label>("txtNum"))
		txtNum->setString(tipsConfigRead::getShowType(hintType_) == gHintShowType::NUMBER ? std::to_string(std::min(count, 99))
																						  : "");
}

void HintButton::simulateClick()
{
	if (auto button = dynamic_cast<Button *>(&node))
		button->simulateClick();
	forceUpdate();
}

Ref<Node> HintButton::getOrCreateRedPoint()
{
	if (dot_)
		return dot_;
	Node &on = place_ ? *place_ : node;
	dot_ = on.childByName("nodeHint");
	if (!dot_) {
		dot_ = loadLayout("redDot");
		dot_->setAnchorPoint({0.5, 0.5});
		dot_->setCascadeOpacityEnabledEx(true); // it fades with its button
		dot_->setPosition(on.getContentSize().width - 12, on.getContentSize().height - 12);
		on.addChild(dot_, 100, "nodeHint");
	}
	return dot_;
}

} // namespace game
