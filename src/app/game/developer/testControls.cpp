/*
 * Puts shared controls into places of one layout and gives them sample data, so that they can be
 * compared and tried. The constructor does the whole set-up: it takes a node by name, turns it
 * into its control with as<>() and hands over the data, and a later choice or value follows once
 * the control has been filled. Speech bubbles are instead created in code and hung into their
 * places by say().
 */
#include "app/common/localized/i18n.h"
#include "app/common/ui/Screens.h"
#include "app/common/ui/basePanel.h"
#include "app/game/commonView/boxes/QuickUnlockTip.h"
#include "app/game/commonView/controls/commonBtnInstance.h"
#include "app/game/commonView/controls/commonChooseBtn.h"
#include "app/game/commonView/controls/commonProgressBar.h"
#include "app/game/commonView/controls/commonScore.h"
#include "app/game/commonView/controls/commonTableUI.h"
#include "app/game/commonView/controls/commonTagNode.h"
#include "app/game/commonView/controls/commonToggle.h"
#include "app/game/commonView/figures/CommonTalk.h"

// The controls that screens share, all on one screen, to be looked at and tried: ./dev shot testControls
namespace game::developer {

class testControls : public basePanel {
public:
	explicit testControls(Node &layout) : basePanel(layout)
	{
		child<Button>("btnBack")->setClickCallback([this] { closePanel(); });
		child("tags")->as<commonTagNode>()->initTagData(
			{.tagList = {{1, i18nt(160911)}, {2, i18nt(160913)}, {3, i18nt(160914)}}, .isCenter = true});
		child("tags")->as<commonTagNode>()->changeCurrentTag(2);
		table_.init({.parent = child("rowTable"), .selectedIndex = 1, .i18nKeyStart = 160911});

		auto strip = child<ScrollView>("strip")->as<commonChooseBtn>();
		strip->updateTabList({{1, 160911}, {2, 160912}, {3, 160913}, {4, 160914}, {5, 160915}, {6, 570107}});
		strip->switchToType(2);
		auto accept = [](int, const std::string &) { return false; };
		child("toggle")->as<commonToggle>()->initView(
			{.tabsetArray = {{.handle = accept}, {.handle = accept}, {.handle = accept}}});

		// The bar first gets its range and starting value, 20 of 100, and is then sent to 70; the
		// delay is set before that, so it is in force for the change.
		auto bar = child("bar")->as<commonProgressBar>();
		bar->setActionDelay(0.5);
		bar->setProgressDate({.maxValue = 100, .curValue = 20});
		bar->updateData(70);
		ZadaDCreateScoreLabel(child<Label>("labScore"), true)->runScoreAnimation(1200, 15300, 0.8);
		ZadaDCreateScoreBar(child<ProgressBar>("barScore"))->runScoreAnimation(10, 85, 100, 0.8);

		child("unlock")->as<QuickUnlockTip>()->init(i18nt(611101));
		say("talkRight", {.txt = i18nt(611105)});
		say("talkLeft", {.txt = i18nt(611103),
						 .horizontalPlace = CommonTalk::Horizontal::Left,
						 .arrowHDirection = CommonTalk::Horizontal::Left});
		say("talkBelow",
			{.txt = i18nt(610001), .verticalPlace = CommonTalk::Vertical::Top, .verticalAlign = CommonTalk::Vertical::Top});

		auto held = child<Widget>("held")->as<commonBtnInstance>();
		held->setItemInfo(child("nodeMain"), 1001, 12);
		held->openClickActSwitch();
	}

private:
	void say(const char *place, const CommonTalk::Line &line)
	{
		// The place takes the bubble as its child, which keeps it once this function's own handle
		// is gone.
		auto talk = CommonTalk::create();
		child(place)->addChild(&talk->node);
		talk->updateView(line);
	}

	// A member, because it isn't reached through a node as the other controls are, and must
	// outlast the constructor.
	commonTableUI table_;
};

const Screen<testControls> testControlsScreen{"testControls"};

} // namespace game::developer
