/*
 * Runs the chosen tests, prints the counts and also returns failure when the filter matches none,
 * lest a mistyped name pass for success.
 */
#include "support/Complaints.h"

#include <gtest/gtest.h>

#include <cstdio>

int main(int argc, char **argv)
{
	testing::InitGoogleTest(&argc, argv);
	test::watchComplaints();
	int result = RUN_ALL_TESTS();
	auto &all = *testing::UnitTest::GetInstance();
	std::printf("%d passed, %d failed\n", all.successful_test_count(), all.failed_test_count());
	if (all.test_to_run_count() == 0)
		std::puts("No test is called like that");
	return result != 0 || all.test_to_run_count() == 0;
}
