#include "app/common/helpers/animations.h"
#include "app/game/developer/testPanel.h"
#include "engine/base/Log.h"
#include "engine/layout/Alignment.h"
#include "engine/layout/Container.h"
#include "engine/node/Director.h"
#include "engine/widget/ProgressBar.h"
#include "engine/widget/Slider.h"

// What layouts can do: bars, timelines, containers, places that follow the screen.
namespace game::developer {

namespace {

// Two bars of the same share: one is cut where it ends, the other squeezed.
class testCreator : public testPanel {
public:
	explicit testCreator(Node &layout) : testPanel(layout)
	{
		child<ProgressBar>("progressMonsterMp1")->setCut(false);
		child<Slider>("slider")->setPercent(35);
		child<Slider>("slider")->addSliderEventListener([this](Slider &slider, SliderEvent) {
			for (const char *bar : {"progressMonsterMp0", "progressMonsterMp1"})
				child<ProgressBar>(bar)->setPercent(slider.getFraction() * 100);
		});
	}
};
const Screen<testCreator> bars{"testCreator"};

// Nothing but its layout: the beginning of a new screen.
const Screen<testPanel> empty{"testCreator001"};

class testCreatorAnim : public testPanel {
public:
	explicit testCreatorAnim(Node &layout) : testPanel(layout)
	{
		ZadaDPlayCreatorAnim(*this, {.target = Ref<Node>(&layout), .animName = "test_anim"});
	}
};
const Screen<testCreatorAnim> animation{"testCreatorAnim"};

// Ten icons in a container, and a button that is made here and keeps its distance to the edges.
class testCreatorLayout : public testPanel {
public:
	explicit testCreatorLayout(Node &layout) : testPanel(layout)
	{
		child<Button>("btnBack")->setMovableClickDisabled(true);
		auto container = child<Container>("layout");
		container->setSpacing(10);
		container->setPadding({.left = 10, .right = 10, .top = 20, .bottom = 10});
		for (int i = 0; i < 10; i++)
			container->addChild(child("iconCamp")->clone());

		auto made = make<Button>("btn_green");
		made->setContentSize(150, 50);
		made->setTitleText("清理缓存");
		made->setPosition(550, director().screen().size.height - 120);
		made->setClickCallback([this] { node.setVisible(false); });
		layout.addChild(made, 9999);
		for (auto [name, to] : {std::pair("none", Alignment::To::none),
								{"low", Alignment::To::low},
								{"middle", Alignment::To::middle},
								{"high", Alignment::To::high},
								{"both", Alignment::To::both},
								{"anchor", Alignment::To::anchor}})
			log(std::string("Alignment::To::") + name + " = " + std::to_string(int(to)));
		Alignment edges;
		edges.x.to = Alignment::To::both;
		edges.x.low.value = 10;
		edges.x.high.value = 20;
		made->as<Aligned>()->set(edges);
	}
};
const Screen<testCreatorLayout> container{"testCreatorLayout"};

} // namespace

} // namespace game::developer
