#pragma once

#include "app/common/Cd/LiveText.h"
#include "app/common/localized/i18n.h"
#include "app/constdef/ActivityDef.h"
#include "app/game/commonView/events/EventCards.h"
#include "app/game/commonView/events/EventSectionList.h"
#include "app/game/gameFlow/gameFlow.h"

namespace game {

// A screen with the stages of one dungeon, whose event it is opened with. It follows what the player wins, and closes when a link
// that has healed brings no such event any more. Base: touchPanel, or topBarPanel for one that fills the screen.
//
//	struct RecriuitUpSectionView : DungeonScreen<topBarPanel> {
//		explicit RecriuitUpSectionView(Node &layout)
//			: DungeonScreen(layout, {"sectionScrollView", "nodeSectionItem", recruitStyle}) {}
//	};
template <class Base> class DungeonScreen : public Base, public EventSectionScreen {
public:
	struct Args {
		int activityID = 0;
		static Args from(const Value &data) { return {data["activityID"].toInt()}; }
	};
	struct Parts {
		const char *list, *row; // nodes of the layout
		const SectionStyle &style;
		bool closesWithEvent = false; // else it stays open, and says so to who taps on a stage
	};
	DungeonScreen(Node &layout, const Parts &parts)
		: Base(layout), list_(this->template child<ScrollView>(parts.list), this->child(parts.row), {parts.style},
							  [this, closes = parts.closesWithEvent] {
								  if (closes)
									  this->closePanel();
							  }),
		  closesWithEvent_(parts.closesWithEvent)
	{
	}
	void onInit(const Args &args)
	{
		activityID_ = args.activityID;
		initData();
	}
	void startChallenge(int chapterID, int sectionID) override { list_.startChallenge(chapterID, sectionID); }

protected:
	virtual void showChapter(int /*chapterID*/) {}                 // once
	virtual void showProgress(const ActivityCard & /*dungeon*/) {} // each time that it has changed

	void onMessageListener() override
	{
		this->listen("MESSAGE_ACTIVITY_CHAPTER_INIT", [this] {
			if (auto card = ctrl<ActivityChapterCtrl>().getActivityChapterData(activityID_))
				fill(*card);
		});
		if (closesWithEvent_)
			this->listen("MESSAGE_ACTIVITY_CHAPTER_SYNC", [this] { closeIfOver(*this, activityID_); });
	}
	void onRestore() override { initData(); }

private:
	void initData()
	{
		auto card = ctrl<ActivityChapterCtrl>().getActivityChapterData(activityID_);
		if (!card)
			return this->closePanel();
		ctrl<ActivityChapterCtrl>().setIsActivityUnCheck(activityID_, false);
		this->child("labTime")->template as<LiveText>()->show([this] { // the event may come again meanwhile
			auto dungeon = ctrl<ActivityChapterCtrl>().getActivityChapterData(activityID_);
			if (!dungeon && gIsReconnecting) // what is on is still to be told
				return Value();
			bool isOpen = dungeon && dungeon->stageCurrent == gActivityChapterStage::OPEN;
			return isOpen ? timeLeftText(dungeon->endTime) : i18nt("offers_over");
		});
		showChapter(card->chapterID);
		fill(*card);
	}
	void fill(const ActivityCard &card)
	{
		list_.fill(card.chapterID);
		showProgress(card);
	}

	EventSectionList list_;
	bool closesWithEvent_;
	int activityID_ = 0;
};

} // namespace game
