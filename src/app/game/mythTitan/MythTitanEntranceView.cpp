/*
 * Shows the titan's card, or a label in its place once the event is over. Opening, the sync
 * message and a reconnection all lead to showCard, which builds the card anew from the
 * controller's activity, so nothing has to be kept in step between calls.
 */
#include "app/common/ui/touchPanel.h"
#include "app/game/commonView/events/EventCards.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/MythTitanCtrl.h"

namespace game {

// The titan's card by itself, as the list of events has it: a tap leads to him.
class MythTitanEntranceView : public touchPanel {
public:
	using touchPanel::touchPanel;
	void onInit(const Args &) { showCard(); }

private:
	void onMessageListener() override
	{
		listen("MESSAGE_ACTIVITY_MYTH_BOSS_SYNC", [this] { showCard(); });
	}
	void onRestore() override { showCard(); }
	void showCard()
	{
		Activity titan = ctrl<MythTitanCtrl>().getTitanActivity();
		Ref<Node> place = child("nodeCard");
		// Cleared before the checks below, so that an ended event leaves no old card behind and a
		// repeated call doesn't stack a second.
		place->removeAllChildren();
		child("labEmpty")->setVisible(titan.isEnd());
		if (titan.isEnd())
			return;
		Ref<Node> card = makeDungeonCard(
			{ActivityDungeonsDef::itemType::Titan,
			 {.chapterID = titan.chapterID, .stageCurrent = titan.stageCurrent, .endTime = titan.getNextTimestamp()}});
		if (!card)
			return;
		card->setAnchorPoint({0.5, 0.5});
		card->setPosition(0, 0);
		place->addChild(card);
	}
};

const Screen<MythTitanEntranceView> mythTitanEntranceViewScreen{"MythTitanEntranceView"};

} // namespace game
