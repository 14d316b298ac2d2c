/*
 * Puts a child's traits onto named nodes of whatever screen is passed in, and runs the small
 * dialogs around its troop. The show functions look up a configuration row or frame, set the
 * picture or text, and mostly attach a tip to the same node. They keep no state, so a screen may
 * combine them freely. Calling a troop sends a request either at once or from a message box's
 * callback, while showing a troop that has joined is a separate flow for the caller to run.
 */
#include "app/game/children/childLooks.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/childRead.h"
#include "app/common/read/gemRead.h"
#include "app/common/read/guardRead.h"
#include "app/common/read/heroRead.h"
#include "app/common/read/resourceRead.h"
#include "app/common/tabMachine/Flow.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/common/util/util_utf8.h"
#include "app/constdef/CommonDef.h"
#include "app/game/commonView/boxes/CommonMsgTip.h"
#include "app/game/commonView/boxes/nodeTips.h"
#include "app/game/commonView/boxes/progressTips.h"
#include "app/game/commonView/items/heroQualityItem.h"
#include "app/game/commonView/reward/celebrations.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/gameFlow/UIContext.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/GuardCtrl.h"
#include "engine/draw/Sprite.h"
#include "server/PlayerEnum.h"
#include "server/ResourceEnum.h"

namespace game::children {

using CommonDef::AttributeType;

constexpr auto elementTips = lookup<int, int>( // titles; what they mean comes next
	{{AttributeType::FIRE, 790043},
	 {AttributeType::ICE, 790045},
	 {AttributeType::NATURE, 790047},
	 {AttributeType::DARK, 790039},
	 {AttributeType::HOLY, 790041}});

void showHead(const View &on, const Child &child)
{
	on.child<Sprite>("spFactionBg")->setSpriteFrame(heroRead::getHeroFrameSColor(child.faction), false);
	on.child<Sprite>("spFactionFrame")->setSpriteFrame(heroRead::getHeroFrameS(child.faction), false);
	// Without a row for this image and phase, the sprite keeps the picture it had; the two faction
	// sprites are set regardless.
	if (Value look = childRead::getChildImage(child.imageID, child.phase))
		on.child<Sprite>("imgChild")->setSpriteFrame(resourceRead::getAvatarHeadL(look["image"].toInt()), false);
}

void showElement(const View &on, int element)
{
	Ref<Sprite> icon = on.child<Sprite>("iconCamp");
	icon->setSpriteFrame(gemRead::get_iconCamp(element), false);
	const int *tip = elementTips.find(element);
	// An element that is not in the table gets the general title 790033. The description is the
	// next id, here 790034, so titles and descriptions must stay in adjacent pairs.
	int title = tip ? *tip : 790033;
	UIUtil::createSpriteResourceTip(icon, {}, {.title = title, .desc = title + 1, .parent = icon});
}

void showStars(const View &on, int rarity)
{
	Ref<Node> stars = on.child("nodeStar");
	stars->as<heroQualityItem>()->init({.rarity = rarity, .forceDoLayout = true});
	UIUtil::createSpriteResourceTip(stars, {}, {.title = 790035, .desc = 790036});
}

void showTrait(const View &on, int character)
{
	Ref<Label> label = on.child<Label>("labCharacter");
	Value row = childRead::getChildCharacter(character);
	// Without a row the label keeps its old text and gets no new tip.
	if (!row)
		return;
	setLocalString(label, i18nt(row["digitID"]));
	UIUtil::createSpriteResourceTip(label, {}, {.title = row["characterName"], .desc = row["characterDesc"], .parent = label});
}

void explainTalent(const Ref<Node> &icon, int talent)
{
	constexpr int titles[] = {790025, 790027, 790029}; // what they mean comes next
	// Talents count from 1, so the caller must pass 1 to 3; talent 2 gives title 790027 and
	// description 790028.
	int title = titles[talent - 1];
	UIUtil::createSpriteResourceTip(icon, {}, {.title = title, .desc = title + 1, .parent = icon});
}

void showTroopDetail(const Child &child, int troopsID, bool isBare)
{
	// A troopsID of 0 stands for no troop and opens nothing.
	if (troopsID)
		gUIMgr->showBox("GuardAttributeDetail", Value::table({{"troopsID", troopsID},
															  {"level", GuardRead::getGuardMaxLevel(troopsID)},
															  {"sirName", child.name},
															  {"imageID", child.imageID},
															  {"isBare", isBare}}));
}

bool isNameLongEnough(const std::string &name)
{
	constexpr int least = 3;
	if (SubStringGetTotalIndex(name) >= least)
		return true;
	ZadaDShowMsgTip(i18nt(190030));
	return false;
}

Tab tabShowTroop(int64_t troopsID, const std::string &captain)
{
	// Both values are copied into the lambda, because the flow may still run when the caller's
	// string is gone.
	return flow([troopsID, captain](vandoContext &c) -> Flow<> {
		constexpr int troop = 2;
		ViewRef<HeroShowView> view = gUIMgr->showBox<HeroShowView>({{{troop, troopsID, true, captain}}});
		// The reward waits until the box's tab has ended. If no box came up, the wait is skipped
		// and the reward is still shown, followed by the power tip from its callback.
		if (view)
			co_await c.call("troop", view->tabWaitClose2());
		gameUtil::commonShowReward(*gUIContext,
								   {.rewards = Value::list({Value::list({int(ResourceTypeEnum::ROYALGUARD), troopsID, 1})})},
								   [] { ZadaDShowKingdomPowerTip({KingdomPowerEnum::GUARD}); });
	});
}

void callTroop(const Owner &owner, const Child &child, std::function<void()> asked)
{
	// Keeps the id rather than the child, since the message box may run this after the caller's
	// reference has ended. The asked callback is optional and runs before the request goes out.
	auto call = [id = child.uniqueID, asked = std::move(asked)] {
		if (asked)
			asked();
		ctrl<ChildCtrl>().reqLeadTroops(id);
	};
	if (ctrl<GuardCtrl>().getTroopsSpareNum() > 0)
		call();
	else
		showCommonMsgTip(owner, {.msg = i18nt(381083), .title = i18nt(725002), .callBack = call, .notAutoGray = true});
}

} // namespace game::children
