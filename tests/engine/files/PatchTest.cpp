/*
 * Checks that a patch made from two texts turns the first into the second again, stays small where
 * they have much in common, and is refused when it or the former text has been changed. The
 * caller's limit on the result's size is tested as well.
 */
#include "engine/files/Patch.h"

#include "engine/files/Codes.h"

#include <gtest/gtest.h>

using namespace engine;

TEST(PatchTest, MakesEachFileOfItsFormerState)
{
	std::string noise;
	for (int i = 0; i < 500; i++)
		noise += md5(std::to_string(i));
	// The end of the noise now comes first and an earlier part last, so copying must work from
	// both places, out of order.
	std::string changed = "new" + noise.substr(8000) + "between" + noise.substr(100, 7000);
	struct {
		std::string former, result;
		// With no former text the 16000 characters of noise must be carried whole, which leaves
		// 200 bytes for the rest.
		size_t most; // bytes of the patch
	} cases[] = {{noise, noise, 100}, {noise, changed, 150},           {"", noise, 16200},
				 {noise, "", 100},    {"a short one", "another", 150}, {std::string(5000, 'x'), std::string(9000, 'x'), 150}};
	for (auto &tested : cases) {
		std::string patch = makePatch(tested.former, tested.result);
		EXPECT_LE(patch.size(), tested.most);
		Patched made = applyPatch(tested.former, patch, tested.result.size());
		EXPECT_EQ(made.error, "");
		EXPECT_TRUE(made.text == tested.result);
	}
}

TEST(PatchTest, DamagedAndHostileOnesMakeNothing)
{
	std::string former;
	while (former.size() < 300)
		former += std::to_string(former.size());
	former.resize(300);
	// 300 + 1 + 300 characters, exactly the result's size; one less is refused below.
	constexpr uint64_t most = 601;
	std::string result = former + "b" + former, patch = makePatch(former, result);
	ASSERT_TRUE(applyPatch(former, patch, most));
	for (size_t at = 0; at < patch.size(); at++) {
		std::string broken = patch;
		broken[at] ^= 1;
		EXPECT_FALSE(applyPatch(former, broken, most)) << at;
		EXPECT_FALSE(applyPatch(former, patch.substr(0, at), most)) << at;
	}
	EXPECT_FALSE(applyPatch(former + "a", patch, most));
	EXPECT_FALSE(applyPatch(former, patch, most - 1)) << "too large";

	// The digests in the head are right, so the steps themselves must be refused: lengths near
	// 2^64, where adding may wrap round, a negative one, and sizes that don't fit.
	std::string head = "patch " + md5(former) + " " + md5(result) + " ", all = std::to_string(UINT64_MAX);
	for (auto &steps : std::vector<std::string>{"601\n0 " + all + " 1\nb", "601\n" + all + " 2 0\n", "601\n1 300 0\n",
												"601\n0 0 " + all + "\n", "601\n-1 2 0\n", "5\n0 300 0\n", all + "\n0 300 0\n"})
		EXPECT_FALSE(applyPatch(former, head + steps, UINT64_MAX)) << steps;
}
