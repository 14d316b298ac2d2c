/*
 * Checks the constant definitions: members found by name and by number, ids that keep their rules,
 * and the links between systems and their entry screens. The tests share no fixture and ask the
 * definitions directly.
 */
#include "app/constdef/HintDef.h"
#include "app/constdef/JumpDef.h"
#include "app/constdef/SystemDef.h"
#include "app/constdef/UpdateDef.h"
#include "app/constdef/wholeDefine.h"
#include "server/ServerEnum.h"
#include "support/Complaints.h"

#include <gtest/gtest.h>
#include <set>

using namespace game;

TEST(Enum, NamesAndNumbers)
{
	auto &status = engine::membersOf<gStatus>();
	EXPECT_EQ(status.value("OPEN"), 1); // counts on from CLOSE, which is 0 again
	EXPECT_EQ(status.name(0), "NO");    // the first of two that share a number
	EXPECT_EQ(status.value("open"), std::nullopt);
	// "default" is a C++ keyword, so the member is spelled default_ but found under its plain
	// name.
	EXPECT_EQ(engine::membersOf<gScrollViewType>().value("default"), gScrollViewType::default_);
	EXPECT_EQ(engine::membersOf<UpdateDef::HDResPriority>().name(99), "Top");
	EXPECT_EQ(engine::membersOf<GiftTypeEnum>().size(), 0u);
}

TEST(Enum, ServerEnumerationsByName)
{
	// Announced before the lookup that causes it.
	test::expectComplaint("no server enumeration NoSuchEnum");
	EXPECT_EQ(includeServerEnum("ResourceTypeEnum").value("HERO_INSTANCE"), ResourceTypeEnum::HERO_INSTANCE);
	EXPECT_EQ(includeServerEnum("NoSuchEnum").size(), 0u);
}

TEST(Constdef, IdsAreUnique)
{
	std::set<int> hints;
	for (auto &[name, id] : engine::membersOf<gHintType>())
		EXPECT_TRUE(hints.insert(id).second) << name;

	auto &systems = engine::membersOf<SystemDef::SystemID>();
	std::set<int> ids;
	for (auto &[name, id] : systems)
		EXPECT_TRUE(ids.insert(id).second) << name;
	for (auto &[name, id] : engine::membersOf<JumpDef::JumpID>())
		EXPECT_TRUE(id > 4900 || (systems.has(id / 100) && id % 100 > 0)) << name;
}

TEST(Constdef, EntryScreens)
{
	EXPECT_STREQ(SystemDef::getViewName(SystemDef::SystemID::CASTLE), "MainCityView");
	// A system without a screen gives an empty string, whereas the reverse lookup gives nullopt.
	EXPECT_STREQ(SystemDef::getViewName(SystemDef::SystemID::ALLIANCE), "");
	EXPECT_STREQ(SystemDef::getViewName(48), "");
	EXPECT_EQ(SystemDef::getSysIDForViewName("GrowthFundGuide"), SystemDef::SystemID::GROWTH_FUND);
	EXPECT_EQ(SystemDef::getSysIDForViewName("heroListView"), std::nullopt);
}
