/*
 * Fills the parts that alliance screens have in common: badges, rows for alliances and members,
 * the talking steward and the first reward. The rows look up their optional nodes by name and skip
 * those a layout lacks, so one class serves several layouts. Server data comes in as arguments;
 * only time and the reward request go through controllers.
 */
#include "app/game/commonView/alliance/allianceWidgets.h"

#include "app/common/helpers/direction.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/allianceRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/UIUtil.h"
#include "app/game/FriendsViews/PlayerInfoView.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"

namespace game::alliance {

void showBadge(const Node &on, int flagID, int patternID)
{
	View::childOf<Sprite>(on, "imgBaseMap")->setSpriteFrame(allianceRead::getFlag(flagID), false);
	View::childOf<Sprite>(on, "imgPattern")->setSpriteFrame(allianceRead::getPattern(patternID), false);
}

void AllianceInfoItem::initAllianceItem(const AllianceInfo &info)
{
	// A label that the layout lacks is skipped, so each line below can be written without a check.
	auto show = [this](const char *name, const Value &text) {
		if (auto label = node.find<Label>(name))
			setLocalString(label, text);
	};
	showBadge(node, info.flagID, info.patternID);
	show("labName", info.allianceName);
	show("labLeader", i18nt(810030, {{"name", info.headerName}}));
	show("labMember", i18nt(810031, {{"num1", info.memberNum}, {"num2", info.maxMemberNum}}));
	show("labPower", i18nt(810032, {{"num", info.alliancePoint}}));
	show("labExamineType", i18nt(810034, {{"name", i18nt(info.isVerify ? 810012 : 810011)}}));
	// A limit of 0 means none, and the whole node is hidden; the number is written all the same.
	if (auto limit = node.find("nodeLimit")) {
		limit->setVisible(info.trophyLimit > 0);
		show("labPowerLimitValue", groupThousands(info.trophyLimit));
	}
}

AllianceMemberInfoItem::AllianceMemberInfoItem(Node &on) : View(on)
{
	auto detail = child<Button>("btnPlayerDetail");
	detail->passDrags();
	// The callback reads uid_ when tapped, not now, so a row filled again opens its present
	// member. Until initPlayerItem has run uid_ is 0 and a tap does nothing.
	detail->setClickCallback([this] {
		if (uid_)
			gUIMgr->showBox<PlayerInfoView>({.uid = uid_});
	});
}

void AllianceMemberInfoItem::initPlayerItem(const AllianceMemberInfo &member)
{
	uid_ = member.uid;
	UIUtil::updateHeadNode(*child("nodePlayerHead"), toRecord(member));
	child<Label>("labName")->setString(member.nickname);
	setLocalString(child<Label>("labLevel"), i18nt(100693, {{"lv", member.playerLev}}));
	// Trophies and position may be missing from a layout and are tested for; the head, name and
	// level are used without a test.
	if (auto trophies = node.find<Label>("labPower"))
		trophies->setString(groupThousands(member.trophyNum));
	if (auto position = node.find<Label>("labPosition"))
		setLocalString(position, i18nt(allianceRead::getRankName(member.position)));
}

ViewRef<gameUnitBaseView> showHousekeeper(const Ref<Node> &on, const Value &text, bool speaksAtOnce, Point bubble)
{
	auto figure = gameUnitViewsUtils::createAvatarPalaceView(allianceRead::getNPCAvatar());
	on->addChild(figure->getNode());
	constexpr double widest = 270, seconds = 7;
	// The bubble changes sides when VellDFIsRA() is true: the default {70, 330} becomes {-70,
	// 330}.
	double side = VellDFIsRA() ? -bubble.x : bubble.x;
	// least and most are equal, which fixes the time at 7. The text is handed over here, so this
	// must come before showTalk.
	figure->enabledClickTalk({.txtList = {text},
							  .pos = {side, bubble.y},
							  .least = seconds,
							  .most = seconds,
							  .bubble = {.maxW = widest, .arrowHDirection = CommonTalk::Horizontal::Left}});
	if (speaksAtOnce)
		figure->showTalk();
	return figure;
}

int64_t secondsSince(int64_t moment)
{
	// A moment ahead of the server's clock gives 0, never a negative time: at 1000, the moment 940
	// gives 60 and 1010 gives 0.
	return std::max<int64_t>(0, ctrl<TimeCtrl>().getServerTime() - moment);
}

void showFirstReward(const Value &reward)
{
	// An empty reward shows nothing and requests nothing. reqReward is not called here but handed
	// on as the callback of the reward display.
	if (reward)
		gameUtil::commonShowReward(ctrl<AllianceCtrl>(), {.rewards = reward}, [] { ctrl<AllianceCtrl>().reqReward(); });
}

} // namespace game::alliance
