/*
 * Shows a field for each configured resource and, below a line, what the player holds, and turns
 * the typed numbers into requests to PlayerCheatCtr. The constructor collects the rows from
 * resourceTypes and the resource configuration, then fill() lays out clones of three template
 * nodes from the top downwards. The add button reads the fields that fill() has stored in the
 * rows. The clear button doesn't use the rows and asks PlayerResourceCtr for the amounts of that
 * moment.
 */
#include "app/common/helpers/clipboard.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/publicResourceRead.h"
#include "app/common/ui/msgTip.h"
#include "app/game/developer/panel/PlayerCheatCtr.h"
#include "app/game/developer/panel/cheatTab.h"
#include "app/game/developer/panel/typedNumber.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerResourceCtr.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "engine/widget/EditBox.h"
#include "engine/widget/ScrollView.h"
#include "server/ResourceEnum.h"

namespace game::developer {

namespace {

// The requests need the type beside the id and fetch it with at(), which throws for an unknown id.
// So an id that onBtnClearRes() names must stand here too. The map is sorted, so the rows appear
// by ascending id.
const std::map<int64_t, int> resourceTypes = { // by resource id
	{10001, ResourceTypeEnum::GOLD},
	{10002, ResourceTypeEnum::FOOD},
	{10003, ResourceTypeEnum::CRYSTAL},
	{10004, ResourceTypeEnum::PLAYER_EXP},
	{10005, ResourceTypeEnum::PVE_STA},
	{10006, ResourceTypeEnum::PVP_STA},
	{10007, ResourceTypeEnum::BOSS_STA},
	{10008, ResourceTypeEnum::HONOR},
	{10009, ResourceTypeEnum::FEAT},
	{10010, ResourceTypeEnum::HERO_POINT},
	{10011, ResourceTypeEnum::FRIEND_POINT},
	{10016, ResourceTypeEnum::PROSPER_EXP},
	{10017, ResourceTypeEnum::HERO_POINT},
	{10018, ResourceTypeEnum::HERO_POINT_RARE},
	{10019, ResourceTypeEnum::CYCLE_EVENT_POINT},
	{10020, ResourceTypeEnum::PVE_COIN},
	{10021, ResourceTypeEnum::ADVENTURE_STA},
	{10022, ResourceTypeEnum::PVP_TOURNAMENT},
	{10030, ResourceTypeEnum::PVP_COIN},
	{10050, ResourceTypeEnum::VIP_EXP},
	{10060, ResourceTypeEnum::HUNT_COIN}};

int64_t countIn(std::string_view typed) // 0: it is none
{
	// One leading plus is cut off, so "+500" counts as 500, while a minus stays and takes away.
	// Text without a number becomes 0, which onAddResources() passes over.
	return numberIn<int64_t>(typed.substr(typed.starts_with('+') ? 1 : 0)).value_or(0);
}

// What the player has, with a field beside each resource for more or less of it. The amounts are those of the moment at which
// the panel was opened.
class cheatResourceView : public cheatTabView {
public:
	explicit cheatResourceView(Node &area) : cheatTabView(area)
	{
		child<Label>("labTitle")->setString("添加资源");
		bind("btnAddNoWhy", "我要添加", [this] { onAddResources(); });
		bind("btnClearRes", "清空资源", [] { onBtnClearRes(); });
		// An id without a configuration gets no row, hence neither a field nor an amount.
		for (auto &[id, type] : resourceTypes)
			if (Value cfg = publicResourceRead::getResourceCfg(id))
				rows_.push_back({id, cfg["name"]});
		fill();
	}

private:
	struct Row {
		int64_t id;
		Value name;
		// Null until fill() has cloned the cell. onAddResources() reads it without a check, so
		// fill() has to run over all rows first.
		Ref<EditBox> input = {};
	};
	void bind(const char *name, const char *title, std::function<void()> act)
	{
		auto button = child<Button>(name);
		button->setTitleText(title);
		button->setClickCallback(std::move(act));
	}

	// Fields two to a line, a line between, then a line for each amount.
	void fill()
	{
		constexpr double width = 640, gap = 100;
		auto scroll = child<ScrollView>("resourceScrollView");
		// An estimate with 100 for each row and 300 for the rest: 21 rows give 2400, and up to 6
		// rows stay at the least height of 900.
		double height = std::max(900.0, 100 * static_cast<double>(rows_.size()) + 300);
		scroll->setInnerContainerSize({width, height});
		// The upper edge of the next copy, counted down from the container's height because y
		// grows upwards. put() captures it by reference, so each change moves the copies that
		// follow.
		double top = height;
		auto put = [&](const char *name, double x) {
			Ref<Node> copy = child(name)->clone();
			copy->setVisible(true);
			copy->setAnchorPoint({0, 1});
			copy->setPosition(x, top);
			scroll->addChild(copy);
			return copy;
		};
		double cellHeight = child("Node_single_input")->getContentSize().height;
		for (size_t i = 0; i < rows_.size(); i++) {
			Row &row = rows_[i];
			// Even rows stand at x = 0, odd ones at 320.
			Ref<Node> cell = put("Node_single_input", i % 2 ? width / 2 : 0);
			row.input = View::childOf<EditBox>(*cell, "editbox1");
			row.input->setPlaceHolder(i18n(row.name));
			row.input->setMaxLength(10);
			View::childOf<Sprite>(*cell, "imgItem")->setSpriteFrame(publicResourceRead::getResourceIcon(row.id), false);
			// The line is finished after its right cell, or after the last cell if that one stands
			// alone on the left. With 21 rows, i = 20 is even but the last, so its line still gets
			// its height.
			if (i % 2 || i + 1 == rows_.size())
				top -= cellHeight;
		}
		top -= gap;
		Ref<Node> line = put("single_Image_line", 0);
		View::childOf<Label>(*line, "labTitle")->setString("玩家现有资源");
		top -= line->getContentSize().height;
		// Without both controllers the panel ends at the line, and the fields above it still
		// appear.
		if (hasCtrl<PlayerBaseCtr>() && hasCtrl<PlayerResourceCtr>()) {
			auto tell = [&](const std::string &icon, const Value &name, const std::string &shown, const std::string &copied) {
				Ref<Node> cell = put("Node_single_text", 0);
				top -= cell->getContentSize().height;
				View::childOf<Sprite>(*cell, "imgItem")->setSpriteFrame(icon, false);
				setLocalString(View::childOf<Label>(*cell, "labName"), name);
				View::childOf<Label>(*cell, "labNum")->setString(shown);
				// The text is captured by value because the click comes long after fill() has
				// returned. For amounts it is the plain number, without the separators of the
				// shown one.
				View::childOf<Button>(*cell, "btnCopy")->setClickCallback([copied] {
					ZadaDCopyText(copied);
					ZadaDShowMsgTip("复制成功");
				});
			};
			std::string playerID = ctrl<PlayerBaseCtr>().getPlayerID();
			tell("icon_item_225020001.png", "玩家ID", playerID, playerID);
			for (const Row &row : rows_) {
				int64_t count = ctrl<PlayerResourceCtr>().getResource(row.id);
				tell(publicResourceRead::getResourceIcon(row.id), i18nt(row.name),
					 ZadaDGetThousandsDivideStr(static_cast<double>(count)), std::to_string(count));
			}
		}
		// The templates can be hidden last because put() makes each copy visible by itself.
		for (const char *name : {"Node_single_input", "single_Image_line", "Node_single_text"})
			child(name)->setVisible(false);
		scroll->jumpToTop();
	}

	void onAddResources()
	{
		// Each field with a number other than 0 becomes a request of its own. The fields keep
		// their text, so another press sends the same again.
		for (const Row &row : rows_)
			if (int64_t count = countIn(row.input->getString()); count && hasCtrl<PlayerCheatCtr>())
				ctrl<PlayerCheatCtr>().requestOptionResource(resourceTypes.at(row.id), row.id, count);
	}

	static void onBtnClearRes()
	{
		if (!hasCtrl<PlayerResourceCtr>() || !hasCtrl<PlayerCheatCtr>())
			return;
		// Taking all away means asking for the negative of what is there: 500 held sends -500.
		// With nothing held, no request goes out.
		for (int64_t id : {ResourceIDEnum::GOLD, ResourceIDEnum::FOOD, ResourceIDEnum::FEAT})
			if (int64_t count = ctrl<PlayerResourceCtr>().getResource(id))
				ctrl<PlayerCheatCtr>().requestOptionResource(resourceTypes.at(id), id, -count);
	}

	std::vector<Row> rows_;
};

const CheatTab<cheatResourceView> tab{1, "玩家", "nodeResource"};

} // namespace

} // namespace game::developer
