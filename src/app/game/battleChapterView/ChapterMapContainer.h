#pragma once

#include "app/common/tabMachine/Flow.h"
#include "app/constdef/ChapterDef.h"
#include "app/game/battleChapterView/ChapterItem.h"
#include "app/game/battleChapterView/ChapterMap.h"
#include "app/game/battleChapterView/SectionItem.h"

#include <map>

namespace game {

class AllianceBossEnteranceNodeItem;
class ChapterMapView;

// What stands on one world's map: the signs of its chapters, or those of one chapter's stages with the ways between them.
//
// It decides what a tap on a land does: go in, open it first, or tell what is missing. The screen owns all that lies over the
// map, and is told when a chapter is entered. The layout is chapterContent.
class ChapterMapContainer : public View {
public:
	using View::View;
	void init(int world, ChapterMapView &screen, Node &mapView);

	ChapterMap &getMap() const { return *map_; }
	int getCurChapterID() const { return curChapterID_; } // entered last, or looked at
	int getState() const { return state_; }               // ChapterDef::ChapterState

	void onInit();           // the screen opens: the whole map
	void onShow(bool first); // first: with the chapter to go on with in the middle
	void onChapterButtonClicked(int chapterID);
	void onBackButtonClicked();
	void setTargetChapterID(int chapterID, bool isAnimation); // as a tap does, when the whole map is seen

	void onChpaterSync(int chapterID, bool isSeen); // the server has told of it; unseen, the map turns to the one to go on with
	void updateChapterStatus(int chapterID);
	void updateChapterItems();               // of all, after an event has begun or ended
	void updateSections();                   // after a victory
	bool enabledClickForSectionItem() const; // not while a stage shows that it has come open

	// For guides and stories: the chapter that is seen looks as if that stage came next, and its enemy calls out. How things are
	// is shown again when the map is seen anew.
	void showSectionBattle(int sectionID);
	void showSectionWarning(int sectionID);

	Tab tabUnlockChapter(int chapterID); // shows that a chapter has
	void updateAllianceBoss();           // his card, in the world where he lands
	void focusAllianceBossEnterance(bool isAnimation);
	void goToAllianceBoss(); // to his card, and from there in
	void setShowSectionMapCallback(std::function<void(int chapterID)> callback) { entered_ = std::move(callback); } // once

private:
	void buildChapters();
	void buildAllianceBoss();
	void updateChapterItem();
	void updateShades();
	void updateSign();
	int waitingChapter() const; // the one that opens later, when all before it are won; or 0
	void scrollToCurrent();
	void showChapters(bool shows, bool isAnimation);
	void decide(int chapterID, bool isAnimation);
	void requestUnlockAndEnterSection(int chapterID, bool isAnimation);
	void onShowSection(int chapterID, bool isAnimation);
	void showSections(int chapterID, bool isAnimation);
	std::vector<SectionItem *> getSectionItems() const; // those that are shown
	NodeList showLine(int chapterID, int index, size_t &used);
	void hideSections();
	void onSectionButtonClicked(int sectionID);
	Flow<> playUnlock(Context &c, int chapterID);

	int world_ = 0, state_ = ChapterDef::ChapterState::STATE_INCHAPTER, curChapterID_ = 0;
	ChapterMapView *screen_ = nullptr;
	ChapterMap *map_ = nullptr;
	std::map<int, ChapterItem *> chapterItems_;
	AllianceBossEnteranceNodeItem *boss_ = nullptr;
	std::vector<SectionItem *> sectionItems_; // one for each place of a chapter, made when it is first needed
	NodeList points_;                         // the dots of the ways
	Ref<Node> chapterNode = child("chapterNode"), sectionNode = child("sectionNode"), bgPointNode = child("bgPointNode"),
			  bossNode = child("bossNode");
	std::function<void(int)> entered_;
};

} // namespace game
