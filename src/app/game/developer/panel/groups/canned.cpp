/*
 * Builds one group of the cheat panel, whose buttons show rewards, jump to systems or open views
 * on canned data. Most of the data is table text that becomes a Value when the button is pressed;
 * it is put together in code where a quality has to be looked up first. Presses that need a
 * controller ask for it at that moment and do nothing without it.
 */
#include "app/common/read/heroGrowthRead.h"
#include "app/common/read/heroRead.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/JumpDef.h"
#include "app/constdef/introduceDef.h"
#include "app/game/commonView/boxes/DescriptionView.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/developer/panel/cheatButtons.h"
#include "app/game/gameFlow/UIContext.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/SubscribeCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "engine/base/Log.h"
#include "engine/base/TableText.h"

#include <chrono>

// What single programmers have at hand: what has been won, and screens of the game, with made-up data.
namespace game::developer {

namespace {

// Only the pointer is captured, so rewards must outlive the button, as a string literal does. The
// text is parsed anew at each press.
Press wins(const char *rewards, bool integration = true)
{
	return does([=] { gameUtil::commonShowReward({.rewards = readArguments(rewards), .integration = integration}); });
}

// The controller is looked up when the button is pressed, not when it is made, so the panel can be
// built before there is one. As in wins, param must outlive the button.
Press jumps(int jumpID, const char *param = "{}")
{
	return does([=] {
		if (hasCtrl<SystemJumpCtrl>())
			ctrl<SystemJumpCtrl>().JumpTo(jumpID, readArguments(param));
	});
}

// 25 entries, enough to fill a reward box: 24 in the short form, whose last number runs from 1 to
// 24, and one with named fields. That last one also closes the list after the comma the loop
// leaves behind.
std::string manyThings()
{
	std::string all = "{";
	for (int i = 1; i <= 24; i++)
		all += "{2,10002," + std::to_string(i) + "},";
	return all + "{type=99,id=226040001,count=1}}";
}

void readHero()
{
	// The steady clock is never set back, so the difference cannot be negative. The cast cuts off
	// fractions: a read of less than one microsecond is logged as 0.
	auto begun = std::chrono::steady_clock::now();
	heroRead::getTemplateCfg(200100001);
	auto passed = std::chrono::steady_clock::now() - begun;
	log("getTemplateCfg: " + std::to_string(std::chrono::duration_cast<std::chrono::microseconds>(passed).count()) + " us");
}

void takeSubscription()
{
	// Without the controller nothing happens, not even a tip; the tip is for a controller that
	// refuses.
	if (!hasCtrl<SubscribeCtrl>())
		return;
	if (ctrl<SubscribeCtrl>().canGet())
		ctrl<SubscribeCtrl>().reqSubscribeReward();
	else
		ZadaDShowMsgTip("未订阅");
}

// The team that somebody has put together for the player.
void showAssistResult()
{
	Value heroes = Value::list();
	// The first pair is spelled out so that the type of the list can be deduced; the bare braces
	// after it take the same type. Hero 200100002 stands at posID 1, 200100001 at 2 and 200100033
	// at 3. The quality is worked out from the hero's rarity for level 1, so that it fits the
	// level given beside it.
	for (auto [heroID, place] : {std::pair(200100002, 1), {200100001, 2}, {200100033, 3}}) {
		int rarity = heroRead::getHeroRarity(heroID);
		heroes.push(Value::table(
			{{"heroID", heroID}, {"level", 1}, {"quality", heroRead::getHeroQualityByLv(rarity, 1)}, {"posID", place}}));
	}
	// Troop and item carry posID 1, the same as the first hero above.
	Value party = Value::table({{"heroInfos", heroes},
								{"troopInfos", readArguments("{{posID=1,troopUID=4101}}")},
								{"itemInfos", readArguments("{{itemID=227010001,posID=1}}")}});
	Value content = Value::table({{"heroTeam", Value::list({party})}, {"teamType", 1}});
	if (hasCtrl<SystemJumpCtrl>())
		ctrl<SystemJumpCtrl>().JumpTo(JumpDef::JumpID::ASSISTRESULY, Value::table({{"content", content}}));
}

// The two literals are joined into one text, so the braces have to balance across both.
constexpr const char *grownFond =
	"{haremIntimateLvData={partnerID=860100001,intimateOldLv=15,intimateNowLv=31,relationshipReward={{type=99,id=224030006,"
	"count=1},{type=99,id=225020001,count=1},{type=99,id=225020001,count=1},{type=99,id=225020001,count=1}}}}";

const CheatGroup group{
	CheatGroup::programmers, 57, "个人：奖励", [] {
		return std::vector<CheatButton>{
			{"测试奖励",
			 wins("{{98,200100001,1},{98,200100002,1},{98,200100003,1},{98,200100005,1},{98,200100007,1},{98,200100008,1},"
				  "{98,200100045,1}}",
				  false)},
			{"测试创角", opensTip("ImageSelectView")},
			{"测试创角命名", opensTip("NamingView")},
			{"测试奖励弹窗",
			 does([] { gameUtil::commonShowReward({.rewards = readArguments(manyThings()), .integration = false}); })},
			{"后宫解锁", does([] { gUIContext->call("tabPartnerUnlock", gameUtil::tabPartnerUnlock(860100001)); })},
			{"图片平铺", opens("testSpriteTiled")},
			{"排行榜页面滑动", opensTip("testRankScroll")},
			{"测试遮罩动画", opensTip("testMaskAni")},
			{"测试场景分层", opens("testLayeredScene")},
			{"测试滑轮滚动", opensTip("testScrollViewWheel")},
			{"测试英雄数据读取", does(readHero)},
			{"测试图片Scroll", opensBox("testShortImgScrollView")},
			{"规则弹窗", does([] { showDescription(introduceDef::SystemIntroduceType::SEARCH); })},
			{"首冲奖励", opensTip("FirstChargeMainView")},
			{"伴侣关系奖励弹窗", opensWith(UIType::Box, "LevelStageView", grownFond)},
			{"剧情开场", opensWith(UIType::Box, "StoryBeginView", "{isEnter=true,plotID=4011}")},
			{"剧情结算", opensWith(UIType::Box, "StoryBeginView",
								   "{isEnter=false,plotID=4011,rewards={{type=1,id=10011,num=300},{type=99,id=226040001,num=1},"
								   "{type=99,id=226040001,num=1}}}")},
			{"获得英雄", wins("{{type=1,id=10011,count=300},{type=99,id=226040001,count=1},{type=96,id=860100001,count=1}}")},
			{"后宫家族", opensWith(UIType::Panel, "HaremClanMainView", "{clan=1}")},
			{"伴侣性别切换", opensWith(UIType::Panel, "PlayerSexualChoose", "{partnerID=860100001}")},
			{"进阶成功界面", opensWith(UIType::Box, "AdvancedSuccessView", "{heroID=200100019,oldQuality=1,newQuality=2}")},
			{"悬赏宝箱解锁", opens("BountyChestUnlockView")},
			{"订阅", opens("SubscribeNewMainView")},
			{"领取订阅礼包", does(takeSubscription)},
			{"猎魔人签到", opensBox("MonthlyWitcherSevendaysView")},
			{"神话泰坦预告", opens("MythTitanNoticeView")},
			{"神话泰坦信息", opens("MythTitanEntranceView")},
			{"新手活动", jumps(JumpDef::JumpID::NOVICE_ACTIVITY)},
			{"协助编队", jumps(JumpDef::JumpID::ASSISTTROOP,
							   "{content={playerID=1000003,teamType=1,star=5,faction={4,2,3,1,5},assistID='1000003_2'}}")},
			{"协助编队结果", does(showAssistResult)},
			{"协助编队申请", opensWith(UIType::Panel, "AssistTroopRequestRecordView", "{isCheat=true}")},
			{"测试协助编队", opens("testTeamAssist")},
			{"维京礼包", opensWith(UIType::Panel, "VikingPackageView", "65001001")},
			{"英雄集结活动", jumps(JumpDef::JumpID::NEWBIEASSEMBLE)}};
	}};

} // namespace

} // namespace game::developer
