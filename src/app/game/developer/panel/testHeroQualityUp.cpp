/*
 * Requests the resources that heroes of the chosen stars and element need to rise in quality. The
 * two drop-downs form the key under which steps() finds the config, refresh() enables the buttons
 * that this config has steps for, and give() gathers the needs of one step or of all into a single
 * request.
 */
#include "app/common/read/heroGrowthRead.h"
#include "app/common/ui/UIUtil.h"
#include "app/game/developer/panel/grants.h"
#include "app/game/developer/testPanel.h"
#include "engine/text/Label.h"

// Gives what raises heroes of some stars and an element to a higher quality, of one step or of all.
namespace game::developer {

namespace {

class testHeroQualityUp : public testPanel {
public:
	explicit testHeroQualityUp(Node &layout) : testPanel(layout)
	{
		child<Label>("txtStar")->setString("星级：");
		child<Label>("txtFaction")->setString("阵营：");
		fill(star_, {"1星", "2星", "3星", "4星", "5星"}, 5);
		fill(faction_, {"烈火系", "寒冰系", "自然系", "暗夜系", "光明系"}, 1);
		for (int tier = 1; tier <= tiers; tier++) {
			auto button = tierButton(tier);
			button->setTitleText(tier == 1 ? "阶级max" : "阶级" + std::to_string(tier));
			button->enableClickAction(false);
			button->setClickCallback([this, tier] { give(tier); });
		}
		// Runs once both boxes have a choice, because the key is made from the two tags.
		refresh();
	}

private:
	static constexpr int tiers = 5; // the first button stands for all

	Ref<Button> tierButton(int tier) const { return child<Button>("btnTier" + std::to_string(tier)); }
	void fill(const ViewRef<commonDropDownBox> &box, const std::vector<const char *> &titles, int chosen)
	{
		std::vector<commonDropDownBox::Entry> entries;
		// Tags count from 1, as the size is read before the entry is added.
		for (const char *title : titles)
			entries.push_back({title, int(entries.size()) + 1});
		box->initData(std::move(entries), [this](const Value &) { refresh(); });
		box->setChooseTag(chosen);
	}
	Value steps() const
	{
		// The stars are the tens and the element the units: 5 stars and element 1 look up 51.
		return heroRead::getQualityUpCfg(star_->getSelectTag().toInt() * 10 + faction_->getSelectTag().toInt());
	}

	void refresh()
	{
		Value all = steps();
		for (int tier = 1; tier <= tiers; tier++) {
			// Button 1 means all steps and the others start at target 2, so three steps enable
			// buttons 1 to 4. Without a config all are disabled.
			bool isEnabled = all && tier <= int(all.size()) + 1;
			tierButton(tier)->setTouchEnabled(isEnabled);
			tierButton(tier)->setGray(!isEnabled);
		}
	}
	void give(int tier)
	{
		Value wanted = Value::list();
		// Button 1 takes each step, the others only the step whose target equals their number.
		// Needs of the same resource stay separate entries.
		for (const Value &step : steps().items())
			if (tier == 1 || step["target"] == tier)
				for (const Value &one : step["needRes"].items())
					wanted.push(Value::table({{"type", one.at(1)}, {"id", one.at(2)}, {"count", one.at(3)}}));
		if (hasCtrl<PlayerCheatCtr>())
			ctrl<PlayerCheatCtr>().requestOptionResources(wanted);
	}

	ViewRef<commonDropDownBox> star_ = child("dropBox1")->as<commonDropDownBox>(),
							   faction_ = child("dropBox2")->as<commonDropDownBox>();
};

const Screen<testHeroQualityUp> testHeroQualityUpScreen{"testHeroQualityUp"};

} // namespace

} // namespace game::developer
