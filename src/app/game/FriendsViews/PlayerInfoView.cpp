#include "app/game/FriendsViews/PlayerInfoView.h"

#include "app/common/Hero.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/ui/UIUtil.h"
#include "app/constdef/JumpDef.h"
#include "app/game/commonView/heads/heroHeadBox.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerOtherCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

namespace game {

const Screen<PlayerInfoView> screen{"PlayerInfoView"};

namespace {

constexpr int places = 5;

Value lastSeen(const Value &info) // a deferred text
{
	constexpr int64_t day = 86400;
	int64_t days = ctrl<TimeCtrl>().getServerTime() / day - info["lastLoginTime"].toWhole() / day;
	if (info["isOnline"])
		return i18nt(771101);
	return days <= 0 ? i18nt(771102) : i18nt(771103, {{"day", days}});
}

} // namespace

PlayerInfoView::Args PlayerInfoView::Args::from(const Value &data)
{
	return data.isTable() ? Args{data["uid"].toWhole(), data["waits"].toBool(), data["isRobot"].toBool()} : Args{data.toWhole()};
}

PlayerInfoView::PlayerInfoView(Node &layout) : touchPanel(layout)
{
	child<Button>("btnChat")->setClickCallback([this] {
		std::string uid = std::to_string(shown_);
		closePanel();
		ctrl<SystemJumpCtrl>().JumpTo(JumpDef::JumpID::CHAT, Value::table({{"userid", uid}}));
	});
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
	if (robot) {
		show(robot, robot["strongLineup"]);
		child("btnChat")->setVisible(false); // nobody would read it
	} else if (!uid_ || message["playeInfo"]["uid"] == uid_) // others may have asked for others
		show(message["playeInfo"], message["strongLineup"]);
}

void PlayerInfoView::show(const Value &info, const Value &lineup)
{
	child("nodeInfo")->setVisible(true);
	shown_ = info["uid"].toWhole();
	child("btnChat")->setVisible(shown_ && std::to_string(shown_) != ctrl<PlayerBaseCtr>().getPlayerID());
	UIUtil::updateHeadNode(*child("nodeHead"), info);
	child<Label>("labName")->setString(info["nickname"].toText());
	setLocalString(child<Label>("labLevel"), i18nt(100693, {{"lv", info["playerLev"]}}));
	child<Label>("labAlliance")->setString(info["allianceName"].toText(i18n(771104)));
	setLocalString(child<Label>("labSeen"), lastSeen(info));
	child<Label>("labPower")->setString(ZadaDGetThousandsDivideStr(info["combat"].toReal()));
	child<Label>("labWins")->setString(ZadaDGetThousandsDivideStr(info["winNum"].toReal()));
	child<Label>("labSign")->setString(info["sign"].toText());
	for (int place = 1; place <= places; place++) {
		const Value hero = lineup.at(place);
		child("nodeHero" + std::to_string(place))->as<heroHeadBox>()->init(hero ? std::make_shared<const Hero>(engine::fromRecord<Hero>(hero)) : nullptr);
	}
}

} // namespace game
