#include "app/common/tabMachine/Flow.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/commonView/effects/GlobalAniMgr.h"
#include "app/game/commonView/lists/commonPageView.h"
#include "app/game/commonView/teams/teamWidgets.h"
#include "app/game/developer/testPanel.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/HeroPartyCtrl.h"
#include "engine/base/Log.h"
#include "engine/node/Actions.h"
#include "engine/node/Director.h"
#include "engine/text/Label.h"
#include "server/ResourceEnum.h"

#include <cmath>

// Pages: with the page view that screens share, and turned by hand.
namespace game::developer {

namespace {

class testPageItem : public View {
public:
	using Record = int;
	using View::View;
	void init(const int &number, int index)
	{
		log("testPageItem:initData\t" + std::to_string(index));
		child<Label>("textNum")->setString(std::to_string(number));
	}
};

class testPageView : public testPanel {
public:
	explicit testPageView(Node &layout) : testPanel(layout, true)
	{
		child("dots")->as<commonScrollIndicatorNumber>()->setImage("round_public_15", "round_public_16");
		std::vector<int> numbers{1, 2, 3, 4, 5, 6};
		auto pages = child("pageView")->as<commonPageView>();
		pages->initData(cellsOf<testPageItem>(child("nodePageItem"), numbers),
						{.numberView = child("dots"), .selectPageIndex = 6, .selectPageHandler = [](int page) {
							 log("testPageView:onSelectPage\t" + std::to_string(page));
						 }});
		on("btnTest", [pages] { pages->scrollToTargetPage(5); });
	}
};
const Screen<testPageView> pages{"testPageView"};

// The player's own parties with their guards.
class testPartyPages : public testPanel {
public:
	explicit testPartyPages(Node &layout) : testPanel(layout)
	{
		std::vector<int> parties;
		for (int i = 1; i <= HeroPartyCtrl::getPartySeatNum(); i++)
			parties.push_back(i);
		child("pageView")
			->as<commonPageView>()
			->initData(cellsOf<CompetitionMatchPageItem>(child("nodePageItem"), parties), {.numberView = child("dots")});
	}
};
const Screen<testPartyPages> parties{"testPartyPages"};

// A strip of five pages under the finger: a drag of more than 40 points turns one, a shorter one springs back.
class testRankScroll : public testPanel {
public:
	explicit testRankScroll(Node &layout) : testPanel(layout)
	{
		Ref<Node> first = child("nodeRankPage");
		width_ = director().screen().size.width;
		first->setContentSize(width_, first->getContentSize().height);
		for (int i = 0; i < count; i++) {
			Ref<Node> page = i ? first->clone() : first;
			childOf<Label>(*page, "labPage")->setString(std::to_string(i + 1));
			page->setPosition(i * width_, 0);
			if (i)
				strip->addChild(page);
		}
		child<Widget>("btnScroll")->addTouchEventListener([this](Widget &touched, TouchPhase phase) {
			onScroll(touched, phase);
		});
		on("btnVisit", [this] {
			Value partner = Value::table({{"partnerID", 860100003}, {"addFavor", 10}, {"curFavor", 30}});
			Value won = Value::table({{"resources", Value::list({Value::list({3, 10003, 10})})},
									  {"addExp", 3},
									  {"favorList", Value::list({partner})}});
			auto visit = gUIMgr->showTip("VisitOnceRewardView",
										 Value::table({{"areaID", 2}, {"eventID", 202}, {"visitType", 1}, {"visitReward", won}}));
			if (!visit)
				return;
			c().call("visit", flow([this, visit](Context &step) -> Flow<> {
						 co_await step.call("view", visit->closed());
						 Ref<Node> gem = child("btn_diamond"); // what was won there flies to it
						 Point target = gem->toWorld({-90, gem->getContentSize().height / 2});
						 GlobalAniMgr::playCollectResAni(*this, director().scene(), director().screen().centre(), target,
														 ResourceIDEnum::CRYSTAL);
					 }));
		});
	}

private:
	static constexpr int count = 5;

	void onScroll(Widget &touched, TouchPhase phase)
	{
		constexpr double turns = 40;
		if (phase == TouchPhase::began) {
			isTurning_ = false;
			direction_ = 0;
			from_ = strip->getPositionX();
		} else if (phase == TouchPhase::moved) {
			Point way = touched.getTouchBeganPosition() - touched.getTouchMovePosition();
			double moved = way.x;
			direction_ = moved > 0 ? 1 : moved < 0 ? -1 : direction_;
			isTurning_ |= way.length() > turns;
			strip->stopAllActions();
			strip->setPositionX(from_ - moved);
		} else {
			if (isTurning_)
				page_ = std::clamp(page_ + direction_, 0, count - 1);
			double x = -page_ * width_;
			strip->run(moveTo(std::abs(x) / 8000, {x, strip->getPositionY()}));
		}
	}

	Ref<Node> strip = child("nodeScrollContent");
	double width_ = 0, from_ = 0;
	int page_ = 0, direction_ = 0;
	bool isTurning_ = false;
};
const Screen<testRankScroll> byHand{"testRankScroll"};

} // namespace

} // namespace game::developer
