#include "app/game/teamAssist/assistWidgets.h"

#include "app/game/commonView/heads/heroHeadBox.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/HeroPartyCtrl.h"
#include "app/game/gameFlow/sdk/GameSDK.h"
#include "app/game/gameFlow/sdk/SDKMgr.h"

namespace game::assist {

void showHeads(const View &on, const Value &party)
{
	for (int place = 1; place <= HeroPartyCtrl::places; place++) {
		auto head = on.child("hero" + std::to_string(place))->as<heroHeadBox>();
		head->enabledDetail(false);
		head->init(heroAt(party, place));
	}
}

void putChatAway()
{
	if (gSDKMgr->isBaseVersionLessThan("1.11.001")) // which can't hide it
		gGameSDK->chat.IMDestroyChatUI();
	else
		gGameSDK->chat.IMSetChatUIStatus("hidden");
}

} // namespace game::assist
