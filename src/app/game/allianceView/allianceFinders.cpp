/*
 * Two search screens and the box that sets their language filter. Both screens leave the searching
 * to the AllianceFinder on their own node: they subscribe it to messages through their scope and
 * call recommend() at each opening. The filter box works on a draft of the choice, and confirming
 * writes it to AllianceCtrl and asks for a new recommendation there, so the box needs no link to
 * the screen beneath it.
 */
#include "app/common/localized/i18n.h"
#include "app/common/read/allianceRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/common/ui/touchPanel.h"
#include "app/constdef/SystemDef.h"
#include "app/game/allianceView/AllianceFinder.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemUnlockCtrl.h"
#include "app/game/mainBars/topBarPanel.h"

// The screens in which alliances are looked for.
namespace game {

namespace {

// For who has none: he joins or applies in the list.
class AllianceRecommendView : public topBarPanel {
public:
	explicit AllianceRecommendView(Node &layout) : topBarPanel(layout)
	{
		setTopBarStyle(2, i18nt(810007));
		setHaveTextField(true);
		child<Button>("btnQuickApply")->setClickCallback([] { ctrl<AllianceCtrl>().fastJoinAlliance(); });
		// The housekeeper is set up once, while the handler is being built, and the closure keeps
		// her, so that she can speak whenever the finder reports that nobody was found.
		node.as<alliance::AllianceFinder>()->onNobody =
			[housekeeper = alliance::showHousekeeper(child("imgHousekeeper"), i18nt(810063))] { housekeeper->showTalk(); };
	}
	void onInit(const Args &)
	{
		// Hidden before recommend() runs, so that this line can't undo what the finder shows.
		child("nodeNobody")->setVisible(false);
		node.as<alliance::AllianceFinder>()->recommend();
	}

private:
	void onMessageListener() override
	{
		node.as<alliance::AllianceFinder>()->listenFor(scope());
		listen("MESSAGE_ALLIANCE_APPLYJOIN", [this](const Value &) {
			// The message comes for a join and for a mere application. If the player still has no
			// alliance, it was the latter and a tip says so; the screen closes in both cases.
			if (!ctrl<AllianceCtrl>().isJoinAlliance())
				ZadaDShowMsgTip(i18nt(810066));
			closePanel();
		});
	}
};
const Screen<AllianceRecommendView> recommended{"AllianceRecommendView"};

// For members: they may look.
class AllianceSearchView : public touchPanel {
public:
	explicit AllianceSearchView(Node &layout) : touchPanel(layout)
	{
		setHaveTextField(true);
		child<Button>("btnViewRank")->setClickCallback([] {
			constexpr int alliances = 3;
			// The lock is tested before the ranking opens, so a locked system doesn't get as far
			// as show().
			if (ctrl<SystemUnlockCtrl>().isUnlockAndShowTip(SystemDef::SystemID::RANKING))
				gUIMgr->show("RankMainView", Value(alliances));
		});
	}
	void onInit(const Args &)
	{
		child("nodeNobody")->setVisible(false);
		node.as<alliance::AllianceFinder>()->recommend();
	}

private:
	void onMessageListener() override { node.as<alliance::AllianceFinder>()->listenFor(scope()); }
};
const Screen<AllianceSearchView> search{"AllianceSearchView"};

// One row of the filter list. The rows are made anew by each show(), so isSelected is a snapshot
// of the draft and not the place to change it.
struct LanguageChoice {
	std::string language;
	Value name;
	bool isSelected = false;
};
class AllianceFilterItem : public View {
public:
	using Record = LanguageChoice;
	using View::View;
	void init(const LanguageChoice &choice, int)
	{
		auto button = child<Button>("btnFilter");
		// The rows lie in a scrolling list, and a drag that begins on a button has to reach that
		// list.
		button->passDrags();
		button->setLocalTitleText(choice.name);
		// The chosen row can't be tapped again, which would rebuild the list for nothing.
		button->setEnabled(!choice.isSelected);
		child("bgCouncilPattern")->setVisible(choice.isSelected);
	}
};

// In which language the alliances of a list speak; kept until he logs out.
class AllianceFilterView : public touchPanel {
public:
	explicit AllianceFilterView(Node &layout) : touchPanel(layout)
	{
		child<Button>("btnConfirm")->setClickCallback([this] {
			// The language is stored before the request, so that the request can go by the new
			// choice.
			ctrl<AllianceCtrl>().setFilterLanguage(chosen_);
			ctrl<AllianceCtrl>().getRecommendAlliance();
			closePanel();
		});
	}
	void onInit(const Args &)
	{
		// The draft starts from the stored language at each opening, so a choice that wasn't
		// confirmed is dropped.
		chosen_ = ctrl<AllianceCtrl>().getFilterLanguage();
		show();
	}

private:
	void show()
	{
		std::vector<LanguageChoice> choices{{"", i18nt(810065), chosen_.empty()}};
		for (const allianceRead::Language &one : allianceRead::getLanguageList())
			choices.push_back({one.language, i18nt(one.text), one.language == chosen_});
		child("scrollView")
			->as<commonAutoScrollList>()
			->updateScrollView(cellsOf<AllianceFilterItem>(
				child("nodeItem"), choices, [this](AllianceFilterItem &row, const LanguageChoice &choice, int) {
					// The language is copied into the callback, because the vector of choices is
					// gone by the time of a tap. The draft has to change before show(), which
					// marks the selected row by it.
					row.child<Button>("btnFilter")->setClickCallback([this, language = choice.language] {
						chosen_ = language;
						show();
					});
				}));
	}
	std::string chosen_;
};
const Screen<AllianceFilterView> filter{"AllianceFilterView"};

} // namespace

} // namespace game
