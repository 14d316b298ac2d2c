/*
 * Gives a flat set of free functions over the managers and controllers that do the work: most
 * calls go straight on to one of them, and the managers that may not exist yet are tested first,
 * so that an early call does nothing. The rest prepare something on the way, such as the tag of a
 * request's veil, a file's path and ending, a trimmed and decoded web answer or the argument order
 * of a native call. No state is kept here between calls. What is shown or registered under a tag,
 * a child name or an id has to be closed or found again under the same one.
 */
#include "app/common/helpers/olderServices.h"

#include "app/common/gameMessageManager.h"
#include "app/common/gameTimerManager.h"
#include "app/common/helpers/settings.h"
#include "app/common/helpers/shaking.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/util/display.h"
#include "app/constdef/LoadingDef.h"
#include "app/game/commonView/boxes/ResourceTips.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/gameFlow/GameGuide.h"
#include "app/game/gameFlow/MainScene.h"
#include "app/game/gameFlow/QXLoginView.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/DiamondCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/AvatarCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerDressCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerResourceCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/MailCtrl.h"
#include "app/game/gameFlow/gameFlow.h"
#include "app/game/gameFlow/mgr/LoadingMgr.h"
#include "app/game/gameFlow/sdk/SDKMgr.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "app/game/gameFlow/sdk/userSDKManager.h"
#include "app/game/gameFlow/update/BgAssets.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Json.h"
#include "engine/media/DeviceFacts.h"
#include "engine/net/Http.h"
#include "engine/node/Director.h"
#include "server/ResourceEnum.h"

namespace game {

// --- the veil

void ZadaDShowLoading(const LoadingParam &param)
{
	if (gLoadingMgr)
		gLoadingMgr->showLoading(param);
}

void ZadaDCloseLoading(const std::string &tag)
{
	if (gLoadingMgr)
		gLoadingMgr->closeLoading(tag);
}

bool ZadaDIsLoading()
{
	return gLoadingMgr && gLoadingMgr->isShow();
}

Ref<Node> ZadaDGetLoading(const Ref<Node> &parent)
{
	return (parent ? *parent : director().scene()).find("CommonLoading");
}

static std::string tagOf(int64_t session)
{
	// Both the showing and the closing build their tag here, so that they name the same veil:
	// session 42 gives the request prefix followed by 42.
	return LoadingDef::Tag::Request + std::to_string(session);
}

static bool isUnseen(const std::string &requestName)
{
	// Without a manager no request counts as unseen; the show and close functions then do nothing
	// further on, by their own test.
	return gLoadingMgr && gLoadingMgr->isInWhiteList(requestName);
}

void ZadaDShowRequestLoading(int64_t session, const std::string &requestName)
{
	constexpr double quick = 0.5;                                                   // an answer that comes sooner has no spinner
	// The context is tested before its flag, as a request may be sent when there is none yet.
	if (!isUnseen(requestName) && gGameFlowContext && gGameFlowContext->bEnterGame) // until then the login screen tells all
		ZadaDShowLoading({.tag = tagOf(session), .innerDelay = quick, .exInfo = requestName});
}

void ZadaDCloseRequestLoading(int64_t session, const std::string &requestName)
{
	// Whether the player is in the game isn't asked again, so a veil can be closed whatever became
	// of that flag since. The manager may therefore be given a tag that was never shown.
	if (!isUnseen(requestName))
		ZadaDCloseLoading(tagOf(session));
}

// --- the main scene

ViewRef<basePanel> ZadaDCurrentSceneShowView(std::string_view className)
{
	auto view = gUIMgr->getSceneView();
	return view && (className.empty() || view->className() == className) ? view : UIMgr::ViewPtr();
}

ViewRef<basePanel> ZadaDCreatePanel(const std::string &moduleName, const ScreenArgs &args)
{
	// The name is looked up first, so that create() is only called for a screen that is
	// registered.
	if (Screens::find(moduleName))
		return gUIMgr->create(moduleName, args);
	log("pex 文件不存在:" + moduleName);
	return {};
}

ViewRef<basePanel> ZadaDCurrentMainUI()
{
	// The buttons are looked for only while the running scene is a MainScene; in another one the
	// answer is empty, and callers have to test it.
	return director().scene().has<MainScene>() ? gUIMgr->getByName("MainMenuView") : UIMgr::ViewPtr();
}

void ZadaDHideCurrentSceneViewAndMainUI()
{
	// Both views are looked up before the first is hidden, and either may be missing.
	for (const auto &view : {ZadaDCurrentSceneShowView(), ZadaDCurrentMainUI()})
		if (view)
			view->node.setVisible(false);
}

void ZadaDMainSceneShowView()
{
	// Not the plain reverse of the hiding: the scene brings back its view by its own showView(),
	// and only the buttons have their visibility set here.
	if (auto scene = director().scene().has<MainScene>())
		scene->showView();
	if (auto buttons = ZadaDCurrentMainUI())
		buttons->node.setVisible(true);
}

void ZadaDAddLoginViewProgress(int rangeId, double share)
{
	if (auto view = gUIMgr->get<QXLoginView>())
		view->loadWhenTheRightRange(rangeId, share);
}

void ZadaDShowNoticeApplyView()
{
	Value saved = ZadaDConfigGet("Game:IOSNoticePush:saveTime-integer");
	// Only a stored zero leads to the question. With nothing stored it isn't asked, and a value
	// that can't be read as a number falls back to 1, which doesn't ask either.
	if (!saved.isNothing() && saved.toReal(1) == 0 && userSDKManager)
		userSDKManager->setSDKNoticeEnable();
}

bool ZadaDIsGameGuide()
{
	return gGameGuide && gGameGuide->hasGuide();
}
bool ZadaDIsGameMainGuide()
{
	return gGameGuide && gGameGuide->hasMainStep();
}
bool ZadaDIsGameTriggerGuide()
{
	return gGameGuide && gGameGuide->hasTriggerGuide();
}
bool ZadaDIsGameMildGuide()
{
	return gGameGuide && gGameGuide->hasMildGuide();
}

// --- things

EnoughRes ZadaDEnoughRes(int64_t resId, int64_t need)
{
	int64_t owned = ctrl<PlayerResourceCtr>().getResource(resId);
	// Owning exactly the need is enough: 100 of 100 passes, 99 doesn't. The owned number goes back
	// too, so that a caller needn't fetch it again to show it.
	return {need <= owned, owned};
}

std::map<int64_t, int64_t> ZadaDIntArr2Table(const Value &list)
{
	std::map<int64_t, int64_t> pairs;
	// Places in a Value list count from 1. A last key without a number is dropped: 7, 3, 9 gives
	// only 7 with 3. When a key comes twice, its later number stays.
	for (int64_t i = 1; i < int64_t(list.size()); i += 2)
		pairs[list.at(i).toWhole()] = list.at(i + 1).toWhole();
	return pairs;
}

Grouped GroupingItems(const Value &rewards)
{
	Grouped groups;
	// Each thing is moved out of the fresh list into one of the two groups, and within a group the
	// order stays as it was.
	for (ItemInfo &thing : gameUtil::IntegrationItems(rewards, false))
		(thing.type == ResourceTypeEnum::ITEM ? groups.items : groups.resources).push_back(std::move(thing));
	return groups;
}

ViewRef<CommonItemBase> ZadaDBindCommonItem(Node &node, const ItemInfo &info, const Ref<ScrollView> &scroll)
{
	constexpr const char *name = "CommonItemBase";
	// The child's name is what makes a second call find the first cell. Under another name each
	// call would put one more cell on top.
	Ref<Node> there = node.childByName(name);
	ViewRef<CommonItemBase> cell = there ? ViewRef<CommonItemBase>(there->as<CommonItemBase>()) : CommonItemBase::create();
	if (!there) {
		// Only a new cell is placed: in a node of 100 by 80 it stands at 50, 40. If the node
		// changes its size later, a further call refreshes the data but doesn't centre the cell
		// again.
		cell->node.setPosition(node.getContentSize().width / 2, node.getContentSize().height / 2);
		node.addChild(Ref<Node>(&cell->node), 0, name);
	}
	cell->refreshData({.tItemInfo = info, .nodeScroll = scroll});
	return cell;
}

void ZadaDShowResTabTipView(const ItemInfo &thing, Node &anchor)
{
	resourceMsgUtil::showResTabView(thing, anchor, resourceMsgUtil::ViewType::SIMPLE);
}
void ZadaDShowResTabView(const ItemInfo &thing, Node &anchor)
{
	resourceMsgUtil::showResTabView(thing, anchor);
}

void resItemFactory::onBtnItem(const Ref<Button> &button, const ItemInfo &thing, bool disableCountdown,
							   const Ref<Node> &scaleActionNode, double scaleValue)
{
	if (scaleActionNode)
		button->setActionTarget(scaleActionNode);
	button->enableClickAction(true, scaleValue);
	button->setMovableClickDisabled(true);
	// The callback lives in the button itself, so it holds a plain pointer; a counted reference
	// there would keep the button alive for good. The thing is copied, as the caller's own may be
	// gone by the time of the tap.
	button->setClickCallback([button = button.get(), thing, disableCountdown] {
		if (thing.type == ResourceTypeEnum::ITEM)
			return resourceMsgUtil::showItemTips(thing, *button);
		auto request = ResourceTips::Request::of(thing);
		// The flag can only be taken away here: a thing that isn't stamina doesn't become it when
		// the countdown is allowed.
		request.isStamina &= !disableCountdown;
		if (auto tips = gUIMgr->showBox<ResourceTips>())
			tips->show(request, *button);
	});
}

// --- sounds and files

TouchHandler ZadaDClickWithSound(std::function<void(Widget &sender)> method)
{
	return [method = std::move(method)](Widget &sender, TouchPhase phase) {
		// The other phases of a touch are passed over, so the method runs once for each touch that
		// ends.
		if (phase == TouchPhase::ended)
			method(sender);
	};
}

void playClick()
{
	soundAux->playClick();
}

void ZadaDResetBackGroundMusic()
{
	// The message carries the name of the view that is shown; without one nothing is sent.
	if (auto view = gUIMgr->getSceneView())
		send("MESSAGE_MAIN_UPDATE_BGM", {{"sViewName", view->_name}});
}

std::string getImageFileNameByPlatform(const std::string &name, const std::string &format)
{
	// The format comes without its dot and wins on each platform: "city" with "jpg" is "city.jpg"
	// everywhere. Without a format "city" becomes "city.pkm" on Android, "city.pvr.ccz" on iOS and
	// "city.png" elsewhere.
	return name + (!format.empty() ? "." + format : isandroid() ? ".pkm" : isios() ? ".pvr.ccz" : ".png");
}

std::string getAudioFileNameByPlatform(const std::string &name, const std::string &category)
{
	// The name "click" of the category "Sound" gives "music/Sound/click.ogg" on Android and
	// "music/Sound/click.m4a" elsewhere. This relative path is also the one below the storage
	// folder, so both have to keep the same layout.
	std::string file = name + (isandroid() ? ".ogg" : ".m4a"), path = "music/" + category + "/" + file;
	if (ZadaDIsFileExistByFileName(path, false).second)
		return files().writablePath() + BgAssetsManager::storage + path;
	// Only "BGM" is turned into a full path. Other categories, and music that isn't found, go back
	// as the relative path, so the result isn't empty even when there is no such file.
	std::string packaged = category == "BGM" ? files().fullPath(path) : "";
	return packaged.empty() ? path : packaged;
}

// --- popups

int ZadaDAddFunQueue(const Owner &owner, double priority, uiDeque::Opener fn)
{
	return gUiDeque->addDeque(owner, priority, std::move(fn));
}
bool ZadaDCheckFunQueue(int entryId)
{
	return gUiDeque->checkDeque(entryId);
}
void ZadaDDelFunQueue(int entryId)
{
	gUiDeque->closeDeque(entryId);
}
int ZadaDAddPopupWindow(const Owner &owner, uiDeque::Opener opener, std::optional<int> key)
{
	return gUiDeque->addPopup(owner, std::move(opener), key);
}
std::optional<int> ZadaDCheckOwnTypeWindow(int key)
{
	return gUiDeque->idOf(key);
}
bool ZadaDCheckTypeWindow(int band)
{
	return gUiDeque->hasBand(band);
}
int ZadaDGetMaxLastKey()
{
	return gUiDeque->lastKey();
}
bool ZadaDCheckPopupWindow(int queueID)
{
	// Asks the same as ZadaDCheckFunQueue(), and deleting is shared in the same way: queue entries
	// and popups are both known to the one deque by their ids.
	return gUiDeque->checkDeque(queueID);
}
bool ZadaDCheckIsWindowOpen()
{
	return gUiDeque->isOpen();
}
int ZadaDGetCurOpenBoxID()
{
	return gUiDeque->lastOpened();
}
void ZadaDDeletePopupWindow(int queueID)
{
	gUiDeque->closeDeque(queueID);
}
void ZadaDCleanPopupWindowManager()
{
	gUiDeque->clean();
}

// --- letters

void ZadaDRequestMailReport(const std::string &mailId, bool needView)
{
	// Just one of the two ways is taken, as the box does the reading itself and a request from
	// here would be a second one.
	if (needView)
		gUIMgr->showBox("MailReadView", Value::table({{"id", mailId}})); // which reads it
	else
		ctrl<MailCtrl>().reqRead(mailId);
}

// --- the web

void ZadaDHttpRequest(const Owner &owner, WebRequest request)
{
	http().send(
		owner, {.url = request.url, .method = request.method, .body = request.body, .fields = request.fields},
		[onSuccess = request.onSuccess, onError = request.onError, keepText = request.keepText](const HttpAnswer &answer) {
			constexpr int firstGood = 200, lastGood = 207;
			// Good answers run from 200 to 207, both included; a completed 304 or 404 goes to
			// onError with its number. When the request didn't complete, onError gets the event's
			// word instead, as there is no status to tell.
			bool isAnswer = answer.event == "completed", isGood = answer.status >= firstGood && answer.status <= lastGood;
			if (!isAnswer || !isGood) {
				log("request:code " + std::to_string(answer.status));
				if (onError)
					onError(isAnswer ? Value(answer.status) : Value(answer.event));
				return;
			}
			constexpr const char *blanks = " \t\r\n";
			// For text of blanks alone the first search finds nothing, and the smaller of both
			// numbers is the text's length. The count below then wraps round to a huge one, but
			// substr() from the very end still gives an empty text. Otherwise " {} " becomes "{}".
			size_t from = std::min(answer.text.find_first_not_of(blanks), answer.text.size());
			std::string text = answer.text.substr(from, answer.text.find_last_not_of(blanks) + 1 - from);
			if (onSuccess)
				onSuccess(keepText ? Value(text) : Json::decode(text).value);
		});
}

std::string ZadaDUrlEncode(std::string_view text)
{
	std::string encoded;
	for (char c : text) {
		// Character tests need an unsigned value, as a negative one is undefined for isalnum().
		// The limit of 128 keeps a locale from taking bytes of other alphabets for letters, so
		// UTF-8 is escaped byte by byte: "a b/ü" becomes "a+b%2F%C3%BC". An underscore is escaped
		// too.
		auto byte = static_cast<unsigned char>(c);
		if (byte < 128 && (std::isalnum(byte) || c == '.' || c == '-'))
			encoded += c;
		else
			encoded += c == ' ' ? "+" : format("%%%02X", {int(byte)});
	}
	return encoded;
}

double ZadaDGetSocketTime()
{
	return util::gettime();
}
std::string ZadaDGetShareURL()
{
	return gSDKMgr->getShareURL();
}
std::string ZadaDGetDownLoadURL()
{
	return gSDKMgr->getDownloadURL();
}
std::string ZadaDGetWebMaintainURL(int kingdomId, const std::string &lang)
{
	return gSDKMgr->getWebMaintainURL(kingdomId, lang);
}
void ZadaDGoToAppStore()
{
	gSDKMgr->goToAppStore();
}
void ZadaDPostGiftUIOpen(int64_t giftId)
{
	ctrl<DiamondCtrl>().postGiftUIOpen(giftId);
}

// --- the platform

DeviceFacts::Native callStaticMethod(const Value &args, const StaticMethod &params)
{
	const std::string &platform = device().platform;
	bool isAndroid = platform == "android";
	if (!isAndroid && platform != "ios")
		return {};
	auto either = [](const std::string &own, const std::string &common) { return own.empty() ? common : own; };
	Value given = args;
	// iOS gets the arguments as they are. For Android a single entry is passed whatever its name,
	// so argsOrder may stay empty; with several, only the names in argsOrder are passed, in that
	// order. With the order a, b the table b=2, a=1 becomes the list 1, 2.
	if (isAndroid && args.isTable()) {
		given = Value::list();
		if (args.size() == 1)
			given.push((*args.entries().begin()).value);
		else
			for (const std::string &key : params.argsOrder)
				given.push(args[key]);
	}
	return device().callNative(either(isAndroid ? params.className_android : params.className_ios, params.className),
							   either(isAndroid ? params.methodName_android : params.methodName_ios, params.methodName), given);
}

// --- heads

void ZadaDGetHeadFromManager(const Ref<Sprite> &head, int64_t headID, const std::string &avatar, bool isBig)
{
	// The dress's own icon comes first, so that the head shows something whatever becomes of the
	// avatar; set afterwards, it could replace the avatar's picture.
	head->setSpriteFrame(PlayerDressCtr::getHeadIconFromDress(headID, 0, 0), false);
	ctrl<AvatarCtrl>().showAvatar(head, avatar, isBig);
}
bool ZadaDHasHeadFromManager(const std::string &avatar, bool isBig)
{
	return ctrl<AvatarCtrl>().hasAvatar(avatar, isBig);
}
void ZadaDUpdateHeadFromManager(const Ref<Sprite> &head, const std::string &imageName, bool isDownloaded, bool isBig)
{
	if (!isDownloaded)
		return head->setSpriteFrame(imageName, false);
	auto &avatars = ctrl<AvatarCtrl>();
	if (!avatars.hasAvatar(imageName, isBig)) // it is known by its path
		avatars.ZadaDSetHeadToManager(imageName, imageName, isBig);
	// Asked again, since registering the file may have failed; the sprite then keeps what it
	// showed before.
	if (avatars.hasAvatar(imageName, isBig))
		avatars.showAvatar(head, imageName, isBig);
}
void ZadaDCleanHeadManager()
{
	// Asks first whether there is such a controller, as without one there are no heads to clean.
	if (hasCtrl<AvatarCtrl>())
		ctrl<AvatarCtrl>().resetData(true);
}

void ZadaDReloginReleaseManagerData()
{
	ZadaDManagerRemoveAllTimer();
	ZadaDCleanHeadManager();
}

void ZadaDReleaseManagerData()
{
	// Repeats the steps of a new login instead of calling that function, so a further manager to
	// be emptied has to be added in both.
	ZadaDManagerRemoveAllTimer();
	ZadaDRemoveAllMessage();
	ZadaDCleanHeadManager();
	ZadaDShackOFF();
}

} // namespace game
