/*
 * Lists features of the game with picture, text and lock state, and decides at which of them the
 * list opens. The rows come from a client table joined with the unlock state, sorted once and kept
 * as a copy for as long as the view lives. Building the list marks its features as seen, while the
 * copy still knows which were new. At the first show the list jumps to its start, the rows rise
 * one after another, and then the first locked one flashes. The same data decides when the button
 * on the main screen goes away.
 */
#include "app/common/ConfigManager.h"
#include "app/common/helpers/animations.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/ui/scrollColumn.h"
#include "app/common/ui/touchPanel.h"
#include "app/constdef/SystemDef.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemUnlockCtrl.h"
#include "app/game/mainBars/mainBtn.h"
#include "app/game/offers/preview.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"
#include "server/ServerEnum.h"

#include <algorithm>

namespace game {

// Gives a place counted from 1, or 0 for none. The first feature that is new and still locked
// wins; failing that, the last of the new ones before an old one; failing that, the first locked
// one. Two new open features followed by an old locked one give 2.
int previewStart(const std::vector<PreviewState> &features)
{
	int lastNew = 0;
	for (int i = 1; i <= int(features.size()); i++) {
		const PreviewState &one = features[size_t(i) - 1];
		if (one.isNew && !one.isUnlock)
			return i;
		if (one.isNew)
			lastNew = i;
		else if (lastNew)
			return lastNew;
		else if (!one.isUnlock)
			return i;
	}
	return 0;
}

namespace {

struct Feature : PreviewState {
	int id = 0, order = 0;
	Value cfg;
};

std::vector<Feature> getDataList()
{
	auto &systems = ctrl<SystemUnlockCtrl>();
	std::vector<Feature> all;
	for (auto [key, row] : gConfig->getClientTable("function_preview").entries()) {
		int id = key.toInt();
		if (SystemUnlockCtrl::isBuilt(id))
			all.push_back({{systems.isNewSystem(id), systems.isUnlock(id)}, id, row["order"].toInt(), row});
	}
	// False sorts before true, so the new come first, then the locked, then the open, each by its
	// order in the table. Equal places keep the sequence of the table.
	auto place = [](const Feature &one) { return std::tuple(!one.isNew, one.isUnlock, one.order); };
	std::stable_sort(all.begin(), all.end(), [&](auto &one, auto &other) { return place(one) < place(other); });
	return all;
}

// Its button goes when all that it could tell is known.
const MainBtnWay button{SystemDef::SystemID::FUNCTION_PREVIEW, {.isOver = [] {
							return std::ranges::none_of(getDataList(),
														[](const Feature &one) { return one.isNew || !one.isUnlock; });
						}}};

// What is missing; of a level also how far the lord is.
Value lockText(const Feature &feature)
{
	// A text of its own in the table goes before anything worked out from the conditions.
	if (const Value &own = feature.cfg["unlockDesc"]; own && own != 0)
		return i18nt(own);
	Value what = ctrl<SystemUnlockCtrl>().getUnlockDesc(feature.id);
	const Value conditions = gConfig->getServerConfig("unlock_config", feature.id, true)["unlock"];
	const Value &first = conditions.at(1);
	// Looks at the first condition alone: its first field is the kind, its second the level asked
	// for.
	if (first.at(1) != int(ConditionTypeEnum::PLAYER_LEVEL))
		return what;
	return i18nt(
		"preview_locked",
		{{"what", what}, {"degree", i18nt(850503, {{"num1", ctrl<PlayerBaseCtr>().getLevel()}, {"num2", first.at(2)}})}});
}

// A feature: its picture, what it is about, and whether it is open.
class FunctionPreviewItem : public View {
public:
	using Record = Feature;
	using View::View;
	void init(const Feature &feature, int)
	{
		isUnlock = feature.isUnlock;
		child<Sprite>("imgBanner")->setSpriteFrame(feature.cfg["iconRes"].toText(), false);
		setLocalString(child<Label>("txtName"), i18nt(feature.cfg["name"]));
		child<Label>("labTitle")->setFontModelName(feature.isUnlock ? "20_ZENGYI" : "23_JINGSHI");
		setLocalString(child<Label>("labTitle"), feature.isUnlock ? i18nt("preview_open") : lockText(feature));
		setLocalString(child<Label>("labDesc"), i18nt(feature.cfg["desc"]));
		child("nodeTag")->setVisible(feature.isNew);
		auto scroll = child<ScrollView>("scrollViewDesc");
		UIUtil::fitColumn(*scroll, *child<Container>("columnDesc"));
		// Compared after fitColumn() has set the height; a text that fits cannot be dragged.
		scroll->setTouchEnabled(child("columnDesc")->getContentSize().height > scroll->getContentSize().height);
	}
	void playUnlockEffect()
	{
		ZadaDPlayCreatorAnim(*this,
							 {.layout = "effect_system_preview_flash", .addToObj = child("nodeEffect"), .isAutoRemove = true});
	}
	bool isUnlock = false;
};

} // namespace

// What the game has: first what is new, then what is still locked, then the rest. Who opens it has seen what is new.
class FunctionPreviewView : public touchPanel {
public:
	explicit FunctionPreviewView(Node &layout) : touchPanel(layout) {}
	void onInit()
	{
		features_ = getDataList();
		list().updateScrollView(cellsOf<FunctionPreviewItem>(child("nodeItem"), features_),
								{.paddingTop = 6, .paddingBottom = 6});
		// Comes after the copy and the rows are made, so the tags and previewStart() still see
		// what was new.
		for (const Feature &feature : features_)
			ctrl<SystemUnlockCtrl>().cleanNewSystem(feature.id);
	}

private:
	commonAutoScrollList &list() { return *child<ScrollView>("scrollView")->as<commonAutoScrollList>(); }

	void onShow(bool isFirst) override
	{
		if (!isFirst)
			return;
		// Place 1 is at the top already and 0 means no place, so neither needs a jump. The
		// features are cut down to their PreviewState part here.
		if (int start = previewStart({features_.begin(), features_.end()}); start > 1)
			list()._jumpIndexToTop(start);
		child("scrollView")->setVisible(false);
		node.after(0.1, [this] { rise(); });
		// Row n starts (n - 1) * 0.03 seconds after the rise and takes 0.26. With nine rows the
		// last ends at 0.1 + 0.24 + 0.26 = 0.6, just before the flash.
		node.after(0.62, [this] { flash(); });
	}
	void onDestroy(bool cleanup, bool byExit) override
	{
		touchPanel::onDestroy(cleanup, byExit);
		send("MESSAGE_FUNCTION_PREVIEW_VISIBLE");
	}
	void rise() // one row after another
	{
		constexpr double each = 0.03, seconds = 0.26, way = 100;
		auto scroll = child<ScrollView>("scrollView");
		scroll->setVisible(true);
		// No scrolling while the rows move; flash() allows it again.
		scroll->setTouchEnabled(false);
		double wait = 0;
		for (const Ref<Node> &row : list().getChildrenByUse()) {
			row->setCascadeOpacityEnabledEx(true);
			row->setOpacity(0);
			// Set down by the same distance that moveBy() then raises it, so each row ends where
			// the list had put it.
			row->setPositionY(row->getPositionY() - way);
			row->run(sequence({delay(wait), together({moveBy(seconds, {0, way}), fadeIn(seconds)})}));
			wait += each;
		}
	}
	void flash()
	{
		child<ScrollView>("scrollView")->setTouchEnabled(true);
		for (const Ref<Node> &row : list().getChildrenByUse())
			if (auto item = row->as<FunctionPreviewItem>(); !item->isUnlock)
				return item->playUnlockEffect();
	}
	std::vector<Feature> features_;
};

const Screen<FunctionPreviewView> functionPreviewViewScreen{"FunctionPreviewView"};

} // namespace game
