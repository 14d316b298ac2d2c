/*
 * Builds the "sdk" group of panel buttons, which drive the game's SDK object and show what it
 * answers. A button's action is a closure: small makers such as asks and sharesLink bake in the
 * method, platform or flag, and the work waits for the click. The calls go through the shared
 * gGameSDK, apart from a few for the chat bridge, crash reporting and notices. Answers end in the
 * log or in a short tip on the screen, and nothing is handed back to the panel.
 */
#include "app/common/helpers/timers.h"
#include "app/common/ui/msgTip.h"
#include "app/game/developer/panel/cheatButtons.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/gameFlow.h"
#include "app/game/gameFlow/sdk/FirebaseCrashlytics.h"
#include "app/game/gameFlow/sdk/GameSDK.h"
#include "app/game/gameFlow/sdk/MethodName.h"
#include "app/game/gameFlow/sdk/NotifyMgr.h"
#include "app/game/gameFlow/sdk/ZVKPexSDKEnum.h"
#include "app/game/gameFlow/sdk/ZVKPexToSDK.h"
#include "engine/base/Errors.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/draw/RenderTexture.h"
#include "engine/files/FileUtils.h"
#include "engine/node/Director.h"

#include <set>

// The maker's SDK: its pages, what it is told, and what it knows. On a desktop its stand-in answers.
namespace game::developer {

using namespace ZVKPexSDKEnum;

namespace {

// Turns a GameSDK method without arguments or result into a button action. Only the member pointer
// is captured, so the SDK object is looked up at the click and need not exist while the list is
// built.
Press asks(void (GameSDK::*act)())
{
	return does([act] {
		// With no SDK object the click does nothing.
		if (gGameSDK)
			(gGameSDK->*act)();
	});
}

void report()
{
	// Needs gGameSDK to be set, since the reference is taken before the first report. The reports
	// then go out in a row, and no result is looked at.
	GameSDK &sdk = *gGameSDK;
	sdk.reportFinishGuide();
	sdk.reportLevel(1);
	sdk.reportJoinGroup();
	sdk.reportAlliance();
	sdk.reportPvp();
	sdk.reportEnterGameStore();
	sdk.reportEnterGiftBagStore();
	sdk.reportGetGift();
	sdk.reportConsumerGold();
	sdk.reportShare();
	sdk.ZVKReportEvent("测试广告时间上报", "");
	sdk.ZVKReportError("测试广告库上报错误", "这是一条测试消息");
}

// The closure copies the pointer flowName, not its characters, so pass a string literal or another
// text that outlives the button.
Press sharesLink(int platform, const char *flowName)
{
	return does([=] {
		// Filled at the click, so sharedPage is asked for anew on each press.
		Value link = Value::table({{"title", "测试分享title"},
								   {"description", "分享测试内容分享测试内容分享测试内容分享测试内容"},
								   {"urlString", developerValue("sharedPage")},
								   {"thumbImageURLString", "测试分享title"},
								   {"shareBusinessName", "测试业务事件"}});
		gGameSDK->safeCall(GameSDK::tabShare(platform, link, GameSDK::ShareType::Link), flowName);
	});
}

// Shares a picture of the running game: draw the scene into a texture, save that as a file, then
// hand the file's path to the share flow.
Press sharesPicture(int platform, const char *flowName)
{
	return does([=] {
		constexpr const char *name = "screen_shot.jpg";
		Size size = director().screen().realSize;
		// The screen's size is cut to whole pixels, so 1080.5 becomes 1080.
		auto shot = make<RenderTexture>(int(size.width), int(size.height));
		shot->setKeepMatrix(true);
		shot->drawOnce(Ref<Node>(&director().scene()));
		// The share needs the full path while saveToFile below gets the bare name, so both mean
		// one picture only as long as saveToFile writes under writablePath(). Taking both from the
		// one constant keeps the file names equal.
		std::string path = files().writablePath() + name;
		log("=========screen_shot=========");
		log(path);
		// Without a saved file there is nothing to share, so a failed save ends the action here.
		if (!shot->saveToFile(name, false))
			return;
		Value photo = Value::table({{"photoUrlString", path}, {"shareBusinessName", "测试业务事件"}});
		gGameSDK->safeCall(GameSDK::tabShare(platform, photo, GameSDK::ShareType::Photo), flowName);
	});
}

void tellAccount() // whom the SDK knows
{
	// Who plays and what lets him in stays out of the log: of other fields it tells only that they are there.
	auto tell = [](const Value &record, const std::set<std::string> &harmless) {
		// The key is logged in any case, the value only if its key is in the harmless set;
		// otherwise three stars stand in for it.
		for (auto [key, value] : record.entries())
			log("===" + key.toText() + ":" + (harmless.contains(key.toText()) ? value.toText() : "***"));
	};
	log("===deviceID:" + gGameSDK->deviceId);
	std::string platforms;
	// The comma goes before each number but the first, so platforms 2 and 5 give "2,5", and an
	// empty list gives an empty text.
	for (int platform : gGameSDK->getBindPlatform())
		platforms += (platforms.empty() ? "" : ",") + std::to_string(platform);
	log("===platform:" + platforms);
	// The empty set masks the value of every account field. Add a key to a set only if its value
	// may be read by whoever gets the log.
	tell(gGameSDK->accountInfo, {});
	tell(gGameSDK->appInfo, {"name", "version"});
}

using StateTexts = std::map<int, const char *>;
// Logs the text that belongs to a state. A state without an entry in the map logs nothing, so a
// missing line means an unlisted value and not a failed call.
void tellState(const char *prefix, int state, const StateTexts &texts)
{
	if (auto text = texts.find(state); text != texts.end())
		log(std::string(prefix) + text->second);
}

void tellStates()
{
	GameSDK &sdk = *gGameSDK;
	log(std::string("===用户是否绑定:") + (sdk.isAccountBind() ? "true" : "false"));
	// One entry has to spell out std::pair so that the element type can be deduced; the braced
	// entries are then converted to it. Only bound platforms get a line.
	for (auto [platform, name] : {std::pair(accountPlatform::Email, "Email"),
								  {accountPlatform::Facebook, "Facebook"},
								  {accountPlatform::GOOGLE, "GOOGLE"},
								  {accountPlatform::HUAWEI, "HUAWEI"},
								  {accountPlatform::QQ, "QQ"},
								  {accountPlatform::WECHAT, "WECHAT"},
								  {accountPlatform::GameCenter, "GameCenter"},
								  {accountPlatform::Apple, "Apple"}})
		if (sdk.getAccountBindStatus(platform))
			log(std::string("===用户绑定平台: ") + name);
	// The bare number is logged first, so a status that has no text below can still be read.
	log("===当前网络状态:" + std::to_string(sdk.getNetworkStatus()));
	tellState("===当前网络状态: ", sdk.getNetworkStatus(),
			  {{AFNetworkReachabilityStatus::Unknown, "未识别的网络"},
			   {AFNetworkReachabilityStatus::NotReachable, "不可达的网络(未连接)"},
			   {AFNetworkReachabilityStatus::ReachableViaWWAN, "2G,3G,4G...的网络"},
			   {AFNetworkReachabilityStatus::ReachableViaWiFi, "wifi"}});
	log("===SDK版本: " + sdk.getSdkVersion());
	log("===当前设备语言: " + sdk.getDeviceLanguage());
	tellState("===当前推送授权状态: ", sdk.getPushAuthorizationState(),
			  {{ZanvikPushAuthorizationStatus::NotDetermined, "用户没有选择过,还没有弹出授权框"},
			   {ZanvikPushAuthorizationStatus::Denied, "用户拒绝授权"},
			   {ZanvikPushAuthorizationStatus::RestrictedOpenSetting, "用户没有授权,可以打开设置"},
			   {ZanvikPushAuthorizationStatus::RestrictedUnableOpenSetting, "用户没有授权,不能打开设置"}});
	// Album and microphone answer with the same set of states, so they share this map.
	const StateTexts allowed{{ZVKAutoriztionStatus::NotDetermined, "用户没有选择过,还没有弹出授权框"},
							 {ZVKAutoriztionStatus::Restricted, "用户受到限制,如家长控制"},
							 {ZVKAutoriztionStatus::Denied, "用户拒绝授权"},
							 {ZVKAutoriztionStatus::Authorized, "用户已经授权"},
							 {ZVKAutoriztionStatus::Unknow, "未知问题"}};
	tellState("===相册授权状态: ", sdk.getAuthorizationStatusForAlbum(), allowed);
	tellState("===麦克风授权状态: ", sdk.getAuthorizationStatusForAudio(), allowed);
	// The answer is looked up as one whole number, so a value that equals none of these entries
	// leaves no line.
	tellState("===推送通知类型: ", sdk.getUserNotificationType(),
			  {{ZVKUserNotificationType::Badge, "角标"},
			   {ZVKUserNotificationType::Sound, "声音"},
			   {ZVKUserNotificationType::Alert, "弹窗"},
			   {ZVKUserNotificationType::CarPlay, "车载设备通知权限"},
			   {ZVKUserNotificationType::CriticalAlert, "iOS12引入；发送重要通知的权限，忽略静音，并且不会被打断"},
			   {ZVKUserNotificationType::ProvidesAppNotificationSettings, "表示App有自己的推送设置UI"},
			   {ZVKUserNotificationType::Provisional, "发布不会被拒绝的推送. 比如静默推送."}});
}

void showDeviceMemory()
{
	// The tip holds the three memory figures, while free disk space goes only to the log. The
	// casts to double match the %0.1f in the formats.
	const GameSDK &sdk = *gGameSDK;
	ZadaDShowMsgTip(format("Device Memory\nTotal:%0.1f MB\nUsed:%0.1f MB\nAvailable:%0.1f MB",
						   {double(sdk.getTotalMemory()), double(sdk.getUsedMemory()), double(sdk.getAvailableMemory())}));
	log(format("Disk Available:%0.1f MB", {double(sdk.getAvailableDiskSpace())}));
}

void reportCrash()
{
	auto period = g_gameFlow->now() / 1000;
	log("这是一条自定义的日志信息");
	// Sends a report without ending the program: the stack is the one at this call, and the time
	// in the title helps to tell one press from another.
	FirebaseCrashlytics::getInstance().allSet("CheatTest_FirebaseCrashlytics_" + std::to_string(period), stackTrace());
	ZadaDShowMsgTip("FirebaseCrashlytics 上报日志");
}

void tellAdvert()
{
	// Any state other than the three named ones falls through to the last text, that loading has
	// not begun.
	int state = gGameSDK->testPreloadAdState;
	ZadaDShowMsgTip(state == GameSDK::AdState::LOADING  ? "广告正在加载中"
					: state == GameSDK::AdState::LOADED ? "广告正在加载成功"
					: state == GameSDK::AdState::FAILED ? "广告正在加载失败"
														: "还未开始加载广告");
}

// The flag is fixed when the button is made, hence two buttons, one for true and one for false.
Press showsBlocked(bool isShown)
{
	return does([isShown] { gPexToSDK->Pex2SDK(MehodName_IM_setShowBlack, Value::table({{"isShow", isShown}})); });
}

const CheatGroup group{
	CheatGroup::programmers, 10, "sdk", [] {
		return std::vector<CheatButton>{
			{"sdk打开用户中心", asks(&GameSDK::showUserCenter)},
			{"sdk显示绑定页", asks(&GameSDK::showBindAccountView)},
			{"sdk显示切换账号页", asks(&GameSDK::showSwitchAccountView)},
			{"sdk显示开始新游戏页", asks(&GameSDK::showStartNewGameView)},
			{"sdk打开客服中心首页", asks(&GameSDK::showFAQ)},
			{"sdk打开社区界面", asks(&GameSDK::showCommunity)},
			{"sdk展示问卷调查", does([] { gGameSDK->showQuestionNaireView(developerValue("questionnairePage")); })},
			{"sdk展示抽奖页面", does([] {
				 // The user's id comes from the account the SDK holds at the click. The server is
				 // kept as text among the developer values and is turned into a number here.
				 gGameSDK->showLotteryViewWithPlayerId(gGameSDK->accountInfo["userId"].toText(), developerValue("lotteryName"),
													   Value(developerValue("lotteryServer")).toInt(),
													   developerValue("lotteryCode"));
			 })},
			{"sdk打开活动公告", asks(&GameSDK::showEventNoticeView)},
			{"sdk隐私协议", does([] { gGameSDK->safeCall(gGameSDK->tabShowPolicyTerms(), "ShowPolicyTerms"); })},
			{"sdk隐私协议(游戏)", opensBox("PrivacyAgreementView")},
			{"sdk打开应用推送的设置页面", asks(&GameSDK::openPushNotificationsSettings)},
			{"sdk注册消息推送", asks(&GameSDK::registerForPushNotifications)},
			{"sdk_report打点上报", does(report)},
			{"Facebook分享链接", sharesLink(ZanvikSharePlatform::Facebook, "shareFacebookLink")},
			{"Twitter分享链接", sharesLink(ZanvikSharePlatform::Twitter, "shareTwiterLink")},
			{"Facebook分享图片", sharesPicture(ZanvikSharePlatform::Facebook, "shareFacebookPhoto")},
			{"Twitter分享图片", sharesPicture(ZanvikSharePlatform::Twitter, "shareTwitterPhoto")},
			{"获取SDK用户信息", does(tellAccount)},
			{"获取SDK其他信息", does(tellStates)},
			{"IM设置黑名单true", showsBlocked(true)},
			{"IM设置黑名单false", showsBlocked(false)},
			{"SDK打印设备内存信息", does(showDeviceMemory)},
			{"测试IM的SDK", opens("testIMSDKView")},
			{"发送联盟招募", does([] {})},
			{"发送联盟公告", does([] {})},
			{"Toast", does([] { gGameSDK->chat.showToast(R"(<font size="4" color="#FFFFFF">这是一条测试的toast</font>)"); })},
			{"Crashlytics接口测试", does(reportCrash)},
			{"触发本地推送", does([] {
				 // The notice is added only if the NotifyMgr controller exists; otherwise the
				 // click passes without a message.
				 if (hasCtrl<NotifyMgr>())
					 ZadaDAddNotice(30, "1000", "测试本地通知");
			 })},
			{"远程推送", cheats("pushTest")},
			{"广告初始化", asks(&GameSDK::ADInit)},
			{"看个广告", does([] { gGameSDK->showAD(); })},
			{"showAdInspector", asks(&GameSDK::showAdInspector)},
			{"广告预加载状态", does(tellAdvert)}};
	}};

} // namespace

} // namespace game::developer
