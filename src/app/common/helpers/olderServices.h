#pragma once

#include "app/common/ItemInfo.h"
#include "app/common/ui/uiDeque.h"
#include "app/game/commonView/boxes/CommonLoading.h"
#include "app/game/commonView/items/CommonItemBase.h"
#include "engine/draw/Sprite.h"
#include "engine/media/DeviceFacts.h"
#include "engine/widget/Widget.h"

#include <map>

// Kept whole: an agreed set of names, whoever calls them here. Each service has a manager or controller that does it, which new
// code takes.
namespace game {

// --- the veil over all that waits (gLoadingMgr)
void ZadaDShowLoading(const LoadingParam &param = {});
void ZadaDCloseLoading(const std::string &tag = LoadingParam().tag);
bool ZadaDIsLoading();
Ref<Node> ZadaDGetLoading(const Ref<Node> &parent = nullptr); // what is seen of it, in the scene unless told otherwise
// Of one request, by its number. Those that go on unseen have none, and nobody has before he is in the game.
void ZadaDShowRequestLoading(int64_t session, const std::string &requestName);
void ZadaDCloseRequestLoading(int64_t session, const std::string &requestName);

// --- the main scene and its guides (gUIMgr, gGameGuide)
ViewRef<basePanel> ZadaDCurrentSceneShowView(std::string_view className = {}); // only when it is of that class
// A screen that isn't shown yet, for a place of one's own; nothing, and a line, when there is none of that name.
ViewRef<basePanel> ZadaDCreatePanel(const std::string &moduleName, const ScreenArgs &args = {});
ViewRef<basePanel> ZadaDCurrentMainUI(); // the buttons over the city
void ZadaDHideCurrentSceneViewAndMainUI();
void ZadaDMainSceneShowView();                             // and again
void ZadaDShowNoticeApplyView();                           // the phone may ask whether the game may remind
void ZadaDAddLoginViewProgress(int rangeId, double share); // QXLoginView::loadWhenTheRightRange(), while the login is shown
bool ZadaDIsGameGuide();                                   // a main or a trigger guide
bool ZadaDIsGameMainGuide();
bool ZadaDIsGameTriggerGuide();
bool ZadaDIsGameMildGuide();

// --- things and what they cost
struct EnoughRes {
	bool isEnough = false;
	int64_t owned = 0;
};
EnoughRes ZadaDEnoughRes(int64_t resId, int64_t need);
std::map<int64_t, int64_t> ZadaDIntArr2Table(const Value &list); // key, number, key, number...
struct Grouped {
	std::vector<ItemInfo> resources, items;
};
Grouped GroupingItems(const Value &rewards); // items of the bag apart from all else
// A cell that shows a thing, in the middle of a node; called again, it shows another one. The scroll view's drags are no taps.
ViewRef<CommonItemBase> ZadaDBindCommonItem(Node &node, const ItemInfo &info, const Ref<ScrollView> &scroll = nullptr);
void ZadaDShowResTabTipView(const ItemInfo &thing, Node &anchor); // what it is, beside the tapped node
void ZadaDShowResTabView(const ItemInfo &thing, Node &anchor);    // all of it
namespace resItemFactory {
// A tap on a button tells what the thing is, of stamina also when it is full again, unless that is switched off. Another node
// than the button may give way under the finger.
void onBtnItem(const Ref<Button> &button, const ItemInfo &thing, bool disableCountdown,
			   const Ref<Node> &scaleActionNode = nullptr, double scaleValue = 0.96);
} // namespace resItemFactory

// --- sounds and files (soundAux, Pictures)
using TouchHandler = std::function<void(Widget &sender, TouchPhase phase)>;
TouchHandler ZadaDClickWithSound(std::function<void(Widget &sender)> method); // at the end of a touch; it makes no sound
void playClick();
template <class F> auto ZadaDClickWithSoundEx(F method) // each call clicks first
{
	return [method = std::move(method)](auto &&...arguments) {
		playClick();
		return method(std::forward<decltype(arguments)>(arguments)...);
	};
}
void ZadaDResetBackGroundMusic(); // that of the main screen which is shown
std::string getImageFileNameByPlatform(const std::string &name, const std::string &format = {}); // with its ending
std::string getAudioFileNameByPlatform(const std::string &name, const std::string &category);    // "Sound" or "BGM"

// --- popups that wait for an idle player (gUiDeque)
int ZadaDAddFunQueue(const Owner &owner, double priority, uiDeque::Opener fn);
bool ZadaDCheckFunQueue(int entryId);
void ZadaDDelFunQueue(int entryId);
int ZadaDAddPopupWindow(const Owner &owner, uiDeque::Opener opener, std::optional<int> key = {});
std::optional<int> ZadaDCheckOwnTypeWindow(int key);
bool ZadaDCheckTypeWindow(int band);
int ZadaDGetMaxLastKey(); // a popup without a key comes behind it
bool ZadaDCheckPopupWindow(int queueID);
bool ZadaDCheckIsWindowOpen();
int ZadaDGetCurOpenBoxID();
void ZadaDDeletePopupWindow(int queueID);
void ZadaDCleanPopupWindowManager();

// --- letters (MailCtrl)
void ZadaDRequestMailReport(const std::string &mailId, bool needView); // it counts as read; with needView it opens

// --- the web and the store (http(), gSDKMgr)
struct WebRequest {
	std::string url = {}, method = "GET";
	std::string body = {};                                        // or
	std::vector<std::pair<std::string, std::string>> fields = {}; // of a form
	std::function<void(const Value &answer)> onSuccess = {};      // decoded; nothing when it isn't JSON
	std::function<void(const Value &why)> onError = {};           // the status, or a word
	bool keepText = false;                                        // the answer comes as it is
};
void ZadaDHttpRequest(const Owner &owner, WebRequest request);
std::string ZadaDUrlEncode(std::string_view text); // of forms: a blank is a plus
double ZadaDGetSocketTime();                       // seconds since 1970, with fractions
std::string ZadaDGetShareURL();
std::string ZadaDGetDownLoadURL();
std::string ZadaDGetWebMaintainURL(int kingdomId, const std::string &lang);
void ZadaDGoToAppStore();
void ZadaDPostGiftUIOpen(int64_t giftId);

// --- the platform's own classes (device().callNative())
// A static function of them by the names that it has on each platform: those of one alone come before the common ones. Android
// takes arguments by place, in this order when they have names. A desktop has none, and nothing is called.
struct StaticMethod {
	std::string className = {}, methodName = {};
	std::string className_android = {}, methodName_android = {}, className_ios = {}, methodName_ios = {};
	std::vector<std::string> argsOrder = {};
};
DeviceFacts::Native callStaticMethod(const Value &args, const StaticMethod &params);

// --- heads of lords (AvatarCtrl)
void ZadaDGetHeadFromManager(const Ref<Sprite> &head, int64_t headID, const std::string &avatar, bool isBig = false);
bool ZadaDHasHeadFromManager(const std::string &avatar, bool isBig = false);
// A picture of the game's by its name; of a file that has come, the middle is shown.
void ZadaDUpdateHeadFromManager(const Ref<Sprite> &head, const std::string &imageName, bool isDownloaded, bool isBig = false);
void ZadaDCleanHeadManager();

// What no new login may find: timers, calls that wait, heads. Messages and shakes end with who listens to them.
void ZadaDReloginReleaseManagerData();
// The same for a logout. Then nobody hears a message or a shake any more.
void ZadaDReleaseManagerData();

} // namespace game
