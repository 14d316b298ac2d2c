#include "app/common/read/guardRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/touchPanel.h"
#include "app/game/commonView/commonAutoScrollList.h"
#include "app/game/commonView/commonTableUI.h"
#include "app/game/guards/guardLooks.h"

namespace game {

namespace {

// A kind of troop at its highest level.
class KindCell : public View {
public:
	using Record = int; // troopsID
	explicit KindCell(Node &cell) : View(cell)
	{
		auto button = child<Button>("btnDetail");
		button->setSwallowTouches(false);
		button->setMovableClickDisabled(true);
		button->setActionTarget(Ref<Node>(&cell));
		button->setClickCallback([this] {
			gUIMgr->showBox("GuardAttributeDetail", Value::table({{"troopsID", id_}, {"level", GuardRead::getGuardMaxLevel(id_)}}));
		});
		child("nodeTeamName")->setVisible(false);
		child("frameSelect")->setVisible(false);
	}
	void init(int troopsID, int)
	{
		id_ = troopsID;
		guards::showTroop(*this, id_);
		guards::showLevel(*this, id_, GuardRead::getGuardMaxLevel(id_));
	}

private:
	int id_ = 0;
};

} // namespace

// All kinds of troops that there are, the rarest first.
class GuardAtlasView : public touchPanel {
public:
	using touchPanel::touchPanel;
	void onInit()
	{
		camps_.init({.parent = child("nodeElements"), .selectedIndex = 1, .tableChangleCallback = [this](int tab, auto) { show(tab - 1); }});
	}

private:
	void show(int camp)
	{
		constexpr int rarest = 5;
		std::vector<int> kinds;
		for (int rarity = rarest; rarity >= 1; rarity--)
			for (const Value &row : GuardRead::getGuardBaseRarityList(rarity))
				if (!camp || row["camp"] == camp)
					kinds.push_back(row["index"].toInt());
		auto list = child<ScrollView>("guardScrollView");
		auto cells = cellsOf<KindCell>(child("guardItem"), std::move(kinds), [list](KindCell &cell, int, int) { cell.child<Button>("btnDetail")->setCheckScroll(list); });
		list->as<commonAutoScrollList>()->updateScrollView(std::move(cells), {.columns = 4, .cellSize = Size{138, 204}, .paddingTop = 6, .paddingBottom = 6});
		list->jumpToTop();
	}
	commonTableUI camps_;
};

const Screen<GuardAtlasView> screen{"GuardAtlasView"};

} // namespace game
