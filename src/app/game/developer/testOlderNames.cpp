/*
 * Tries older helper functions by their own names and shows what they do to labels, nodes,
 * resources and small mock screens. The constructor runs the show methods on named places of the
 * layout, writes the results of the list, text and bit helpers into one label, and leaves loading,
 * rewards, recovery and the popup to buttons. The show methods pass nothing to each other through
 * members of the class.
 */
#include "app/common/TableStream.h"
#include "app/common/helpers/labelEffects.h"
#include "app/common/helpers/olderNames.h"
#include "app/common/helpers/olderServices.h"
#include "app/common/helpers/olderTools.h"
#include "app/common/helpers/screenFitting.h"
#include "app/common/ui/Screens.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/common/ui/olderUtil.h"
#include "app/game/developer/testPanel.h"
#include "engine/draw/ColorLayer.h"
#include "engine/draw/Sprite.h"
#include "server/ResourceEnum.h"

// What older screens do with labels, nodes, lists and services, under their own names: ./dev shot testOlderNames
namespace game::developer {

class testOlderNames : public testPanel {
public:
	explicit testOlderNames(Node &layout) : testPanel(layout)
	{
		showLabels();
		showNodes();
		showThings();
		showFitted("plainScreen", "");
		showFitted("advertScreen", "testOlderNames");
		child<Label>("labTexts")->setString(texts());
		on("btnWait", [this] {
			ZadaDShowLoading();
			node.after(2, [] { ZadaDCloseLoading(); });
		});
		on("btnWon", [this] {
			UIUtil::playResourceRewardFly(Ref<Node>(&node), {{{ResourceTypeEnum::GOLD, ResourceIDEnum::GOLD, 250}},
															 {{ResourceTypeEnum::FOOD, ResourceIDEnum::FOOD, 300}}});
		});
		on("btnRecover", [] { // all screens are lost: the main one comes back
			gUIMgr->closeAll();
			gUIMgr->checkAndRecoverMgr();
		});
		on("btnPopup", [this] { ZadaDAddPopupWindow(*this, [](int) { ZadaDShowMsgTip("Told when nothing else is open"); }); });
	}

private:
	void showLabels()
	{
		ZadaDShowOutlLine(*child<Label>("labEdge"), {160, 40, 20}, 3);
		ZadaDShowShadow(*child<Label>("labShadow"), {20, 60, 160}, {4, -4}, 2);
		ZadaDDrawTextUnderLine(*child<Label>("labLine"), {.color = {200, 30, 30}, .width = 4});
		child("described")
			->addChild(ZadaDCreateGroupLabel(
				{.text = "By a description", .size = 22, .color = {30, 90, 30}, .outline = TextStyle::Line{{255, 255, 255}, 2}}));
		UIUtil::labelFontModleAdapt(*child<Label>("labNarrow"), "As large as there is room", {"xxl", "l", "s", "xs"}, 180);
		ZadaDCreateTimerLabel(*child<Label>("labTimer")).startCountdown(90);
	}

	// Pictures in a row, from the right end and the last one first; one in another hue, one on a plain ground.
	void showNodes()
	{
		NodeList icons;
		for (int i = 0; i < 4; i++) {
			icons.push_back(make<Sprite>("icon_item_1001", Size{70, 70}));
			icons.back()->setPosition(0, 45);
			child("row")->addChild(icons.back());
		}
		// Four icons of 70 and gaps of 10, 10 and 30 add up to 330, the same as the first argument
		// and the width of the ground below.
		ZadaDAlignNodeArrayKeepOrder(330, icons, true, {10, 10, 30}, true);
		UIUtil::SetNodeHSL(*icons[0], {.u_dH = 120});
		// Hung at -1, so it lies behind the icons already in the row.
		Ref<Node> ground = ZadaDCreateColorLayer({330, 90}, Color{90, 60, 30, 90});
		child("row")->addChild(ground, -1);
	}

	void showThings()
	{
		ItemInfo food;
		food.type = ResourceTypeEnum::FOOD, food.id = ResourceIDEnum::FOOD, food.count = 300;
		ZadaDBindCommonItem(*child("thing"), food);
		EnoughRes has = ZadaDEnoughRes(food.id, food.count);
		child<Label>("labThing")->setString(std::to_string(has.owned) + (has.isEnough ? ", enough" : ", too little"));
	}

	// A small copy of a screen, fitted to the whole height or below an advert bar.
	void showFitted(const char *place, const std::string &futureName)
	{
		Ref<Node> small = child(place);
		auto ground = make<ColorLayer>(Color{200, 170, 110}, Size{640, 960});
		ground->setAnchorPoint({0, 0});
		small->addChild(ground, 0, "Size_bg");
		auto icon = make<Sprite>("icon_item_1001", Size{200, 200});
		icon->setPosition(320, 860);
		small->addChild(icon, 1, "Top_icon");
		// Both children have to be in place with their names before this call, which gets nothing
		// but the node and a screen name to work from.
		ZadaDDeviceFitOffset(*small, futureName);
		// The fit marks a screen with BelowAdvert when it leaves room for a bar; without the mark
		// the copy is finished.
		if (!small->has<BelowAdvert>())
			return;
		Ref<Node> bar = ZadaDCreateColorLayer({640, RECHARGE_AD_HEIGHT}, Color{200, 30, 30});
		// Read after the fit, so the bar starts at the upper edge of the ground even if its height
		// was changed.
		bar->setPositionY(ground->getContentSize().height);
		small->addChild(bar);
	}

	static std::string texts()
	{
		std::string told = "Large ones, sorted: ";
		// The filter drops 3, which isn't above 4, and the order is rising: 5 17 41.
		const Value largest = util::stream(Value::list({3, 41, 5, 17}))
								  .filter([](const Value &one, const Value &) { return Value(one.toInt() > 4); })
								  .sort([](const Value &a, const Value &b) { return a.toInt() < b.toInt(); })
								  .value();
		for (const Value &one : largest.items())
			told += one.toText() + " ";
		told += "\nCut at its commas:";
		for (const std::string &piece : ZadaDStringSplit("gold,food,feat", ","))
			told += " [" + piece + "]";
		// In bits these are 1100 and 1010: and gives 1000, or 1110, xor 0110, thus 8, 14 and 6.
		return told + "\n12 and 10, by their bits: " + std::to_string(mathBit::andOp(12, 10)) + " " +
			   std::to_string(mathBit::orOp(12, 10)) + " " + std::to_string(mathBit::xorOp(12, 10));
	}
};

const Screen<testOlderNames> testOlderNamesScreen{"testOlderNames"};

} // namespace game::developer
