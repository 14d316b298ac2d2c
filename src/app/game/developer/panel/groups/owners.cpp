/*
 * Fills five groups of the cheat panel for drawing, battles, screens, controls and animations.
 * Most buttons open a view by name, some with arguments written as table text. The others run a
 * function here: flows that wait are handed to gUIContext, so the press returns at once, while the
 * unit tips take a unit from the running battle or load a layout and fill it from config rows
 * through madeUp.
 */
#include "app/common/ConfigManager.h"
#include "app/common/read/heroRead.h"
#include "app/common/read/monsterStateRead.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/tabMachine/vandoTabMachine.h"
#include "app/common/ui/msgTip.h"
#include "app/game/battleView/units/BattleEnemy.h"
#include "app/game/battleView/units/BattleHero.h"
#include "app/game/battleView/units/BattleUnitTips.h"
#include "app/game/developer/panel/cheatButtons.h"
#include "app/game/gameFlow/UIContext.h"
#include "app/game/gameFlow/gameFlow.h"
#include "app/game/gameFlow/mgr/LoadingMgr.h"
#include "app/game/gameFlow/update/JobMgr.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/files/FileUtils.h"
#include "engine/layout/Layouts.h"

#include <minizip/zip.h>

// What single programmers have at hand: their test screens, and screens of the game filled with made-up data.
namespace game::developer {

namespace {

// Two signs are up at once under different tags. Global is closed after two seconds and Request
// one second later, so for that second it can be seen whether closing one tag leaves the other
// alone.
void showSigns()
{
	gLoadingMgr->showLoading({.tag = "Global"});
	gLoadingMgr->showLoading({.tag = "Request"});
	gUIContext->call("testSigns", flow([](Context &) -> Flow<> {
						 co_await g_t::delay(2);
						 log("关闭全局转圈");
						 gLoadingMgr->closeLoading("Global");
						 co_await g_t::delay(1);
						 log("关闭网络转圈");
						 gLoadingMgr->closeLoading("Request");
					 }));
}

// Does nothing until the game flow has a login object to send from.
void sendAuth()
{
	if (gGameFlowContext && gGameFlowContext->gameLogin)
		gUIContext->call("tabSendAuth", gGameFlowContext->gameLogin->tabGameLoginAuth());
}

// A picture out of an archive that stands behind other data in its file, as the store's large packages do.
void readZip()
{
	// 168987 bytes stand before the archive. The same number fills the file below and goes to the
	// job as zipFileOffset, so both sides have to use this one constant.
	constexpr int64_t offset = 12 + 168975;
	constexpr const char *target = "res/img/zip_file_1.png";
	std::string path = files().writablePath() + "obb_new.mp3", content = "found";
	// The zeros must be written before the archive is opened: APPEND_STATUS_CREATEAFTER puts a new
	// archive behind what the file already holds. Writing the file anew also drops the archive of
	// an earlier press.
	files().write(path, std::string(size_t(offset), '\0'));
	zipFile archive = zipOpen64(path.c_str(), APPEND_STATUS_CREATEAFTER);
	zip_fileinfo info{};
	// Method 0 and level 0 store the entry without compression. It holds the word found in place
	// of a real picture.
	zipOpenNewFileInZip(archive, target, &info, nullptr, 0, nullptr, 0, nullptr, 0, 0);
	zipWriteInFileInZip(archive, content.data(), unsigned(content.size()));
	// First the entry is closed, then the archive, which writes its directory at the end of the
	// file. Without both, the job that starts below would have no complete archive to read.
	zipCloseFileInZip(archive);
	zipClose(archive, nullptr);
	log("zipFile = " + path + ", targetFile = " + target);
	Value args = Value::table({{"fileReadPath", path}, {"targetFile", target}, {"zipFileOffset", offset}});
	// The flow outlives this function, so args is captured by value.
	gUIContext->call("zipReadTest", flow([args](Context &c) -> Flow<> {
						 Value response = co_await c.call("job", JobMgr::tabJob("ZipReadTest", args));
						 log(response["response"]["code"] == 0 ? "zip读取成功" : "zip读取失败");
					 }));
}

// A machine of its own runs two steps, which tell what the first one has left.
void runMachine()
{
	// The machine lives on the stack, so its steps must not wait for anything: nothing may be
	// pending when this function returns. The second step reads a, which the first has set in c.v.
	vandoTabMachine machine;
	machine.installTab(Tab{{"s1",
							[](Context &c) {
								log("this is s1, c = " + c.describe());
								c.v.set("a", 1);
							}},
						   {"s2", [](Context &c) { log("this is s2, c = " + c.describe() + ", c.v.a = " + c.v["a"].toText()); }},
						   {"final", [](Context &c) { log("this is tabTest final, c = " + c.describe()); }}});
	machine.start();
}

const CheatGroup drawing{CheatGroup::programmers, 51, "个人：绘制", [] {
							 return std::vector<CheatButton>{{"RenderTexture测试", opensTip("testRenderTexture")},
															 {"shaderMask半透遮罩", opensTip("testGradientMask")},
															 {"9宫格+半透遮罩", opensTip("test9GridMask")},
															 {"测试旋转", opensTip("testQuat")},
															 {"测试数学库", opensTip("testMathlib")},
															 {"测试路面前进", opensTip("testRoad")},
															 {"变灰测试", opensTip("testGray")},
															 {"测试转圈tag", does(showSigns)},
															 {"测试发送auth", does(sendAuth)},
															 {"测试cTab", does(runMachine)},
															 {"测试Zip读取", does(readZip)}};
						 }};

// --- battles and layouts

// Who has just come into a battle, as his row tells.
BattleUnitData madeUp(const Value &row, int id, int kind)
{
	// A row may hold a list of skills or a single one; a single one is wrapped in a list so that
	// one loop serves both.
	const Value &skills = row["skillActive"];
	Value groups = Value::list();
	for (const Value &skill : (skills.isList() ? skills : Value::list({skills})).items()) {
		// Where a row of skill_active has this activeID, its ID is taken as the group; otherwise
		// the skill's own number is used.
		Value first = gConfig->getServerConfigByKey("skill_active", "activeID", skill); // heroes' rows name all its levels
		groups.push(Value::table({{"skillGroupID", first ? first["ID"] : skill}}));
	}
	// The kind decides the side: Hero attacks, any other kind defends. The picture is read from
	// avatar or, if that is not set, from avatarID. Current health is set to healthMax, so the
	// unit starts unhurt.
	return {.battleSide =
				kind == BattleDef::UnitDataType::Hero ? BattleDef::BattleSide::ATTACKER : BattleDef::BattleSide::DEFENDER,
			.unitDataType = kind,
			.avatarID = (row["avatar"] ? row["avatar"] : row["avatarID"]).toInt(),
			.heroID = id,
			.hero = Value::table({{"heroID", id},
								  {"factionType", row["faction"]},
								  {"quality", row["quality"]},
								  {"attack", row["attack"]},
								  {"defense", row["defense"]},
								  {"healthMax", row["healthMax"]},
								  {"healthCurrent", row["healthMax"]},
								  {"skillGroups", groups}})};
}

// What a unit is and can do: one of the running battle, else a made-up one.
template <class Unit> void showUnit(const char *layout, const BattleUnitData &otherwise, const char *cd)
{
	// A std::function, because the lambda has to call itself. The search goes depth first and
	// keeps the first unit of the wanted type; once there is one, no further child is searched.
	std::function<Unit *(Node &)> find = [&](Node &in) -> Unit * {
		Unit *unit = in.has<Unit>();
		for (const Ref<Node> &child : in.getChildren())
			unit = unit ? unit : find(*child);
		return unit;
	};
	// The made-up unit is used both when no battle is open and when the open one has no unit of
	// this type. The caller has built its data in either case.
	auto battle = gUIMgr->getByName("BattleView");
	if (Unit *unit = battle ? find(battle->node) : nullptr)
		return BattleUnitTips::openFor(*unit, cd);
	// place holds the loaded layout, and the unit that belongs to it, until the function ends. The
	// unit gets its data through init before the tips are opened for it.
	Ref<Node> place = loadLayout(layout);
	auto unit = place->as<Unit>();
	unit->init(otherwise);
	BattleUnitTips::openFor(*unit, cd);
}

// The row comes from the hero templates, and the kind Hero puts the unit on the attackers' side.
void showHero()
{
	constexpr int hero = 200100001;
	showUnit<BattleHero>("heroHeadPfb", madeUp(heroRead::getTemplateCfg(hero), hero, BattleDef::UnitDataType::Hero), "");
}

// Same path as showHero, but with a row from monsterStateRead and another layout; the kind Monster
// makes it a defender.
void showMonster()
{
	constexpr int monster = 300100002;
	showUnit<BattleEnemy>("heroBase_01", madeUp(monsterStateRead::getCfg(monster), monster, BattleDef::UnitDataType::Monster),
						  "2");
}

// Both texts go to the same RewardView and differ in isWin alone, so keep the rest alike when one
// is changed.
constexpr const char *won = "{isWin=true,battleData={battleType=1,chapterID=901000001,chapterType=1,sectionID=902010003}}",
					 *lost = "{isWin=false,battleData={battleType=1,chapterID=901000001,chapterType=1,sectionID=902010003}}";

const CheatGroup battles{
	CheatGroup::programmers, 53, "个人：战斗", [] {
		return std::vector<CheatButton>{
			{"label特性", opensTip("testCreatorLabel")},
			{"测试数值Label", opensTip("testRatioLabel")},
			{"测试Unity导出", opensTip("testUnityExport")},
			{"测试战斗前进效果", opensTip("testBattleSceneMoveForward")},
			{"mask遮罩", opensTip("testCreatorMask")},
			{"测试消除攻击", opensTip("testGemAttack")},
			{"测试CameraFrameBuffer", opensBox("testCameraFrameBuffer")},
			{"testCreator", opens("testCreator")},
			{"战斗英雄信息弹窗", does(showHero)},
			{"战斗怪物信息弹窗", does(showMonster)},
			{"关卡信息弹窗", opensWith(UIType::Tip, "SectionInfoView", "{chapterID=901000001,sectionID=902010001}")},
			{"克制弹窗", opens("RestrainView")},
			{"战斗胜利弹窗", opensWith(UIType::Panel, "RewardView", won)},
			{"战斗失败弹窗", opensWith(UIType::Panel, "RewardView", lost)}};
	}};

const CheatGroup screens{CheatGroup::programmers, 54, "个人：界面", [] {
							 return std::vector<CheatButton>{{"测试动画锚点", opens("testActionAnchor")},
															 {"tabMachine功能", opens("testTabMachineSample")},
															 {"测试描边shader", opens("testOutlineShader")},
															 {"测试网络协议", opens("testEchoProtocol")},
															 {"测试地区", opens("testAreaView")},
															 {"测试视频Mask", opens("testVideoMaskView")},
															 {"主城展示内容测试", opens("testMainCity")},
															 {"合批测试", opens("testGroupBug")},
															 {"测试磁盘空间", opens("testDiskSpace")}};
						 }};

// --- controls and boxes

const CheatGroup controls{
	CheatGroup::programmers, 55, "个人：控件", [] {
		// The waiting sign here has no tag, unlike those of showSigns, and no code here closes it;
		// it is given a timeOut of 5 instead. The fixed tip draws a number at each press, so that
		// a new tip can usually be told from the one before.
		return std::vector<CheatButton>{
			{"测试定时器文本", opensTip("testTimeHandle")},
			{"测试通用点击特效", opensTip("testGlobalClick")},
			{"测试通用道具", opensTip("testCommonItemBase")},
			{"道具小组件", opensTip("testItemPieces")},
			{"测试Shader", opens("testShaderView")},
			{"测试等待转圈动画", does([] { gLoadingMgr->showLoading({.timeOut = 5}); })},
			{"按钮流光测试", opensTip("testButtonTipAni")},
			{"文本合批置灰测试", opens("testLabelGray")},
			{"神迹动画测试", opensTip("testMiracle")},
			{"列表动画测试", opensTip("testScrollAni")},
			{"通用浮动提示", does([] { ZadaDShowFloatTip("体力已回复100点"); })},
			{"通用固定提示", does([] { ZadaDShowMsgTip("体力已回复" + std::to_string(randomWhole(10, 100)) + "点"); })},
			{"拜访弹窗",
			 opensWith(UIType::Panel, "VisitOnceRewardView",
					   "{areaID=2,eventID=202,visitType=1,visitReward={areaID=2,resources={{type=3,id=10003,count=10}},"
					   "favorList={{partnerID=860100003,addFavor=10,curFavor=30}}}}")},
			{"皇家卫队升级弹窗", opensWith(UIType::Box, "GuardGrowUp", "{troopsID=5101,oldLevel=1,newLevel=2}")},
			{"加冕弹窗测试",
			 opensWith(UIType::Panel, "CoronateResultVIew",
					   "{playerLv=2,rewards={{type=99,id=226040001,count=5},{type=99,id=226080001,count=5},"
					   "{type=99,id=227010001,count=2},{type=99,id=227010001,count=2},{type=99,id=227010001,count=2}}}")},
			{"合成配方弹窗", opensWith(UIType::Panel, "TrainingResearchView", "{type=1,synthesisCfgID=101010006}")},
			{"首领宝箱(旧版)",
			 opensWith(UIType::Box, "AllianceBossChestView",
					   "{bossID=53,bossStatus=2,resultRank=1,spReward={{type=99,id=221050002,count=1}},"
					   "bossReward={{resource={{type=3,id=10003,count=80}}},{resource={{type=99,id=221010002,count=3}}}}}")},
			{"竞技阵容翻页", opensTip("testPartyPages")},
			{"测试奖杯竞技", opensTip("CompetitionTrophyMainView")}};
	}};

const CheatGroup movement{CheatGroup::programmers, 56, "个人：动画", [] {
							  return std::vector<CheatButton>{{"测试振屏动画", opensTip("testShake")},
															  {"测试分组列表", opensTip("testCategoryView")},
															  {"战斗场景多分辨率适配", opensTip("testBattle3DAdaptation")},
															  {"平面背景锚点", opensTip("testSceneAnchor")},
															  {"战场0001", opensTip("testBattleground")}};
						  }};

} // namespace

} // namespace game::developer
