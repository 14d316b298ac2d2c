/*
 * Fills a scrolling table of council posts, either with what a post adds to its holder or with
 * what it brings to the houses. onInit picks the mode from args.type and shows the heading row
 * that goes with it. It then builds one flat list of records in which a family title precedes its
 * posts, and a Row shows its record either as a title or as a post with up to five figures.
 */
#include "app/game/council/CouncilDetailView.h"

#include "app/common/helpers/attributes.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/dispatchRead.h"
#include "app/common/read/mainUIRead.h"
#include "app/common/read/resourceRead.h"
#include "app/game/commonView/boxes/nodeTips.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/CouncilCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/DispatchCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemUnlockCtrl.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Container.h"
#include "engine/text/Label.h"

namespace game {

const Screen<CouncilDetailView> councilDetailViewScreen{"CouncilDetailView"};

using CouncilConfig::CouncilType;

constexpr size_t columns = 5;
constexpr double columnWidth = 66;

// The first place of each kind of house that the game has. Their columns stand beside the posts.
static std::vector<int> housesInTable()
{
	std::vector<int> houses{gDispatchType::TAX, gDispatchType::VISIT_NEW_POS_ONE, gDispatchType::CONGRESS_POS_ONE,
							gDispatchType::PRODUCE_POS_ONE, gDispatchType::TRAINCAMP_POS_ONE};
	// Houses that aren't built drop out, so onInit has to cope with zero to five of them. The
	// order kept here is the order of the columns, for icons and figures alike.
	std::erase_if(houses, [](int place) { return !SystemUnlockCtrl::isBuilt(dispatchRead::getSystemOf(place)); });
	return houses;
}

// A post with figures beside it, or the title of a family of posts.
class CouncilDetailView::Row : public View {
public:
	struct Record {
		int post = 0, family = 0; // a family alone is a title
		std::vector<Value> values = {};
	};
	using View::View;
	void init(const Record &record, int)
	{
		child("nodeFamily")->setVisible(record.family);
		child("nodePost")->setVisible(!record.family);
		if (record.family) {
			setLocalString(child<Label>("labFamily"), i18nt(*CouncilConfig::CouncilTitleName.find(record.family)));
			return;
		}
		Value post = ctrl<CouncilCtrl>().getPositionCfgForId(record.post);
		child("iconPost")->setVisible(bool(post));
		if (post)
			child<Sprite>("iconPost")->setSpriteFrame(resourceRead::getIcon(post["positionIcon"].toWhole()), false);
		setLocalString(child<Label>("labPost"), i18nt(post ? post["positionName"] : Value(570004)));
		// Goes by the labels and not by the values: a short record blanks the labels left over,
		// and values past the fifth are ignored.
		for (size_t i = 0; i < columns; i++)
			setLocalString(child<Label>("labValue" + std::to_string(i + 1)),
						   i < record.values.size() ? record.values[i] : Value(""));
	}
};

void CouncilDetailView::onInit(const Args &args)
{
	bool isDispatch = args.type == ContentType::Dispatch;
	setLocalString(child<Label>("txtTitle"), i18nt(isDispatch ? 570010 : 570011));
	setLocalString(child<Label>("labTip"), i18nt(isDispatch ? 570026 : 570027));
	child("rowSymbols")->setVisible(!isDispatch);
	child("rowHouses")->setVisible(isDispatch);
	std::vector<int> houses = housesInTable();
	// Up to three houses can leave a free column between neighbours, as 3 * 2 = 6 is within 5 + 1.
	// Four would need seven columns, and the unsigned index for the figures below would wrap under
	// zero.
	size_t apart = houses.size() * 2 <= columns + 1 ? 2 : 1; // a few have more room
	auto icons = child<Container>("rowHouses");
	icons->setSpacing(icons->getSpacing().x + static_cast<double>(apart - 1) * columnWidth);
	for (size_t i = 0; i < columns; i++) {
		auto icon = child<Sprite>("iconHouse" + std::to_string(i + 1));
		icon->setVisible(i < houses.size());
		if (i >= houses.size())
			continue;
		int systemID = dispatchRead::getSystemOf(houses[i]);
		icon->setSpriteFrame(dispatchDefaultConfigRead::getCfg(systemID)["systemIcon"].toText(), false);
		UIUtil::createSpriteResourceTip(icon, {}, {.desc = mainUIRead::getBtnName(systemID), .parent = icon});
	}
	std::vector<Row::Record> rows;
	// The table of houses starts at post 0, which precedes the families and gets no title. Titles
	// go before posts such as 1 and 4, where a new group of three begins.
	for (int post = isDispatch ? 0 : 1; post <= CouncilType::CONSUL3; post++) {
		if (post % 3 == 1)
			rows.push_back({.family = CouncilConfig::familyOf(post)});
		Row::Record row{.post = post};
		if (isDispatch) {
			row.values.resize(columns, Value(""));
			// Columns fill from the right: three houses two apart land in 0, 2 and 4, four houses
			// one apart in 1 to 4.
			for (size_t i = 0; i < houses.size(); i++)
				row.values[columns - 1 - (houses.size() - 1 - i) * apart] = DispatchCtrl::getDispatchEffectTxt(houses[i], post);
		} else {
			// Figure and gap alternate, so three attributes stand in labels 1, 3 and 5. The sixth
			// entry is a gap that Row doesn't read.
			for (auto &added :
				 AttributeFormater::formatAttrByAttrList(ctrl<CouncilCtrl>().getPositionCfgForId(post)["attributeAdd"])) {
				row.values.push_back(i18nt(132056, {{"attr", added.value}}));
				row.values.push_back(""); // they have more room
			}
		}
		rows.push_back(std::move(row));
	}
	child<ScrollView>("scrollView")
		->as<commonAutoScrollList>()
		->updateScrollView(cellsOf<Row>(child("_detailItem"), std::move(rows)));
}

} // namespace game
