#include "app/common/helpers/effects.h"
#include "app/common/helpers/timeTexts.h"
#include "app/common/localized/i18n.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/activityDungeons/EventSectionList.h"
#include "server/ServerEnum.h"

// The recruits' dungeon: its stages on a screen of their own.
namespace game {

namespace {

constexpr SectionStyle recruitStyle{.passed = {"bg_copy_93", "bg_copy_12"},
									.current = {"bg_copy_91", "bg_copy_13"},
									.locked = {"bg_copy_92", "bg_copy_14"},
									.passedHasButton = true};

class RecriuitUpSectionView : public topBarPanel, public EventSectionScreen {
public:
	struct Args {
		int activityID = 0;
		static Args from(const Value &data) { return {data["activityID"].toInt()}; }
	};
	explicit RecriuitUpSectionView(Node &layout) : topBarPanel(layout)
	{
		setTopBarStyle(3, i18nt(981059));
		setTopBarResType({ResourceIDEnum::PVE_STA, ResourceIDEnum::CRYSTAL});
		ZadaDShowCountDownIconAni(child("iconTime"));
		node.schedule([this](double) { updateReaminTime(); }, 1);
	}
	void onInit(const Args &args)
	{
		activityID_ = args.activityID;
		initData();
	}
	void startChallenge(int chapterID, int sectionID) override { list_.startChallenge(chapterID, sectionID); }

private:
	void onMessageListener() override
	{
		listen("MESSAGE_ACTIVITY_CHAPTER_INIT", [this] {
			if (auto card = ctrl<ActivityChapterCtrl>().getActivityChapterData(activityID_))
				list_.fill(card->chapterID);
		});
	}
	void onRestore() override { initData(); }
	void initData()
	{
		auto card = ctrl<ActivityChapterCtrl>().getActivityChapterData(activityID_);
		if (!card)
			return closePanel();
		endTime_ = card->endTime;
		ctrl<ActivityChapterCtrl>().setIsActivityUnCheck(activityID_, false);
		list_.fill(card->chapterID);
		updateReaminTime();
	}
	void updateReaminTime() { child<Label>("labTime")->setString(ZadaDGetRemainTimeString(secondsLeft(endTime_))); }

	// It stays open when the event has ended.
	EventSectionList list_{child<ScrollView>("sectionScrollView"), child("nodeSectionItem"), {recruitStyle}, [] {}};
	int activityID_ = 0;
	int64_t endTime_ = 0;
};

const Screen<RecriuitUpSectionView> screen{"RecriuitUpSectionView"};

} // namespace

} // namespace game
