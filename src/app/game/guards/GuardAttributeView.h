#pragma once

#include "app/common/ui/touchPanel.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/GuardCtrl.h"

namespace game {

// A troop, the player's or any other, at some level: what it adds to its hero, and who leads it.
class GuardAttributeDetail : public touchPanel {
public:
	struct Args {
		GuardTroop troop;
		bool isBare = false;       // the screen below stays as it is, neither blurred nor dark
		bool isDetailView = false; // only to look at: without the ways to a higher level
		static Args from(const Value &data)
		{
			return {fromRecord<GuardTroop>(data), data["isBare"].toBool(), data["isDetailView"].toBool()};
		}
	};
	explicit GuardAttributeDetail(Node &layout);
	void onInit(const Args &args);

protected:
	GuardTroop troop_;

private:
	void onExitPanel() override { send("MESSAGE_GUARDATTRIBUTEDETAIL_CLOSE"); }
	void showCaptain();
};

// The same for a troop of the player's, with the ways to a higher level.
class GuardAttributeView : public GuardAttributeDetail {
public:
	explicit GuardAttributeView(Node &layout);
	void onInit(const Args &args);

private:
	void raise(int tag);
};

} // namespace game
