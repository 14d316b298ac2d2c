/*
 * Sets samples of button effects out in a scrolling grid, four to a row, each under its name. The
 * constructor wires the buttons that play single effects, then calls add() once for each sample;
 * add() makes a cell, lets a callback fill it and notes it in places_. The cells get their
 * positions only at the end, because these are measured from the height of the whole grid, which
 * depends on the final count_.
 */
#include "app/common/ConfigManager.h"
#include "app/constdef/ActivityDef.h"
#include "app/game/commonView/effects/EntryEffect.h"
#include "app/game/commonView/effects/LuckyBanner.h"
#include "app/game/commonView/effects/entryButtons.h"
#include "app/game/commonView/effects/lordEffects.h"
#include "app/game/developer/testPanel.h"
#include "engine/text/Label.h"
#include "engine/widget/ScrollView.h"

// All dressings of entry buttons side by side, the looks of each kind of offer below, and what is told of the lord's power:
// ./dev run --open testDressings
namespace game::developer {

class testDressings : public testPanel {
public:
	explicit testDressings(Node &layout) : testPanel(layout)
	{
		using namespace lordEffects;
		on("btnStamina", [] { showStaminaSpent(5, [] { showStaminaFilled(); }); });
		on("btnBoth", [this] { showPowerAndExp(1200, 300, power()); });
		on("btnExp", [] { showExp(300); });
		on("btnPower", [this] { showPower(power()); });
		on("btnVS", [] { warStartVSEffect(); });
		on("btnCheer", [this] { effectUI::getWorldCupViewEffect(*child("nodeMain")); });
		on("btnWaggle", [this] { effectUI::showWaggleEffect(child("btnWaggle"), false); });

		auto scroll = child<ScrollView>("scrollView");
		// The closure keeps its own copy of the name as a string.
		for (auto [name, row] : gConfig->getClientTable("entry_effect").entries())
			add(name.toText(), [name = name.toText()](const Ref<Node> &place) { show(place, name); });
		for (int buff : {LuckyBanner::NONE, LuckyBanner::BUILD_UPGRADE})
			add("LuckyBanner", [buff](const Ref<Node> &place) {
				place->addChild(LuckyBanner::make(
					{.getCurEffectType = [buff] { return buff; }, .getLeftTime = [] { return 754.0; }, .onTap = [] {}}));
			});
		for (int buff : {LuckyBanner::NONE, LuckyBanner::TRAIN_SOLDIERS})
			add("luckyBlessShow", [buff](const Ref<Node> &place) {
				Ref<Node> banner = LuckyBanner::luckyBlessShow(buff, [] { return LuckyBanner::RealTime{754, 90000}; });
				banner->setPosition(0, 50);
				place->addChild(banner);
			});
		for (const auto &kind : engine::membersOf<gActivityType>())
			if (kind.value > 2000)
				add(std::string(kind.name), [kind](const Ref<Node> &place) {
					// A kind for which no node is made still keeps its cell, with only the name in
					// it.
					if (Ref<Node> made = effectEventGift::getGiftNode(kind.value))
						place->addChild(made);
				});
		// Adding 3 before the whole division rounds the rows up: 9 cells give 12 / 4 = 3 rows and
		// a height of 570.
		double height = double((count_ + 3) / 4) * cellHeight;
		scroll->setInnerContainerSize({scroll->getContentSize().width, height});
		// Rows are counted from the top while y grows upwards. With a height of 570, cell 5 stands
		// in column 1 of row 1, at x 1.5 * 156 = 234 and y 570 - 380 + 50 = 240.
		for (auto &[place, number] : places_)
			place->setPosition((number % 4 + 0.5) * cellWidth, height - double(number / 4 + 1) * cellHeight + 50);
		scroll->jumpToTop();
	}

private:
	static constexpr double cellWidth = 156, cellHeight = 190;

	static void show(const Ref<Node> &place, const std::string &name)
	{
		Ref<Node> made = EntryEffect::dress(place, name);
		if (made && dynamic_cast<Button *>(made.get())) // these stand by themselves
			made->setPosition(0, 60);
		if (name == "breakIceGift")
			EntryEffect::setTime(made, 3600);
	}
	// The label lies at z 20, so that it stays above what fill() adds at a lower z.
	void add(const std::string &name, const std::function<void(const Ref<Node> &place)> &fill)
	{
		auto place = make<Node>();
		auto label = make<Label>(name, 14);
		label->setPosition(0, -28);
		place->addChild(label, 20);
		fill(place);
		child<ScrollView>("scrollView")->addChild(place);
		places_.emplace_back(place, count_++);
	}
	lordEffects::PowerPlace power() const { return {child("btnPower"), child("labPower"), 15000, 16200}; }

	std::vector<std::pair<Ref<Node>, int>> places_;
	int count_ = 0;
};

const Screen<testDressings> dressings{"testDressings"};

} // namespace game::developer
