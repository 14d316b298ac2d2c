/*
 * Draws the windows anew in each frame from the data of the view. openWindows() registers one
 * callback for each window, which begins it, calls its content method and ends it. Inputs write
 * straight into the gem parameters, the weights and the chosen slot, so there is no step that
 * applies them. The hero window follows choice_, while the names and states of saved logs live in
 * a static list.
 */
#include "app/game/developer/panel/PlayerCheatCtr.h"
#include "app/game/developer/workshop/BattleEmulatorView.h"
#include "app/game/developer/workshop/aiPresets.h"
#include "app/game/developer/workshop/debugWidgets.h"
#include "app/game/developer/workshop/workshopFiles.h"
#include "engine/base/Log.h"
#include "engine/debug/DebugGui.h"
#include "engine/files/FileUtils.h"
#include "server/BattleEnum.h"

// The emulator's debug windows: what the next order says of gems, heroes and who plays them, and what battles have told.
namespace game::developer {

namespace {

// One thing that an order of priorities may name, and the field with the priorities within it.
struct Dimension {
	const char *title, *field;
	// Shown by the mark before the title; it says what the numbers in the field stand for.
	std::string help;
};

// The breaks go between the lines, with none at the end.
std::string join(std::initializer_list<const char *> lines)
{
	std::string text;
	for (const char *line : lines)
		text += (text.empty() ? "" : "\n") + std::string(line);
	return text;
}

constexpr const char *setNumbers = "【点数值】";

// The place in this list, from 1, is the number that typeOrder uses: 3 is arrayFaction. Whoever
// moves or inserts an entry changes what existing orders mean, and must change the help in
// eliminateWindow(), which names the same numbers.
const std::vector<Dimension> &ofGems()
{
	static const std::vector<Dimension> all{
		{"特殊宝石策略优先项(arraySp)", "arraySp",
		 join({"在进行特殊宝石消除优先的策略选择时，各选项的序列", "1=与邻位互换可5连消除", "2=与邻位互换可4连消除",
			   "3=与邻位互换可3连消除", "4=直接触发", setNumbers})},
		{"与敌距离策略优先项(arrayPos)", "arrayPos",
		 join({"在进行站位维度的优先级判断时，各选项的序列", "1=距离最近优先", "2=距离最远优先", setNumbers})},
		{"宝石元素优先项(arrayFaction)", "arrayFaction",
		 join({"在进行阵营维度的优先级判断时，各选项的序列", "1=红宝石", "2=蓝宝石", "3=绿宝石", "4=暗宝石", "5=光宝石",
			   setNumbers})},
		{"消除方向优先项(arrayDirection)", "arrayDirection",
		 join(
			 {"在进行消除方向的优先级判断时，各选项的序列", "1=从左往右", "2=从上往下", "3=从下往上", "4=从右往左", setNumbers})},
		{"随机", "", "随机"}};
	return all;
}

// Numbered by place like ofGems(), but with other meanings: 3 is the faction here too, while 4 is
// already the random choice. The help in heroAI() names the same numbers.
const std::vector<Dimension> &ofHeroes()
{
	static const auto help = [](std::initializer_list<const char *> lines) { return "仅DPS英雄有效\n\n" + join(lines); };
	static const std::vector<Dimension> all{{"属性维度优先项", "targetAttr",
											 help({"在进行属性维度的优先级判断时，各选项的序列", "1=生命最少", "2=能量最多",
												   "3=攻击最高", "4=防御最低", "5=随机", setNumbers})},
											{"站位维度优先项", "arrayPos",
											 help({"在进行站位维度的优先级判断时，各选项的序列", "1=1号位", "2=2号位", "3=3号位",
												   "4=4号位", "5=5号位", "6=随机", setNumbers})},
											{"阵营维度优先项", "arrayFaction",
											 help({"在进行阵营维度的优先级判断时，各选项的序列", "1=烈火阵营", "2=寒冰阵营",
												   "3=自然阵营", "4=暗夜阵营", "5=光明阵营", "6=随机", setNumbers})},
											{"随机", "", "随机"}};
	return all;
}

// Draws a row for each number in typeOrder, in that order: the dimension's title, the values of
// its field and two buttons that move it. The record is changed in place, so nothing is returned.
void dimensionTable(const char *id, const Value &record, const std::vector<Dimension> &dimensions)
{
	Value order = record["typeOrder"];
	// The longest list of the record, typeOrder included, decides how many value columns all rows
	// get. Lists of 5, 4 and 2 give 5 of them, and 7 columns with the title and the buttons.
	size_t most = 0;
	for (auto [field, list] : record.entries())
		most = std::max(most, list.isList() ? list.size() : 0);
	// A table that scrolls would otherwise take the rest of the window; this leaves room for the
	// header, the rows and one line more.
	float height = ImGui::GetFrameHeightWithSpacing() * float(order.size() + 2);
	if (!ImGui::BeginTable(id, int(most) + 2,
						   ImGuiTableFlags_Resizable | ImGuiTableFlags_Hideable | ImGuiTableFlags_ScrollY |
							   ImGuiTableFlags_ScrollX | ImGuiTableFlags_BordersOuter | ImGuiTableFlags_BordersV,
						   {0, height}))
		return;
	ImGui::TableSetupColumn("维度类型项", ImGuiTableColumnFlags_WidthFixed, 200);
	for (size_t i = 1; i <= most; i++)
		ImGui::TableSetupColumn(("配置值" + std::to_string(i)).c_str(), ImGuiTableColumnFlags_WidthFixed, 60);
	ImGui::TableSetupColumn("调整优先级", ImGuiTableColumnFlags_WidthFixed, 130);
	// Keeps the header in sight while the rows scroll; like the columns, it has to be set before
	// the first row.
	ImGui::TableSetupScrollFreeze(0, 1);
	ImGui::TableHeadersRow();
	// Exchanges a row with its neighbour, by being -1 or 1: in {1, 3, 2} a move up of row 2 gives
	// {3, 1, 2}. The button is disabled at the ends, which keeps the place from becoming 0 or size
	// + 1.
	auto swap = [&](const char *title, size_t row, bool isPossible, int by) {
		if (!isPossible)
			ImGui::BeginDisabled();
		if (ImGui::SmallButton(title)) {
			Value moved = order.at(int64_t(row));
			order.set(row, order.at(int64_t(row) + by));
			order.set(int64_t(row) + by, moved);
		}
		if (!isPossible)
			ImGui::EndDisabled();
	};
	for (size_t row = 1; row <= order.size(); row++) {
		size_t number = size_t(order.at(int64_t(row)).toInt());
		// A number without a dimension isn't drawn but keeps its place in the order.
		if (number < 1 || number > dimensions.size())
			continue;
		const Dimension &dimension = dimensions[number - 1];
		// The cells and buttons have the same labels in each row, and ImGui would confuse them
		// without this.
		ImGui::PushID(int(row));
		ImGui::TableNextRow();
		ImGui::TableNextColumn();
		widgets::helpMarker(dimension.help);
		ImGui::SameLine();
		ImGui::TextUnformatted(dimension.title);
		const Value &values = record[dimension.field];
		for (size_t i = 1; i <= most; i++) {
			ImGui::TableNextColumn();
			std::string cell = "##" + std::to_string(i);
			// A list gives its item i to cell i, and shorter lists leave the rest empty. A field
			// that is a single number goes into the first cell and is written through the record,
			// as there is no list to write to.
			if (values.isList() && i <= values.size())
				widgets::inputWhole(cell.c_str(), values, i);
			else if (values.isNumber() && i == 1)
				widgets::inputWhole(cell.c_str(), record, dimension.field);
		}
		ImGui::TableNextColumn();
		// The loop reads the order anew for each row, so a move is seen in full only in the next
		// frame.
		swap("上移", row, row > 1, -1);
		ImGui::SameLine();
		swap("下移", row, row < order.size(), 1);
		ImGui::PopID();
	}
	ImGui::EndTable();
}

// A row is a list: the faction's number, then the four weights in the order of the titles. Edits
// go into the given rows themselves.
void weightTable(const char *id, const Value &rows)
{
	constexpr const char *titles[] = {"阵营", "基础", "纵横", "累计", "英雄数"};
	float height = ImGui::GetFrameHeightWithSpacing() * float(rows.size() + 1) + 16;
	if (!ImGui::BeginTable(id, int(std::size(titles)),
						   ImGuiTableFlags_Resizable | ImGuiTableFlags_Reorderable | ImGuiTableFlags_Hideable |
							   ImGuiTableFlags_ScrollY,
						   {0, height}))
		return;
	for (const char *title : titles)
		ImGui::TableSetupColumn(title, title == titles[0] ? ImGuiTableColumnFlags_DefaultSort : 0);
	ImGui::TableSetupScrollFreeze(0, 1);
	ImGui::TableHeadersRow();
	for (const Value &row : rows.items()) {
		// The faction's number tells the inputs of one row from those of another, so it must not
		// occur twice in a table.
		ImGui::PushID(row.at(1).toInt());
		ImGui::TableNextRow();
		ImGui::TableNextColumn();
		ImGui::Text("阵营%d", row.at(1).toInt());
		for (int i = 2; i <= 5; i++) {
			ImGui::TableNextColumn();
			widgets::inputWhole(("##" + std::to_string(i)).c_str(), row, i);
		}
		ImGui::PopID();
	}
	ImGui::EndTable();
}

// They wait one below the other, folded up, so that the teams can be seen. False while one is: its content costs nothing then.
bool begin(const char *title, int place, bool *isOpen = nullptr)
{
	constexpr float line = 34, top = 100;
	ImVec2 room = ImGui::GetIO().DisplaySize;
	// These hold only for a window that ImGui has no settings for yet, so one that was moved or
	// unfolded stays as it was left. Place 2 begins at 100 + 2 * 34 = 168.
	ImGui::SetNextWindowPos({10, top + float(place) * line}, ImGuiCond_FirstUseEver);
	// The first window, at place 0, is low; the others get half of the screen's height.
	ImGui::SetNextWindowSize({room.x - 20, place ? room.y * 0.5f : 130}, ImGuiCond_FirstUseEver);
	ImGui::SetNextWindowCollapsed(true, ImGuiCond_FirstUseEver);
	return ImGui::Begin(title, isOpen);
}

// Names and states of the files of each list: they stay when the screen closes.
struct SavedLists {
	// Both run in step: the same place belongs to the same list of actionList_.
	std::vector<std::string> names, states;
};
SavedLists &savedLists()
{
	static SavedLists lists;
	return lists;
}

} // namespace

// Each by itself, so that an error in one stops no other.
void BattleEmulatorView::openWindows()
{
	struct Window {
		// What follows ### is the window's identity for ImGui, so the words before it can change
		// without the window losing its place.
		const char *title;
		void (BattleEmulatorView::*content)();
		bool BattleEmulatorView::*isOpen = nullptr; // those that can be closed, and what opens them again
		const char *button = nullptr;
	};
	using This = BattleEmulatorView;
	int place = 0;
	for (const Window &window :
		 {Window{"控制面板###battle_emulator_controlPanel", &This::controlWindow},
		  {"战报节点行为树###battle_emulator_actionList", &This::actionListWindow},
		  {"珠子消除AI设置###battle_emulator_gemEliminateAIEdit", &This::eliminateWindow},
		  {"权重设置###battle_emulator_weightConfigEdit", &This::weightWindow, &This::isWeightOpen_, "btnWeightConfigEdit"},
		  {"英雄设置###battle_emulator_heroEdit", &This::heroWindow, &This::isHeroOpen_, "btnHeroAIEdit"}}) {
		// Window and place are captured by value, because the loop and its list are gone when the
		// callback runs.
		addDebugWindow(*this, "battle_emulator_main_" + std::to_string(place), [this, window, place] {
			// Points into the view, so that ImGui's close button clears the flag itself.
			bool *isOpen = window.isOpen ? &(this->*window.isOpen) : nullptr;
			if (isOpen)
				child(window.button)->setVisible(!*isOpen);
			if (isOpen && !*isOpen)
				return;
			if (begin(window.title, place, isOpen))
				(this->*window.content)();
			// ImGui wants an End for each Begin, also when begin() returned false; a closed window
			// has returned before either.
			ImGui::End();
		});
		place++;
	}
}

void BattleEmulatorView::controlWindow()
{
	if (ImGui::Button("获取战报节点行为树"))
		ctrl<PlayerCheatCtr>().reqBattleAIActionCheat();
	// Before a test has begun times is 0, which hides the bar and also keeps the division from
	// being made. 3 of 12 fills a quarter.
	if (auto [done, times] = ctrl<PlayerCheatCtr>().battleAITestProgress(); times)
		ImGui::ProgressBar(float(done) / float(times), {-1, 0}, (std::to_string(done) + " / " + std::to_string(times)).c_str());
}

void BattleEmulatorView::actionListWindow()
{
	if (actionList_.empty())
		ImGui::TextUnformatted("暂未数据");
	auto &[names, states] = savedLists();
	// Grows but never shrinks, so that names and states survive a shorter or empty list.
	names.resize(std::max(names.size(), actionList_.size()));
	states.resize(names.size());
	size_t at = 0;
	for (const Value &list : actionList_.items()) {
		std::string &name = names[at], &state = states[at];
		ImGui::PushID(int(at++));
		// Also fills in a new name when somebody has emptied the field.
		if (name.empty())
			name = workshopFiles::stamped("BattlePlayerActionLog");
		ImGui::SetNextItemWidth(380);
		widgets::inputText("##name", name);
		ImGui::SameLine();
		if (ImGui::Button("保存文件")) {
			std::string path = workshopFiles::path(name, ".log"), text;
			for (const Value &line : list.items())
				text += line.text();
			log("logFilePath " + files().writablePath() + path);
			auto written = files().write(path, text);
			// Kept, and shown in the frames that follow, until the list is saved again.
			state = written ? "保存到：" + files().writablePath() + path : "保存失败：" + written.error;
		}
		if (!state.empty())
			ImGui::TextUnformatted(state.c_str());
		// The fixed id keeps the node open while the number of lines in its title grows.
		if (ImGui::TreeNode("###lines", "%zu", list.size())) {
			for (const Value &line : list.items())
				ImGui::TextUnformatted(line.toText().c_str());
			ImGui::TreePop();
		}
		ImGui::PopID();
	}
}

void BattleEmulatorView::eliminateWindow()
{
	ImGui::TextUnformatted("消除AI预设");
	auto presets = aiPresets::eliminate();
	if (int next = widgets::chooseFiltered("##eliminatePreset", aiPresets::namesOf(presets), eliminatePreset_); next >= 0) {
		eliminatePreset_ = next;
		// A clone, because dimensionTable() writes in place and would otherwise edit the preset's
		// own Value.
		gemBoardAIparam_ = presets[size_t(next)].clone();
	}
	ImGui::NewLine();
	if (gemBoardAIparam_) {
		widgets::helpMarker(join({"1=特殊宝石", "2=与敌距离", "3=宝石元素", "4=消除方向", "5=随机", setNumbers}));
		ImGui::SameLine();
		ImGui::TextUnformatted("类型优先度(typeOrder)");
		dimensionTable("##eliminate", gemBoardAIparam_, ofGems());
	}
}

void BattleEmulatorView::weightWindow()
{
	const ImVec4 green{0, 1, 0, 1};
	ImGui::TextColored(green, "[初始珠盘权重]");
	weightTable("##weightConfigInit", eliminateWeightCfg_["weightConfigInit"]);
	ImGui::NewLine();
	ImGui::Separator();
	ImGui::TextColored(green, "[珠盘权重]");
	// Both tables may hold the same factions; their different ids keep the inputs apart.
	weightTable("##weightConfig", eliminateWeightCfg_["weightConfig"]);
}

void BattleEmulatorView::heroWindow()
{
	ArmySlot *slot = choice_.chosen();
	// Without a chosen slot, or with an empty one, the window stays blank.
	if (!slot || !slot->heroData)
		return;
	heroData(*slot);
	if (slot->AIParam["AIType"] && slot->AIParam["AILogic"])
		heroAI(*slot);
}

void BattleEmulatorView::heroData(ArmySlot &slot)
{
	HeroData &hero = *slot.heroData;
	bool isChanged = false;
	if (ImGui::BeginTable("##heroData", 2, ImGuiTableFlags_Resizable | ImGuiTableFlags_Borders)) {
		ImGui::TableSetupColumn("英雄数据");
		ImGui::TableSetupColumn("值");
		ImGui::TableHeadersRow();
		for (auto [title, field] : {std::pair("等级", &hero.level),
									{"品质", &hero.quality},
									{"技能等级", &hero.skillLv},
									{"官职等级", &hero.positionLv},
									{"突破等级", &hero.breakLv},
									{"皮肤ID", &hero.skinID},
									{"自定义初始能量百分比", &hero.manaInitPer_custom}}) {
			ImGui::TableNextRow();
			ImGui::TableNextColumn();
			ImGui::TextUnformatted(title);
			ImGui::TableNextColumn();
			ImGui::SetNextItemWidth(-1);
			// With |= the input is drawn even if an earlier field has changed; a short-circuiting
			// || would leave out the rest for that frame.
			isChanged |= ImGui::InputInt((std::string("##") + title).c_str(), field, 0);
		}
		ImGui::EndTable();
	}
	// Drawn again once, after the table, whichever of the fields has changed.
	if (isChanged)
		drawSlot(choice_.side, choice_.slot);
}

void BattleEmulatorView::heroAI(ArmySlot &slot)
{
	ImGui::NewLine();
	ImGui::TextUnformatted("英雄AI预设");
	auto presets = aiPresets::ofHero(slot.heroData->heroID);
	int chosen = 0;
	// The preset in use is known by the index that AIParam carries; if none has it, the first is
	// shown as chosen.
	for (size_t i = 0; i < presets.size(); i++)
		if (presets[i]["index"] == slot.AIParam["index"])
			chosen = int(i);
	if (int next = widgets::chooseFiltered("##heroPreset", aiPresets::namesOf(presets), chosen); next >= 0)
		slot.AIParam = aiPresets::makeAIParam(presets[size_t(next)], slot.AIParam["AIType"].toInt());
	ImGui::NewLine();
	// Taken after the preset may have replaced AIParam, or the edits below would go into the old
	// one. It shares its data with the slot, so set() needs no writing back.
	Value logic = slot.AIParam["AILogic"];
	// Buttons on the same field exclude each other, as each is lit just while the field has its
	// value.
	auto choice = [&](const char *title, const char *field, int value) {
		if (ImGui::RadioButton(title, logic[field].toInt() == value))
			logic.set(field, value);
	};
	// Sits on one line between the button before it and the text after it, hence SameLine on both
	// sides.
	auto number = [&](const char *field) {
		ImGui::SameLine();
		int typed = logic[field].toInt();
		ImGui::SetNextItemWidth(90);
		if (ImGui::InputInt((std::string("##") + field).c_str(), &typed, 0))
			logic.set(field, typed);
		ImGui::SameLine();
	};
	switch (slot.AIParam["AIType"].toInt()) {
	case PlayerAITypeEnum::ATTACKER:
		widgets::helpMarker("仅DPS英雄有效\n\n" + join({"1=属性维度", "2=站位维度", "3=阵营维度", "4=随机", setNumbers}));
		ImGui::SameLine();
		ImGui::TextUnformatted("类型优先度(typeOrder)");
		dimensionTable("##hero", logic, ofHeroes());
		break;
	case PlayerAITypeEnum::HEALTHER:
		// With healCheck 1 the number counts: 40 reads as healing below 40% of health. With 0 the
		// skill is used at once, and the number stays stored for a later change back.
		choice("血量低于", "healCheck", 1);
		number("healTrigger");
		ImGui::TextUnformatted("%时释放治疗技能");
		choice("直接释放治疗技能", "healCheck", 0);
		break;
	case PlayerAITypeEnum::SUPPORTER:
		// Built like the healer's choice, but the other way round: what buffTrigger names holds
		// the skill back instead of releasing it.
		choice("目标携带", "buffCheck", 1);
		number("buffTrigger");
		ImGui::TextUnformatted("类BUFF时不释放技能");
		choice("直接释放技能", "buffCheck", 0);
		break;
	default: break;
	}
}

} // namespace game::developer
