#include "engine/files/TypedText.h"

#include <gtest/gtest.h>

using namespace engine;

TEST(TypedTextTest, NamesAreAlikeAsPeopleReadThem)
{
	struct Case {
		const char *one, *other;
		bool isSame;
	};
	const Case cases[] = {{"İnci", "inci", true},         {"İnci", "İNCİ ", true},       {"Işık", "IŞIK", true},
						  {"Jörg", "　JO\u0308RG", true}, {"Straße", "STRASSE", true},   {"INGA", "inga", true},
						  {"Anna", "Ann a", false},       {"Anna", "Anna-Marie", false}, {"北境", "北疆", false}};
	for (auto &[one, other, isSame] : cases) {
		EXPECT_EQ(isSameName(one, other), isSame) << one << other;
		EXPECT_EQ(isSameName(other, one), isSame) << other << one;
	}
	EXPECT_TRUE(isWithin("ÄNNE ", "Schwester Änne"));
	EXPECT_FALSE(isWithin("Schwester Änne", "Änne"));
	EXPECT_EQ(withoutBlanks("\t　Der Kühne \u00a0"), "Der Kühne");
	EXPECT_EQ(withoutBlanks("　 　"), "");
}
