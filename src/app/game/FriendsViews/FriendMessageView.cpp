/*
 * Shows one player's card with his best heroes and the buttons that fit his relation to the
 * player. args_ holds who was asked for, while shown_ is the player on display and stays zero
 * until the first data arrive. onInit() or onRestore() sends the request, show() fills the card
 * from the reply, and showButtons() follows later changes in friendship.
 */
#include "app/game/FriendsViews/FriendMessageView.h"

#include "app/common/Hero.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/allianceRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/commonView/boxes/CommonMsgTip.h"
#include "app/game/commonView/heads/heroHeadBox.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/gameFlow/ctrl/ctrlModule/friends/FriendCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerOtherCtrl.h"

namespace game {

const Screen<FriendMessageView> friendMessageViewScreen{"FriendMessageView"};

namespace {

// One of his best heroes.
class friendMessageItem : public View {
public:
	using Record = Hero;
	explicit friendMessageItem(Node &cell) : View(cell) { child("nodeHero")->as<heroHeadBox>()->enabledDetail(false); }
	void init(const Hero &hero, int) { child("nodeHero")->as<heroHeadBox>()->setHeroHead(hero); }
};

Value languageOf(const Value &info) // its name where it is one of the alliances'
{
	std::string language = info["language"].toText();
	int id = allianceRead::getLanguageIDByName(language);
	// An ID of 0 means no match, and the language is then shown as it was sent.
	return id ? i18nt(allianceRead::getLanguageText(id)) : Value(language);
}

} // namespace

// The values go in by position, and two similar flags stand side by side: isOpenByIM keeps
// onInit() from sending its request, openByIM makes btnSend close the card.
FriendMessageView::Args FriendMessageView::Args::from(const Value &data)
{
	return {data["playerID"].toWhole(), data["isOpenByIM"].toBool(), data["openByIM"].toBool(), data["notBlackBlur"].toBool()};
}

FriendMessageView::FriendMessageView(Node &layout) : playerCard(layout)
{
	child<Button>("btnSend")->setClickCallback([this] {
		if (args_.openByIM)
			closePanel();
		else
			writeTo(args_.playerID);
	});
	child<Button>("btnDelete")->setClickCallback([this] { askDelete(); });
	// Uses shown_, not args_.playerID, so the request concerns the player whose data are on
	// screen.
	child<Button>("btnAdd")->setClickCallback([this] { ctrl<FriendCtrl>().onApplyFriend(shown_); });
	child<Button>("btnMore")->setClickCallback(
		[this] { gUIMgr->showBox("FriendOperationView", Value::table({{"uid", shown_}})); });
}

void FriendMessageView::onInit(const Args &args)
{
	args_ = args;
	setBlackBlurBG(!args.notBlackBlur);
	// If the card already shows somebody, it stays visible while newer data are on their way.
	if (!shown_) {
		child("nodeInfo")->setVisible(false); // until it is known
		child("rowButtons")->setVisible(false);
	}
	if (!args.isOpenByIM)
		ctrl<PlayerOtherCtrl>().requestPlayeInfo(args.playerID);
}

void FriendMessageView::onMessageListener()
{
	listen("MESSAGE_PLAYER_MESSAGE_INFO", [this](const Value &message) { show(message["playeInfo"], message["strongLineup"]); });
	listen("MESSAGE_FRIEND_UPDATALIST", [this] {
		if (!shown_) // he isn't known yet
			return;
		// A visible btnDelete records that he was a friend when the buttons were last drawn. If
		// the controller no longer has him, the friendship has ended and the card closes. This
		// must be tested before showButtons(), which would wipe out that record.
		if (child("btnDelete")->isVisible() && !ctrl<FriendCtrl>().getFriendInfo(shown_))
			closePanel();
		else
			showButtons();
	});
	listen("MESSAGE_FRIEND_APPLY_SUCCESS", [this] {
		if (ctrl<FriendCtrl>().getFriendInfo(shown_)) // he had asked, too
			return showButtons();
		// Set directly: the application has just succeeded, and the two buttons change places.
		child("btnAdd")->setVisible(false);
		child("btnApplied")->setVisible(true);
	});
}

void FriendMessageView::onRestore()
{
	ctrl<PlayerOtherCtrl>().requestPlayeInfo(args_.playerID);
}

void FriendMessageView::show(const Value &info, const Value &lineup)
{
	// Comes first, as the ID text and showButtons() below use shown_.
	showPlayer(info);
	child("nodeInfo")->setVisible(true);
	child<Label>("labID")->setString("ID:" + std::to_string(shown_));
	setLocalString(child<Label>("labServer"), i18nt(560037, {{"Num", info["serverID"].toText()}}));
	setLocalString(child<Label>("labLanguage"), i18nt(560038, {{"Language", languageOf(info)}}));
	child("scrollHero")
		->as<commonAutoScrollList>()
		->updateScrollView(cellsOf<friendMessageItem>(child("nodeHeroItem"), fromRecord<std::vector<Hero>>(lineup)),
						   {.columns = 5, .cellSize = Size{100, 100}});
	showButtons();
}

// Asks the controller anew at each call. A friend gets btnDelete, somebody already asked gets
// btnApplied, a stranger gets btnAdd. On the player's own card btnSend, btnAdd and btnMore are all
// hidden.
void FriendMessageView::showButtons()
{
	auto &friends = ctrl<FriendCtrl>();
	bool isFriend = friends.getFriendInfo(shown_).has_value(), isAsked = friends.getSearchPlayerApplyState(shown_);
	child("rowButtons")->setVisible(true);
	child("btnSend")->setVisible(!isOwn());
	child("btnDelete")->setVisible(isFriend);
	child("btnAdd")->setVisible(!isFriend && !isAsked && !isOwn());
	child("btnApplied")->setVisible(!isFriend && isAsked);
	child("btnMore")->setVisible(!isOwn());
}

// The request leaves from the box's callback, not from the tap on btnDelete. The card itself
// closes later, when MESSAGE_FRIEND_UPDATALIST finds him gone.
void FriendMessageView::askDelete()
{
	showCommonMsgTip(*this, {.msg = i18nt(560052), .title = i18nt(560049), .callBack = [this] {
								 ctrl<FriendCtrl>().requestFriendDel(shown_);
							 }});
}

} // namespace game
