/*
 * Fills the one message box from a Question, judges its price, fits its height to the text and
 * passes on the answer. showCommonMsgTip() ties the callbacks to their owner before onInit()
 * stores them in options_; the click handlers and onExitPanel() read them from there. As the box
 * may be filled again while open, onInit() sets buttons, price and size from scratch and tells the
 * earlier question that it has lost its place. tabShowCommonMsgTip() turns the same callbacks into
 * a result that a flow can await.
 */
#include "app/game/commonView/boxes/CommonMsgTip.h"

#include "app/common/gameMessageManager.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/ResourceHelper.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/widgets/HtmlRichText.h"
#include "app/game/commonView/boxes/nodeTips.h"
#include "app/game/commonView/controls/priceButton.h"
#include "app/game/commonView/items/owned.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/InsufficientTipsCtrl.h"
#include "engine/layout/Container.h"
#include "server/ResourceEnum.h"

namespace game {

using CommonDef::CommonTipType;

const Screen<CommonMsgTip> commonMsgTipScreen{"CommonMsgTip"};

namespace {

constexpr double ROOM = 312, MARGIN = 40; // what the window holds as it is laid out, and what it has around that

struct LaidOut : View {
	using View::View;
	Size size = node.getContentSize();
};

struct UsualPicture : View { // of a button; the question before may have had one of its own
	using View::View;
	std::string name = static_cast<Button &>(node).getRenderer(Button::normal)->getSpriteFrame()->name;
};

// Reads a price in either form, and a key wins over a place. Places count from 1: in {7, 20, 300},
// place 2 is the id 20 and place 3 the count 300.
const Value &entryOf(const Value &cost, int64_t place, std::string_view key)
{
	return cost.isTable() && cost.has(key) ? cost[key] : cost[Value(place)];
}

std::vector<std::string> texts(const Value &list)
{
	std::vector<std::string> all;
	for (const Value &item : list.items())
		all.push_back(item.toText());
	return all;
}

void showHtml(Label &label, const Value &text)
{
	label.as<HtmlRichText>()->setIsHtml(true);
	label.setLineSpacing(6);
	setLocalString(label, text);
}

} // namespace

// A missing tipType means both buttons. Alignment, the buttons' font models and the callbacks
// aren't read from data and keep their defaults. rewardItem stays unset when there is none, by
// which updateReward() knows to hide the whole line.
CommonMsgTip::Question CommonMsgTip::Question::from(const Value &data)
{
	Question args;
	args.msg = data["msg"];
	args.title = data["title"];
	args.sTip = data["sTip"];
	args.tipType = data["tipType"].toInt(CommonTipType::OkAndCancel);
	args.okTxt = data["okTxt"];
	args.cancelTxt = data["cancelTxt"];
	args.btnTextUpper = data["btnTextUpper"].toBool();
	args.okRes = texts(data["okRes"]);
	args.cancelRes = texts(data["cancelRes"]);
	args.costTab = data["costTab"];
	args.notAutoGray = data["notAutoGray"].toBool();
	if (const Value &reward = data["rewardItem"])
		args.rewardItem = {reward["icon"].toText(), reward["num"],     reward["numFontModle"].toText(),
						   reward["tipTitle"],      reward["tipDesc"], reward["tipInterval"].toReal(RewardItem().tipInterval)};
	args.isShowRed = data["isShowRed"].toBool();
	args.redTxt = data["redTxt"];
	args.showBtnMask = data["showBtnMask"].toBool();
	return args;
}

CommonMsgTip::CommonMsgTip(Node &layout) : touchPanel(layout)
{
	// Makes the view that notes the window's size as laid out. It has to happen before
	// updateViewAlign() first changes that size, since it is read back there for every question.
	nodeWindow->as<LaidOut>();
	setIsHidePrePanel(false);
	setBlurBGRTRendering(true);
	setLocalString(child<Label>("txtQuit"), i18nt(440008));
	btnDefine->setSoundName("sound_common_confirmed");
	btnDefine->enableClickAction(false);
	btnDefine->setClickCallback([this] { onDefineClick(); });
	btnCancel->setClickCallback([this] { onCancelClick(); });
	child<Button>("btnClose")->setClickCallback([this] { closePanel(); });
}

// --- filling

void CommonMsgTip::onInit(const Args &args)
{
	const Question &options = args.question_;
	// Takes the earlier question's handler out while the new question goes in. It is called only
	// at the very end, so a handler that looks at the box or asks again finds it completely
	// filled. On a first showing it is empty.
	auto lost = std::exchange(options_, options).lostHandler;
	// The earlier question may have been answered while the box was still closing; the new one
	// needs its own answer.
	isAnswered_ = false;
	setLocalString(child<Label>("labTitle"), options.title ? options.title : i18nt(160000), true);
	child("btnMask")->setVisible(options.showBtnMask);
	child("txtQuit")->setVisible(!options.showBtnMask);
	setAutoClose(!options.showBtnMask);

	labDescribe->setHAlign(options.alignment.value_or(HAlign::centre));
	showHtml(*labDescribe, options.msg);
	labTip->setVisible(bool(options.sTip));
	if (options.sTip)
		showHtml(*labTip, options.sTip);
	updateReward();
	Ref<Label> labRed = child<Label>("labRed");
	labRed->setVisible(options.isShowRed);
	setLocalString(labRed, options.redTxt);

	// A price in crystals gives the confirm button its yellow picture, unless the question brings
	// pictures of its own.
	bool costsCrystals = entryOf(options.costTab, 2, "id") == ResourceIDEnum::CRYSTAL;
	setButton(*btnDefine, options.okTxt, 160003,
			  costsCrystals && options.okRes.empty() ? std::vector<std::string>{"btn_yellow"} : options.okRes,
			  options.okFontModle);
	setButton(*btnCancel, options.cancelTxt, 160004, options.cancelRes, options.cancelFontModle);
	btnDefine->setVisible(options.tipType == CommonTipType::OkAndCancel || options.tipType == CommonTipType::Ok);
	btnCancel->setVisible(options.tipType == CommonTipType::OkAndCancel || options.tipType == CommonTipType::Cancel);
	nodeBtns->setVisible(options.tipType != CommonTipType::None);
	updateCost(!options.notAutoGray);
	// Comes after all texts and visibilities are set, because it measures what they take up.
	updateViewAlign();
	if (lost)
		lost();
}

void CommonMsgTip::setButton(Button &button, const Value &text, int usualText, const std::vector<std::string> &pictures,
							 const std::string &fontModel) const
{
	auto picture = [&](size_t i) { return i < pictures.size() ? pictures[i] : std::string(); };
	Size size = button.getContentSize();
	// The first call notes the layout's picture, so it has to precede loadTextures(). Later calls
	// get that same name back, whatever the button shows by then.
	std::string usual = button.as<UsualPicture>()->name;
	// Pictures that aren't given are passed as "": okRes {"a"} loads "a" for normal and "" for
	// pressed and disabled. The size is put back afterwards, so that a picture of another size
	// doesn't change the button.
	button.loadTextures(pictures.empty() ? usual : picture(0), picture(1), picture(2));
	button.setContentSize(size);
	button.getTitleRenderer()->setFontModelName(fontModel); // "": the layout's
	button.setLocalTitleText(text ? text : i18nt(usualText), options_.btnTextUpper);
}

void CommonMsgTip::updateReward()
{
	child("nodeRewardTip")->setVisible(options_.rewardItem.has_value());
	if (!options_.rewardItem)
		return;
	auto &reward = *options_.rewardItem;
	Ref<Sprite> icon = child<Sprite>("rewardIcon");
	icon->setSpriteFrame(reward.icon, false);
	Ref<Label> number = child<Label>("rewardText");
	if (!reward.numFontModle.empty())
		number->setFontModelName(reward.numFontModle);
	setLocalString(number, reward.num);
	auto line = child<Container>("nodeRewardTip");
	line->setSpacing(reward.tipInterval);
	UIUtil::setLayoutResourceTip(Ref<Widget>(line), {.title = reward.tipTitle, .desc = reward.tipDesc});
}

// --- the price

void CommonMsgTip::updateCostNum(const Value &costTab)
{
	options_.costTab = costTab;
	updateCost(true);
}

// Sets costEnough_, on which onDefineClick() decides: true or none confirms, false leads to the
// shortage tips. With a price the button grows from 68 to 84 and its title moves to the top, which
// leaves room for the cost below it.
void CommonMsgTip::updateCost(bool autoGray)
{
	const Value &cost = options_.costTab;
	constexpr double plain = 68, withPrice = 84;
	child("nodeCost")->setVisible(bool(cost));
	btnDefine->setContentSize(btnDefine->getContentSize().width, cost ? withPrice : plain);
	btnDefine->getTitleRenderer()->setVAlign(cost ? VAlign::top : VAlign::centre);
	costEnough_ = {};
	if (!cost) {
		btnDefine->setBright(true);
		return;
	}
	int64_t id = entryOf(cost, 2, "id").toWhole(), count = entryOf(cost, 3, "count").toWhole();
	auto &tips = ctrl<InsufficientTipsCtrl>();
	nTipsID_ = tips.getTipsID(id);
	costEnough_ = tips.checkCount(nTipsID_, count);
	child<Sprite>("icon_cost")->setSpriteFrame(ResourceHelper::GetResourceImg(ItemInfo::from(cost)), false);
	num_cost->setString(groupThousands(count));
	num_cost->setTextColor(*costEnough_ ? Color{255, 255, 255} : unaffordable);
	forceDoLayout(*child("nodeCost"));
	// Gray is only a look: the button still takes the tap, which then shows the player where to
	// get more.
	btnDefine->setBright(*costEnough_ || !autoGray);
}

// --- size

void CommonMsgTip::updateViewAlign()
{
	// Both heights are read right below, so these layouts can't wait for the next frame.
	forceDoLayout(*nodeContent);
	forceDoLayout(*nodeBtns);
	double height =
		child("iconTitle")->getContentSize().height + nodeContent->getContentSize().height + nodeBtns->getContentSize().height;
	Size usual = nodeWindow->as<LaidOut>()->size; // the question before may have been longer
	// Title 60, content 180 and buttons 60 make 300, which fits into ROOM, so the usual height
	// stays. With content of 280 the sum is 400 and the window becomes 440 high.
	nodeWindow->setContentSize(usual.width, height <= ROOM ? usual.height : height + MARGIN);
}

// --- answers

void CommonMsgTip::onDefineClick()
{
	if (std::exchange(isAnswered_, true))
		return;
	// Copied before closePanel(), because onExitPanel() empties options_ and the callback with it.
	auto callBack = options_.callBack;
	closePanel();
	// Goes by the last judgement of updateCost(), not by a new count. When it was too little
	// callBack isn't called; the asker only hears of the end through closeHandler.
	if (!costEnough_.value_or(true))
		ctrl<InsufficientTipsCtrl>().showInsufficientTips(nTipsID_);
	else if (callBack)
		callBack();
}

void CommonMsgTip::onCancelClick()
{
	if (std::exchange(isAnswered_, true))
		return;
	auto cancelHandler = options_.cancelHandler;
	closePanel();
	if (cancelHandler)
		cancelHandler();
}

void CommonMsgTip::onExitPanel()
{
	// options_ is emptied before the handler runs, so the handler is called once, and a question
	// it asks in turn isn't wiped by this one's end.
	if (auto closeHandler = std::exchange(options_, {}).closeHandler)
		closeHandler();
	send("MESSAGE_COMMONMSGTIP_CLOSE");
}

// --- asking

ViewRef<CommonMsgTip> showCommonMsgTip(const Owner &owner, CommonMsgTip::Question question)
{
	using Question = CommonMsgTip::Question;
	for (auto callback : {&Question::callBack, &Question::cancelHandler, &Question::closeHandler, &Question::lostHandler})
		question.*callback = owned(owner, std::move(question.*callback));
	CommonMsgTip::Args args(std::move(question));
	ViewRef<CommonMsgTip> open = gUIMgr->get<CommonMsgTip>();
	ViewRef<CommonMsgTip> box = gUIMgr->showBox<CommonMsgTip>(args);
	// When showBox() gives back the box that was already open, the new question is put to it here.
	// A box that was just opened isn't filled twice.
	if (open && open == box)
		box->onInit(args);
	return box;
}

namespace {

// Only the first answer counts: 0 means none yet. After a confirmation closeHandler still reports
// 2 when the box has gone, which is then ignored. A player who can't pay gets 2, as callBack is
// never reached.
Flow<int> ask(Context &c, CommonMsgTip::Question options)
{
	int result = 0;
	auto answer = [&](int given) {
		if (result == 0) {
			result = given;
			c.stop("answer");
		}
	};
	// These refer to locals of this flow and mustn't be called after it; that is why c is passed
	// as their owner.
	options.callBack = [&] { answer(1); };
	options.cancelHandler = options.closeHandler = options.lostHandler = [&] { answer(2); };
	struct Asked {
		ViewRef<CommonMsgTip> box;
		const int &result;
		~Asked()
		{
			// Reached without an answer only when the flow is stopped early. Once there is one the
			// box is left alone: it is closing already or, after lostHandler, belongs to another
			// question.
			if (result == 0 && box)
				box->closePanel();
		}
	} question{showCommonMsgTip(c, std::move(options)), result};
	// Without a box no callback would ever come, and the wait below wouldn't end.
	if (!question.box)
		co_return 2;
	co_await c.call("answer", g_t::tabError());
	co_await g_t::delay(0.1);
	co_return result;
}

} // namespace

TabOf<int> tabShowCommonMsgTip(CommonMsgTip::Question question)
{
	return flow([question = std::move(question)](Context &c) { return ask(c, question); });
}

} // namespace game
