/*
 * Requests a hero in one of two ways. The upper part has a searchable grid and six level boxes: a
 * choice leads to select(), which fills the boxes with what that hero allows, and recruit() reads
 * them back. The lower part, recruitQuickly(), reads typed numbers, picks at random where the ID
 * or quality is left empty, and checks the input itself. Both end in send(), which passes one wish
 * to PlayerCheatCtr.
 */
#include "app/common/localized/i18n.h"
#include "app/common/read/councilRead.h"
#include "app/common/read/heroGrowthRead.h"
#include "app/common/read/heroRead.h"
#include "app/common/ui/msgTip.h"
#include "app/game/commonView/heads/heroHeadBox.h"
#include "app/game/developer/panel/grants.h"
#include "app/game/developer/panel/typedNumber.h"
#include "app/game/developer/testPanel.h"
#include "engine/base/Random.h"
#include "engine/text/Label.h"
#include "engine/widget/EditBox.h"

// Gives any hero at any level. Below, a quick way for ids that are known.
namespace game::developer {

namespace {

// The template's starting values, read once so that sorting and searching needn't go back to the
// config. The ID is also kept as text, so the search can match it just like the name.
struct HeroEntry {
	int heroID = 0, element = 0, rarity = 0, level = 0, quality = 0;
	std::string name, number;
};

class testAddHeroItem : public View {
public:
	using Record = HeroEntry;
	explicit testAddHeroItem(Node &cell) : View(cell) { child("itemHero")->as<heroHeadBox>()->enabledDetail(false); }
	static int idOf(const HeroEntry &entry) { return entry.heroID; }
	void init(const HeroEntry &entry, int)
	{
		// The head shows the level and quality of the template, not those chosen in the boxes.
		Hero hero = Hero::of(entry.heroID);
		hero.level = entry.level;
		hero.quality = entry.quality;
		child("itemHero")->as<heroHeadBox>()->setHeroHead(hero);
		child<Label>("labName")->setString(entry.name);
	}
};

// The list must not be empty, or the upper bound would be -1. Three entries give an index from 0
// to 2.
int anyOf(const std::vector<int> &all)
{
	return all[size_t(randomWhole(0, int(all.size()) - 1))];
}

class testAddHero : public testPanel {
public:
	explicit testAddHero(Node &layout) : testPanel(layout)
	{
		setHaveTextField(true);
		for (int heroID : heroRead::getAllHeroIDs()) {
			Value row = heroRead::getTemplateCfg(heroID);
			heroes_.push_back({heroID, row["faction"].toInt(), row["rarity"].toInt(), row["level"].toInt(),
							   row["quality"].toInt(), i18n(row["name"]), std::to_string(heroID)});
		}
		// Negating the rarity puts the rarest first within an element: 5 and 3 become -5 and -3,
		// so 5 leads. Equal ones go by ID.
		std::sort(heroes_.begin(), heroes_.end(), [](auto &a, auto &b) {
			return std::tuple(a.element, -a.rarity, a.heroID) < std::tuple(b.element, -b.rarity, b.heroID);
		});
		child<EditBox>("editbox4")->addEditBoxEventListener([this](EditBox &box, EditBoxEvent event) {
			// Each change searches the full list, so deleting letters brings heroes back.
			if (event == EditBoxEvent::changed)
				grid_.show(searched(heroes_, box.getString(), &HeroEntry::name, &HeroEntry::number));
		});
		for (auto [button, box] : {std::pair("btnLvMax", &level_),
								   {"btnSkillLvMax", &skillLv_},
								   {"btnBreakLvMax", &breakLv_},
								   {"btnCouncilLvMax", &councilLv_},
								   {"btnTalentLvMax", &talentLv_}})
			on(button, [box = box] { box->chooseHighest(); });
		// Quality isn't in the loop above because a new quality also changes the range of levels.
		on("btnQualityMax", [this] { chooseHighestQuality(); });
		on("btnOneKeyMax", [this] {
			// Quality goes first, since it refills the level and skill boxes and would undo a
			// highest level chosen earlier.
			chooseHighestQuality();
			for (LevelBox *box : {&level_, &skillLv_, &breakLv_, &councilLv_, &talentLv_})
				box->chooseHighest();
		});
		on("btnUse", [this] { recruit(); });
		on("btnUse2", [this] { recruitQuickly(); });
		grid_.show(heroes_);
		grid_.choose(heroes_.front());
	}

private:
	void select(const HeroEntry &hero)
	{
		child<Label>("labHeroName")->setString(hero.number);
		auto qualities = heroRead::getQualities(hero.rarity);
		// A hero can't be requested below its starting quality: with 1 to 5 on offer and a start
		// at 3, the box holds 3, 4 and 5.
		std::erase_if(qualities, [&](int quality) { return quality < hero.quality; });
		quality_.fill(qualities, [this](int) { fillLevels(); });
		// Needs the quality box filled, because the range of levels is looked up by the quality
		// chosen there.
		fillLevels();
		breakLv_.fill(0, heroRead::getLimitBreakerMax(hero.heroID));
		// 0 stands for no post, and recruit() then makes no council request.
		councilLv_.fill(0, int(councilRead::getPositionCfg().size()));
		talentLv_.fill(0, int(heroRead::getHeroTalentCfgsByHeroID(hero.heroID).size()));
	}
	void fillLevels() // each quality has levels of its own
	{
		auto [lowest, highest] = heroRead::getLevelsOfQuality(grid_.choice()->rarity, quality_.level());
		level_.fill(lowest, highest);
		skillLv_.fill(1, heroRead::getMaxSkillLv(grid_.choice()->heroID));
	}
	void chooseHighestQuality()
	{
		quality_.chooseHighest();
		fillLevels();
	}

	void recruit()
	{
		const HeroEntry &hero = *grid_.choice();
		int best = heroRead::getMaxQualityByRarity(hero.rarity);
		bool isGrown = quality_.level() == best && level_.level() == heroRead::getHeroMaxLevel(hero.rarity, best) &&
					   skillLv_.level() == heroRead::getMaxSkillLv(hero.heroID);
		// Talents need a hero at the top quality, at the highest level of that quality and with
		// the highest skill level. A talent level of 0 passes with any other choice.
		if (talentLv_.level() > 0 && !isGrown) {
			ZadaDShowMsgTip("天赋等级需满阶满级满技能");
			return;
		}
		std::function<void()> done;
		// The ID and post are copied, because the callback is handed on and hero only refers to
		// the grid's current choice.
		if (int post = councilLv_.level())
			done = [heroID = hero.heroID, post] { ctrl<PlayerCheatCtr>().requestAddCouncilLv(heroID, post); };
		send({hero.heroID, quality_.level(), level_.level(), skillLv_.level(), breakLv_.level(), talentLv_.level()}, done);
	}

	void recruitQuickly()
	{
		auto typed = [this](const char *box) { return child("nodeAdd3Edit")->find<EditBox>(box)->getString(); };
		auto isIn = [](const std::vector<int> &all, std::optional<int> one) { return one && std::ranges::count(all, *one); };
		auto ids = heroRead::getAllHeroIDs();
		// An empty box means a random hero. Text that isn't a number becomes 0 and goes through
		// the same check against the known IDs.
		int heroID = typed("editbox1").empty() ? anyOf(ids) : numberIn<int>(typed("editbox1")).value_or(0);
		if (!isIn(ids, heroID))
			return ZadaDShowMsgTip("不存在该英雄");
		int rarity = heroRead::getHeroRarity(heroID);
		auto qualities = heroRead::getQualities(rarity);
		int quality = typed("editbox2").empty() ? anyOf(qualities) : numberIn<int>(typed("editbox2")).value_or(0);
		if (!isIn(qualities, quality))
			return ZadaDShowMsgTip("不存在该品质");
		// A typed level must lie within the range of the quality, both ends included: for 20 to
		// 40, 40 passes and 41 is refused. Text that isn't a number counts as the lowest level.
		auto [lowest, highest] = heroRead::getLevelsOfQuality(rarity, quality);
		int level = typed("editbox3").empty() ? 1 : numberIn<int>(typed("editbox3")).value_or(lowest);
		if (!typed("editbox3").empty() && level > highest)
			return ZadaDShowMsgTip("不能高于" + std::to_string(highest));
		if (!typed("editbox3").empty() && level < lowest)
			return ZadaDShowMsgTip("不能低于" + std::to_string(lowest));
		int skillLv = numberIn<int>(typed("editbox5")).value_or(1);
		if (skillLv > heroRead::getMaxSkillLv(heroID))
			return ZadaDShowMsgTip("超过技能等级上限");
		// The break and talent levels are left out and keep the defaults of HeroWish. No council
		// request follows either.
		send({heroID, quality, level, skillLv}, {});
	}

	static void send(const PlayerCheatCtr::HeroWish &wish, const std::function<void()> &done)
	{
		if (hasCtrl<PlayerCheatCtr>())
			ctrl<PlayerCheatCtr>().reqAddHero(wish, done);
	}

	std::vector<HeroEntry> heroes_;
	// The boxes stand before the grid, whose callback fills them, so they are built first.
	LevelBox quality_{child("dropBox1")}, level_{child("dropBox2")}, skillLv_{child("dropBox3")}, breakLv_{child("dropBox4")},
		councilLv_{child("dropBox5")}, talentLv_{child("dropBox6")};
	GrantGrid<testAddHeroItem> grid_{
		child<ScrollView>("scrollView"), child("nodeHero"), {.columns = 5}, [this](auto &hero) { select(hero); }};
};

const Screen<testAddHero> testAddHeroScreen{"testAddHero"};

} // namespace

} // namespace game::developer
