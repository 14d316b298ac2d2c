/*
 * Shows the friend list in a chosen order, with daily gifts to give and take. The constructor
 * hides the parts that depend on data and asks for it; MESSAGE_FRIEND_UPDATALIST then draws
 * everything through updateAll(). Friends, gift counts and limits are read from the controllers
 * and FriendRead at each drawing, so the screen itself keeps little more than the sort order. A
 * change in gifts touches the rows in place, while a change of friends or order fills the list
 * again.
 */
#include "app/common/Cd/LiveText.h"
#include "app/common/button/HintButton.h"
#include "app/common/helpers/TimeTools.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/helpers/settings.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/FriendRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/HintDef.h"
#include "app/constdef/introduceDef.h"
#include "app/game/FriendsViews/friendRows.h"
#include "app/game/commonView/figures/gameUnitViews.h"
#include "app/game/commonView/lists/commonScrollAniList.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerResourceCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "app/game/mainBars/topBarPanel.h"
#include "engine/text/Label.h"

#include <algorithm>

namespace game {

namespace {

using FriendDef::SortType;

// Stored per account, through byUID; sortBy() writes it and sortType_ starts from it.
constexpr const char *orderSetting = "friends_order-integer"; // a SortType

Value ofLimit(int64_t count, int64_t limit)
{
	return i18nt(140032, {{"num1", count}, {"num2", limit}});
}

// False once the limit is reached: with a limit of 20, 19 gifts given still allow one, 20 don't.
bool mayGive()
{
	return ctrl<FriendCtrl>().getGiveTimes() < FriendRead::getSendLimit();
}

// One can be given or taken today.
bool hasGifts()
{
	// A gift waiting to be taken is enough by itself, even when no more can be given. Otherwise
	// there must be a gift left to give and a friend who hasn't had his; with no friends any_of()
	// is false.
	const FriendInfos &friends = ctrl<FriendCtrl>().getFriendArray();
	return ctrl<FriendCtrl>().getGiftNum() ||
		   (mayGive() && std::ranges::any_of(friends, [](const FriendInfo &one) { return !one.isGive; }));
}

// A friend, and the gifts between him and the player.
class friendListItem : public FriendRow {
public:
	using Record = FriendInfo;
	explicit friendListItem(Node &row) : FriendRow(row)
	{
		bind("btnGive", [this] { give(); });
		bind("btnGet", [this] { get(); });
	}
	void init(const FriendInfo &info, int)
	{
		showPlayer(info);
		// The function holds copies of the two values, not the row, and asks for the server time
		// whenever it is called, so the age can grow without a new init().
		child<Label>("labTime")->as<LiveText>()->show([isOnline = info.isOnline, seen = info.endOnlineTime] {
			if (isOnline)
				return i18nt(560064);
			// A last time of 0 gives empty text instead of an age counted from zero. With server
			// time 1000 and 400 as last seen, the age is 600.
			return Value(seen ? TimeTools::GetRemainTimeAgoStr(double(ctrl<TimeCtrl>().getServerTime() - seen)) : "");
		});
		updateButtons();
	}
	void updateButtons() // as the controller knows him now
	{
		// If the controller no longer has him, the row keeps what it knew, so this also works for
		// a row about to go.
		info_ = ctrl<FriendCtrl>().getFriendInfo(info_.uid).value_or(info_);
		child<Button>("btnGive")->setBright(mayGive() && !info_.isGive);
		// NONE hides the button and HAVE_GET lights it, being the state in which get() sends its
		// request. Whatever else is_Get may hold shows it dimmed, and a tap then explains with
		// text 560062.
		child<Button>("btnGet")->setVisible(info_.isGet != FriendGetTypeEnum::NONE);
		child<Button>("btnGet")->setBright(info_.isGet == FriendGetTypeEnum::HAVE_GET);
	}

private:
	// Repeats the conditions of updateButtons(), since dimming alone doesn't say why. The day's
	// limit is tested first, so its text wins even for a friend who already had a gift.
	void give()
	{
		if (!mayGive())
			ZadaDShowMsgTip(i18nt(560018));
		else if (info_.isGive)
			ZadaDShowMsgTip(i18nt(560019));
		else
			ctrl<FriendCtrl>().requestFriendGive(info_.uid);
	}
	// Taking has a limit of its own, apart from the one on giving. The row changes when
	// MESSAGE_FRIEND_GIVEGET_UPDATA arrives, not on the tap.
	void get()
	{
		if (ctrl<FriendCtrl>().getReceiveTimes() >= FriendRead::getReceiveLimit())
			ZadaDShowMsgTip(i18nt(560018));
		else if (info_.isGet != FriendGetTypeEnum::HAVE_GET)
			ZadaDShowMsgTip(i18nt(560062));
		else
			ctrl<FriendCtrl>().requestFriendGet(info_.uid);
	}
};

} // namespace

// The player's friends: who is here, and the gifts of the day.
class FriendMainView : public topBarPanel {
public:
	explicit FriendMainView(Node &layout) : topBarPanel(layout)
	{
		setTopBarStyle(3, i18nt(560002));
		setTopBarResType({ResourceIDEnum::FRIEND_POINT, ResourceIDEnum::CRYSTAL});
		setTopBarDetail(introduceDef::SystemIntroduceType::FRIEND);
		HintButton::extend(child<Button>("btnGetAll"), gHintType::FRIEND_BTNGETAll);
		HintButton::extend(child<Button>("btnManage"), gHintType::FRIEND_APPLY);
		child<Button>("btnGetAll")->setClickCallback([] {
			if (hasGifts())
				ctrl<FriendCtrl>().onGiveGetAll();
			else
				ZadaDShowMsgTip(i18nt(560018));
		});
		child<Button>("btnManage")->setClickCallback([] {
			bool isAsked = ctrl<HintCtrl>().hasHint(gHintType::FRIEND_APPLY_TAB); // else he comes to look for somebody
			gUIMgr->showBox("FriendApplyView", Value::table({{"viewType", isAsked ? 1 : 2}}));
		});
		// The choice is used unchanged as a SortType, so the order of these labels must match its
		// numbers.
		choices_->init(
			{i18nt(560008), i18nt(560009)}, [this](int choice) { sortBy(choice); },
			[this](bool isOpen) { child("btnBeside")->setVisible(isOpen); });
		choices_->choose(sortType_);
		child<Button>("btnBeside")->setSwallowTouches(false); // what lies beneath is touched all the same
		child<Button>("btnBeside")->setClickCallback([this] { choices_->toggle(); });
		child("btnBeside")->setVisible(false);
		child("nodeFriend")->setVisible(false); // until they are known
		child("nodeSort")->setVisible(false);
		child("nodeNobody")->setVisible(false);
		ctrl<FriendCtrl>().requestFriendInfos();
	}

private:
	void onMessageListener() override
	{
		for (const char *changed : {"MESSAGE_FRIEND_UPDATALIST", "MESSAGE_LOCALIZATION_CHANGED"})
			listen(changed, [this] { updateAll(); });
		// The rows keep their order and the list its scroll position; sorting waits for the next
		// updateList().
		listen("MESSAGE_FRIEND_GIVEGET_UPDATA", [this] {
			updateGifts();
			for (const Ref<Node> &row : list_->list().getChildrenByUse())
				row->as<friendListItem>()->updateButtons();
		});
		listen("MESSAGE_FRIEND_UPDATA_FRIENDSHIP", [this] { updateFriendship(); });
		listen("MESSAGE_FRIEND_LISTUPNTC", [] { ctrl<FriendCtrl>().requestFriendList(); });
	}
	void onRestore() override { ctrl<FriendCtrl>().requestFriendInfos(); }

	// The jump comes after the list is filled, so that the new order is seen from its start;
	// toggle() then closes the open choices.
	void sortBy(int sortType)
	{
		sortType_ = sortType;
		ZadaDConfigSet(orderSetting, sortType, {.byUID = true});
		updateList();
		child<ScrollView>("scrollFriend")->jumpToTop();
		choices_->toggle();
	}

	// Also runs when the language changes, which is why talk() is included: it sets its text
	// again.
	void updateAll()
	{
		talk();
		updateList();
		updateGifts();
		updateFriendship();
	}
	void talk()
	{
		// The figure and the speech bubble are added once; without this test each update would put
		// another pair on top. Later calls change the text alone.
		if (!talk_) {
			constexpr int housekeeper = 107900001;
			child("nodeFigure")->addChild(gameUnitViewsUtils::createAvatarPalaceView(housekeeper)->getNode());
			talk_ = CommonTalk::create();
			child("nodeTalk")->addChild(Ref<Node>(&talk_->node));
		}
		talk_->updateView({.txt = i18nt(560003), .horizontalPlace = CommonTalk::Horizontal::Left, .hideAni = true});
	}
	void updateList()
	{
		// A copy, so that sorting here leaves the controller's own array in its order.
		FriendInfos friends = ctrl<FriendCtrl>().getFriendArray();
		// Stable, so friends who compare equal stay in the controller's order and don't change
		// places between updates.
		std::stable_sort(friends.begin(), friends.end(),
						 [this](auto &a, auto &b) { return FriendCtrl::sortFun(a, b, {sortType_}); });
		list_->updateScrollAniData(cellsOf<friendListItem>(child("nodeItem"), friends,
														   [this](friendListItem &row, const FriendInfo &, int) {
															   row.setScroll(child<ScrollView>("scrollFriend"));
														   }),
								   {.interval = 0, .padding = 0});
		setLocalString(child<Label>("labNum"),
					   i18nt(560006, {{"Num", ofLimit(int64_t(friends.size()), FriendRead::getFriendNumLimit())}}));
		// Either the note about having nobody or the list with its sorting is visible; this also
		// ends the hiding done in the constructor.
		child("nodeNobody")->setVisible(friends.empty());
		child("nodeFriend")->setVisible(!friends.empty());
		child("nodeSort")->setVisible(!friends.empty());
	}
	void updateGifts()
	{
		setLocalString(child<Label>("labGift"),
					   i18nt(560007, {{"Num", ofLimit(ctrl<FriendCtrl>().getGiveTimes(), FriendRead::getSendLimit())}}));
		child<Button>("btnGetAll")->setBright(hasGifts());
	}
	void updateFriendship()
	{
		child<Label>("labFriendship")
			->setString(groupThousands(ctrl<PlayerResourceCtr>().getResource(ResourceIDEnum::FRIEND_POINT)));
	}

	ViewRef<commonScrollAniList> list_ = child<ScrollView>("scrollFriend")->as<commonScrollAniList>();
	ViewRef<FriendChoices> choices_ = child("nodeSort")->as<FriendChoices>();
	ViewRef<CommonTalk> talk_;
	// Initialised before the constructor's body, which hands it to choices_. SortType::STATE is
	// the fallback.
	int sortType_ = ZadaDConfigGet(orderSetting, {.byUID = true}).toInt(SortType::STATE);
};

const Screen<FriendMainView> friendMainViewScreen{"FriendMainView"};

} // namespace game
