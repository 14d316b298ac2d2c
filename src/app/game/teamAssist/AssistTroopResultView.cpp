/*
 * Shows the team that a chat card carries. onInit turns the card into team_ by way of
 * assist::teamOfCard, and the places for heroes, guards and items are then filled from team_ and
 * no longer from the card. The apply button hands the same team_ to AssistTroopApplicationView.
 */
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/TeamAssistRead.h"
#include "app/common/read/guardRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/touchPanel.h"
#include "app/game/commonView/heads/heroHeadBox.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/GuardCtrl.h"
#include "app/game/gameFlow/sdk/GameSDK.h"
#include "app/game/teamAssist/AssistTroopApplicationView.h"
#include "app/game/teamAssist/assistWidgets.h"
#include "app/game/troopSelect/partySlot.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "server/ServerEnum.h"

namespace game {

// A suggested team, as the card in the chat has it. Whoever sees the card may take the team over.
class AssistTroopResultView : public touchPanel {
public:
	struct Args {
		Value content;
		bool isOpenByIM = false;
		static Args from(const Value &data) { return {data["content"], data["isOpenByIM"].toBool()}; }
	};
	explicit AssistTroopResultView(Node &layout) : touchPanel(layout)
	{
		child<Button>("btnApply")->setLocalTitleText(i18nt("应用编队"));
		// team_ is read at the tap, not here, so the callback can be set before onInit has filled
		// it.
		child<Button>("btnApply")->setClickCallback([this] { gUIMgr->showBox<AssistTroopApplicationView>({.party = team_}); });
	}
	void onInit(const Args &args)
	{
		if (args.isOpenByIM) {
			setBlackBlurBG(false);
			gGameSDK->chat.putAway();
		}
		team_ = assist::teamOfCard(args.content);
		Value kind = TeamAssistRead::getTypeCfg(args.content["teamType"].toInt());
		child("nodeType")->setVisible(bool(kind));
		child<Sprite>("bgType")->setSpriteFrame(kind["recordTitleBg"].toText(), false);
		setLocalString(child<Label>("labType"), i18nt(kind["name"]));
		for (int place = 1; place <= 5; place++)
			showPlace(place);
		for (int place = 1; place <= 4; place++) {
			// An empty place gives itemID 0 and count 0, and its slot is still drawn.
			Value item = assist::itemAt(team_, place);
			auto slot = child("item" + std::to_string(place))->as<partySlot>();
			slot->show({.thing = {{ResourceTypeEnum::ITEM, item["itemID"].toWhole(), item["count"].toWhole()}}, .canAdd = false});
		}
	}

private:
	void showPlace(int place)
	{
		std::string number = std::to_string(place);
		HeroPtr hero = assist::heroAt(team_, place);
		child("hero" + number)->as<heroAvatarItem>()->init(hero); // a tap opens his page
		child("hero" + number)->setVisible(bool(hero));
		// Without a hero the troop counts as 0, even if the card names one for this place; the
		// slot is then closed and has no text. The level is the highest of this kind of guard,
		// whatever the card says.
		int troop = int(hero ? assist::troopAt(team_, place) : 0), level = GuardRead::getGuardMaxLevel(troop);
		auto slot = child("guard" + number)->as<partySlot>();
		slot->show({.thing = {{ResourceTypeEnum::ROYALGUARD, troop, 1}},
					.text = troop ? std::to_string(level) : "",
					.isClosed = !hero,
					.canAdd = false});
		// Both numbers are copied, since they end with this call. The guard is nobody's own, so
		// its kind serves as uniqueID too.
		slot->button->setClickCallback([troop, level] {
			if (troop)
				gUIMgr->showBox("GuardAttributeDetail",
								toRecord(GuardTroop{.uniqueID = troop, .troopsID = troop, .level = level}));
		});
	}
	Value team_;
};

const Screen<AssistTroopResultView> assistTroopResultViewScreen{"AssistTroopResultView"};

} // namespace game
