/*
 * Puts a column of movable panels over the running battle: test settings, the gem queue, time
 * scales, shortcuts, and a panel for single units. Settings go into the shared BattleTestData,
 * while changes of units are sent through BattleCheatUtils. The unit panel works on a selection of
 * side, place and attribute key, which the buttons and the attribute rows set and the operations
 * read when they are pressed. A timer brings names, button states and attribute values up to date
 * ten times a second, so callbacks that change the selection need not redraw the values. Searches
 * rank their entries by a fuzzy score.
 */
#include "app/common/localized/i18n.h"
#include "app/common/read/heroRead.h"
#include "app/common/read/monsterStateRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/game/battleView/BattleCasting.h"
#include "app/game/battleView/BattleControls.h"
#include "app/game/battleView/BattleScene.h"
#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/gems/GemBoardView.h"
#include "app/game/developer/panel/typedNumber.h"
#include "app/game/developer/workshop/BattleCheatUtils.h"
#include "app/game/developer/workshop/BattleTestData.h"
#include "app/game/developer/workshop/GemQueue.h"
#include "app/game/developer/workshop/overBattle.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"
#include "battle/NRand.h"
#include "engine/base/Format.h"
#include "engine/base/FuzzyMatch.h"
#include "engine/base/Log.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Director.h"
#include "engine/text/Label.h"

#include <cmath>

namespace game::developer {

namespace {

using namespace BattleCheatUtils;
using BattleDef::BattleSide;

// NAN is the fallback for text that is no number, so one check refuses such text as well as
// infinite values.
std::optional<double> realIn(const std::string &typed)
{
	double number = Value(typed).toReal(NAN);
	return std::isfinite(number) ? std::optional(number) : std::nullopt;
}

// Two generators with one seed, and where they differ: one after the other, or in turns.
void testRandom(uint64_t randSeed, bool isInTurns)
{
	// The numbers are drawn from 0 to this bound, and wide bounds make it unlikely that two
	// different sequences agree by chance.
	constexpr int count = 10000, most = 1'000'000;
	battle::NRand first(randSeed), second(randSeed);
	std::vector<int> drawn, others;
	for (int i = 0; i < count; i++) {
		drawn.push_back(first.RandomInt(0, most));
		// Case 2 draws from both generators alternately, which would show a difference if they
		// shared any state.
		if (isInTurns)
			others.push_back(second.RandomInt(0, most));
	}
	// In case 1 the second generator makes all its draws here, after the first has finished. In
	// case 2 both lists are already of equal length and nothing is drawn.
	while (others.size() < drawn.size())
		others.push_back(second.RandomInt(0, most));
	std::string lines = format("testRandom_case%d, randSeed %s\n", {isInTurns ? 2 : 1, std::to_string(randSeed)});
	int diff_count = 0;
	for (size_t i = 0; i < drawn.size(); i++) {
		bool isSame = drawn[i] == others[i];
		// Adds 1 for each pair that differs, so a final count of 0 means both sequences agree
		// throughout.
		diff_count += !isSame;
		lines += format("%10d,%10d,%10d,    %s\n", {int(i) + 1, drawn[i], others[i], isSame ? "true" : "false"});
	}
	// The table goes out as one message, so other log output does not land between its lines.
	log("\n" + lines + "diff_count " + std::to_string(diff_count) + "\n");
}

// Lies over a running battle, which goes on below, and edits it: units, time, what the next battles are like.
class BattleCheatView : public overBattle {
public:
	explicit BattleCheatView(Node &layout) : overBattle(layout)
	{
		constexpr double bar = 51;
		auto place = [&](int line) { return Point{0, screen.height - 80 - line * bar}; };
		buildConfig(place(0));
		gemQueue_.emplace(node, place(1), place(2));
		buildScales(place(3));
		buildShortcuts(place(4));
		buildTeams(place(5));
		// Has to follow buildTeams, since refresh uses the unit buttons and the attribute list
		// made there.
		node.schedule([this](double) { refresh(); }, 0.1);
		// Fills the buttons at once instead of leaving them without names until the timer first
		// fires.
		refresh();
	}

private:
	// --- switches and test data

	void buildConfig(Point at)
	{
		auto panel = MovablePanel::add(node, at, {.title = "战斗配置开关", .contentSize = {2000, 230}, .contentVisible = false});
		Node &content = *panel->nodeContent;
		// The callbacks below keep references to this object and its fields, so it must outlive
		// the view. Its present values fill the boxes, so settings made earlier show again when
		// the view is reopened.
		BattleTestData &data = BattleTestData::current();
		// A setting that is not set gives an empty box, not a 0.
		auto shown = [](auto &number) { return number ? std::to_string(*number) : std::string(); };
		auto seed = MovablePanel::box(content, {235, -48}, {190, 46}, "输入随机种子"),
			 wave = MovablePanel::box(content, {290, -116}, {200, 46}, "输入怪物波次编号");
		seed->setString(shown(data.randSeed));
		wave->setString(shown(data.waveIndex));
		// Shared by the buttons that set and test the seed: it reads the box when pressed, and
		// reports a bad entry itself, so its callers only have to skip an empty result.
		auto typedSeed = [seed] {
			auto number = numberIn<int64_t>(seed->getString());
			if (!number)
				ZadaDShowMsgTip("输入有效的随机数种子!!!");
			return number;
		};
		auto add = [&](Point centre, double width, const char *title, std::function<void()> act,
					   const char *picture = "btn_blue") {
			return MovablePanel::button(content, centre, {width, 48}, title, std::move(act), picture, 18);
		};
		add({70, -48}, 130, "设置随机种子", [=, &data] {
			if (auto number = typedSeed()) {
				ZadaDShowMsgTip("战斗随机数种子设置成功!!!");
				data.randSeed = number;
				// Writes the number back as it was understood, in place of the text as typed.
				seed->setString(shown(data.randSeed));
			}
		});
		add(
			{400, -48}, 130, "清除随机种子",
			[=, &data] {
				// Reset, not set to 0: 0 is a seed like any other, and an empty optional means
				// that none is fixed.
				data.randSeed.reset();
				seed->setString("");
			},
			"btn_red");
		add(
			{540, -48}, 130, "测试随机数",
			[=] {
				if (auto number = typedSeed()) {
					ZadaDShowMsgTip("开始输出数据数据");
					// Runs case 1 and then case 2 with the seed in the box, which need not have
					// been set for battles. The cast wraps negative seeds: -1 becomes
					// 18446744073709551615.
					for (bool isInTurns : {false, true})
						testRandom(uint64_t(*number), isInTurns);
				}
			},
			"btn_yellow");
		add({95, -116}, 180, "设置怪物波次编号", [=, &data] {
			if (auto number = numberIn<int>(wave->getString())) {
				ZadaDShowMsgTip("战斗怪物波次编号设置成功!!!");
				data.waveIndex = number;
				wave->setString(shown(data.waveIndex));
			}
		});
		add(
			{485, -116}, 180, "清除怪物波次编号",
			[=, &data] {
				data.waveIndex.reset();
				wave->setString("");
			},
			"btn_red");
		// The flag is a field of the test data, so capturing it by reference outlasts this
		// function, and a press changes the setting directly.
		auto addSwitch = [&](double x, const std::string &title, bool &flag) {
			// Made with an empty action first, because the real one needs the finished button to
			// change its title and picture.
			auto made = add({x, -184}, 300, "", {});
			// Holds a plain pointer: the callback is stored in the button itself, and an owning
			// reference would keep the button alive through its own callback.
			auto show = [title, &flag, button = made.get()] {
				button->setTitleText(title + (flag ? "已开启" : "已关闭"));
				button->loadTextures(flag ? "btn_green" : "btn_red");
			};
			made->setClickCallback([show, &flag] {
				flag = !flag;
				show();
			});
			// Shows the present state of the flag, as the button was made without a title.
			show();
		};
		addSwitch(160, "测试标记-自动战斗-", data.Flag_autoFight);
		addSwitch(475, "测试标记-战斗加速-", data.Flag_BattleSpeedUp);
	}

	// --- lists that are searched

	struct Entry {
		std::string name;
		std::function<void()> act;
	};
	// Gives the rows whose names fit the pattern, best score first. The rows copy name and action,
	// so they do not depend on the entries once this has returned.
	static std::vector<MovableList::Row> found(const std::vector<Entry> &entries, const std::string &pattern)
	{
		std::vector<std::pair<int, const Entry *>> fitting;
		// What counts is whether there is a score, not its size, so a match with score 0 stays in.
		// An empty pattern gives every entry 0.
		for (const Entry &entry : entries)
			if (auto score = pattern.empty() ? std::optional(0) : fuzzyMatch(pattern, entry.name))
				fitting.emplace_back(*score, &entry);
		// Stable, so equal scores keep the order of the entries: scores 3, 7, 3 give the second,
		// the first, then the third. With an empty pattern the list therefore stays as it was
		// written.
		std::stable_sort(fitting.begin(), fitting.end(), [](auto &a, auto &b) { return a.first > b.first; });
		std::vector<MovableList::Row> rows;
		for (auto [score, entry] : fitting)
			rows.push_back({{entry->name}, entry->act});
		return rows;
	}

	void buildShortcuts(Point at)
	{
		constexpr int64_t health = 100000;
		const char *own = BattleSide::ATTACKER, *other = BattleSide::DEFENDER;
		// Takes one or more sides and returns an action that runs the change for each of them in
		// the order given.
		auto heal = [](auto... sides) { return [=] { (GM_AddHealthOfTeam(sides, health), ...); }; };
		auto fill = [](auto... sides) { return [=] { (GM_AddManaToFullOfTeam(sides), ...); }; };
		shortcuts_ = {{"【双方】增加血量(100000)", heal(own, other)},
					  {"【防守方】增加血量(100000)", heal(other)},
					  {"【进攻方】增加血量(100000)", heal(own)},
					  {"【进攻方】加满能量", fill(own)},
					  {"【防守方】加满能量", fill(other)},
					  {"【双方】加满能量", fill(own, other)}};
		// The view is looked up on each press and not when the panel is built, so an entry follows
		// a change of battle and does nothing when there is no view.
		auto inBattle = [](auto act) { // on the screen of the battle that runs
			return [act] {
				if (auto view = gBattleMgr->battleView())
					act(*view);
			};
		};
		for (Entry entry :
			 {Entry{"【界面】显示/隐藏珠子", inBattle([](BattleView &view) { view.gemBoardView->toggleGemVisible(); })},
			  Entry{"【界面】隐藏关闭按钮", inBattle([](BattleView &view) { view.controls->hideCloseButton(); })},
			  Entry{"【界面】震屏", inBattle([](BattleView &view) { view.scene->playShakerEffect(); })}})
			shortcuts_.push_back(entry);
		for (int index = 1; index <= 5; index++)
			shortcuts_.push_back({"【选中敌人】" + std::to_string(index),
								  inBattle([index](BattleView &view) { view.casting->selectEnemyByPosIdx(index); })});
		for (int64_t sceneID : {103004199, 103004100, 103004101, 103004102, 103004103, 103004104, 103004105})
			shortcuts_.push_back({"【场景】" + std::to_string(sceneID), inBattle([sceneID](BattleView &view) {
									  view.scene->showScene(sceneID, true);
									  view.scene->isSceneKept = true;
								  })});
		auto panel =
			MovablePanel::add<MovableList>(node, at, {.title = "快捷按钮", .contentSize = {1600, 300}, .contentVisible = false});
		// Each search starts from the full shortcuts_, so a shorter text brings entries back. The
		// member has to be filled before this and to live as long as the panel.
		panel->setInput("查找", [this, panel = panel.get()](const std::string &text) { panel->show(found(shortcuts_, text)); });
		panel->show(found(shortcuts_, ""));
	}

	void buildScales(Point at)
	{
		std::vector<MovableList::Row> rows;
		// Title and value come from the same text, so they cannot differ; a new scale needs only
		// one more string here.
		for (const char *scale : {"10", "5", "2", "1", "0", "0.75", "0.5", "0.3", "0.1", "0.01"})
			rows.push_back({{std::string("战斗时间缩放 x") + scale},
							[number = Value(scale).toReal()] { BattleTestData::setTimeScale(number); }});
		auto panel = MovablePanel::add<MovableList>(
			node, at, {.title = "战斗时间缩放", .contentSize = {1260, 300}, .contentVisible = false});
		// For scales that are not in the list. Text that is no finite number leaves the present
		// scale alone.
		panel->setInput("战斗时间缩放", [](const std::string &text) {
			if (auto number = realIn(text))
				BattleTestData::setTimeScale(*number);
		});
		panel->show(rows);
	}

	// --- units

	void buildTeams(Point at)
	{
		auto panel = MovablePanel::add(node, at, {.title = "操作面板", .contentSize = {640, 700}});
		Node &content = *panel->nodeContent;
		mark_ = make<Sprite>("frame_select_01");
		// As wide as the grid's step of 126 and a little higher than its step of 56, so the frame
		// shows around a button of 122 by 54.
		mark_->setContentSize(126, 60);
		mark_->setVisible(false);
		content.addChild(mark_, 2, "mark");
		int line = 0;
		for (const char *side : {BattleSide::DEFENDER, BattleSide::ATTACKER}) {
			for (int i = 1; i <= 5; i++) {
				// Five columns and two rows: the centres run from x = 0.5 * 126 + 5 = 68 to 4.5 *
				// 126 + 5 = 572, at y = -28 for the defenders and -84 for the attackers.
				Point centre{(i - 0.5) * 126 + 5, -28.0 - line * 56};
				auto button = MovablePanel::button(
					content, centre, {122, 54}, "",
					[this, side, i, centre] {
						// Only the selection changes here. The attribute values follow at the next
						// refresh, at most about a tenth of a second later.
						side_ = side;
						index_ = i;
						mark_->setVisible(true);
						mark_->setPosition(centre);
					},
					line ? "btn_public_37.png" : "btn_public_27.png", 18);
				button->setName("unit_" + std::string(side) + std::to_string(i));
				units_.push_back({button, side, i});
			}
			line++;
		}
		attributes_ = MovablePanel::add<MovableList>(content, {0, -118}, {.title = "单位属性", .contentSize = {900, 260}}, 20);
		attributes_->setRowHeight(28);
		attributes_->setInput("查找", [this](const std::string &text) { fillAttributes(text); });
		// The shares of the width add up to 1, and their order must match the cells that
		// cellsOfAttribute returns.
		attributes_->setHeaders({{"属性名", 0.3}, {"属性值", 0.25}, {"属性描述", 0.45}});
		// Fills listed_ together with the rows, which refresh relies on from its first run.
		fillAttributes("");

		auto operations = MovablePanel::add(content, {0, -432}, {.title = "操作", .contentSize = {640, 215}}, 19);
		Node &ops = *operations->nodeContent;
		attrName_ = make<Label>("属性", 24);
		attrName_->setAnchorPoint({1, 0.5});
		attrName_->setPosition(215, -28);
		ops.addChild(attrName_, 1, "attrName");
		auto value = MovablePanel::box(ops, {330, -28}, {200, 46}, "属性值"),
			 buffID = MovablePanel::box(ops, {110, -84}, {200, 46}, "BuffID"),
			 life = MovablePanel::box(ops, {330, -84}, {200, 46}, "生命周期");
		// Operations read the boxes and the selection when pressed, so one button serves whichever
		// unit is selected then.
		auto add = [&](Point centre, const char *title, std::function<void()> act) {
			MovablePanel::button(ops, centre, {130, 54}, title, std::move(act), "btn_public_37.png", 18);
		};
		add({520, -28}, "修改属性", [this, value] {
			// Sends nothing unless the box holds a finite number. Fractions are cut off towards
			// zero: 1.5 is sent as 1 and -2.7 as -2.
			if (auto number = realIn(value->getString()))
				GM_SendGMPropChange(side_, index_, attrKey_, int64_t(*number));
		});
		// Makes the action for one kind of change. A box without a valid number passes an empty
		// optional, so the operation is still sent, only without that field.
		auto change = [this, buffID, life](BuffChange kind) {
			return [=, this] {
				GM_SendGMBuffChange(side_, index_, kind, numberIn<int>(buffID->getString()), numberIn<int>(life->getString()));
			};
		};
		add({75, -142}, "加buff", change(BuffChange::add));
		add({215, -142}, "删buff", change(BuffChange::remove));
		add({355, -142}, "改生命周期", change(BuffChange::setLife));
		add({520, -142}, "加满能量", [this] { GM_AddManaToFull(side_, index_); });
	}

	// Searches key, name and description of each attribute. One fitting text is enough, and the
	// scores of all fitting texts are added: 4 for the key and 3 for the description rank it at 7.
	void fillAttributes(const std::string &pattern)
	{
		std::vector<std::pair<int, const BattleAttribute *>> fitting;
		for (const BattleAttribute &one : GetBattleAttributes()) {
			int score = 0;
			bool fits = pattern.empty();
			for (const std::string *text : {&one.attrKey, &one.name, &one.description})
				if (auto found = pattern.empty() ? std::nullopt : fuzzyMatch(pattern, *text)) {
					fits = true;
					score += *found;
				}
			if (fits)
				fitting.emplace_back(score, &one);
		}
		std::stable_sort(fitting.begin(), fitting.end(), [](auto &a, auto &b) { return a.first > b.first; });
		// Rebuilt in step with the rows: row n shows listed_[n]. Refresh finds the attribute of a
		// row by this index, so the two must always be filled in the same order.
		listed_.clear();
		std::vector<MovableList::Row> rows;
		for (auto [score, one] : fitting) {
			listed_.push_back(one);
			// The captured pointer leads into the list of GetBattleAttributes, which lasts as long
			// as the program, so rows may keep it.
			rows.push_back({cellsOfAttribute(*one), [this, one = one] {
								for (const std::string &cell : cellsOfAttribute(*one))
									log(cell);
								// Sets which attribute the change button edits; the label shows
								// the key so that it can be checked before sending.
								attrKey_ = one->attrKey;
								attrName_->setString(attrKey_);
							}});
		}
		attributes_->show(std::move(rows));
	}

	std::vector<std::string> cellsOfAttribute(const BattleAttribute &one) const
	{
		// Reads the selected unit anew on each call. An empty place gives "--" as the value, to
		// tell it apart from a real 0.
		auto unit = GM_GetBattleUnitByIndex(side_, index_);
		return {one.attrKey, unit ? std::to_string(unit->getProperty(one.attrKey)) : "--", one.name + "  " + one.description};
	}

	void refresh()
	{
		for (auto &[button, side, index] : units_) {
			auto unit = GM_GetBattleUnitByIndex(side, index);
			// Stays empty when nobody stands there or the unit is neither hero nor monster. Heroes
			// and monsters both carry their id in heroID, but their names come from different
			// tables.
			std::string name;
			if (unit && unit->data.unitDataType == battle::UnitDataType::Hero)
				name = i18n(heroRead::getHeroName(unit->heroID));
			else if (unit && unit->data.unitDataType == battle::UnitDataType::Monster)
				name = i18n(monsterStateRead::getName(unit->heroID));
			auto battle = gBattleMgr->battleView(); // full of energy: it can use its skill
			// Asked for attackers only, so a defender never gets the star.
			bool isFull = battle && side == BattleSide::ATTACKER && battle->casting->checkAttackerMPFull(index);
			button->setTitleText(name + (isFull ? " ★" : ""));
			// Empty places and dead units cannot be selected. A selection made earlier is kept
			// when its unit dies, since nothing here resets it.
			button->setTouchEnabled(unit && !unit->isLogicDead);
			button->setBright(unit && !unit->isLogicDead);
		}
		// Renews the cells of the rows that are there, without searching again, so the filter and
		// its order stay.
		attributes_->renew([this](int row) { return cellsOfAttribute(*listed_[size_t(row)]); });
	}

	struct UnitButton {
		Ref<Button> button;
		std::string side;
		int index;
	};
	std::vector<UnitButton> units_;
	std::vector<Entry> shortcuts_;
	// The attributes in the rows of attributes_, in the same order.
	std::vector<const BattleAttribute *> listed_;
	// Optional because it is built in the constructor's body, once the node and the places are
	// known.
	std::optional<GemQueue> gemQueue_;
	ViewRef<MovableList> attributes_;
	Ref<Sprite> mark_;
	Ref<Label> attrName_;
	// A valid selection before anything is pressed: the first defender and the first attribute.
	// Operations act on these even while the frame is still hidden.
	std::string side_ = BattleSide::DEFENDER, attrKey_ = GetBattleAttributes().front().attrKey;
	int index_ = 1;
};

const Screen<BattleCheatView> battleCheatViewScreen{"BattleCheatView", "workshopOverlay"};

} // namespace

} // namespace game::developer
