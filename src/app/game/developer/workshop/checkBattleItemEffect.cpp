/*
 * Lists items or heroes by number and shows, for the one tapped, how its skill and the effects of
 * that skill are displayed. Two builders turn rows of the server tables into entries sorted by
 * number, and the screen builds a list when it is first chosen and then keeps it. A tap on a row
 * writes its entry as rich text into one label. There each value carries itself as the name of its
 * tag, which is how a tap on the value can copy it.
 */
#include "app/common/ConfigManager.h"
#include "app/common/helpers/clipboard.h"
#include "app/common/helpers/richText.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/skillRead.h"
#include "app/common/ui/msgTip.h"
#include "app/common/widgets/HtmlRichText.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/developer/testPanel.h"
#include "engine/node/Director.h"
#include "engine/node/Touch.h"
#include "server/ResourceEnum.h"

namespace game::developer {

namespace {

// What things and heroes do in battle, by numbers: how their skills are shown, and the effects of these.
struct EffectEntry {
	int64_t id = 0;
	std::string name;
	Value skill; // {effectShow, skillEffect}; nothing: it has none
	struct Effect {
		int id = 0, count = 0;
		std::string effectShow;
	};
	std::vector<Effect> effects;
};

// Each item of skillEffect is a list that counts from 1: the effect's number, then its count,
// taken as 1 if left out. {7, 3} becomes id 7 and count 3 if skill_effect has a row 7; without
// such a row the effect is dropped.
EffectEntry entryOf(int64_t id, const Value &name, const Value &skill)
{
	EffectEntry entry{.id = id, .name = std::to_string(id) + i18n(name), .skill = skill};
	Value rows = gConfig->getServerTable("skill_effect");
	for (const Value &pair : skill["skillEffect"].items())
		if (const Value &row = rows[pair.at(1).toInt()])
			entry.effects.push_back({pair.at(1).toInt(), pair.at(2).toInt(1), row["effectShow"].toText()});
	return entry;
}

std::vector<EffectEntry> sorted(std::vector<EffectEntry> entries)
{
	std::sort(entries.begin(), entries.end(), [](auto &a, auto &b) { return a.id < b.id; });
	return entries;
}

// Things that are used in battles have numbers of their own, which their row names as its parameter.
std::vector<EffectEntry> itemEntries()
{
	std::vector<EffectEntry> entries;
	Value skills = gConfig->getServerTable("battle_item_skill");
	for (auto [id, row] : gConfig->getServerTable("item_base").entries())
		if (row["logic"].toInt() != ItemLogicTypeEnum::BATTLE)
			entries.push_back(entryOf(id.toWhole(), row["itemName"], skills[row["parameter"].toInt()]));
	return sorted(std::move(entries));
}

std::vector<EffectEntry> heroEntries()
{
	std::vector<EffectEntry> entries;
	for (auto [id, row] : gConfig->getServerTable("hero_template").entries()) {
		// The hero names its skill by activeID, so the row is looked up by that field.
		Value skill = gConfig->getServerConfigByKey("skill_active", "activeID", row["skillActive"]);
		entries.push_back(entryOf(id.toWhole(), row["name"], skill));
	}
	return sorted(std::move(entries));
}

class EffectCell : public View {
public:
	using Record = EffectEntry;
	using View::View;
	// Sets the title alone; what a tap does is added by the list's callback in choose().
	void init(const EffectEntry &entry, int) { child<Button>("btnEntry")->setTitleText(entry.name); }
};

class checkBattleItemEffect : public testPanel {
public:
	explicit checkBattleItemEffect(Node &layout) : testPanel(layout)
	{
		setIsHidePrePanel(false);
		info_->as<HtmlRichText>()->setIsHtml(true);
		info_->setTouchEnabled(true);
		// A drag that begins on the text must still reach touchNode, which moves the whole group.
		info_->setSwallowTouches(false);
		info_->addTouchEventListener([this](Widget &, TouchPhase phase) {
			// Looked up at the end of a touch, where the finger was lifted; beside the tagged
			// values there is no hit and nothing is copied.
			auto hit =
				phase == TouchPhase::ended ? info_->as<HtmlRichText>()->getTouchMetaInfo(info_->getTouchEndPosition()) : nullptr;
			if (hit) {
				ZadaDCopyText(hit->element.name);
				ZadaDShowMsgTip(hit->element.name);
			}
		});
		auto area = child("touchNode"), group = child("nodeInfo");
		// Moved by the difference of two touch points, so the group keeps its distance to the
		// finger: from 100 to 130 it goes 30 further.
		director().touches().listen(*area, {.began = [](const Touch &) { return true; },
											.moved =
												[group](const Touch &touch) {
													group->setPosition(group->getPosition() + touch.current - touch.previous);
												}});
		on("btnItem", [this] { choose(item); });
		on("btnHero", [this] { choose(hero); });
		choose(item);
	}

private:
	// The first two are places in entries_, so none must stay behind them. It is the state before
	// any choice, so that the constructor's choose(item) isn't taken for a repetition.
	enum ViewType { item, hero, none };

	void choose(ViewType chosen)
	{
		if (chosen == type_)
			return;
		type_ = chosen;
		child("btnItem")->setOpacity(chosen == item ? 255 : 100);
		child("btnHero")->setOpacity(chosen == hero ? 255 : 100);
		// The text belongs to an entry of the list that is being left.
		info_->setString("");
		auto &entries = entries_[chosen];
		// Reading the tables is put off until the list is wanted.
		if (entries.empty())
			entries = chosen == item ? itemEntries() : heroEntries();
		list_->updateScrollView(
			cellsOf<EffectCell>(child("rowEntry"), entries, [this](EffectCell &cell, const EffectEntry &entry, int) {
				auto button = cell.child<Button>("btnEntry");
				button->passDrags();
				// The callback holds a copy of the entry, so it needs neither the cell's data nor
				// the vector later.
				button->setClickCallback([this, entry] { show(entry); });
			}));
		list_->_jumpIndexToTop();
	}

	// A value that a tap copies.
	static Value copied(const std::string &value)
	{
		// The value goes in twice: escaped as the text to be seen, and as it is for the name that
		// the touch listener copies. The spaces around it are only shown, not copied.
		return markup(ZadaDWrapHtmlTagByStyle(" " + escapeMarkup(value) + " ", Value::table({{"c", true}, {"name", value}})));
	}
	static std::string line(const char *title, const std::string &value)
	{
		return i18n_rich_html("%{sgreen}" + std::string(title) + "%{/sgreen}%{value}", Value::table({{"value", copied(value)}})) +
			   "\n";
	}

	void show(const EffectEntry &entry)
	{
		std::string text = line("名称：", entry.name);
		if (entry.skill["effectShow"]) // most are shown by their effects alone
			text += line("技能表现：", entry.skill["effectShow"].toText());
		if (!entry.effects.empty())
			text += i18n_rich_html("%{sgreen}效果：%{/sgreen}") + "\n";
		for (auto &effect : entry.effects) {
			// Compared by address to put a line between effects but not before the first; this
			// needs effect to be a reference, as a copy would never be the front.
			if (&effect != &entry.effects.front())
				text += i18n_rich_html("%{sgreen}---------------------------%{/sgreen}") + "\n";
			text += "    " + line("ID：", std::to_string(effect.id));
			text += "    " + line("次数：", std::to_string(effect.count));
			text += "    " + line("表现：", effect.effectShow);
		}
		info_->setString(text);
	}

	ViewType type_ = none;
	std::vector<EffectEntry> entries_[2];
	Ref<Label> info_ = child<Label>("labInfo");
	ViewRef<commonAutoScrollList> list_ = child<ScrollView>("caseScrollView")->as<commonAutoScrollList>();
};

const Screen<checkBattleItemEffect> checkBattleItemEffectScreen{"checkBattleItemEffect"};

} // namespace

} // namespace game::developer
