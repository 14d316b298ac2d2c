#include "app/game/chat/ChatView.h"

#include "app/common/localized/i18n.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/gameDefines.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "app/game/gameFlow/sdk/GameSDK.h"
#include "app/game/gameFlow/sdk/SDKMgr.h"
#include "app/game/gameFlow/sdk/latestChat.h"
#include "engine/media/DeviceFacts.h"
#include "engine/node/Director.h"
#include "engine/node/Touch.h"

namespace game {

const Screen<ChatView> chatViewScreen{"ChatView"};

namespace {

constexpr int unreadHint = 12808; // on the city's button

// Somebody has written to the player or to his alliance. What all who speak his language say doesn't call him.
const Hint unread{unreadHint,
				  [](const Value &) {
					  int count = 0;
					  if (gGameSDK)
						  for (const Value &one : gGameSDK->chat.getConversationList().items())
							  if (one["bizType"] != "lang")
								  count += gGameSDK->chat.IMGetUnReadMessageCount(one["targetId"].toText());
					  return count;
				  },
				  {"MESSAGE_SDK_IM_UNREAD_MESSAGE"}};

} // namespace

ChatView::ChatView(Node &layout) : topBottomBarPanel(layout)
{
	setTopBarStyle(3, i18nt(100620));
	setTopBarResType({});
	setBottomBarSelect(gMainMenuBottomTab::NONE);
	setHaveTextField(true);
}

void ChatView::onInit(const Args &param)
{
	userid_ = param["userid"].toText();
	groupid_ = param["groupid"].toText();
	isDisconnected_ = notShowIMOnShow_ = false;
}

void ChatView::onJump(const Value &param)
{
	onInit(param);
	open();
}

void ChatView::open()
{
	auto &chat = gGameSDK->chat;
	if (!chat.isThere())
		return ZadaDShowMsgTip(i18nt("IM 聊天窗口只能在移动平台生效"));
	if (!userid_.empty())
		chat.IMShowSingle(userid_);
	else if (!groupid_.empty())
		chat.IMShowGroup(groupid_);
	else if (device().platform != "ios") // there it comes back by itself
		chat.IMShowChatList();
}

void ChatView::onShow(bool first)
{
	if (first)
		open();
	if (std::exchange(notShowIMOnShow_, false) || isDisconnected_)
		return;
	if (!first && !device().isDesktop() && gSDKMgr->isBaseVersionLessThan("1.11.001")) // which can't hide it, only end it
		reopen();
	gGameSDK->chat.IMSetChatUIStatus("show", first);
}

void ChatView::reopen()
{
	if (auto last = getRealLatestChatTypeInfo())
		gGameSDK->chat.IMStartChatUI(last->type, last->targetId);
	else
		gGameSDK->chat.IMShowChatList();
}

void ChatView::onDisconnect()
{
	gGameSDK->chat.IMSetChatUIStatus("hidden");
	if (const Node *typed = director().touches().keysNode(); typed && !device().isDesktop()) // whose keyboard would stay
		director().touches().dropKeys(*typed);
	isDisconnected_ = true;
}

void ChatView::onRestore()
{
	isDisconnected_ = false;
	if (device().isDesktop() &&
		gGameSDK->chat.isThere()) // it shows again what stood there when the link broke, which may be another conversation by now
		gGameSDK->chat.IMShowChatList();
	else
		open();
	gGameSDK->chat.IMSetChatUIStatus("show");
}

} // namespace game
