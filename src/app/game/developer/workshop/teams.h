#pragma once

#include "app/common/Hero.h"
#include "app/game/battleView/BattleDef.h"
#include "engine/node/View.h"

#include <array>

namespace game::developer {

// A hero as the workshop's teams hold him. Each place has its own, so what is changed there changes no other.
struct HeroData {
	int heroID = 0, element = 0, rarity = 0, level = 1, quality = 1;
	int feature = 0; // PlayerAITypeEnum: whom he is there for
	int skillLv = 1, positionLv = 0, breakLv = 0, skinID = 0;
	int manaInitPer_custom = 0; // of his mana, in ten-thousandths; 0: as he has it
	std::string name;
	FIELDS(heroID, element, rarity, level, quality, feature, skillLv, positionLv, breakLv, skinID, manaInitPer_custom, name)

	static HeroData of(int heroID); // as his template has him
	static std::vector<HeroData> all();
	Hero hero() const;
	int64_t power() const; // alone
};

struct ArmySlot {
	std::optional<HeroData> heroData;
	Value AIParam; // {index, aiName, AIType, AILogic}: how he is played, where somebody has said so
	FIELDS(heroData, AIParam)
};

constexpr int ArmyCountOfTeam = 5;
struct Team {
	std::vector<ArmySlot> armyInfos = std::vector<ArmySlot>(ArmyCountOfTeam);
	FIELDS(armyInfos)
	int64_t power() const;
};
enum Side { attacker, defender };
struct Teams {
	Team attacker, defender;
	FIELDS(attacker, defender)
	Team &of(Side side) { return side == Side::attacker ? attacker : defender; }
	const Team &of(Side side) const { return const_cast<Teams *>(this)->of(side); }
};

// Two teams that are put together by taps: first on a place, then on the hero who is to stand there.
struct TeamChoice {
	Teams teams;
	std::function<Value(const HeroData &)> makeAIParam; // of who takes a place

	Side side = Side::defender;
	int slot = 0; // from 1; 0: none is chosen
	ArmySlot *chosen() { return slot ? &teams.of(side).armyInfos[size_t(slot) - 1] : nullptr; }
	int heroID() { return chosen() && chosen()->heroData ? chosen()->heroData->heroID : 0; } // of who stands there

	// A second tap takes him away again. Whoever stands elsewhere in the team stays there. The next free place is chosen then.
	void tapHero(const HeroData &hero);
};

// --- what shows them

class BattleEmulatorHeroItem : public View {
public:
	using Record = HeroData;
	explicit BattleEmulatorHeroItem(Node &cell);
	void init(const HeroData &hero, int = 0);
	void setClickHandle(std::function<void()> handle);
};

class BattleEmulatorTeamSlotItem : public View {
public:
	explicit BattleEmulatorTeamSlotItem(Node &cell);
	void initData(const ArmySlot &slot);
	void setHeroClickHandle(std::function<void()> handle);
};

// Five places in a row, in a node of the layout.
std::vector<ViewRef<BattleEmulatorTeamSlotItem>> buildSlots(Node &line, Node &slotTemplate);

} // namespace game::developer
