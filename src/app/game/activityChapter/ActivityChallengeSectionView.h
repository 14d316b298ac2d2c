#pragma once

#include "app/common/ui/touchPanel.h"
#include "app/game/commonView/items/owned.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityChallengeCtrl.h"

namespace game {

// One of the six things that bring points in the ranked challenge: what was reached, how good that is, and its points. On a
// layout challengeRecord.
class ActivityChallengeRecordItem : public View {
public:
	struct Fonts {
		const char *full = "235_ZENGYI", *normal = "236_CHANGGUI", *loss = "234_JINGSHI";
	};
	using View::View;
	void show(int kind, const battle::ChallengeScore::Deeds &deeds, int sectionID, bool isLost, const Fonts &fonts);
};
// All six below a node, copies of the one that is there.
void showChallengeRecords(Node &place, const battle::ChallengeScore::Deeds &deeds, int sectionID, bool isLost,
						  const ActivityChallengeRecordItem::Fonts &fonts = {});

// A stage of the ranked challenge before it is fought: everybody's best fight, and the player's own.
class ActivityChallengeSectionView : public touchPanel {
public:
	struct Args {
		ActivityChallengeCtrl::Section section;
		OwnedCall<> next; // on to the team choice
		static Args from(const Value &data);
	};
	explicit ActivityChallengeSectionView(Node &layout);
	void onInit(const Args &args);

private:
	void onMessageListener() override;
	void onRestore() override { closeIfOver(); }
	void closeIfOver(); // what it leads to has gone then
	void showHighestInfo();
	void showPlayer(const Value &message);

	Args args_;
	int64_t holder_ = 0; // of the record; 0: nobody
};

} // namespace game
