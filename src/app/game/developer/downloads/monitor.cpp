/*
 * Shows the download lists of gGameHDRes as groups that fold, with a row of figures for each
 * module. initData copies the lists into listData, cells turns that into group cells, and ListRows
 * asks for the rows within a group and has fill write them. A change message merely sets
 * isDataDirty, and a timer does the rebuilding. Whatever changes listData must hand new cells to
 * list_ afterwards, as rows are looked up by their index in listData.
 */
#include "app/common/gameMessageManager.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/game/commonView/boxes/ResourceTips.h"
#include "app/game/commonView/lists/ListRows.h"
#include "app/game/developer/testPanel.h"
#include "app/game/gameFlow/update/GameHDRes.h"
#include "engine/base/Format.h"
#include "engine/base/Pattern.h"
#include "engine/text/Label.h"
#include "engine/widget/EditBox.h"
#include "engine/window/Window.h"

#include <set>

// What GameHDRes fetches, what waits and how it went: a group for each of its lists, a line for each module.
namespace game::developer {

namespace {

using namespace UpdateDef;

constexpr double width = 1800, line = 25, gap = 6, margin = 5, head = 40;

// The name is both the caption and the key by which folded groups and the copy button find a list
// again, so names must differ. The list functions use gGameHDRes without testing it, which is up
// to the caller.
struct Kind {
	const char *name;
	HDModules (*list)();
};
constexpr Kind kinds[] = {{"自动下载", [] { return gGameHDRes->downloads().autoDownJobList; }},
						  {"准备", [] { return gGameHDRes->downloads().downPrepareJobList; }},
						  {"下载中", [] { return gGameHDRes->downloads().downLoadingJobList; }},
						  {"当前已下载", [] { return gGameHDRes->downloads().downLoadedJobList; }},
						  {"失败", [] { return gGameHDRes->downloads().downFailedList; }},
						  {"战斗预下载", [] { return gGameHDRes->getBattlePrepareList(); }},
						  {"本地已下载", [] { return gGameHDRes->downloads().alreadyDownLoadedJobList; }}};

// One kind's list as last read. jobs holds pointers, so the modules must stay alive until the next
// initData.
struct Group {
	std::string key;
	bool collapsed = true;
	HDModules jobs;
	int rows() const { return collapsed ? 0 : int(jobs.size()); }
};

double megabytes(double bytes)
{
	return bytes / 1024 / 1024;
}

std::string statusOf(const HDModule &job)
{
	// A failure shows its cause instead of the state: a wrong md5 has its own text, and other
	// errors count as the network's.
	if (job.downStatus == DownStatus::DownloadFailed)
		return job.downErrorCode == DownLoaderErrorType::FILE_MD5_ERROR ? "MD5校验失败" : "网络不可达";
	std::string status = DownStatusStrMap[job.downStatus];
	// Both numbers must be above zero, which also keeps the division sound. 512 of 2048 bytes adds
	// "(25.00%)".
	if (job.downStatus == DownStatus::Downloading && job.downProgress > 0 && job.fileSize > 0)
		status += format("(%.2f%%)", {100.0 * double(job.downProgress) / double(job.fileSize)});
	return status;
}

// The average since the start, not the speed of the moment. A finished job counts its whole size
// up to the finish, a running one its progress up to the last progress time. 3 MB begun at 10 and
// finished at 12 gives "1.50(M/s)".
std::string speedOf(const HDModule &job)
{
	bool isOver = job.downFinishTime > 0;
	double seconds = (isOver ? job.downFinishTime : job.downProgressTime) - job.downStartTime;
	// Not begun, or no time gone by yet: there is nothing to divide by.
	if (job.downStartTime <= 0 || seconds <= 0)
		return "-";
	return format("%.2f(M/s)", {megabytes(double(isOver ? job.fileSize : job.downProgress)) / seconds});
}

// From the beginning, and from when it was asked for: "2.4(s)/5.0(s)".
std::string timeOf(const char *form, double end, double begin, double asked = 0)
{
	// A time of zero means that the step hasn't happened. Without asked, only the first span is
	// given.
	if (end <= 0 || begin <= 0)
		return "-";
	return format(form, {end - begin}) + (asked > 0 ? "/" + format(form, {end - asked}) : "");
}

std::string lineOf(const HDModule &job, int row)
{
	// The order must follow the captions in initTitle, one field for each caption.
	const std::string fields[] = {std::to_string(row) + ". " + job.module + format("(%.3fM)", {megabytes(double(job.fileSize))}),
								  statusOf(job),
								  speedOf(job),
								  timeOf("%.1f(s)", job.downFinishTime, job.downStartTime, job.downReqTime),
								  timeOf("%.2f(s)", job.unzipFinishTime, job.unzipStartTime, job.unzipReqTime),
								  timeOf("%.2f(s)", job.resUpdateFinishTime, job.resUpdateReqTime),
								  timeOf("%.2f(s)", job.resFinishTime, job.resReqTime),
								  format("%d/%d", {job.priority, job.downPriority}),
								  HDQueueTypeStrMap[job.queueType],
								  HDResStrategyStrMap[job.resStrategy],
								  HDResTypeStrMap[job.resType],
								  job.path};
	std::string all;
	for (auto &field : fields)
		all += (all.empty() ? "" : "    ") + field;
	return all;
}

std::string tipOf(const HDModule &job)
{
	// Indexed by downStatus; the clamp keeps a status outside 0 to 5 within the table.
	constexpr const char *words[] = {"-", "正常", "准备下载", "下载中", "下载成功", "下载失败"};
	return format("module: %s\npriority: %s\npath: %s\nresStrategy: %s\ndownStatus: %s\ndownPriority: %s\nresType: %s\n",
				  {job.module, job.priority, job.path, job.resStrategy, words[std::clamp(job.downStatus, 0, 5)], job.downPriority,
				   std::string(HDResTypev2k(job.resType))});
}

class testCategoryItem : public View {
public:
	using Record = Group;
	explicit testCategoryItem(Node &on) : View(on) { btnTitle->passDrags(); }
	// Called before a cell exists, and again by init, so that both work with the same size. An
	// open group of three rows is 25 * 3 + 6 * 2 + 2 * 5 + 40 = 137 high, a folded one 40 + 10 =
	// 50. The line, gap and margin given to ListRows must be the same.
	static Size measureSize(const Group &group)
	{
		if (group.collapsed)
			return {width, head + 2 * margin};
		int rows = group.rows();
		return {width, rows ? line * rows + gap * (rows - 1) + 2 * margin + head : line};
	}
	void init(const Group &group, int)
	{
		auto [w, h] = measureSize(group);
		node.setContentSize(w, h);
		child("nodeContent")->setContentSize(w - 10, h - 10);
		child("nodeContent")->setPosition(w / 2, h / 2);
		btnTitle->setContentSize(w - 10, head);
		// Counted within nodeContent, which lies 5 inside the cell. At a height of 137 this is
		// 107, or 112 in the cell, where the title is put too.
		btnTitle->setPosition((w - 10) / 2, h - 10 - head / 2);
		auto title = child<Label>("labTitle");
		title->setString(group.key + "(" + std::to_string(group.jobs.size()) + ")");
		title->setPosition(margin + 10, h - margin - head / 2); // in the cell, which is that much larger than nodeContent
	}
	const Ref<Button> btnTitle = child<Button>("btnTitle");
};

class testHDResDownloadListView : public testPanel {
public:
	explicit testHDResDownloadListView(Node &layout) : testPanel(layout)
	{
		setHaveTextField(true);
		child<EditBox>("inputFilter")->setPlaceHolder("请输入");
		setLocalString(child<Button>("btnOk")->getTitleRenderer(), i18nt(160003));
		child<Button>("btnCopy")->setTitleText("复制");
		on("btnOk", [this] { onBtnFilter(); });
		on("btnCopy", [this] { onBtnCopy(); });
		initTitle();
		nodeItem_->setVisible(false);
		// The callbacks read listData when they are called, so a rebuilt list needs no new
		// ListRows. Rows count from 1, hence the row - 1 in fill; a folded group reports 0 rows.
		list_->add(std::make_unique<ListRows>(
			*list_, ListRows::Options{.rowCount = [this](size_t record) { return listData[record].rows(); },
									  .make = [this] { return nodeItem_->clone(); },
									  .fill = [this](Node &cell, size_t record,
													 int row) { fill(cell, *listData[record].jobs[size_t(row - 1)], row); },
									  .height = line,
									  .paddingBottom = margin,
									  .space = gap}));
		// Must come before cells(), which is made from listData.
		initData();
		list_->init(cells(), {});
		// The captions lie outside the scrolled container, so they are moved sideways with it to
		// stay above their columns.
		node.schedule(
			[this](double) { nodeTitle_->setPositionX(child<ScrollView>("scrollView")->getInnerContainerPosition().x); });
		node.schedule(
			[this](double) {
				// The flag is cleared before the refresh. However many messages arrive within 0.1
				// seconds, they cost one rebuild.
				if (std::exchange(isDataDirty, false))
					refresh();
			},
			0.1);
	}

protected:
	void onMessageListener() override
	{
		// Messages can come in quick succession during a download, so no work is done here.
		listen("MESSAGE_TEST_HDRESCHANGE", [this] { isDataDirty = true; });
	}

private:
	void initTitle()
	{
		constexpr std::pair<const char *, double> captions[] = {
			{"模块", 300},   {"下载状态", 100}, {"下载速度", 100}, {"下载耗时", 150}, {"解压时间", 150}, {"刷新耗时", 150},
			{"总耗时", 100}, {"优先级", 100},   {"队列类型", 100}, {"资源策略", 100}, {"资源类型", 100}, {"路径", 100}};
		auto first = childOf<Label>(*nodeTitle_, "labText");
		double x = 10;
		for (auto &[caption, room] : captions) {
			// The first caption uses the label of the layout, the others are clones of it that
			// still need a parent. x runs 10, 310, 410 and so on, each caption's room setting
			// where the next begins.
			Ref<Node> label = x == 10 ? Ref<Node>(first.get()) : first->clone();
			if (!label->getParent())
				nodeTitle_->addChild(label);
			static_cast<Label &>(*label).setString(caption);
			label->setPositionX(x);
			x += room;
		}
	}

	void initData()
	{
		// Remembers by name which groups are open, as listData is thrown away and built anew.
		std::map<std::string, bool> collapsedCfgs;
		for (auto &group : listData)
			collapsedCfgs[group.key] = group.collapsed;
		listData.clear();
		for (auto &kind : kinds) {
			HDModules jobs = gGameHDRes ? kind.list() : HDModules();
			// Tested before the filter: an empty list gets no group, while one whose modules are
			// all filtered out keeps its title with a count of 0.
			if (jobs.empty())
				continue;
			std::erase_if(jobs, [this](auto *job) { return !isWanted(job->module); });
			auto known = collapsedCfgs.find(kind.name);
			// A group that wasn't there last time starts folded.
			listData.push_back({kind.name, known == collapsedCfgs.end() || known->second, std::move(jobs)});
		}
	}
	// One of the words, with commas between them, stands in its name.
	bool isWanted(const std::string &module) const
	{
		// The <= lets an empty filter go round once and accept everything. With "ui," the word
		// "ui" is tried first, then the empty piece at 3, which accepts nothing because the filter
		// itself isn't empty.
		for (size_t begin = 0; begin <= filter.size();) {
			size_t end = std::min(filter.find(',', begin), filter.size());
			if (end > begin ? bool(findPattern(module, std::string_view(filter).substr(begin, end - begin))) : filter.empty())
				return true;
			begin = end + 1;
		}
		return false;
	}

	Cells cells()
	{
		return cellsOf<testCategoryItem>(child("nodeCategoryItem"), listData, [this](auto &item, auto &group, int) {
			// The key is copied rather than the group referred to, since refresh replaces the
			// groups while buttons may still be there. Folding doesn't read the lists of
			// gGameHDRes again.
			item.btnTitle->setClickCallback([this, key = group.key] {
				for (auto &one : listData)
					if (one.key == key)
						one.collapsed = !one.collapsed;
				list_->refreshList(cells());
			});
		});
	}
	void refresh()
	{
		initData();
		list_->refreshList(cells());
	}
	void fill(Node &cell, const HDModule &job, int row)
	{
		childOf<Label>(cell, "labText")->setString(lineOf(job, row));
		auto button = childOf<Button>(cell, "btnText");
		// Lets the list be dragged from a row.
		button->passDrags();
		// The tip is made now and kept as text, so a tap shows the state at the time of filling
		// and doesn't touch job. The button is alive whenever its own callback runs.
		button->setClickCallback([tip = tipOf(job), at = button.get()] {
			if (auto tips = gUIMgr->showBox<ResourceTips>())
				tips->show({.desc = tip, .notSetHeight = true}, *at);
		});
	}

	void onBtnFilter()
	{
		// The filter changes here alone, not while typing. Empty text removes it and shows all
		// modules again; the same text as before does nothing.
		std::string text = child<EditBox>("inputFilter")->getString();
		if (text.empty()) {
			ZadaDShowMsgTip("请输入");
			filter.clear();
			refresh();
		} else if (filter != text) {
			filter = text;
			refresh();
		}
	}
	// The modules of the groups that are open, each once.
	void onBtnCopy()
	{
		// Shared by all the groups: a module that stands in two open ones is written under the
		// first, and the second keeps its heading.
		std::set<std::string> written;
		std::string text;
		for (auto &group : listData) {
			if (group.collapsed)
				continue;
			text += "\n" + group.key + ":\n";
			// The group finds its list by name and reads it afresh, so the text holds the modules
			// of this moment, without regard to filter.
			for (auto &kind : kinds)
				if (group.key == kind.name)
					for (HDModule *job : kind.list())
						if (written.insert(job->module).second)
							text += job->module + "\n";
		}
		engine::copyToClipboard(text);
		// Also put into the edit box, where the copied text can be seen.
		child<EditBox>("inputCopy")->setString(text);
	}

	std::vector<Group> listData;
	std::string filter;
	// Set by the change message, cleared by the timer in the constructor.
	bool isDataDirty = false;
	Ref<Node> nodeItem_ = child("nodeItem"), nodeTitle_ = child("nodeTitle");
	commonScrollView *list_ = child<ScrollView>("scrollView")->as<commonScrollView>();
};
const Screen<testHDResDownloadListView> monitor{"testHDResDownloadListView"};

} // namespace

} // namespace game::developer
