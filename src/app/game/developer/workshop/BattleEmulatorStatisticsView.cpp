/*
 * Shows the result of a batch of simulated battles: both teams in slots of the layout, and the
 * figures in a debug window that is drawn anew each frame. showStatistics is the one way in, for a
 * fresh result as well as for one loaded from a file; it keeps the result for saving and derives
 * the tables that the window reads. A single flag, isOpen_, ties the window to the button that
 * brings it back. Until showStatistics has run there are no tables, and it is also what registers
 * the window.
 */
#include "app/game/developer/workshop/BattleEmulatorStatisticsView.h"

#include "app/game/developer/workshop/debugWidgets.h"
#include "app/game/developer/workshop/workshopFiles.h"
#include "engine/debug/DebugGui.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Json.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

namespace game::developer {

const Screen<BattleEmulatorStatisticsView> battleEmulatorStatisticsViewScreen{"BattleEmulatorStatisticsView"};

BattleEmulatorStatisticsView::BattleEmulatorStatisticsView(Node &layout) : touchPanel(layout)
{
	// The slots are built once from one template and only get new data later, so showing another
	// result does not add nodes.
	slots_[attacker] = buildSlots(*child("nodeTeamAttacker"), *child("templateSlot"));
	slots_[defender] = buildSlots(*child("nodeTeamDefender"), *child("templateSlot"));
	auto button = child<Button>("btnShowStatistics");
	button->setCheckReconnect(false);
	// Only sets the flag; the window appears when window() next runs and reads it.
	button->setClickCallback([this] { isOpen_ = true; });
}

void BattleEmulatorStatisticsView::showStatistics(const BatchResult &result)
{
	// Kept whole, since saving writes the full result and not just the tables derived from it.
	result_ = result;
	shown_.emplace(result.battleData);
	for (Side side : {attacker, defender}) {
		const Team &team = result_.teams.of(side);
		// Slot i shows army i, so a team needs at least as many armyInfos as there are slots.
		for (size_t i = 0; i < slots_[side].size(); i++)
			slots_[side][i]->initData(team.armyInfos[i]);
		child<Label>(side == attacker ? "txtPowerTeamAttacker" : "txtPowerTeamDefender")
			->setString("战力：" + std::to_string(team.power()));
	}
	// A new result opens the window again even if the last one had been closed.
	isOpen_ = true;
	addDebugWindow(*this, "battle_emulator_statistics", [this] { window(); });
}

void BattleEmulatorStatisticsView::window()
{
	// Comes before the early return, as the button must appear just when the window is closed.
	child("btnShowStatistics")->setVisible(!isOpen_);
	if (!isOpen_)
		return;
	ImVec2 room = ImGui::GetIO().DisplaySize;
	// Size and place apply only when the window has no remembered ones, so moving it is respected.
	// On a display 1000 high it is 300 high, from 690 to 990, with 10 free at the left and right.
	ImGui::SetNextWindowSize({room.x - 20, room.y * 0.3f}, ImGuiCond_FirstUseEver);
	ImGui::SetNextWindowPos({10, room.y * 0.69f}, ImGuiCond_FirstUseEver);
	// The cross in the title bar clears isOpen_ through this pointer. The call returns false while
	// the window is folded up, and the content is then skipped.
	if (ImGui::Begin("战斗模拟器数据统计", &isOpen_, ImGuiWindowFlags_HorizontalScrollbar)) {
		const Value &data = shown_->parsed;
		for (auto [title, field] : {std::pair("模拟次数", "battleTimes"), {"胜利次数", "winTimes"}})
			ImGui::Text("%s: %s", title, data[field].toText().c_str());
		ImGui::Text("胜率: %s", Value(shown_->winRate()).toText().c_str());
		for (auto [title, field] : {std::pair("最大回合", "maxRound"), {"最小回合", "minRound"}, {"平均回合", "averageRound"}})
			ImGui::Text("%s: %s", title, data[field].toText().c_str());
		files();
		for (BatchTables::Table &table : shown_->tables)
			showTable(table);
		showHeroes("[ 进攻方数据 ]", "attackerHeroData", 1);
		showHeroes("[ 防守方数据 ]", "defenderHeroData", 2);
		ImGui::TextUnformatted("原始数据");
		widgets::valueTree("battleData", data);
	}
	// Has to be called whatever Begin returned, unlike EndTable, which belongs only to a
	// BeginTable that succeeded.
	ImGui::End();
}

// Beside the logs, whose tools pass over such names.
void BattleEmulatorStatisticsView::files()
{
	ImGui::NewLine();
	// Also holds when the box has been cleared: the next frame puts in a newly stamped name, so
	// the path never lacks one.
	if (fileName_.empty())
		fileName_ = workshopFiles::stamped("BattleStatistics");
	ImGui::SetNextItemWidth(300);
	widgets::inputText("##statisticsFile", fileName_);
	std::string path = workshopFiles::path(fileName_, ".json");
	ImGui::SameLine();
	if (ImGui::Button("保存")) {
		// Record, stored form, then text; loading goes through the same steps backwards, so a
		// change to one side needs its counterpart on the other.
		auto written = engine::files().write(path, Json::encode(Json::toStored(toRecord(result_)), true));
		fileState_ = written ? "保存到：" + engine::files().writablePath() + path : "保存失败：" + written.error;
	}
	ImGui::SameLine();
	if (ImGui::Button("加载")) {
		auto read = Json::decode(engine::files().read(path));
		// A file that cannot be decoded or has no battleData changes only the message, and the
		// result on show stays.
		if (read && read.value["battleData"]) {
			fileState_ = "已加载：" + path;
			showStatistics(fromRecord<BatchResult>(Json::fromStored(read.value)));
		} else {
			fileState_ = "加载失败：" + path;
		}
	}
	// The message of the last save or load stays until the next one replaces it.
	if (!fileState_.empty())
		ImGui::TextUnformatted(fileState_.c_str());
	ImGui::NewLine();
}

void BattleEmulatorStatisticsView::showTable(BatchTables::Table &table)
{
	ImGui::TextUnformatted(table.title);
	// Room for all rows plus three lines for the header and the edges: 10 rows get 13 lines.
	float height = ImGui::GetTextLineHeightWithSpacing() * float(table.rows.size() + 3);
	if (!ImGui::BeginTable(table.id, int(table.columns.size()),
						   widgets::tableFlags | ImGuiTableFlags_Sortable | ImGuiTableFlags_SortMulti, {0, height}))
		return;
	// Columns are set up in the order of table.columns, so the index in a sort request can be used
	// for that list directly. The first column is the order to begin with.
	for (auto &column : table.columns)
		ImGui::TableSetupColumn(column.title, &column == &table.columns[0] ? ImGuiTableColumnFlags_DefaultSort : 0);
	ImGui::TableSetupScrollFreeze(0, 1);
	ImGui::TableHeadersRow();
	// Sorting is done only when the wanted order has changed, not on each frame. It reorders the
	// rows in place, which is why the table is taken by a reference that is not const.
	if (ImGuiTableSortSpecs *specs = ImGui::TableGetSortSpecs(); specs && specs->SpecsDirty) {
		std::vector<BatchTables::SortBy> order;
		// The first entry is the leading column and later ones settle ties; there can be several
		// because of SortMulti.
		for (int i = 0; i < specs->SpecsCount; i++)
			order.push_back({specs->Specs[i].ColumnIndex, specs->Specs[i].SortDirection == ImGuiSortDirection_Descending});
		BatchTables::sort(table, order);
		// ImGui leaves it to the caller to clear this; otherwise the rows would be sorted again
		// each frame.
		specs->SpecsDirty = false;
	}
	for (const Value &row : table.rows) {
		ImGui::TableNextRow();
		for (auto &column : table.columns) {
			ImGui::TableNextColumn();
			// This column shows the row's gemName in place of the raw gemAttr value.
			bool isElement = std::string_view(column.field) == "gemAttr";
			ImGui::TextUnformatted(row[isElement ? "gemName" : column.field].toText().c_str());
		}
	}
	ImGui::EndTable();
	ImGui::NewLine();
}

void BattleEmulatorStatisticsView::showHeroes(const char *title, const char *field, int number)
{
	const Value &heroes = shown_->parsed[field];
	// A result without data for this side shows neither title nor table.
	if (!heroes)
		return;
	ImGui::TextUnformatted(title);
	auto &counters = BatchTables::heroCounters();
	float height = ImGui::GetTextLineHeightWithSpacing() * (ArmyCountOfTeam + 3);
	// One column for the place and two for each counter: 8 counters would give 17. The number
	// keeps the ids of the two teams' tables apart, as ImGui stores a table's settings by id.
	if (!ImGui::BeginTable(("##table_teamHeroDataList" + std::to_string(number)).c_str(), int(counters.size()) * 2 + 1,
						   widgets::tableFlags, {0, height}))
		return;
	ImGui::TableSetupColumn("位置编号");
	// The total is hidden at first and the average per battle is shown. The cells below must
	// follow the same order, the counter and then its name with "Per" added.
	for (auto [name, counter] : counters) {
		ImGui::TableSetupColumn(name, ImGuiTableColumnFlags_DefaultHide);
		ImGui::TableSetupColumn((std::string(name) + "（场均）").c_str());
	}
	ImGui::TableSetupScrollFreeze(0, 1);
	ImGui::TableHeadersRow();
	for (int place = 1; place <= ArmyCountOfTeam; place++) {
		ImGui::TableNextRow();
		ImGui::TableNextColumn();
		ImGui::Text("%d", place);
		// Heroes are keyed by their place as text, from "1" on. A place without a hero keeps its
		// row with empty cells, while a hero without some figure shows 0.
		const Value &hero = heroes[std::to_string(place)];
		for (auto [name, counter] : counters)
			for (std::string figure : {std::string(counter), std::string(counter) + "Per"}) {
				ImGui::TableNextColumn();
				if (hero)
					ImGui::TextUnformatted(hero[figure].toText("0").c_str());
			}
	}
	ImGui::EndTable();
	ImGui::NewLine();
}

} // namespace game::developer
