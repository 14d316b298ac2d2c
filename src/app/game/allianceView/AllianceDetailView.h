#pragma once

#include "app/common/ui/touchPanel.h"
#include "app/game/gameFlow/ctrl/ctrlModule/alliance/AllianceCtrl.h"

namespace game {

// An alliance as others see it, with its members. Who has none may join or apply here, unless it is only to be looked at.
class AllianceDetailView : public touchPanel {
public:
	struct Args {
		AllianceInfo allianceInfo = {};
		AllianceMembers memberList = {};
		bool hideApplay = false;             // only to be looked at
		int64_t aid = 0;                     // from a card in the chat: the rest is asked for
		bool byIM = false;                   // from such a card
		int64_t warCost = 0;                 // what a war against it costs is said in place of its description
		static Args from(const Value &data); // {aid, byIM, warCost}, or {allianceInfo, memberList, hideApplay}
	};
	explicit AllianceDetailView(Node &layout);
	void onInit(const Args &args);
	int64_t getAllianceInfoAid() const { return shown_.aid ? shown_.aid : shown_.allianceInfo.aid; }
	void updateWar(int64_t cost);

private:
	void onMessageListener() override;
	void onDestroy(bool cleanup, bool byExit) override;
	bool isOverChat() const;
	void showAll();
	void updateAppliState();

	Args shown_;
	bool wasMember_ = false; // when it was opened
};

// Joins or applies, unless something is known to stand in the way.
namespace alliance {
void joinOrTell(const AllianceInfo &info);
}

} // namespace game
