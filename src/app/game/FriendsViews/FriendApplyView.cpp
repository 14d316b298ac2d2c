/*
 * Shows a box with two tabs: one answers players who have applied to be friends, the other
 * searches for players and applies to them. Taps go out as requests through FriendCtrl and leave
 * the lists as they are; the lists change when messages come back, which FriendApplyView hears and
 * hands to the view of the tab concerned. Button states are read from the controller each time
 * they are drawn, so rows can be brought up to date without fetching them again. The search tab
 * keeps the last text it accepted, and its search relies on that text having passed the checks
 * made while typing.
 */
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/FriendRead.h"
#include "app/common/ui/msgTip.h"
#include "app/common/ui/touchPanel.h"
#include "app/constdef/HintDef.h"
#include "app/game/FriendsViews/friendRows.h"
#include "app/game/commonView/controls/commonTagNode.h"
#include "app/game/commonView/lists/commonScrollAniList.h"
#include "engine/files/TypedText.h"
#include "engine/widget/EditBox.h"

#include <algorithm>
#include <charconv>

namespace game {

namespace {

using FriendDef::ApplyHandleType;
using FriendDef::FindModeType;

// Who would like to be a friend.
class friendAddItem : public FriendRow {
public:
	using Record = FriendInfo;
	explicit friendAddItem(Node &row) : FriendRow(row)
	{
		// The friend count is compared before anything is sent: with a limit of 50, 49 friends let
		// the request go, 50 show text 560028 instead. The callback reads info_ when tapped, not
		// when bound, so it concerns whoever the row holds by then.
		bind("btnAgree", [this] {
			if (ctrl<FriendCtrl>().getFriendNum() < FriendRead::getFriendNumLimit())
				ctrl<FriendCtrl>().requestFriendApplyHandle(ApplyHandleType::AGREE, info_.uid);
			else
				ZadaDShowMsgTip(i18nt(560028));
		});
		// Ignoring adds no friend, so no limit is looked at. The row stays until
		// MESSAGE_FRIEND_APPLY_HANDLE takes it out.
		bind("btnIgnore", [this] { ctrl<FriendCtrl>().requestFriendApplyHandle(ApplyHandleType::IGNORE, info_.uid); });
	}
	void init(const FriendInfo &info, int) { showPlayer(info); }
};

// Somebody who was found.
class friendApplyItem : public FriendRow {
public:
	using Record = FriendInfo;
	explicit friendApplyItem(Node &row) : FriendRow(row)
	{
		bind("btnApply", [this] { ctrl<FriendCtrl>().onApplyFriend(info_.uid); });
	}
	void init(const FriendInfo &info, int)
	{
		// Has to come before updateButton(), which looks the player up by info_.uid.
		showPlayer(info);
		updateButton();
	}
	// Works without a new record, so updateRows() can call it on rows already shown. A friend gets
	// the label in place of the button; somebody already asked gets a disabled button with text
	// 560034; the rest get an enabled one with 560033.
	void updateButton()
	{
		bool isAsked = ctrl<FriendCtrl>().getSearchPlayerApplyState(info_.uid);
		bool isFriend = ctrl<FriendCtrl>().getFriendInfo(info_.uid).has_value();
		child("btnApply")->setVisible(!isFriend);
		child("labFriend")->setVisible(isFriend);
		child<Button>("btnApply")->setEnabled(!isAsked);
		child<Button>("btnApply")->setLocalTitleText(i18nt(isAsked ? 560034 : 560033));
	}
};

// Item is the row class, and players must be of its Record type. The lambda holds its own copy of
// scroll, so it doesn't lean on this function's locals.
template <class Item> void fill(const View &panel, const FriendInfos &players)
{
	auto scroll = panel.child<ScrollView>("scrollPlayer");
	scroll->as<commonScrollAniList>()->updateScrollAniData(
		cellsOf<Item>(panel.child("nodeItem"), players, [scroll](Item &row, const FriendInfo &, int) { row.setScroll(scroll); }),
		{.interval = 0, .padding = 0});
}

// The tab of applications.
class friendNodeAddView : public View {
public:
	explicit friendNodeAddView(Node &on) : View(on)
	{
		child<Button>("btnAgreeAll")->setClickCallback([this] { handleAll(ApplyHandleType::AGREEALL); });
		child<Button>("btnIgnoreAll")->setClickCallback([this] { handleAll(ApplyHandleType::IGNOREALL); });
	}
	void show(const FriendInfos &applies)
	{
		applies_ = applies;
		child("nodeNobody")->setVisible(applies.empty());
		child("scrollPlayer")->setVisible(!applies.empty());
		// The look changes, not whether they are enabled: a tap with nobody in the list is still
		// answered, by handleAll() with text 560027.
		for (const char *button : {"btnAgreeAll", "btnIgnoreAll"})
			child<Button>(button)->setBright(!applies.empty());
		fill<friendAddItem>(*this, applies);
	}
	// Removes what has been answered from the copy kept in applies_, with no new request for the
	// list. With 11, 12 and 13 waiting, the list [11, 13] leaves 12, and the single value 12
	// leaves 11 and 13. For the two "all" types uids isn't read and the list becomes empty.
	void takeOut(int handlerType, const Value &uids) // one of them, or a list
	{
		if (handlerType == ApplyHandleType::AGREEALL || handlerType == ApplyHandleType::IGNOREALL)
			return show({});
		auto done = uids.isList() ? fromRecord<std::vector<int64_t>>(uids) : std::vector{uids.toWhole()};
		std::erase_if(applies_,
					  [&](const FriendInfo &one) { return std::find(done.begin(), done.end(), one.uid) != done.end(); });
		// A copy is passed because show() assigns its argument to applies_, which would otherwise
		// be assigned from itself.
		show(FriendInfos(applies_));
	}

private:
	void handleAll(int type)
	{
		if (applies_.empty())
			ZadaDShowMsgTip(i18nt(560027));
		else
			ctrl<FriendCtrl>().requestFriendApplyHandle(type);
	}
	// The applications as last shown; takeOut() shrinks it and handleAll() asks it whether there
	// is anything to answer.
	FriendInfos applies_;
};

// The tab in which players are looked for, by name or by ID.
class friendNodeApplyView : public View {
public:
	explicit friendNodeApplyView(Node &on) : View(on)
	{
		child("scrollPlayer")->setVisible(false);
		choices_->init(
			{i18nt(560048), "ID"}, [this](int type) { changeType(type); },
			[this](bool isOpen) {
				child("imgArrow")->setScaleX(isOpen ? -1 : 1);      // it lies on its side
				child<Button>("btnOpen")->setTouchEnabled(!isOpen); // whoever taps beside the list closes it, here, too
				// btnBeside belongs to the whole panel, so it is reached by message. The value of
				// isHide is true while the list is open, and that makes btnBeside visible.
				send("MESSAGE_FRIEND_APPLY_SETHIDETYPE", {{"isHide", isOpen}});
			});
		// The return key bypasses btnSearch, which is disabled for empty text, so emptiness is
		// tested here again.
		edit_->addEditBoxEventListener([this](EditBox &, EditBoxEvent event) {
			if (event == EditBoxEvent::changed)
				onText();
			else if (event == EditBoxEvent::returned && !accepted_.empty())
				search();
		});
		child<Button>("btnClear")->setClickCallback([this] { setText(""); });
		child<Button>("btnSearch")->setClickCallback([this] { search(); });
		// Last, as it sets the label, hint, text and buttons to a consistent start.
		changeType(Name);
	}
	void toggleChoices() { choices_->toggle(); }
	void show(const FriendInfos &found)
	{
		child("nodeWhere")->setVisible(false);
		child("scrollPlayer")->setVisible(true);
		fill<friendApplyItem>(*this, found);
		// A new search would otherwise open wherever the previous results had been scrolled to.
		child<ScrollView>("scrollPlayer")->jumpToTop();
	}
	void updateRows()
	{
		for (const Ref<Node> &row : child("scrollPlayer")->as<commonScrollAniList>()->list().getChildrenByUse())
			row->as<friendApplyItem>()->updateButton();
	}

private:
	// Numbered in the order of the labels given to choices_->init(), whose callback passes its
	// number straight to changeType().
	enum FindType { Name = 1, ID };
	// Text is emptied with each change, since what was fine as a name may be no ID: "Anna" kept
	// while type_ is ID would leave search() without a number to send.
	void changeType(int type)
	{
		type_ = type;
		setText("");
		setLocalString(child<Label>("labType"), type == Name ? i18nt(560048) : Value("ID"));
		setLocalString(edit_->getHint(), i18nt(type == Name ? 560031 : 560060));
	}
	// The one place that writes accepted_, so the box, the text to be searched for and both
	// buttons stay in step.
	void setText(const std::string &text)
	{
		edit_->setString(accepted_ = text);
		child<Button>("btnSearch")->setEnabled(!text.empty());
		child("btnClear")->setVisible(!text.empty());
	}
	// Runs at each change. In ID mode, after "12" a typed "12a" brings up the tip and the box goes
	// back to "12". Empty text passes, or the last digit could not be deleted.
	void onText()
	{
		std::string text = edit_->getString();
		if (type_ == ID && !text.empty() && !idOf(text)) {
			ZadaDShowMsgTip(i18nt(560060));
			text = accepted_;
		}
		setText(text);
	}
	// Gives the number if the whole text is one: "007" gives 7, while "12a" stops early, "-5" is
	// refused for its sign and a number too large for int64_t reports an error.
	static std::optional<int64_t> idOf(const std::string &typed)
	{
		std::string text = engine::withoutBlanks(typed); // a copied one often has some
		int64_t id = 0;
		auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), id);
		// The error test stands first: empty text fails there, so front() is never called on an
		// empty string.
		return error == std::errc() && end == text.data() + text.size() && text.front() != '-' ? std::optional(id) : std::nullopt;
	}
	// Needs accepted_ to be non-empty and, in ID mode, a valid number, because the result of
	// idOf() is used without a test. The disabled button, the return key's test and onText() see
	// to that. The argument that doesn't apply is sent as 0 or "".
	void search()
	{
		if (type_ == Name)
			ctrl<FriendCtrl>().requestFriendSearch(FindModeType::NAME, 0, accepted_);
		else
			ctrl<FriendCtrl>().requestFriendSearch(FindModeType::ID, *idOf(accepted_), "");
	}

	Ref<EditBox> edit_ = child<EditBox>("editboxName");
	ViewRef<FriendChoices> choices_ = child("nodeType")->as<FriendChoices>();
	int type_ = Name;
	// The last text that passed onText(); this is what gets searched for, not what the box holds.
	std::string accepted_;
};

} // namespace

// Applications that wait for an answer, and the search for new friends.
class FriendApplyView : public touchPanel {
public:
	struct Args {
		int viewType = 1; // a ViewType
		static Args from(const Value &data) { return {data["viewType"].toInt(Add)}; }
	};
	explicit FriendApplyView(Node &layout) : touchPanel(layout)
	{
		setHaveTextField(true);
		child<Button>("btnBeside")->setSwallowTouches(false);
		child<Button>("btnBeside")
			->setClickCallback([this] { // the same tap may choose what lies beneath, which must still be there
				node.after(0, [this] { search()->toggleChoices(); });
			});
		child("btnBeside")->setVisible(false);
		bar_->initTagData({.tagList = {{Add, i18nt(560023), gHintType::FRIEND_APPLY_TAB}, {Apply, i18nt(560032)}},
						   .tagCallBack = [this](const Value &tag) { choose(tag.toInt()); },
						   .iconWidth = 200,
						   .isAdaptWidth = false,
						   .padding = 3,
						   .isCenter = true});
	}
	void onInit(const Args &args)
	{
		// The first tab is chosen through the bar, whose tagCallBack is the one way to choose();
		// so the marked tag and the visible tab agree.
		bar_->changeCurrentTag(args.viewType);
		updateNum();
	}

private:
	// Other screens pass these as plain numbers: FriendMainView opens the box with 1 for
	// applications or 2 for the search.
	enum ViewType { Add = 1, Apply };
	ViewRef<friendNodeAddView> applies() { return child("nodeAdd")->as<friendNodeAddView>(); }
	ViewRef<friendNodeApplyView> search() { return child("nodeApply")->as<friendNodeApplyView>(); }

	void onMessageListener() override
	{
		// Finding nobody leaves earlier results on screen and shows a tip.
		listen("MESSAGE_FRIEND_SEARCHLIST", [this](const Value &message) {
			if (message["searchList"].empty())
				ZadaDShowMsgTip(i18nt(560054));
			else
				search()->show(fromRecord<FriendInfos>(message["searchList"]));
		});
		listen("MESSAGE_FRIEND_GETAPPLYLIST",
			   [this](const Value &message) { applies()->show(fromRecord<FriendInfos>(message["applyList"])); });
		listen("MESSAGE_FRIEND_APPLY_SUCCESS", [this](const Value &) {
			ZadaDShowMsgTip(i18nt(560035));
			search()->updateRows();
		});
		for (const char *news : {"MESSAGE_FRIEND_REDNTC", "MESSAGE_FRIEND_UPDATALIST"}) // somebody has answered
			listen(news, [this](const Value &) {
				updateNum();
				search()->updateRows();
			});
		// The answer to both single and "all" requests. The count is drawn again because agreeing
		// may have added friends.
		listen("MESSAGE_FRIEND_APPLY_HANDLE", [this](const Value &message) {
			int what = message["handlerType"].toInt();
			ZadaDShowMsgTip(i18nt(what == ApplyHandleType::AGREE || what == ApplyHandleType::AGREEALL ? 560030 : 560021));
			applies()->takeOut(what, message["uids"]);
			updateNum();
		});
		listen("MESSAGE_FRIEND_APPLY_SETHIDETYPE",
			   [this](const Value &message) { child("btnBeside")->setVisible(message["isHide"].toBool()); });
	}
	void onRestore() override { ctrl<FriendCtrl>().requestFriendGetApplyList(); }

	// Going to the applications asks for them anew each time; the search tab keeps its text and
	// results.
	void choose(int tag)
	{
		child("nodeAdd")->setVisible(tag == Add);
		child("nodeApply")->setVisible(tag == Apply);
		if (tag == Add)
			ctrl<FriendCtrl>().requestFriendGetApplyList();
		else
			search(); // made now
	}
	// One text is put into another: with 12 friends of 50, text 140032 gets 12 and 50, and the
	// result becomes Num in text 560006.
	void updateNum()
	{
		setLocalString(child<Label>("labNum"),
					   i18nt(560006, {{"Num", i18nt(140032, {{"num1", ctrl<FriendCtrl>().getFriendNum()},
															 {"num2", FriendRead::getFriendNumLimit()}})}}));
	}

	ViewRef<commonTagNode> bar_ = child("nodeTag")->as<commonTagNode>();
};

const Screen<FriendApplyView> friendApplyViewScreen{"FriendApplyView"};

} // namespace game
