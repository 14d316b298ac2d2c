/*
 * Sets up controls and helper functions of older screens on one panel, some shown at once and some
 * started by buttons. The constructor goes through the show methods, which fill their own parts of
 * the layout by node names. What a button or an animation needs later is kept in members: the
 * chain to be laid out again, the tween with its target angle, and the red point. The constants at
 * the end register the screen by name and add a group of cheat buttons that open this screen and
 * three others.
 */
#include "app/common/helpers/CCSUICreator.h"
#include "app/common/helpers/DOTween.h"
#include "app/common/helpers/commonLayout.h"
#include "app/common/helpers/olderServices.h"
#include "app/common/helpers/olderTools.h"
#include "app/common/helpers/redPointMgr.h"
#include "app/common/helpers/serviceTools.h"
#include "app/common/ui/Screens.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/game/commonView/controls/ActionLayer.h"
#include "app/game/commonView/controls/RadialSprite.h"
#include "app/game/commonView/controls/commonDropBox.h"
#include "app/game/commonView/controls/commonRedPointLayer.h"
#include "app/game/commonView/controls/commonSlider.h"
#include "app/game/commonView/controls/commonTabBtn.h"
#include "app/game/commonView/controls/promptBoxes.h"
#include "app/game/developer/panel/cheatButtons.h"
#include "app/game/developer/testPanel.h"
#include "app/game/gameFlow/ctrl/gModuleMgr.h"
#include "engine/draw/Pictures.h"
#include "engine/node/Director.h"
#include "engine/text/Label.h"
#include "server/ResourceEnum.h"

// Controls and helpers of older screens, side by side: ./dev shot testOlderControls
namespace game::developer {

class testOlderControls : public testPanel {
public:
	explicit testOlderControls(Node &layout) : testPanel(layout)
	{
		showTabs();
		showDropBox();
		showSliders();
		showRing();
		showRedPoint();

		auto clock = make<RadialSprite>("icon_item_1001");
		child("radial")->addChild(clock);
		clock->setAngle(0, 250);
		// Turns 60 degrees a second, so once round takes 6 seconds; fmod starts anew at 360, and
		// half a second after 350 it stands at 20. The lambda is mutable because it keeps the
		// angle between calls. It holds the sprite by reference, as the schedule is the sprite's
		// own.
		clock->schedule([&clock = *clock, angle = 250.0](double seconds) mutable {
			angle = std::fmod(angle + 60 * seconds, 360);
			clock.setEndAngle(angle);
		});

		showSplitPicture();
		// Kept, because btnChain changes the first label's text and with it the width, and then
		// has the same chain laid out again.
		chain_ = ZadaDCreateAchoringLayoutForChildren(*child("nodeMain"), ChainSide::left, false, {"chain1", "chain2", "chain3"});
		on("btnChain", [this] {
			auto first = child<Label>("chain1");
			first->setString(first->getString() == "A chain" ? "A wider chain" : "A chain");
			ZadaDLayout(chain_);
		});
		on("btnPrompt", [] {
			gUIMgr->showBox<commonPromptBoxTitle>(
				{"The gates", "They are closed until noon.", "Very well", [] { ZadaDShowMsgTip("The button was pressed"); }});
		});
		on("btnTip", [] { ZadaDShowTextTip(790099, Value::list({790100, 790100})); });
		on("btnBadges", [] {
			redPointMgr &badges = redPointMgr::getInstance();
			badges.add("mail", 2);
			badges.add("letters", 3, "mail");
			badges.add("gifts", 1, "mail");
			badges.pop("mail", gRedPointStyle::redWithNum);
			ZadaDShowMsgTip(redPointMgr::makeIconByStyle(gRedPointStyle::redWithNum, badges.total("mail")));
		});
		child("described")
			->addChild(CCSUICreator().generateUINode(
				Value::table({{"classname", "Button"},
							  {"options", Value::table({{"normalData", Value::table({{"path", "btn_details_01"}})},
														{"width", 190},
														{"height", 50},
														{"fontSize", 18},
														{"textColor", Value::table({{"r", 70}, {"g", 45}, {"b", 20}})},
														{"buttonText", "From a description"}})}})));
		on("btnModules", [] {
			// Without a controller the value counts as false, so getCastleLevel is called just
			// when there is one.
			Value city = ZadaDGetCtrl("cityCtrl");
			ZadaDShowMsgTip(city ? "Castle " + city["getCastleLevel"].call().toText() : "Nobody has logged in");
		});
		resItemFactory::onBtnItem(child<Button>("btnStamina"), {{ResourceTypeEnum::PVE_STA, ResourceIDEnum::PVE_STA}}, true,
								  child("btnStamina"));
		on("btnDrop", [this] { redPoint_->as<commonRedPointLayer>()->createGlNode(); });
		on("btnTools", [] {
			using namespace serviceFunctions;
			std::string told = "(0,0) to (3,4): " + std::to_string(int(getMapDistance(0, 0, 3, 4))) +
							   ", army 401 of tier 10: " + transformArmyID(401, 10).toText();
			// The result is named in the loop's head, since front() gives a reference into it and
			// the result must live as long as the loop.
			for (auto sums = ZadaDBestAllocation_max(17, {{10, 2}, {5, 3}, {1, 9}}, 1); int64_t value : sums.front())
				told += (told.back() == '1' ? "+" : ", ") + std::to_string(value);
			// These take one, two and three bytes in UTF-8, so splitting by bytes would tear the
			// last two apart.
			for (const std::string &character : convertStringToArray("aé王"))
				told += " " + character;
			ZadaDShowMsgTip(told);
		});
	}

private:
	// Its colours fill the whole square, its alpha lies beside them. The hand goes there and back.
	void showSplitPicture()
	{
		constexpr int side = 128;
		Pixels colours(side, side), alpha(side, side);
		for (int y = 0; y < side; y++)
			for (int x = 0; x < side; x++) {
				// The lowest byte grows with x and the next one with y. The largest value is 2 *
				// 127 = 254, so neither spills into its neighbour.
				colours.at(x, y) = 0xff000000u | uint32_t(2 * x) | uint32_t(2 * y) << 8 | 0x500000u;
				// The mask sits in the lowest byte: 255 inside a circle of radius 62 around the
				// middle, 0 outside. The top byte is full in both cases, so it doesn't tell them
				// apart.
				alpha.at(x, y) = std::hypot(x - side / 2, y - side / 2) < side / 2 - 2 ? 0xff0000ffu : 0xff000000u;
			}
		// Registered under the colour texture's name plus "@alpha.png", and before the sprite is
		// made from that texture; the two names must keep matching.
		director().pictures().addTexture("splitPicture@alpha.png", make<Texture>(std::move(alpha), "splitPicture@alpha.png"));
		auto hand = make<RadialSprite>(make<Sprite>(make<Texture>(std::move(colours), "splitPicture")));
		hand->setPosition(0, -90);
		hand->setScale(0.6);
		child("radial")->addChild(hand);
		auto turn = [this, hand] {
			// Swaps between the two ends: 380 - 20 = 360, then 380 - 360 = 20.
			angle_ = 380 - angle_;
			tween_.To([hand] { return hand->getEndAngle(); }, [hand](double angle) { hand->setEndAngle(angle); }, angle_, 1.5);
		};
		// The finished tween calls turn again, which keeps the hand going without an end. Ease and
		// callback are set before the first turn so that they hold for it too.
		tween_.SetEase("inOutSine").OnComplete(turn);
		turn();
	}

	void showTabs()
	{
		auto told = [this](int, const std::string &name) {
			if (node.isRunning()) // the first choice is made before
				ZadaDShowMsgTip(name);
		};
		auto tabs = child("tabs")->as<commonTabBtn>();
		tabs->initView({.tabNum = 4,
						.defaultClick = 2,
						.tabsetArray = {{.title = "Day", .handle = told},
										{.title = "Week", .handle = told},
										{.title = "Month", .handle = told},
										{.title = "Year", .handle = told}},
						.size = Size{600, 63},
						.hasBgSelect = true});
		tabs->setRedPointState(1, true);
		tabs->setBigRedPointCount(3, 7);
		auto slim = child("tabsEX")->as<commonTabBtnEX>();
		slim->setContentSize({620, 48});
		slim->setChooseLight();
		slim->initView({.tabNum = 3,
						.tabsetArray = {{.title = "North", .handle = told},
										{.title = "East", .handle = told},
										{.title = "South", .handle = told}}});
		slim->setRedPointState(2, true);
		slim->setNewState(3, true);
	}

	void showDropBox()
	{
		std::vector<Value> entries;
		for (int i = 1; i <= 20; i++)
			entries.push_back(Value::table({{"name", "Entry " + std::to_string(i)}}));
		auto box = child("dropBox")->as<commonDropBox>();
		box->initConfig({});
		box->initData(std::move(entries));
		box->initView();
	}

	void showSliders()
	{
		child("slider")->as<commonSlider>()->initData({.minValue = 1, .maxValue = 1500, .curValue = 400});
		auto own = child("ownSlider")->as<commonCustomSlider>();
		own->initData(0, 10, 2.5);
		own->setShowType(commonCustomSlider::topBoxWithMax);
		auto badge = child("btnBadge");
		// The funcName is the key that links a slider to its function, so both must spell it
		// alike.
		child("tuning")->as<commonTestSlider>()->initData(
			{{.funcName = "setRotation", .maxValue = 360}},
			{{"setRotation", [badge](double angle) { badge->setRotation(angle); }}});
	}

	void showRing()
	{
		auto ring = child("ring")->as<ActionLayer>();
		ring->setDataRound(true);
		ring->setCellBounceRatio(1);
		ring->init(
			"createCardMove", 7, 9,
			[] {
				auto card = make<Sprite>("bg_inner_01", Size{110, 150});
				// Lets the number fade together with its card.
				card->setCascadeOpacityEnabled(true);
				auto number = make<Label>("", 36.0);
				number->setPosition(55, 75);
				card->addChild(number, 0, "number");
				return card;
			},
			[](Node &card, int item) { card.find<Label>("number")->setString(std::to_string(item)); });
	}

	void showRedPoint()
	{
		redPoint_ = make<Node>();
		node.addChild(redPoint_, 10);
		redPoint_->as<commonRedPointLayer>()->initWithData({.number = "7",
															.sender = child<Button>("btnBadge"),
															.callBack = [](auto &) { ZadaDShowMsgTip("The dot has burst"); },
															.autoEnableTouch = true,
															.mailItem = {child("btnBadge")}});
	}

	AnchoringLayout chain_;
	DOTween tween_;
	double angle_ = 20;
	Ref<Node> redPoint_;
};

const Screen<testOlderControls> testOlderControlsScreen{"testOlderControls"};
const CheatGroup older{CheatGroup::programmers, 48, "旧控件", [] {
						   return std::vector<CheatButton>{{"旧控件", opensBox("testOlderControls")},
														   {"旧函数", opensBox("testOlderNames")},
														   {"旧部件", opensBox("testOlderPieces")},
														   {"联盟boss宝箱", opensBox("testBossChests")}};
					   }};

} // namespace game::developer
