#pragma once

#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/mainBars/topBarPanel.h"

#include <map>

namespace game {

class ChapterActNode;
class ChapterMapContainer;
class ChapterMapLeftDownArea;
class ChapterPackageNode;
class ChapterRewardNode;

// The campaign: the kingdom from above, where the player chooses what to fight for. First the whole map with its chapters, then
// one chapter's land with its stages.
//
// Each world has a container with its map, made when it is first looked at. The screen owns what lies over the maps: the
// choice of the world, a chapter's header and the way back.
class ChapterMapView : public topBottomBarPanel, public CampaignMap {
public:
	explicit ChapterMapView(Node &layout);
	void onInit(const Args &);

	// Goes to a place: {mapType, chapterID, sectionID, enterTroopSelectView}, all of them as needed; or to the alliance's raid
	// boss: {focusAllianceBoss, enterAllianceBossDetailView}. srcollCompletedCallback is called when the chapter is in the
	// middle, and then it is entered as by a tap.
	void setJumpParam(const Value &param);
	static Value jumpParam(int jumpID, const Value &param); // what a jump of the campaign adds to it
	void onCampaignJump(int jumpID, const Value &param) override { setJumpParam(jumpParam(jumpID, param)); }
	void switchMap(int world, bool isAnimation = true);
	int getCurMapType() const { return curMapType_; }
	ChapterMapContainer &getCurMap() const { return *mapContainer_.at(curMapType_); }

	// "next": the chapter or stage to go on with, the chest that can be opened, or the way out of a chapter that is won; "chest"
	// that one alone.
	Ref<Node> gameGuide_getTarget(const std::string &item) override;

	// The container has entered a chapter.
	void onShowSection(int chapterID, bool isAnimation);
	void onBackButtonClicked();
	void updateChapterName();

	// For guides and stories; they go to the map that is seen. The callbacks are called once.
	void showSectionBattle(int sectionID);
	void showSectionWarning(int sectionID);
	bool enabledClickForSectionItem() const;
	void setScrollChapterCompletedCallback(std::function<void()> callback);
	void setShowSectionMapCallback(std::function<void(int chapterID)> callback);

private:
	void onMessageListener() override;
	void onShow(bool first) override;
	void onHide() override;
	void onDestroy(bool cleanup, bool byExit) override;
	void onRestore() override;
	bool customNavigateBackHandler() override; // the back key leaves the chapter first
	void showMap();
	void updateMapChoose();
	void updateMissionTip();
	void updateAllianceBoss();
	void leaveSection(); // at once, for somewhere else on the map
	void goToAllianceBoss(bool enters);
	void checkUnlockChapter();
	void showRareReward(std::function<void()> then = {});
	void showNews();
	void showPrisoner();
	void showSectionBars(bool inSection);
	void showCheats(int chapterID, bool inSection);
	void stopAmbience();

	int curMapType_ = 0;
	int ambience_ = 0; // the wind over the land, as long as it is seen
	std::map<int, ChapterMapContainer *> mapContainer_;
	ChapterRewardNode *nodeProgressReward;
	ChapterActNode *nodeBattleAct;
	ChapterPackageNode *nodePackage;
	ChapterMapLeftDownArea *nodeLeftDownBtn;
	Ref<Node> nodeChapter = child("nodeChapter"), btnBack = child("btnBack"), btnUEMask = child("btnUEMask");
};

} // namespace game
