/*
 * Shows one player's profile once it arrives, by one of two ways. Either
 * MESSAGE_PLAYER_MESSAGE_INFO brings it, asked for here or by the opener, or the opener hands a
 * robot's record straight to onPlayerInfo(). Both end in show(), and until then nodeInfo stays
 * hidden.
 */
#include "app/game/FriendsViews/PlayerInfoView.h"

#include "app/common/helpers/timeTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerOtherCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

namespace game {

const Screen<PlayerInfoView> playerInfoViewScreen{"PlayerInfoView"};

namespace {

Value lastSeen(const Value &info) // a deferred text
{
	int64_t away = ctrl<TimeCtrl>().getServerTime() - info["lastLoginTime"].toWhole();
	if (info["isOnline"])
		return i18nt(771101);
	// A login time ahead of the server's clock counts as just now: 1000 - 1005 gives -5, shown as
	// 0.
	return i18nt(771103, {{"ago", ZadaDChatTimeFormat(double(std::max<int64_t>(0, away)), true)}}); // as in lists of members
}

} // namespace

PlayerInfoView::Args PlayerInfoView::Args::from(const Value &data)
{
	return data.isTable() ? Args{data["uid"].toWhole(), data["waits"].toBool(), data["isRobot"].toBool()} : Args{data.toWhole()};
}

PlayerInfoView::PlayerInfoView(Node &layout) : playerCard(layout)
{
	child<Button>("btnChat")->setClickCallback([this] { writeTo(shown_); });
}

void PlayerInfoView::onInit(const Args &args)
{
	uid_ = args.uid;
	child("nodeInfo")->setVisible(false); // until it is known
	if (!args.waits && !args.isRobot)
		ctrl<PlayerOtherCtrl>().requestPlayeInfo(args.uid);
}

void PlayerInfoView::onMessageListener()
{
	listen("MESSAGE_PLAYER_MESSAGE_INFO", [this](const Value &message) { onPlayerInfo(message); });
}

void PlayerInfoView::onPlayerInfo(const Value &message, const Value &robot)
{
	// A robot's record holds profile and lineup together, so it serves as both arguments. For
	// others, a uid_ of 0 accepts whichever player the message brings.
	if (robot) {
		// This comes first, since show() sets the visibility of btnChat itself.
		show(robot, robot["strongLineup"]);
		child("btnChat")->setVisible(false);                 // nobody would read it
	} else if (!uid_ || message["playeInfo"]["uid"] == uid_) // others may have asked for others
		show(message["playeInfo"], message["strongLineup"]);
}

void PlayerInfoView::show(const Value &info, const Value &lineup)
{
	child("nodeInfo")->setVisible(true);
	showPlayer(info);
	// Needs showPlayer() before it, which sets shown_ for this test and for isOwn().
	child("btnChat")->setVisible(shown_ && !isOwn());
	setLocalString(child<Label>("labSeen"), lastSeen(info));
	showDeeds(info, lineup);
}

} // namespace game
