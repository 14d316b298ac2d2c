/*
 * Draws the list of conversations or the talk in one of them, and passes what the player types on
 * to DesktopChatCtrl. The bridge's calls find the window on the chat's screen by name or create it
 * there; opening a conversation then makes the controller fetch its lines, which come back later
 * as a message. Cards can't be drawn from their raw content: the game is asked for their look
 * first, and the lines are drawn again when the answers are in. The id of the open conversation
 * ties this together, as drafts are kept under it and lines for another one are dropped.
 */
#include "app/game/chat/ChatWindow.h"

#include "app/common/Cd/LiveText.h"
#include "app/common/helpers/richText.h"
#include "app/common/helpers/timeTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/allianceRead.h"
#include "app/common/read/shieldedWordsRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/UIUtil.h"
#include "app/common/ui/labelDecorations.h"
#include "app/common/ui/msgTip.h"
#include "app/game/commonView/items/owned.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/commonView/lists/commonScrollView.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "app/game/gameFlow/sdk/GameSDK.h"
#include "app/game/gameFlow/sdk/MethodName.h"
#include "app/game/gameFlow/sdk/ZVKPexSDKEnum.h"
#include "app/game/gameFlow/sdk/ZVKPexToSDK.h"
#include "engine/draw/Sprite.h"
#include "engine/files/Json.h"
#include "engine/files/TypedText.h"
#include "engine/layout/Layouts.h"
#include "engine/media/DeviceFacts.h"
#include "engine/node/Director.h"
#include "engine/widget/Button.h"
#include "engine/widget/EditBox.h"

#include <algorithm>

namespace game {

namespace {

constexpr const char *windowName = "ChatWindow";

// How long ago, which goes on while one looks at it. No time: nothing.
void showAge(const Ref<Label> &label, std::optional<int64_t> time)
{
	label->as<LiveText>()->show([time] {
		// A message stamped ahead of the server's clock counts as 0 seconds old, not as a negative
		// age.
		double seconds = double(ctrl<TimeCtrl>().getServerTime() - time.value_or(0));
		return Value(time ? ZadaDChatTimeFormat(std::max(0.0, seconds), true) : "");
	});
}

std::string withoutSpans(std::string text) // which place a notice on phones; ours stand in the middle
{
	// The tags go and the text between them stays: "<span a>Hi</span>" becomes "Hi". The closing
	// tag needs its own search, since "</span" doesn't contain "<span".
	for (const char *tag : {"<span", "</span"})
		for (size_t at; (at = text.find(tag)) != text.npos;)
			text.erase(at, text.find('>', at) - at + 1);
	return text;
}

// Tags are dropped before the escapes are decoded, so that a "<" written as "&lt;" isn't taken for
// the start of a tag.
std::string withoutMarkup(const std::string &markup)
{
	std::string plain;
	bool isTag = false;
	for (char letter : markup) {
		isTag |= letter == '<';
		if (!isTag)
			plain += letter;
		// The flag falls after the test above, so the ">" itself is left out too.
		isTag &= letter != '>';
	}
	// "&amp;" has to come last: "&amp;lt;" stands for the text "&lt;", and decoding the ampersand
	// first would turn it into "<".
	constexpr std::pair<std::string_view, std::string_view> escaped[] = {
		{"&lt;", "<"}, {"&gt;", ">"}, {"&quot;", "\""}, {"&#39;", "'"}, {"&amp;", "&"}};
	for (auto [code, letter] : escaped)
		for (size_t at = 0; (at = plain.find(code, at)) != plain.npos; at += letter.size())
			plain.replace(at, code.size(), letter);
	return plain;
}

// The last line of a conversation, as the list shows it.
std::string previewOf(const ChatLine &line)
{
	// Typed text is shown as it is, so a "<" that a player has written isn't lost; a card's
	// formatted text does lose its markup.
	return line.isCard
			   ? withoutMarkup(gGameSDK->chat.formatAlianceMessage(line.content, true, Value::table({{"name", line.name}})).text)
			   : line.content;
}

Value nameOf(const DesktopChatCtrl::Conversation &one)
{
	// A language's channel carries a name from which the language's id is found; if that leads to
	// no text, the bare name is shown.
	Value language = one.bizType == "lang" ? allianceRead::getLanguageText(allianceRead::getLanguageIDByName(one.name)) : Value();
	return language ? i18nt(language) : Value(one.name);
}

class ConversationItem : public View {
public:
	using Record = DesktopChatCtrl::Conversation;
	explicit ConversationItem(Node &row) : View(row) { child<Label>("labLast")->as<LabelOmission>(); }
	void init(const Record &one, int)
	{
		bool isSingle = one.conversationType == ZVKPexSDKEnum::IMChatUIType::Single;
		child("nodeHead")->setVisible(isSingle);
		child("iconGroup")->setVisible(!isSingle);
		child<Sprite>("iconGroup")->setSpriteFrame(one.bizType == "lang" ? "icon_world" : "icon_flag", false);
		if (isSingle)
			UIUtil::updateHeadNode(*child("nodeHead"), toRecord(one));
		setLocalString(child<Label>("labName"), nameOf(one));
		child("nodeUnread")->setVisible(one.unread > 0);
		// 150 unread messages show as 99; with none the badge is hidden above.
		child<Label>("txtNum")->setString(std::to_string(std::min(one.unread, 99)));
		showAge(child<Label>("labTime"), one.line ? std::optional(one.line->time) : std::nullopt);
		child<Label>("labLast")->setString(one.line ? previewOf(*one.line) : i18n(810900));
	}
};

constexpr const char *teamRequest = "201"; // a card's bizType

// A message: what somebody has typed, a notice in the middle, or a card with something to press.
class MessageItem : public View {
public:
	struct Record {
		ChatLine line;
		std::string parsed; // of a notice or card, as the game wants it shown
	};
	explicit MessageItem(Node &row) : View(row)
	{
		for (const char *label : {"labNotice", "labCard"})
			ZadaDChangeTextToHtml(child<Label>(label));
		// Both callbacks read line_ when they are pressed, not when they are set, so a row that is
		// given another record answers for the new one.
		child<Button>("btnHead")->setClickCallback(
			[this] { gPexToSDK->event(MethodName_IM_registerPortraitCallback, Value::table({{"gameUid", line_.uid}})); });
		child<Button>("btnCard")->setClickCallback([this] {
			// A card without clickArgs sends its whole content back instead.
			const Value own = Json::decode(line_.content).value["clickArgs"]; // what the sender wants back
			gPexToSDK->event(MethodName_IM_registerDidSelectMessageItemCallback,
							 Value::table({{"content", own ? own : Value(line_.content)}}));
		});
	}
	void init(const Record &record, int)
	{
		line_ = record.line;
		auto card = record.line.isCard ? Json::decode(record.parsed).value : Value();
		// What the game returns for a card decides its form: a JSON table makes a bubble with a
		// title, anything else, such as plain markup, a notice in the middle.
		bool isNotice = line_.isCard && !card.isTable();
		child("nodeNotice")->setVisible(isNotice);
		child("nodeMessage")->setVisible(!isNotice);
		double height = isNotice ? notice(record.parsed) : message(card);
		// The height is known only after the texts are set, so the row takes its size last.
		node.setContentSize(node.getContentSize().width, height);
	}

private:
	double notice(const std::string &text)
	{
		auto label = child<Label>("labNotice");
		label->setString(withoutSpans(text));
		// A label 24 high gives a ground of 40, with both placed at 20, and a row of 48; the last
		// 8 are the gap to the row above.
		double height = label->getContentSize().height + 16;
		child("bgNotice")->setContentSize(child("bgNotice")->getContentSize().width, height);
		label->setPositionY(height / 2);
		child("bgNotice")->setPositionY(height / 2);
		return height + 8;
	}
	double message(const Value &card)
	{
		bool isCard = card.isTable();
		UIUtil::updateHeadNode(*child("nodeHead"), toRecord(line_));
		child<Label>("labName")->setString(line_.name);
		showAge(child<Label>("labTime"), line_.time);
		child("labText")->setVisible(!isCard);
		child("nodeCard")->setVisible(isCard);
		auto text = child<Label>(isCard ? "labCard" : "labText");
		// The text must be set before its height is read for the bubble below.
		text->setString(isCard ? card["displayContent"].toText() : line_.content);
		if (isCard) {
			child<Label>("labCardTitle")->setString(withoutMarkup(card["bizTitle"].toText()));
			child<Button>("btnCard")->setTitleText(withoutMarkup(card["buttonText"].toText()));
			child<Button>("btnCard")->setEnabled(card["status"] != 1);
		}
		bool hasButton = isCard && !(line_.isOwn && card["bizType"] == teamRequest); // others help him, not he himself
		child("btnCard")->setVisible(hasButton);
		constexpr double around = 20, names = 34, title = 36, button = 68, least = 100;
		// Typed text 30 high gives a bubble of 50; with the name's 34 that is 84, so the least
		// height of 100 holds and the row takes 108. A card with the same text and a button needs
		// 30 + 20 + 36 + 68 = 154, so 188, and its row takes 196.
		double bubble = text->getContentSize().height + around + (isCard ? title : 0) + (hasButton ? button : 0),
			   height = std::max(bubble + names, least);
		auto ground = child<Sprite>("bgText");
		ground->setContentSize(ground->getContentSize().width, bubble);
		ground->setSpriteFrame(line_.isOwn ? "bg_row_02" : "bg_row_01", false);
		// Positions count upwards from the row's lower edge: the bubble hangs from top, and the
		// name and time stand above it.
		double top = height - names;
		for (const char *name : {"labName", "labTime"})
			child(name)->setPositionY(height - 14);
		child("nodeHead")->setPositionY(height - 50);
		child("btnHead")->setPositionY(height - 50);
		ground->setPositionY(top);
		text->setPositionY(top - around / 2 - (isCard ? title : 0));
		child("labCardTitle")->setPositionY(top - 22);
		child("btnCard")->setPositionY(top - bubble + 36);
		return height + 8;
	}

	ChatLine line_;
};

} // namespace

ChatWindow::ChatWindow(Node &layout) : baseView(layout)
{
	child<Button>("btnList")->setClickCallback([this] {
		show(ZVKPexSDKEnum::IMChatUIType::List, "");
		listSince_ = director().scheduler().now();
	});
	auto sayAndTypeOn = [this] {
		say();
		if (device().isDesktop()) // who types on needn't tap the field again, which closes after this
			node.after(0, [this] { child<EditBox>("editText")->openKeyboard(); });
	};
	child<Button>("btnSend")->setClickCallback(sayAndTypeOn);
	child<EditBox>("editText")->addEditBoxEventListener([sayAndTypeOn](EditBox &, EditBoxEvent event) {
		if (event == EditBoxEvent::returned)
			sayAndTypeOn();
	});
}

void ChatWindow::onMessageListener()
{
	listen("MESSAGE_CHAT_CONVERSATIONS", [this](const Value &) { showConversations(); });
	listen("MESSAGE_CHAT_LINES", [this](const Value &message) {
		// The answer arrives some time after the request, and the player may have opened another
		// conversation by then.
		if (message["targetId"] == targetId_)
			showLines(message["lines"]);
	});
	listen("MESSAGE_CHAT_PARSED", [this](const Value &message) {
		parsed_[message["id"].toWhole()] = message["content"].toText();
		// The lines are drawn again once no card is waiting: of three that were asked for, the
		// first two answers change nothing on the screen. An empty answer counts as one as well.
		if (std::all_of(parsed_.begin(), parsed_.end(), [](auto &one) { return one.second.has_value(); }))
			showLines(lines_);
	});
}

void ChatWindow::onExitOther()
{
	// The half-written text is kept for the next visit. Opening the empty target tells the
	// controller that nobody reads here now, so new lines count as unread again.
	ctrl<DesktopChatCtrl>().keepDraft(targetId_, child<EditBox>("editText")->getString());
	ctrl<DesktopChatCtrl>().open(0, "");
}

// Leaves one conversation and enters another, or the list. The old draft must be stored while
// targetId_ still names the old conversation. Setting newest_ to 0 makes the first lines that
// arrive jump to the lower edge, and the empty showLines at the end clears the former talk until
// they do.
void ChatWindow::show(int type, const std::string &targetId)
{
	auto field = child<EditBox>("editText");
	ctrl<DesktopChatCtrl>().keepDraft(targetId_, field->getString());
	field->setString(ctrl<DesktopChatCtrl>().getDraft(targetId));
	type_ = type;
	// Entering another conversation forgets that the former one was listed; otherwise a new one,
	// which isn't in the list yet, would be closed at once as if it had vanished.
	wasListed_ = wasListed_ && targetId == targetId_;
	targetId_ = targetId;
	lines_ = {};
	newest_ = 0;
	parsed_.clear();
	child("nodeList")->setVisible(targetId.empty());
	child("nodeTalk")->setVisible(!targetId.empty());
	ctrl<DesktopChatCtrl>().open(type, targetId);
	if (type == ZVKPexSDKEnum::IMChatUIType::Group && !targetId.empty())
		ctrl<DesktopChatCtrl>().chooseGroup();
	if (!targetId.empty())
		gPexToSDK->event(MethodName_IM_registerOnConversationSwitchedCallback,
						 Value::table({{"targetId", targetId}, {"conversationType", type}}));
	showConversations();
	showLines({});
}

void ChatWindow::showAgain()
{
	// show takes a reference and writes targetId_ itself, so it gets a copy and not the member.
	show(type_, std::string(targetId_));
}

void ChatWindow::showConversations()
{
	auto all = ctrl<DesktopChatCtrl>().getConversations();
	child("scrollList")
		->as<commonAutoScrollList>()
		->updateScrollView(cellsOf<ConversationItem>(
			child("conversationItem"), all, [this](ConversationItem &row, const ConversationItem::Record &one, int) {
				// Type and target are captured by value, as the records live only as long as this
				// call.
				row.child<Button>("btnOpen")->setClickCallback([this, type = one.conversationType, target = one.targetId] {
					constexpr double secondTap = 0.4; // on the way back, under which the first row has come
					// A tap 0.3 seconds after going back is ignored, one after 0.5 opens the row.
					// listSince_ starts at -1, so the first taps aren't held up.
					if (director().scheduler().now() - listSince_ > secondTap)
						show(type, target);
				});
			}));
	child<Label>("txtTalkName")->setString("");
	auto open = std::find_if(all.begin(), all.end(), [this](auto &one) { return one.targetId == targetId_; });
	// Closing needs both: the conversation was in the list before and is missing now. An empty
	// list closes nothing, for the controller clears its own on a reset and fills it again later.
	bool isListed = open != all.end(), was = std::exchange(wasListed_, isListed);
	if (isListed)
		setLocalString(child<Label>("txtTalkName"), nameOf(*open));
	else if (was && !all.empty()) // the player has left that alliance
		show(ZVKPexSDKEnum::IMChatUIType::List, "");
}

void ChatWindow::showLines(const Value &lines)
{
	lines_ = lines;
	std::vector<MessageItem::Record> records;
	for (const ChatLine &line : fromRecord<std::vector<ChatLine>>(lines)) {
		if (line.isCard && !parsed_.contains(line.id)) { // the game tells how it looks
			// The empty entry marks the card as asked for, so drawing again doesn't ask twice. It
			// must be there before the event: set afterwards, it would wipe out an answer that
			// came during the call.
			parsed_[line.id] = std::nullopt;
			gPexToSDK->event(MethodName_IM_registerParseMessageContentCallback,
							 Value::table({{"content", line.content}, {"messageUid", line.id}}));
		}
		std::string look = line.isCard ? parsed_[line.id].value_or("") : "";
		// Cards still waiting for their answer are left out as well and appear with the next
		// drawing.
		if (!line.isCard || !look.empty()) // some can't be shown
			records.push_back({line, look});
	}
	std::reverse(records.begin(), records.end()); // the newest stands at the lower edge
	child("labNoLines")->setVisible(records.empty());
	auto list = child("scrollLines")->as<commonScrollView>();
	auto cells = cellsOf<MessageItem>(child("messageItem"), records);
	if (!list->size())
		list->init(cells, {.nodeDirection = commonScrollView::Direction::bottom, .paddingTop = 8, .paddingBottom = 8});
	else
		list->refreshList(cells);
	// Whoever reads further up stays there, until he writes something himself: what is new pushes nothing away.
	constexpr double atEnd = 60;
	int64_t newest = records.empty() ? 0 : records.front().line.id, former = std::exchange(newest_, newest);
	// With the same newest line, for instance after the ages or looks were drawn anew, the place
	// isn't touched.
	if (newest == former || !newest)
		return;
	ScrollView &view = list->view();
	Point at = view.getInnerContainerPosition();
	// The container stands at 0 when the lower edge is in view and goes negative as one scrolls
	// up: at -40 one still follows the talk, at -150 one is reading.
	if (!former || records.front().line.isOwn || -at.y < atEnd)
		return view.jumpToBottom();
	auto read = std::find_if(records.begin(), records.end(), [former](auto &one) { return one.line.id == former; });
	// The former newest line is now at index read, so the rows before it are new. If there are
	// three and they span 324, a container at -150 moves to -474, and the same lines stay in view.
	// The limit keeps it inside its range: a view of 600 over 1000 of content stops at -400.
	double added = list->span(size_t(read - records.begin()) - 1).high - list->span(0).low;
	view.setInnerContainerPosition(
		{at.x, std::max(at.y - added, view.getContentSize().height - view.getInnerContainerSize().height)});
}

void ChatWindow::say()
{
	auto field = child<EditBox>("editText");
	std::string text = field->getString();
	if (engine::withoutBlanks(text).empty())
		return;
	// The text stays in the field, so that the player can change the word which the tip names.
	if (std::string word = shieldedWordsRead::findShieldedWord(text); !word.empty())
		return ZadaDShowMsgTip(i18nt(810076, {{"word", word}}));
	field->setString("");
	std::function<void(int)> giveBack = [this, text, target = targetId_](int) { // it wasn't sent; he may have begun the next one
		auto &chat = ctrl<DesktopChatCtrl>();
		// The refused text goes in front of what was typed since: "hi" refused and "yo" begun give
		// "hi yo". If the player has moved on, it joins the draft of the conversation it was meant
		// for.
		auto before = [&text](const std::string &next) { return next.empty() ? text : text + " " + next; };
		if (target != targetId_)
			chat.keepDraft(target, before(chat.getDraft(target)));
		else
			child<EditBox>("editText")->setString(before(child<EditBox>("editText")->getString()));
	};
	ctrl<DesktopChatCtrl>().say(text, owned(*this, giveBack));
}

// --- behind the bridge

namespace {

// Looks the window up anew at each call, since it goes with the chat's screen and a kept reference
// could outlast it. A missing manager, screen, place or window gives an empty result.
ViewRef<ChatWindow> window()
{
	auto screen = gUIMgr ? gUIMgr->getByName("ChatView") : UIMgr::ViewPtr();
	Ref<Node> place = screen ? screen->node.find("nodeChat") : nullptr;
	Ref<Node> found = place ? place->childByName(windowName) : nullptr;
	return found ? found->as<ChatWindow>() : ViewRef<ChatWindow>();
}

} // namespace

void DesktopChat::show(int type, const std::string &targetId)
{
	auto open = window();
	if (!open) {
		auto screen = gUIMgr->getByName("ChatView");
		if (!screen)
			return;
		Ref<Node> layout = loadLayout(windowName), place = screen->child("nodeChat");
		open = layout->as<ChatWindow>();
		// window() finds it again by this name.
		place->addChild(layout, 0, windowName);
	}
	if (targetId.empty() && !open->node.isVisible()) // it was hidden when the link broke
		return open->showAgain();
	open->show(type, targetId);
}

void DesktopChat::setVisible(bool isVisible)
{
	if (auto open = window())
		open->node.setVisible(isVisible);
	// Hiding is told to the game even when no window is there; showing isn't told here.
	if (!isVisible)
		gPexToSDK->event(MethodName_IM_registerIMVisibleCallback, Value::table({{"isIMVisible", false}}));
}

void DesktopChat::destroy()
{
	if (auto open = window())
		open->node.removeFromParent();
}

void DesktopChat::showToast(const std::string &markup)
{
	ZadaDShowMsgTip(withoutMarkup(markup));
}

} // namespace game
