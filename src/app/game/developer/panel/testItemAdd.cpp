/*
 * Lists the rows of the server table item_base, narrowed by a search text, and turns a tap on one
 * into a pick. testItemAdd::show() rebuilds the list each time the text changes, and a row's
 * callback decides between the function given to setAddItemFun() and a box that asks for a count.
 * That box, testAddItemView, gets type and id through its Args, keeps a text field and a slider in
 * step, and sends the request through PlayerCheatCtr.
 */
#include "app/game/developer/panel/testItemAdd.h"

#include "app/common/ConfigManager.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/itemRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/touchPanel.h"
#include "app/game/developer/panel/grants.h"
#include "app/game/developer/panel/typedNumber.h"
#include "engine/base/Fields.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "engine/widget/EditBox.h"
#include "engine/widget/Slider.h"
#include "server/ResourceEnum.h"

#include <algorithm>
#include <cmath>

namespace game::developer {

namespace {

void showItem(const View &view, int64_t itemID)
{
	view.child<Sprite>("iconItem")->setSpriteFrame(itemRead::getItemIcon(itemID), false);
	setLocalString(view.child<Label>("labName"), i18nt(itemRead::getItemBase(itemID)["itemName"]));
}

// How many of it the player gets: typed, by a slider, or one more and one less.
class testAddItemView : public touchPanel {
public:
	struct Args {
		int type = 0;
		int64_t id = 0;
		FIELDS(type, id)
		static Args from(const Value &data) { return fromRecord<Args>(data); }
	};
	explicit testAddItemView(Node &layout) : touchPanel(layout)
	{
		setIsHidePrePanel(false);
		setHaveTextField(true);
		child<Label>("labTitle")->setString("添加物品");
		child<Label>("labQuit")->setString("点击空白处退出");
		child<Button>("btnDefine")->setTitleText("来一波");
		// This handler writes only the slider. The text stays as typed, even above most, and
		// give() limits it later. 500000 typed gives the fraction 500000 / 999999, about 0.5.
		editBox->addEditBoxEventListener([this](EditBox &, EditBoxEvent event) {
			if (event == EditBoxEvent::changed)
				sliderSweep->setFraction(double(std::clamp<int64_t>(count(), 0, most)) / most);
		});
		// The product is cut down to a whole number and kept at 1 or more: the fraction 0.5
		// becomes 499999, and 0 becomes 1.
		sliderSweep->addSliderEventListener([this](Slider &slider, SliderEvent) {
			editBox->setString(std::to_string(std::max<int64_t>(1, int64_t(slider.getFraction() * most))));
		});
		child<Button>("btnReduce")->setClickCallback([this] { setCount(count() > 1 ? count() - 1 : count()); });
		// A typed count at or above most is written back as it is, not lowered to most.
		child<Button>("btnAdd")->setClickCallback([this] { setCount(count() < most ? count() + 1 : count()); });
		child<Button>("btnDefine")->setClickCallback([this] { give(); });
	}
	void onInit(const Args &item)
	{
		item_ = item;
		showItem(*this, item.id);
		setCount(1);
	}

private:
	// The slider's full scale, and also the most that one request asks for.
	static constexpr int64_t most = 999999;

	// The text field is the only place where the count is kept, so callers read it anew each time.
	int64_t count() const // 0: what was typed is no number
	{
		return numberIn<int64_t>(editBox->getString()).value_or(0);
	}
	void setCount(int64_t count)
	{
		editBox->setString(std::to_string(count));
		sliderSweep->setFraction(double(std::clamp<int64_t>(count, 0, most)) / most);
	}
	// A count below 1, which includes text that is no number, sends nothing and leaves the box
	// open. 2000000 typed is sent as 999999. The box closes without waiting for an answer.
	void give()
	{
		if (count() < 1 || !hasCtrl<PlayerCheatCtr>())
			return;
		ctrl<PlayerCheatCtr>().requestOptionResource(item_.type, item_.id, std::min(count(), most));
		closePanel();
	}

	Ref<EditBox> editBox = child<EditBox>("editBox");
	Ref<Slider> sliderSweep = child<Slider>("sliderSweep");
	Args item_;
};

// The id is held twice: as a number for sorting and picking, and as text so that the search can
// match it like the name.
struct ItemEntry {
	int64_t id = 0;
	std::string name, number;
};

// Fills only its own icon and texts. What a tap does is set by testItemAdd::show(), which knows
// whether a host waits for a pick.
class testItemAddListItem : public View {
public:
	using Record = ItemEntry;
	explicit testItemAddListItem(Node &row) : View(row)
	{
		auto touch = child<Button>("btnTouch");
		touch->passDrags();
	}
	void init(const ItemEntry &item, int)
	{
		showItem(*this, item.id);
		child<Label>("labID")->setString(item.number);
	}
};

std::vector<ItemEntry> allItems()
{
	std::vector<ItemEntry> items;
	for (auto [id, row] : gConfig->getServerTable("item_base").entries())
		items.push_back({id.toWhole(), i18n(row["itemName"]), id.toText()});
	std::sort(items.begin(), items.end(), [](auto &a, auto &b) { return a.id < b.id; });
	return items;
}

// testMail asks the UI manager for the list by this same string, so the two have to agree.
const Screen<testItemAdd> list{"testItemAdd"};
const Screen<testAddItemView> box{"testAddItemView"};

} // namespace

testItemAdd::testItemAdd(Node &layout) : testPanel(layout)
{
	setHaveTextField(true);
	child<Label>("labItem")->setString("道具图标");
	child<Label>("labItemName")->setString("道具名称");
	child<Label>("labItemID")->setString("道具ID");
	child<EditBox>("editBox")->setPlaceHolder("输入道具中/英文");
	child<EditBox>("editBox")->addEditBoxEventListener([this](EditBox &edit, EditBoxEvent event) {
		if (event == EditBoxEvent::changed)
			show(edit.getString());
	});
}

void testItemAdd::init()
{
	show(child<EditBox>("editBox")->getString());
}

// Reads the whole table anew for each call, then keeps the entries whose name or number fits the
// text.
void testItemAdd::show(const std::string &typed)
{
	auto view = child<ScrollView>("scrollView")->as<commonAutoScrollList>();
	view->updateScrollView(
		cellsOf<testItemAddListItem>(child("nodeItem"), searched(allItems(), typed, &ItemEntry::name, &ItemEntry::number),
									 [this](testItemAddListItem &row, const ItemEntry &item, int) {
										 // pick_ is looked at when the tap comes, not when the row
										 // is built. So a host may call setAddItemFun() after
										 // init() has filled the list, as testMail does.
										 row.child<Button>("btnTouch")->setClickCallback([this, id = item.id] {
											 ItemInfo info;
											 info.type = ResourceTypeEnum::ITEM;
											 info.id = id;
											 info.count = 1;
											 if (pick_)
												 pick_(info);
											 else
												 gUIMgr->showTip<testAddItemView>({ResourceTypeEnum::ITEM, id});
										 });
									 }));
	view->_jumpIndexToTop();
}

} // namespace game::developer
