#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/ResourceHelper.h"
#include "app/common/read/itemRead.h"
#include "app/common/read/skinRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/UIUtil.h"
#include "app/common/ui/msgTip.h"
#include "app/common/ui/touchPanel.h"
#include "app/game/commonView/items/CommonItemView.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/PlayerBagCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "server/ResourceEnum.h"

namespace game {

namespace {

class HeadCell : public View {
public:
	struct Record {
		ItemInfo head;
		bool isOwned = false;
	};
	explicit HeadCell(Node &cell) : View(cell) {}
	void init(const Record &record, int)
	{
		child("CommonItemView")->as<CommonItemView>()->init(record.head);
		child("labOwned")->setVisible(record.isOwned);
		setLocalString(child<Label>("labOwned"), i18nt("thing_owned"));
	}
};

} // namespace

// A pack of portraits for the player: the chosen one is tried on before it is taken.
class PlayerHeadChoose : public touchPanel {
public:
	struct Args {
		int64_t itemID = 0;
		int dressType = SkinTypeEnum::KING_HEAD;
		static Args from(const Value &data)
		{
			return {data["itemID"].toWhole(), data["dressType"].toInt(SkinTypeEnum::KING_HEAD)};
		}
	};
	explicit PlayerHeadChoose(Node &layout) : touchPanel(layout)
	{
		setIsHidePrePanel(false);
		child<Button>("btnUse")->setClickCallback([this] { use(); }, "sound_common_confirmed");
	}

	void onInit(const Args &args)
	{
		args_ = args;
		places_.clear();
		std::vector<HeadCell::Record> heads;
		int place = 0;
		for (const Value &entry : itemRead::getItemBase(args.itemID)["parameter"].at(1).items()) {
			ItemInfo head = ItemInfo::from(entry);
			place++;
			if (skinRead::getSkinTypeForDecorateID(head.id) != args.dressType)
				continue;
			heads.push_back({head, ResourceHelper::haveResource(head.type, head.id)});
			places_.push_back(place);
		}
		heads_ = heads;
		chosen_ = heads.empty() ? 0 : int(std::ranges::min_element(heads, {}, objections) - heads.begin()) + 1;
		Ref<ScrollView> list = child<ScrollView>("scrollView");
		auto cells = cellsOf<HeadCell>(child("headCell"), heads, [this, list](HeadCell &cell, auto &, int index) {
			auto item = cell.child("CommonItemView")->as<CommonItemView>();
			item->setScroll(list);
			item->setCustomTouchHandler([this, index](const ItemInfo &) { choose(index); });
			cell.child("frameSelect")->setVisible(index == chosen_);
		});
		list->as<commonAutoScrollList>()->updateScrollView(std::move(cells), {.columns = 4, .paddingTop = 6});
		choose(chosen_);
	}

private:
	// Who takes what is chosen for him gets something new, for good, that fits him.
	static std::tuple<bool, bool, bool> objections(const HeadCell::Record &one)
	{
		Value row = skinRead::getDecorate(one.head.id);
		int gender = row["gender"].toInt();
		return {one.isOwned, row["limitTime"].toInt() > 0, gender && gender != ctrl<PlayerBaseCtr>().getSex()};
	}

	void onMessageListener() override
	{
		listen("MESSAGE_SERVER_ITEM_OPTIONAL", [this](const Value &answer) {
			if (answer["isSuccess"].toBool())
				closePanel();
		});
	}

	void choose(int index)
	{
		if (!index)
			return;
		chosen_ = index;
		const ItemInfo &head = heads_[size_t(index) - 1].head;
		Value dress = ctrl<PlayerBaseCtr>().getDress().clone(), row = skinRead::getDecorate(head.id);
		bool isHead = args_.dressType == SkinTypeEnum::KING_HEAD;
		dress.set(isHead ? "headID" : "headFrameID", row["lookID"]);
		if (isHead)
			dress.set("avatar", ""); // his own picture would hide it
		UIUtil::updateHeadNode(*child("nodeHead"), dress);
		setLocalString(child<Label>("txtName"), i18nt(ResourceHelper::getName(head)));
		Value lasts = skinRead::getItemShowTimeDesc(head.id);
		child("labLimit")->setVisible(bool(lasts));
		if (lasts)
			setLocalString(child<Label>("labLimit"), i18nt("thing_lasts", {{"time", lasts}}));
		child<ScrollView>("scrollView")->as<commonAutoScrollList>()->renderAgain();
	}

	void use()
	{
		if (chosen_)
			ctrl<PlayerBagCtrl>().item_optional_req(args_.itemID, 1, Value::list({places_[size_t(chosen_) - 1]}));
		else
			ZadaDShowMsgTip(i18n(512062));
	}

	Args args_;
	std::vector<HeadCell::Record> heads_;
	std::vector<int> places_; // of each in the pack, from 1
	int chosen_ = 0;          // the same among those that are shown; 0: there is none
};

const Screen<PlayerHeadChoose> playerHeadChooseScreen{"PlayerHeadChoose"};

} // namespace game
