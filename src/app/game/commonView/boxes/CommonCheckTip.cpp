/*
 * A window that asks a question with two answers and a check mark. onInit copies the question into
 * options_, where the check mark is then changed, and OK passes its final state to the callback.
 * showCommonCheckTip is the way in: it ties both callbacks to their owner and also refills a box
 * that is already open.
 */
#include "app/game/commonView/boxes/CommonCheckTip.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/ui/TapGuard.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/widgets/HtmlRichText.h"
#include "app/game/commonView/items/owned.h"
#include "engine/layout/Container.h"
#include "engine/node/Director.h"
#include "engine/widget/Button.h"

namespace game {

const Screen<CommonCheckTip> commonCheckTipScreen{"CommonCheckTip"};

// Content up to 230 high leaves the window at 336; content of 300 makes it 336 + 70 = 406.
constexpr double CHECK_ROOM = 230, WIDTH = 590, HEIGHT = 336; // what the window holds and its size then

// Reads only texts and flags. The two callbacks are not taken from the data and have to be set on
// the result.
CommonCheckTip::Question CommonCheckTip::Question::from(const Value &data)
{
	Question args;
	args.title = data["title"];
	args.describe = data["describe"];
	args.toggleTxt = data["toggleTxt"];
	args.isHtmlDesc = data["isHtmlDesc"].toBool();
	args.toggleState = data["toggleState"].toBool();
	args.okTxt = data["okTxt"];
	args.cancelTxt = data["cancelTxt"];
	args.hasCost = data["hasCost"].toBool();
	return args;
}

CommonCheckTip::CommonCheckTip(Node &layout) : touchPanel(layout)
{
	setIsHidePrePanel(false);
	setLocalString(child<Label>("txtQuit"), i18nt(440008));
	child<Button>("btnDefine")->setClickCallback([this] { onBtnOk(); });
	child<Button>("btnCancel")->setClickCallback([this] { onCancelClick(); });
	// This closes without calling either handler and leaves isAnswered_ alone.
	child<Button>("btnClose")->setClickCallback([this] { closePanel(); }); // "Cancel" may lead somewhere
	child<Widget>("layoutCheck")->addTouchEventListener([this](Widget &, TouchPhase phase) {
		if (phase == TouchPhase::ended)
			onToggleClick();
	});
}

void CommonCheckTip::onInit(const Args &args)
{
	const Question &options = args.question_;
	options_ = options;
	// An open box can be given a new question, which must be answerable again.
	isAnswered_ = false;
	Ref<Label> labDescribe = child<Label>("labDescribe");
	setLocalString(child<Label>("labTitle"), options.title ? options.title : i18nt(140081));
	labDescribe->as<HtmlRichText>()->setIsHtml(options.isHtmlDesc);
	setLocalString(labDescribe, options.describe);
	setLocalString(child<Label>("labelToggle"), options.toggleTxt);
	child<Button>("btnDefine")->setLocalTitleText(options.okTxt ? options.okTxt : i18nt(160003));
	child<Button>("btnCancel")->setLocalTitleText(options.cancelTxt ? options.cancelTxt : i18nt(160004));
	child("nodeCost")->setVisible(options.hasCost);
	updateCheckMark();

	Ref<Node> content = child("layoutContent");
	// The content's height is read on the next line, so the new texts must be laid out before it.
	forceDoLayout(*content);
	window->setContentSize(WIDTH, HEIGHT + std::max(0.0, content->getContentSize().height - CHECK_ROOM));
}

void CommonCheckTip::updateCheckMark()
{
	checkmark->setVisible(options_.toggleState);
}

void CommonCheckTip::onToggleClick()
{
	// layoutCheck is handled as a plain widget, so the button sound is played by hand; the
	// function may be unset.
	if (auto &playSound = director().touches().buttons.playSound)
		playSound({});
	options_.toggleState = !options_.toggleState;
	updateCheckMark();
	TapGuard::screenHasChanged();
}

void CommonCheckTip::onBtnOk()
{
	// Both answers share this flag: the first tap wins, and a second one on either button does
	// nothing, so at most one handler runs per question.
	if (std::exchange(isAnswered_, true))
		return;
	// The function is copied first, so it stays alive while it runs even if it leads to a new
	// question that replaces options_.
	if (auto callBack = options_.callBack)
		callBack(options_.toggleState);
	closePanel();
}

void CommonCheckTip::onCancelClick()
{
	if (std::exchange(isAnswered_, true))
		return;
	if (auto cancelHandler = options_.cancelHandler)
		cancelHandler();
	closePanel();
}

ViewRef<CommonCheckTip> showCommonCheckTip(const Owner &owner, CommonCheckTip::Question question)
{
	question.callBack = owned(owner, std::move(question.callBack));
	question.cancelHandler = owned(owner, std::move(question.cancelHandler));
	CommonCheckTip::Args args(std::move(question));
	// Looked up before showBox, as afterwards a box that was already open could not be told from a
	// new one. If showBox returns that same box, onInit is called here to put the new question
	// into it.
	ViewRef<CommonCheckTip> open = gUIMgr->get<CommonCheckTip>();
	ViewRef<CommonCheckTip> box = gUIMgr->showBox<CommonCheckTip>(args);
	if (open && open == box)
		box->onInit(args);
	return box;
}

} // namespace game
