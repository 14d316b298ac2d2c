/*
 * Compares two ways of covering a needed sum with packs of coins, in a debug window. CoinPacks
 * holds the packs, the sum, the method and the result; the window edits them and notes whether
 * something that matters has changed. Only then does it call calculate(), after everything is
 * drawn, so a new result is seen in the next frame.
 */
#include "app/common/helpers/itemAllocation.h"
#include "app/game/developer/workshop/SandboxScreen.h"
#include "app/game/developer/workshop/coinPacks.h"
#include "app/game/developer/workshop/debugWidgets.h"
#include "engine/base/Format.h"

#include <chrono>

namespace game::developer {

CoinPacks::CoinPacks()
{
	add("少量金币", 6000, 312);
	add("一袋金币", 18000, 268);
	add("一箱金币", 120000, 159);
	add("豪华金币箱", 600000, 15);
}

void CoinPacks::add(std::string name, int coins, int owned)
{
	// The number is raised before use and not given back on deletion, so rows can be told apart by
	// it.
	rows.push_back({++lastID_, std::move(name), coins, owned});
}

void CoinPacks::calculate()
{
	// Packs of equal worth keep their order, which matters to the second method: it uses up the
	// first of them first.
	std::stable_sort(rows.begin(), rows.end(), [](auto &a, auto &b) { return a.Coins < b.Coins; });
	for (Row &row : rows)
		row.Cost = 0;
	coinsAward = 0;
	auto start = std::chrono::steady_clock::now();
	// The time taken includes gathering the packs and writing the costs back into the rows.
	method == 1 ? CalculateCoinItemCost_1() : CalculateCoinItemCost_2();
	std::chrono::duration<double, std::milli> taken = std::chrono::steady_clock::now() - start;
	time = format("%.4f ms", {taken.count()});
}

// As the game makes up a missing resource. Packs that hold nothing are passed over.
void CoinPacks::CalculateCoinItemCost_1()
{
	std::vector<CoinEntry> coins;
	for (const Row &row : rows)
		if (row.Coins > 0 && row.Owned > 0)
			coins.push_back({.ID = row.ID, .Coins = row.Coins, .Owned = row.Owned});
	for (const CoinEntry &entry : ZadaDKnapsackAllocation(coinsNeed, coins))
		for (Row &row : rows)
			if (row.ID == entry.ID) {
				row.Cost = int(entry.Cost);
				// Widened before multiplying: 4000 packs of 600000 make 2400000000, more than a
				// 32-bit int holds.
				coinsAward += int64_t(row.Cost) * row.Coins;
			}
}

void CoinPacks::CalculateCoinItemCost_2()
{
	std::vector<Face> faces;
	for (const Row &row : rows)
		if (row.Coins > 0 && row.Owned > 0)
			faces.push_back({row.Coins, row.Owned});
	// The answer names one pack's worth at a time, not its row. With two rows of 6000, owning 1
	// and 5, three values of 6000 give costs of 1 and 2. Without the break one value would be
	// booked on both rows.
	for (int64_t value : ZadaDItemUseAllocation(coinsNeed, faces))
		for (Row &row : rows)
			if (row.Coins == value && row.Cost < row.Owned) {
				row.Cost++;
				coinsAward += value;
				break;
			}
}

namespace {

class TestKnapsackProblem : public SandboxScreen {
public:
	explicit TestKnapsackProblem(Node &layout) : SandboxScreen(layout) { setWindow("测试背包问题"); }

private:
	// A reset also puts the method and the sum back to their defaults, not just the packs.
	void initStage() override { packs_ = {}; }

	void window() override
	{
		bool isChanged = false;
		// The choice counts from 0, the method from 1; a negative answer leaves the method alone.
		if (int next = widgets::chooseFiltered("##ComboWithFilter", {"CalculateCoinItemCost_1", "CalculateCoinItemCost_2"},
											   packs_.method - 1);
			next >= 0) {
			packs_.method = next + 1;
			isChanged = true;
		}
		int need = int(packs_.coinsNeed);
		ImGui::TextUnformatted("需要金币");
		ImGui::SameLine();
		ImGui::SetNextItemWidth(160);
		if (ImGui::DragInt("##dragInt_coinsNeed", &need, 100)) {
			packs_.coinsNeed = std::max(0, need);
			isChanged = true;
		}
		ImGui::SameLine();
		ImGui::Text("开箱获得金币: %lld", static_cast<long long>(packs_.coinsAward));
		ImGui::SameLine();
		ImGui::Text("耗时: %s", packs_.time.c_str());
		// None of the new pack is owned, so both methods would pass it over and nothing needs
		// calculating yet.
		if (widgets::coloredButton("添加分组", {0.173f, 0.447f, 1, 0.392f}, {0.173f, 0.447f, 1, 0.592f}, {0.173f, 0.447f, 1, 1}))
			packs_.add("金币箱", 600000, 0);
		isChanged |= table();
		if (isChanged)
			packs_.calculate();
	}

	bool table()
	{
		constexpr const char *titles[] = {"编号", "名字", "金币数", "已拥有", "需要花费"};
		if (!ImGui::BeginTable("##TestKnapsackProblem_windowFunc_table_1", int(std::size(titles)),
							   ImGuiTableFlags_ScrollY | ImGuiTableFlags_Resizable | ImGuiTableFlags_RowBg |
								   ImGuiTableFlags_BordersOuter | ImGuiTableFlags_BordersV | ImGuiTableFlags_NoBordersInBody))
			return false;
		for (const char *title : titles)
			ImGui::TableSetupColumn(title, title == titles[0] ? ImGuiTableColumnFlags_WidthFixed : 0,
									title == titles[0] ? 90.f : 0);
		ImGui::TableSetupScrollFreeze(0, 1);
		ImGui::TableHeadersRow();
		bool isChanged = false;
		// The row is erased only after the loop, since erasing within it would spoil the
		// iteration. 0 means none, so no row may have that number.
		int deleted = 0;
		for (CoinPacks::Row &row : packs_.rows) {
			// The widgets have the same labels in each row; without the row's number ImGui would
			// take them for one another.
			ImGui::PushID(row.ID);
			ImGui::TableNextRow();
			ImGui::TableNextColumn();
			if (widgets::coloredButton("X", {1, 0, 0, 0.5f}, {1, 0, 0, 0.9f}, {1, 0, 0, 1}))
				deleted = row.ID;
			ImGui::SameLine();
			ImGui::Text("%4d", row.ID);
			ImGui::TableNextColumn();
			ImGui::SetNextItemWidth(-1);
			widgets::inputText("##name", row.Name);
			for (auto [id, number] : {std::pair("##Coins", &row.Coins), {"##Owned", &row.Owned}}) {
				ImGui::TableNextColumn();
				ImGui::SetNextItemWidth(-1);
				isChanged |= ImGui::InputInt(id, number, 0);
			}
			ImGui::TableNextColumn();
			ImGui::Text("%d", row.Cost);
			ImGui::PopID();
		}
		ImGui::EndTable();
		// The erasing stands left of the || so that it runs even when a number was changed in the
		// same frame.
		return std::erase_if(packs_.rows, [&](auto &row) { return row.ID == deleted; }) || isChanged;
	}

	CoinPacks packs_;
};

const Screen<TestKnapsackProblem> testKnapsackProblemScreen{"TestKnapsackProblem", "sandbox"};

} // namespace

} // namespace game::developer
