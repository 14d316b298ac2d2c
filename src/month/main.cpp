/*
 * Plays lords side by side, one child process each, and prints their reports one after another.
 * The options go into an Order, which every child inherits through fork. In the child, tell plays
 * the days in a temporary folder and writes to a standard output that has been turned into a file.
 * The parent starts all children before it waits for the first, then copies out each file.
 */
#include "engine/files/FileUtils.h"
#include "month/Month.h"

#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <filesystem>

// Prints how lords fare who play for some weeks, each in a process of his own. For people who tune rows.

namespace {

constexpr const char *usage = R"(month [--days N] [--seed N] [--daily] [--sources] [--lord N]
  --days N    so many days (56)
  --seed N    another world's luck (1); equal seeds give equal tables
  --daily     a line for each day
  --sources   also by what each resource came
  --lord N    only this one, from 1
)";

// A lord of 0 stands for all of them.
struct Order {
	int days = 56, seed = 1, lord = 0;
	bool isDaily = false, hasSources = false;
};

bool isTold(int day) // the first days one by one, then weeks
{
	return day <= 3 || day == 5 || day % 7 == 0;
}

void tell(const month::Habit &habit, const Order &order)
{
	std::string folder = (std::filesystem::temp_directory_path() / "kingdom-month-XXXXXX").string();
	if (!mkdtemp(folder.data()))
		return std::perror("a folder for the world");
	{
		// This block ends before the folder is removed, so the month and then the files are
		// destroyed while it still exists.
		engine::FileUtils files(folder + "/");
		month::Month month(habit, order.seed);
		std::printf("%s\n%s", habit.name.c_str(), month::heading().c_str());
		std::vector<month::Evening> since;
		for (int day = 1; day <= order.days; day++) {
			since.push_back(month.playDay());
			// Days that aren't told gather in since: the line for day 5 covers 4 and 5, that for
			// day 14 covers 8 to 14. The last day is told in any case, so none is lost.
			if (!order.isDaily && !isTold(day) && day != order.days)
				continue;
			std::fputs(lineOf(since.back(), since).c_str(), stdout);
			since.clear();
		}
		std::fputs(joinedOf(month.evenings()).c_str(), stdout);
		if (order.hasSources)
			std::fputs(sourcesOf(month.steward(), order.days).c_str(), stdout);
		for (const std::string &complaint : complaints(month.evenings()))
			std::printf("! %s\n", complaint.c_str());
		std::puts("");
	}
	std::filesystem::remove_all(folder);
}

} // namespace

int main(int count, char **arguments)
{
	Order order;
	for (int i = 1; i < count; i++) {
		std::string_view argument = arguments[i];
		// A missing or unreadable number gives 0, which leads to the usage below.
		int next = i + 1 < count ? std::atoi(arguments[i + 1]) : 0;
		if (argument == "--daily")
			order.isDaily = true;
		else if (argument == "--sources")
			order.hasSources = true;
		else if (int *number = argument == "--days"   ? &order.days
							   : argument == "--seed" ? &order.seed
							   : argument == "--lord" ? &order.lord
													  : nullptr;
				 number && next > 0)
			*number = next, i++;
		else
			return std::fputs(usage, stderr), 2;
	}
	if (order.lord > int(month::habits().size()))
		return std::fprintf(stderr, "there are only the lords 1 to %zu\n", month::habits().size()), 2;
	// Each writes into a file that nobody else sees, so that they are told in their order.
	std::vector<std::pair<pid_t, std::FILE *>> lords;
	for (size_t i = 0; i < month::habits().size(); i++) {
		if (order.lord && order.lord != int(i) + 1)
			continue;
		std::FILE *told = std::tmpfile();
		pid_t child = told ? fork() : -1;
		if (child < 0)
			return std::perror("a process for each lord"), 1;
		if (child == 0) {
			dup2(fileno(told), STDOUT_FILENO);
			tell(month::habits()[i], order);
			// _exit doesn't flush stdio, so without this the end of the report would be lost.
			std::fflush(stdout);
			_exit(0);
		}
		lords.emplace_back(child, told);
	}
	int failed = 0;
	for (auto [child, told] : lords) {
		int status = 0;
		waitpid(child, &status, 0);
		failed |= status != 0;
		// The child shares this file's position and has left it at the end.
		std::fseek(told, 0, SEEK_SET);
		for (int letter; (letter = std::fgetc(told)) != EOF;)
			std::putchar(letter);
		std::fflush(stdout);
	}
	return failed;
}
