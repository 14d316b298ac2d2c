/*
 * Reads the sources under src/app line by line and fails where a co_await stands inside the
 * parentheses of an if, while or switch on the same line.
 */
#include "engine/files/FileUtils.h"

#include <gtest/gtest.h>

// "if (co_await ...)" compiles without a word, and GCC 12 makes an illegal instruction of it.
TEST(AwaitedConditions, StandInNoSource)
{
	engine::FileUtils files;
	std::string sources = files.fullPath("messages") + "/../../src/app";
	for (auto &file : files.listAll(sources)) {
		if (file.isFolder)
			continue;
		int number = 0;
		for (const std::string &line : files.readLines(sources + "/" + file.name)) {
			number++;
			size_t await = line.find("co_await");
			for (const char *word : {"if (", "while (", "switch ("}) {
				size_t open = line.find(word);
				if (await == line.npos || open == line.npos || open > await)
					continue;
				// Counted from just behind the opening parenthesis: "if (a(b) && co_await c)" is
				// still at 1 when co_await comes and fails, "if (a) co_await c" is at 0 and
				// passes.
				int depth = 1;
				for (size_t i = open + std::string_view(word).size(); i < await && depth > 0; i++)
					depth += line[i] == '(' ? 1 : line[i] == ')' ? -1 : 0;
				EXPECT_EQ(depth, 0) << file.name << ":" << number << ": take the result into a variable first";
			}
		}
	}
}
