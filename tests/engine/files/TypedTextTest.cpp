#include "engine/files/TypedText.h"

#include <gtest/gtest.h>

using namespace engine;

TEST(TypedTextTest, NamesAreAlikeAsPeopleReadThem)
{
	struct Case {
		const char *one, *other;
		bool isSame;
	};
	const Case cases[] = {{"İnci", "inci", true},      {"İnci", "İNCİ ", true},
						  {"Işık", "IŞIK", true},      {"Jörg", "　JO\u0308RG", true},
						  {"Straße", "STRASSE", true}, {"INGA", "inga", true},
						  {"Anna", "Ann a", false},    {"Anna", "Anna-Marie", false},
						  {"北境", "北疆", false},     {"Anna", "An\u200bna \ufeff", true}};
	for (auto &[one, other, isSame] : cases) {
		EXPECT_EQ(isSameName(one, other), isSame) << one << other;
		EXPECT_EQ(isSameName(other, one), isSame) << other << one;
		auto keys = nameKeys(one), others = nameKeys(other);
		EXPECT_EQ(keys[0] == others[0] || keys[1] == others[1], isSame) << one << other;
	}
	EXPECT_TRUE(isWithin("ÄNNE ", "Schwester Änne"));
	EXPECT_FALSE(isWithin("Schwester Änne", "Änne"));
	EXPECT_EQ(withoutBlanks("\t　Der Kühne \u00a0"), "Der Kühne");
	for (const char *unseen : {"　 　", "\u200b \u2060", "\u3164", "\u2800"})
		EXPECT_EQ(withoutBlanks(unseen), "");
	EXPECT_EQ(withoutBlanks("❤\ufe0f "), "❤\ufe0f") << "a picture needs it";
}
