/*
 * Draws 441 kingdoms as coloured squares and lets the game's ways of going to a map be tried from
 * buttons and taps. A tap is turned into a kingdom and handed to ZadaDGotoWorldMapPoint; the sheet
 * itself is redrawn by show() when the goto message arrives. shown_ is the kingdom in the middle
 * of all this: it answers the WorldMap questions, places the troop and picks the colours. A row of
 * VIP signs and alliance flags is built once beside it.
 */
#include "app/common/helpers/kingdomPointDefine.h"
#include "app/common/ui/msgTip.h"
#include "app/game/developer/panel/cheatButtons.h"
#include "app/game/developer/testPanel.h"
#include "app/game/gameFlow/mgr/worldMapDefine.h"
#include "engine/draw/DrawNode.h"
#include "engine/text/Label.h"

// The world as a sheet of kingdoms, on which the ways that lead to a map can be tried: ./dev run --open worldMapView
namespace game::developer {

class worldMapView : public testPanel, public WorldMap {
public:
	using Args = Value; // {kingdomID, tilePoint {x, y}, isSelected, layInstance, layInstanceData}
	explicit worldMapView(Node &layout) : testPanel(layout)
	{
		child("sheet")->addChild(drawn_);
		auto touched = child<Widget>("sheet");
		touched->setTouchEnabled(true);
		touched->addTouchEventListener([this](Widget &sheet, TouchPhase phase) {
			if (phase == TouchPhase::ended)
				goTo(sheet.toNode(sheet.getTouchEndPosition()));
		});
		on("btnCity", [] { ZadaDGotoCityBuild(Value::table({{"bid", "btnAcademy"}})); });
		on("btnPyramid", [this] {
			ZadaDGotoWorldMapPoint({.tilePoint = Point{5, 5}, .kingdomID = 2001, .inPyramid = true});
			// The jump names kingdom 2001, which lies outside the sheet; set afterwards, so that
			// the current kingdom is again the one shown here.
			worldMapDefine->currentMapKindomID = shown_;
		});
		on("btnTroop", [this] {
			auto troop = ZadaDCreateTroopNode("arrow_public_02");
			// Squares are placed relative to drawn_, but the troop is a child of the sheet, so the
			// position of drawn_ is added.
			troop->setPosition(drawn_->getPosition() + place(kingdomPointDefine::getKingdomPointWithID(shown_)));
			child("sheet")->addChild(troop);
			ZadaDGotoWorldMoveLine(1);
		});
		on("btnWarning", [] {
			if (auto warning = ZadaDGetRedWarnning())
				warning->setVisible(!warning->isVisible());
		});
		listen("MESSAGE_WORLD_MAP_GOTO_TILEPOINT", [this](const Value &goal) { show(goal); });
		listen("MESSAGE_WORLD_MAP_SHOW_TROOPTIP",
			   [](const Value &line) { ZadaDShowMsgTip("The troop on line " + line["moveLineID"].toText()); });
		showVIP();
	}
	void onInit(const Args &goal)
	{
		// A goal without a kingdom means kingdom 1, here as in show().
		worldMapDefine->currentMapKindomID = goal["kingdomID"].toInt(1);
		show(goal);
	}

	std::optional<Point> getClosestInstanceFromManager(const Value &, bool, const Value &) const override
	{
		// The arguments don't matter here: the closest one is simply the point of the shown
		// kingdom.
		return getDisplayCenterTilePoint();
	}
	Point getDisplayCenterTilePoint() const override { return kingdomPointDefine::getKingdomPointWithID(shown_); }

private:
	static constexpr double side = 28;
	static Point place(Point kingdom) { return kingdom * side; }

	void goTo(Point touched)
	{
		// The reverse of place(): a touch 65 to the right of the middle is 65 / 28 = 2.32, which
		// rounds to kingdom column 2.
		Point at = (touched - drawn_->getPosition()) * (1 / side);
		int id = kingdomPointDefine::getKingdomIDWithPoint({std::round(at.x), std::round(at.y)});
		// 0 means that no kingdom lies there, and the tap is ignored.
		if (id)
			ZadaDGotoWorldMapPoint({.tilePoint = Point{std::round(at.x), std::round(at.y)}, .isSelected = true, .kingdomID = id});
	}

	void show(const Value &goal)
	{
		using namespace kingdomPointDefine;
		// Keeps the number on the sheet, so a goal such as 2001 shows kingdom 441.
		shown_ = std::clamp(goal["kingdomID"].toInt(1), 1, 441);
		drawn_->setPosition(child("sheet")->getContentSize().width / 2, child("sheet")->getContentSize().height / 2);
		drawn_->clear();
		auto neighbours = getNeighbourKingdoms(shown_);
		for (int id = 1; id <= 441; id++) {
			Point at = place(getKingdomPointWithID(id));
			// Ring around the first kingdom, if numbers run outwards in squares: 1 gives 0, 2 to 9
			// give 1, 10 to 25 give 2, and 441 gives 10. Odd rings are painted darker to tell them
			// apart.
			int ring = int(std::ceil((std::sqrt(double(id)) - 1) / 2));
			// The order matters: the shown kingdom wins over a neighbour, and a neighbour over the
			// colour of its ring.
			Color color = id == shown_                                                              ? Color{230, 170, 40, 255}
						  : std::find(neighbours.begin(), neighbours.end(), id) != neighbours.end() ? Color{120, 170, 90, 255}
						  : ring % 2                                                                ? Color{110, 90, 60, 255}
																									: Color{140, 116, 80, 255};
			// One pixel is left free on each side, so squares of 26 stand in cells of 28 with a
			// gap of 2 between them.
			drawn_->rectangle({at.x - side / 2 + 1, at.y - side / 2 + 1, side - 2, side - 2}, color);
		}
		std::string text = ZadaDGetKingdomName(shown_) + ". Above, below, left, right:";
		for (int id : neighbours)
			text += " " + std::to_string(id);
		child<Label>("labKingdom")->setString(text);
	}

	void showVIP()
	{
		int place = 0;
		for (int level : {3, 5, 8, 9, 12, 17, 20, 24}) {
			auto sign = make<Node>();
			sign->setContentSize(60, 60);
			// Signs are 60 wide and 76 apart: they start at 12, 88, 164 and so on. This local
			// place hides the function of the same name.
			sign->setPosition(12 + 76 * place++, 0);
			sign->addChild(ZadaDSetVipImage(level));
			ZadaDGetVIPEffectByLv(sign, level);
			child("rowVIP")->addChild(sign);
		}
		for (int flagID : {1, 2, 3}) {
			auto flag = ZadaDGetAllianceFlagByFid(flagID, flagID == 3);
			// Flags 1, 2 and 3 stand at 16, 112 and 208.
			flag->setPosition(flagID * 96 - 80, 40);
			child("rowFlags")->addChild(flag);
		}
	}

	Ref<DrawNode> drawn_ = make<DrawNode>();
	int shown_ = 1;
};

const Screen<worldMapView> worldMapViewScreen{"worldMapView"};
const CheatGroup map{CheatGroup::programmers, 49, "世界地图", [] {
						 return std::vector<CheatButton>{
							 {"The world", does([] { ZadaDGotoWorldMapPoint(); })},
							 {"The academy", does([] { ZadaDGotoCityBuild(Value::table({{"bid", "btnAcademy"}})); })}};
					 }};

} // namespace game::developer
