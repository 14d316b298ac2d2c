/*
 * Turns what the client's controllers hold into coloured text, one function for each button of a
 * developer screen. The table dumps ties a button's title and name to its function, and both the
 * screen and dataDumps() use it. A tap reads the field as a whole number, passes it to the
 * function and turns the tags in the result into html before showing it; many of the functions
 * ignore the number. Nothing is kept between taps, so a text is as old as its tap. Account records
 * have to pass through masked() before they become text, as in login().
 */
#include "app/common/Cd/CdMgr.h"
#include "app/common/ConfigManager.h"
#include "app/common/helpers/richText.h"
#include "app/common/helpers/timeTexts.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/guardRead.h"
#include "app/common/read/mainUIRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/common/ui/uiDeque.h"
#include "app/game/developer/diagnostics/TextPanel.h"
#include "app/game/developer/diagnostics/dataDumps.h"
#include "app/game/gameFlow/GameServer.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityCenterCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/SevenDayCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/SubscribeCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/CollectCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/GuardCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/KingdomPowerCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/PrisonCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerResourceCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemUnlockCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "app/game/gameFlow/gameFlow.h"
#include "app/game/gameFlow/sdk/SDKMgr.h"
#include "app/game/gameFlow/sdk/videoMgr.h"
#include "engine/base/Format.h"
#include "engine/files/Json.h"
#include "engine/media/DeviceFacts.h"
#include "engine/text/Label.h"
#include "engine/widget/EditBox.h"
#include "server/PlayerEnum.h"
#include "server/ResourceEnum.h"

// What the client's controllers know of features that are hard to look into otherwise. Tokens, accounts and device ids are
// masked.
namespace game::developer {

namespace {

// Only wraps the text in an opening and a closing tag; the colour comes when i18n_rich_html reads
// them, so a plain label would show the tags themselves.
std::string styled(const char *style, const std::string &text)
{
	return std::string("%{") + style + "}" + text + "%{/" + style + "}";
}
std::string green(const std::string &text)
{
	return styled("sgreen", text);
}
std::string red(const std::string &text)
{
	return styled("sred", text);
}
std::string gold(const std::string &text)
{
	return styled("sgold01", text);
}
// Lists and tables are written out as JSON, and a missing value as nil, so that it can be told
// from an empty text.
std::string line(const std::string &name, const Value &value)
{
	return green(name) + ": " +
		   (value.isList() || value.isTable() ? Json::encode(value)
			: value.isNothing()               ? "nil"
											  : value.toText()) +
		   "\n";
}
std::string yesNo(bool isTrue)
{
	return isTrue ? "true" : "false";
}

// --- the texts

std::string prisonTime(int64_t)
{
	auto &prison = ctrl<PrisonCtrl>();
	std::string text = format("囚犯: %d / %d\n", {prison.getPrisoners().size(), prison.getMaxNum()});
	for (const PrisonCtrl::Prisoner &prisoner : prison.getPrisoners())
		text += format("%d  起始时间戳:%s  当前CD:%s\n", {prisoner.prisonerID, ZadaDConvertFormatTime(prisoner.caughtTime),
														  ZadaDConvertSecondToString(double(prison.getJudgeTime(prisoner)))});
	// The type in CdMgr is 100 plus the trial, so trial 3 is looked up as 103.
	constexpr int trialKinds = 5, trialCd = 100; // whose cooldowns have these types
	for (int trialID = 1; trialID <= trialKinds; trialID++) {
		Value trial = prison.getTrialData(trialID);
		text += format("道具名:%d  ", {trialID});
		if (!trial) {
			text += "nil\n";
			continue;
		}
		// The time left is worked out from the trial's own record, so begin 1000 plus cycle 600 at
		// server time 1450 gives 150, and it stands beside CdMgr's figure for comparison. Once the
		// cycle is over it goes below 0.
		int64_t begin = trial["beginTimestamp"].toWhole(), cycle = trial["cycleTime"].toWhole();
		text += format("当前次数:%s  上限次数:%s  回复时间:%s秒\n", {trial["curVal"], trial["maxVal"], cycle});
		text += format("    当前CD:%s  起始时间戳:%s  CDMgr:%s\n",
					   {begin + cycle - ctrl<TimeCtrl>().getServerTime(), ZadaDConvertFormatTime(begin),
						gCdMgr->getCdTime(trialCd + trialID)});
	}
	return text;
}

std::string login(int64_t)
{
	// Each pointer is tested before use, so the text can also be asked for without a server or a
	// login; what is missing reads as false or leaves its line out.
	std::string text = "是否认证:" + yesNo(gGameServer && gGameServer->isServerLogined) +
					   "\n数据同步:" + yesNo(gGameFlowContext && gGameFlowContext->bEnterGame) + "\n";
	if (gGameFlowContext && gGameFlowContext->gameLogin)
		text += line("loginInfo", masked(gGameFlowContext->gameLogin->getLoginInfo()));
	return text;
}

// What the client makes of its own data by the rules. The other kinds are counted by the server alone.
std::map<int, int64_t> ownPowers()
{
	int64_t all = 0, heroes = 0, guards = 0;
	for (const HeroPtr &hero : ctrl<heroCtrl>().getHeroArray()) {
		// A copy, so that taking his post away doesn't touch the controller's hero. If he counts
		// 1200 with it and 1000 without, HERO gets 1000 and COUNCIL the other 200.
		Hero alone = *hero;
		alone.positionLv = 0; // what he owes to his post is the council's
		all += heroCtrl::getHeroPower(*hero);
		heroes += heroCtrl::getHeroPower(alone);
	}
	for (const GuardTroopPtr &troop : ctrl<GuardCtrl>().getTroopsList())
		guards += GuardRead::getGuardLevelUpSingleCfg(troop->troopsID, troop->level)["power"].toWhole();
	return {{KingdomPowerEnum::HERO, heroes}, {KingdomPowerEnum::COUNCIL, all - heroes}, {KingdomPowerEnum::GUARD, guards}};
}

std::string power(int64_t)
{
	constexpr std::pair<int, const char *> names[] = {
		{KingdomPowerEnum::REPORT, "政务"},      {KingdomPowerEnum::VISIT, "寻访"},
		{KingdomPowerEnum::COMPETITION, "突袭"}, {KingdomPowerEnum::OUTPOST, "哨塔"},
		{KingdomPowerEnum::COUNCIL, "枢密院"},   {KingdomPowerEnum::SYNTHESIS, "配方研究"},
		{KingdomPowerEnum::PRISON, "监狱"},      {KingdomPowerEnum::HAREM, "伴侣"},
		{KingdomPowerEnum::CHILD, "子嗣"},       {KingdomPowerEnum::GUARD, "部队"},
		{KingdomPowerEnum::HERO, "英雄"},        {KingdomPowerEnum::HERO_RELATION, "英雄组合"}};
	auto &powers = ctrl<KingdomPowerCtrl>();
	auto compared = [](int64_t other, int64_t told) { return (other == told ? green : red)(std::to_string(other)); };
	std::map<int, int64_t> own = ownPowers();
	int64_t total = powers.getTotalPower(), sum = 0;
	struct Kind {
		int64_t told, own;
		int type;
		const char *name;
	};
	std::vector<Kind> kinds;
	for (auto [type, name] : names) {
		int64_t told = powers.getPower(type);
		// A kind that the client doesn't count itself takes the server's number, so it adds no
		// difference to the sum, and its row gets a dash. If HERO alone is off, 520 against 500,
		// the sum is 20 above that of the server's parts.
		kinds.push_back({told, own.contains(type) ? own[type] : told, type, name});
		sum += kinds.back().own;
	}
	// Largest first by the server's number, then by the client's; equal pairs keep the order of
	// names.
	std::ranges::stable_sort(kinds, std::greater(), [](auto &kind) { return std::pair(kind.told, kind.own); });
	std::string text = "总国力(S当前/S最高/C当前)：" + green(std::to_string(total)) + " / " +
					   compared(powers.getHighestPower(), total) + " / " + compared(sum, total) + "\n";
	for (const Kind &kind : kinds)
		text += std::to_string(kind.type) + " " + kind.name + "(S/C)：" + green(std::to_string(kind.told)) + " / " +
				(own.contains(kind.type) ? compared(kind.own, kind.told) : "-") + "\n";
	return text;
}

std::string synthesis(int64_t)
{
	auto &collect = ctrl<CollectCtrl>();
	std::string text;
	// The controller's type comes first, then the id under which the player's stock of the same
	// thing is kept: 2 belongs to FOOD, 3 to FEAT.
	for (auto [type, id, name] :
		 {std::tuple(2, int64_t(ResourceIDEnum::FOOD), "面包"), {3, int64_t(ResourceIDEnum::FEAT), "兵力"}})
		text += format("预增%s数量: %s   实际%s数量: %s\n",
					   {name, collect.getForeseen(type), name, ctrl<PlayerResourceCtr>().getResource(id)});
	return text;
}

std::string sevenDay(int64_t)
{
	auto &days = ctrl<SevenDayCtrl>();
	const SevenDayCtrl::Data &data = days.getData();
	std::string text = format("登录天数: %s   登录时间戳: %s\n", {data.loginDays, ZadaDConvertFormatTime(data.updateTimestamp)}),
				taken, states;
	for (int64_t day : data.rewardData)
		taken += std::to_string(day) + ",";
	// Taken from the controller's list of days rather than from rewardData, so that a disagreement
	// between the two shows.
	for (const SevenDayCtrl::Day &day : days.getAllList())
		states += format("第 %s 天:%s ;", {day.cfg["loginTime"], yesNo(day.isGet)});
	return text + "已领取奖励数据: " + (taken.empty() ? "无" : taken) + " \n领取状态: " + states +
		   " \n服务端数据: " + Json::encode(toRecord(data)) + "\n";
}

std::string subscribe(int64_t)
{
	auto &subscription = ctrl<SubscribeCtrl>();
	auto end = int64_t(subscription.getEndTime());
	// The sign of end decides: below 0 the subscription has no end, 0 means that there is none,
	// and above 0 it is a timestamp.
	return "结束时间戳: " +
		   (end < 0 ? "永久"
			: end   ? ZadaDConvertFormatTime(end)
					: "无") +
		   "\n上次领奖时间戳: " +
		   (subscription.getDailyRewardTime() ? ZadaDConvertFormatTime(subscription.getDailyRewardTime()) : "无") +
		   "\n今日可领奖: " + yesNo(subscription.canGet()) +
		   "\n现在时间戳: " + ZadaDConvertFormatTime(ctrl<TimeCtrl>().getServerTime()) + "\n";
}

std::string sysVer(int64_t)
{
	const std::string &platform = device().platform;
	return (platform == "android" ? "Android " : platform == "ios" ? "IOS " : "") + gSDKMgr->getSystemVersion();
}

std::string videoNum(int64_t)
{
	int count = 0;
	std::string names;
	for (auto &[name, times] : videoMgr->getVideoNum()) {
		// A name can stand for several videos at once, so the total adds up the times and isn't
		// the number of rows.
		count += times;
		names += "\n" + name + " " + std::to_string(times);
	}
	return "当前播放中视频数量：" + std::to_string(count) + names;
}

std::string nameOf(int systemID)
{
	Value name = mainUIRead::getBtnName(systemID);
	return name.isTable() ? i18nt_parse(name).toText() : "nil";
}

std::string buttonLines(int id)
{
	Value row = mainUIRead::getCfg(id);
	if (!row)
		return "没有配置\n";
	std::string text = line("name", nameOf(id));
	// The raw name is left out because the first line already has it translated.
	for (auto [name, value] : row.entries())
		if (name != "name")
			text += line(name.toText(), value);
	return text;
}

std::string mainBtn(int64_t id)
{
	std::string text;
	// With 0 the parts about a single button are left out and only the lists for the three groups
	// remain.
	if (id) {
		text = gold("===============配置表===============") + "\n" + buttonLines(int(id));
		if (Value show = gConfig->getServerConfig("unlock_config", id, true))
			text += line("unlock", show);
		text += gold("===============按钮数据================") + "\n";
		text += line("isShow", ctrl<SystemUnlockCtrl>().isShow(int(id))) + line("isBuilt", SystemUnlockCtrl::isBuilt(int(id))) +
				line("hasScreen", ctrl<SystemJumpCtrl>().hasScreen(int(id)));
	}
	text += gold("===============限制数据=================") + "\n" + gold("--当前占坑数据信息") + "\n";
	// Buttons that aren't shown are gathered here while the others go straight into text, so one
	// walk through the groups fills both lists.
	std::string held;
	for (int group = 1; group <= 3; group++)
		for (const Value &row : mainUIRead::getGroup(group)) {
			int systemID = row["systemID"].toInt();
			bool isShown = SystemUnlockCtrl::isBuilt(systemID) && ctrl<SystemUnlockCtrl>().isShow(systemID);
			(isShown ? text : held) += green("group") + ": " + std::to_string(group) + ", " + green("ID") + ": " +
									   std::to_string(systemID) + ", " + green("name") + ": " + nameOf(systemID) + "\n";
		}
	return text + gold("--被限制展示的按钮") + "\n" + held;
}

std::string mainBtnAll(int64_t)
{
	std::string text;
	auto menu = gUIMgr->getByName("MainMenuView");
	for (int group = 1; group <= 3; group++)
		for (const Value &row : mainUIRead::getGroup(group)) {
			// Only buttons that exist on the open menu count: system 12 is looked for as
			// btnSystem12. With the menu closed none is found and the result is nil.
			Ref<Node> button = menu ? menu->node.find("btnSystem" + row["systemID"].toText()) : nullptr;
			if (button)
				text += green(nameOf(row["systemID"].toInt())) + "\n" + Json::encode(row) + "\n";
		}
	return text.empty() ? "nil" : text;
}

std::string popUp(int64_t key)
{
	std::string text;
	// idOf() may find nothing for the key, so it is tested before it is dereferenced; line() then
	// writes nil.
	if (key)
		text = gold("===============弹窗数据================") + "\n" +
			   line("id", gUiDeque->idOf(int(key)) ? Value(*gUiDeque->idOf(int(key))) : Value());
	text += gold("===============弹窗限制================") + "\n" + line("创角天数", ctrl<PlayerBaseCtr>().getCreateDay()) +
			line("isOpen", gUiDeque->isOpen()) + line("lastOpened", gUiDeque->lastOpened());
	for (int band : {uiDequeType::POP_0, uiDequeType::POP_1, uiDequeType::POP_2})
		text += line("group " + std::to_string(band), gUiDeque->hasBand(band) ? "等待中" : "空");
	return text;
}

// What turns by at the city's side: events that are on, and how long each stays.
std::string mainPage(int64_t)
{
	std::string text = green("展示的轮播页") + ":\n";
	for (auto &[id, event] : ctrl<ActivityCenterCtrl>().getActivityList())
		text += std::to_string(id) + "  " + nameOf(id) + "  " + ZadaDConvertFormatTime(event.endTimestamp) + "\n";
	return text;
}

// --- the screen

const DataDump dumps[] = {{"监狱倒计时", "prisonTime", prisonTime},
						  {"登录状态", "login", login},
						  {"王国战力", "power", power},
						  {"训练营&制造", "synthesis", synthesis},
						  {"七日", "sevenDay", sevenDay},
						  {"订阅", "subscribe", subscribe},
						  {"系统版本", "sysVer", sysVer},
						  {"视频数量", "videoNum", videoNum},
						  {"按钮信息", "mainBtn", mainBtn},
						  {"按钮缓存数据", "mainBtnAll", mainBtnAll},
						  {"登录弹窗", "popUp", popUp},
						  {"主城轮播页", "mainPage", mainPage}};

class testDataLog : public TextPanel {
public:
	explicit testDataLog(Node &layout) : TextPanel(layout)
	{
		setHaveTextField(true);
		// The dumps are shown as html, so the label is switched over once, before any text goes
		// in.
		ZadaDChangeTextToHtml(labContent);
		for (const DataDump &dump : dumps) {
			// The key doubles as the name of the button in the layout, so a new row in dumps needs
			// a button of that name there.
			auto button = child<Button>(dump.key);
			button->setTitleText(dump.title);
			// The callback keeps a reference to the row, which holds because dumps lives as long
			// as the program.
			button->setClickCallback([this, &dump] {
				bool isAway = std::string_view(dump.key) == "mainPage" && !gUIMgr->getByName("MainMenuView");
				if (isAway)
					return ZadaDShowMsgTip("不在主页面");
				showText(i18n_rich_html(dump.text(Value(child<EditBox>("editBox")->getString()).toWhole())));
			});
		}
		showText("输出位置");
		showTime();
		// Twice a second, so that the label lags behind the server's seconds by about half a
		// second at most.
		node.schedule([this](double) { showTime(); }, 0.5);
	}

private:
	void showTime() { child<Label>("labTime")->setString("当前时间戳: " + std::to_string(ctrl<TimeCtrl>().getServerTime())); }
};
const Screen<testDataLog> testDataLogScreen{"testDataLog"};

} // namespace

std::span<const DataDump> dataDumps()
{
	return dumps;
}

// Builds a copy of the same shape and leaves the record untouched. A name is tested by its parts
// in small letters: accessToken holds token, so its value becomes ***, and so does that of monkey,
// which holds key.
Value masked(const Value &record)
{
	constexpr const char *secrets[] = {"token", "password", "secret", "session", "auth", "device", "openid", "key", "sign"};
	Value copy = record.isList() ? Value::list() : Value::table();
	for (auto [name, value] : record.entries()) {
		std::string lower = name.toText();
		// std::tolower needs a value that fits unsigned char, while a byte of a UTF-8 name can be
		// negative as a char.
		std::ranges::transform(lower, lower.begin(), [](unsigned char c) { return char(std::tolower(c)); });
		bool isSecret = std::ranges::any_of(secrets, [&](const char *secret) { return lower.find(secret) != lower.npos; });
		// The name is tested before the kind of value, so a whole table under such a name becomes
		// a single ***. A value that tests as false stays as it is, which shows that nothing was
		// there; other tables and lists are masked inside.
		copy.set(name, isSecret && value ? Value("***") : value.isTable() || value.isList() ? masked(value) : value);
	}
	return copy;
}

} // namespace game::developer
