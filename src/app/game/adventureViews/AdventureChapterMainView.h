#pragma once

#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityCenterCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/mainBars/topBarPanel.h"
#include "engine/widget/ScrollView.h"

namespace game {

// The adventure: a path with its stages from below to the top, how often one may fight today, and who comes along. After a
// victory one sees the way to the next stage.
class AdventureChapterMainView : public topBarPanel, public JumpTarget {
public:
	struct Args {
		bool isVitory = false, enterTroopSelectView = false; // back from a battle; and on to the same one again
		int sectionID = 0;
		static Args from(const Value &data)
		{
			return {data["isVitory"].toBool(), data["enterTroopSelectView"].toBool(), data["sectionID"].toInt()};
		}
	};
	explicit AdventureChapterMainView(Node &layout);
	void onInit(const Args &args);
	void onJump(const Value &param) override { onInit(Args::from(param)); }

private:
	void onMessageListener() override;
	void onRestore() override;
	Activity event() const;
	void buildPath();
	void showCompanion();
	void playEnterAni();
	void updateViewData();
	void updateScrollPosY(int target, bool isGliding);
	void updateStamina();
	Value timeText() const;
	void tellStory(const char *which, int64_t plot); // once each time the event comes
	Ref<Node> point(int index) const;

	int chapterID_ = 0;
	bool isMoveSection_ = false; // the last victory is shown first
};

// On to the choice of a team for a stage, after its story; or tells why it can't be fought.
void startAdventureSection(int sectionID);

} // namespace game
