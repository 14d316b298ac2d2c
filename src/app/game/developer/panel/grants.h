#pragma once

#include "app/game/commonView/controls/commonDropDownBox.h"
#include "app/game/developer/panel/PlayerCheatCtr.h"
#include "engine/base/FuzzyMatch.h"

namespace game::developer {

// What the tools share that give a hero, a partner, a troop, a thing: a grid in which one is chosen. A cell tells its records
// apart by idOf(record), and its layout has a button btnTouch over all and a mark iconSelect.
template <class Cell> class GrantGrid {
public:
	using Record = typename Cell::Record;
	GrantGrid(const Ref<ScrollView> &view, const Ref<Node> &row, commonAutoScrollList::Options options,
			  std::function<void(const Record &)> chosen)
		: list_(view->as<commonAutoScrollList>()), row_(row), options_(std::move(options)), chosen_(std::move(chosen))
	{
	}

	void show(std::vector<Record> records) // who is chosen stays so, also when he isn't among them
	{
		list_->updateScrollView(cellsOf<Cell>(row_, std::move(records),
											  [this](Cell &cell, const Record &record, int) {
												  bool isChosen = choice_ && Cell::idOf(record) == Cell::idOf(*choice_);
												  cell.template child<Node>("iconSelect")->setVisible(isChosen);
												  auto touch = cell.template child<Button>("btnTouch");
												  touch->passDrags();
												  touch->setActionTarget(Ref<Node>(&cell.node));
												  touch->setClickCallback([this, record] { choose(record); });
											  }),
								options_);
		list_->jumpIndexToTop();
	}
	void choose(const Record &record)
	{
		choice_ = record;
		list_->renderAgain();
		chosen_(record);
	}
	const std::optional<Record> &choice() const { return choice_; }

private:
	ViewRef<commonAutoScrollList> list_;
	Ref<Node> row_;
	commonAutoScrollList::Options options_;
	std::function<void(const Record &)> chosen_;
	std::optional<Record> choice_;
};

// Those whose name or number fits what was typed, the best first; nothing typed: all, as they are.
template <class Record> std::vector<Record> searched(std::vector<Record> all, const std::string &typed, std::string Record::*name,
													 std::string Record::*number)
{
	if (typed.empty())
		return all;
	std::vector<std::pair<int, Record>> fitting;
	for (Record &one : all) {
		auto byName = fuzzyMatch(typed, one.*name), byNumber = fuzzyMatch(typed, one.*number);
		if (byName || byNumber)
			fitting.emplace_back(byName.value_or(0) + byNumber.value_or(0), std::move(one));
	}
	std::stable_sort(fitting.begin(), fitting.end(), [](auto &a, auto &b) { return a.first > b.first; });
	all.clear();
	for (auto &[score, one] : fitting)
		all.push_back(std::move(one));
	return all;
}

// A drop-down with the numbers from one to another.
class LevelBox {
public:
	explicit LevelBox(const Ref<Node> &node) : box_(node->as<commonDropDownBox>())
	{
		box_->setOpensUpwards(true); // they stand near the lower edge
	}
	void fill(std::vector<int> levels, std::function<void(int level)> chosen = {})
	{
		std::vector<commonDropDownBox::Entry> entries;
		for (int level : levels)
			entries.push_back({std::to_string(level), level});
		highest_ = levels.empty() ? 0 : levels.back();
		box_->initData(std::move(entries), [chosen](const Value &tag) {
			if (chosen)
				chosen(tag.toInt());
		});
		if (!levels.empty())
			choose(levels.front());
	}
	void fill(int from, int to)
	{
		std::vector<int> levels;
		for (int level = from; level <= to; level++)
			levels.push_back(level);
		fill(std::move(levels));
	}
	void choose(int level) { box_->setChooseTag(level); } // tells nobody
	void chooseHighest() { choose(highest_); }
	int level() const { return box_->getSelectTag().toInt(); }

private:
	ViewRef<commonDropDownBox> box_;
	int highest_ = 0;
};

} // namespace game::developer
