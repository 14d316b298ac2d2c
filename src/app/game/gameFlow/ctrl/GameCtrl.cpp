/*
 * Makes a controller for each entry at once but starts them stage by stage. runStage() starts a
 * row the first time and renews its data at later logins, a logout clears the started ones, and an
 * expired one is passed over until its stage runs again. The order of rows_ holds for starts,
 * logouts and frames alike; byType_ keeps indexes into it, so rows_ must not be reordered after
 * the constructor.
 */
#include "app/game/gameFlow/ctrl/GameCtrl.h"

#include "app/game/gameFlow/ctrl/freeCtrls.h"
#include "engine/base/Log.h"

namespace game {

GameCtrl *gGameCtrl = nullptr;

namespace {

// Who starts before whom within a stage; the others follow by name.
constexpr const char *order[] = {
	"TestCtrl",         "TestExpiredCtrl",    "TimeCtrl",           "ResPreChangeCtrl",  "SkinCtrl",
	"PlayerBaseCtr",    "PlayerSettingsCtrl", "PlayerDressCtr",     "TaskStateCtrl",     "competitionMainCtrl",
	"competitionCtrl",  "PlayerResourceCtr",  "PlayerCheatCtr",     "AttributeCtrl",     "BuffCtrl",
	"heroCtrl",         "HeroPartyCtrl",      "BattleBaseCtrl",     "ChapterBattleCtrl", "ChapterLocalCtrl",
	"SectionLocalCtrl", "SystemUnlockCtrl",   "FunctionUnlockCtrl", "ReportCtrl",        "PlayerBagCtrl",
	"ItemExchangeCtrl", "HeroLvUpCtrl",       "LinkCtrl",           "HeroSkillUpCtrl",   "heroQualityUpCtrl",
	"CollectCtrl",      "guideCtrl",          "VisitCtrl",          "BeautyCtrl"};

bool isExpired(const CtrlBase &ctrl)
{
	return ctrl.v["isExpired"].toBool();
}

// TimeCtrl gives 2. A name that isn't listed gives 34, the length of the list, and so comes after
// the listed ones, where the name itself decides.
size_t placeOf(const std::string &name)
{
	return static_cast<size_t>(std::find(std::begin(order), std::end(order), name) - std::begin(order));
}

} // namespace

const StepTable &GameCtrl::stepTable()
{
	static const StepTable table({GAME_EACH(GameCtrl, s1, update, event)});
	return table;
}

GameCtrl::GameCtrl() : byType_(std::make_unique<std::unordered_map<std::type_index, size_t>>())
{
	for (auto &type : StagedClass<CtrlBase>::all())
		rows_.push_back({&type, {}});
	std::sort(rows_.begin(), rows_.end(), [](auto &a, auto &b) {
		return std::pair(placeOf(a.type->name), a.type->name) < std::pair(placeOf(b.type->name), b.type->name);
	});
	// Done after the sort, since the index stored here must be the final one. A second entry for
	// the same type throws at once.
	for (size_t i = 0; i < rows_.size(); i++) {
		rows_[i].ctrl = Ref<CtrlBase>(rows_[i].type->make());
		rows_[i].ctrl->ctrlName = rows_[i].type->name;
		if (!byType_->emplace(rows_[i].type->type, i).second)
			throw std::logic_error("two entries for the controller " + rows_[i].type->name);
	}
}

GameCtrl::~GameCtrl() = default;

// Gives the controller even if it hasn't started or has expired; isStarted() tells whether it is
// in use.
CtrlBase &GameCtrl::instance(std::type_index type) const
{
	auto row = byType_->find(type);
	if (row == byType_->end())
		throw std::logic_error(std::string("no controller is entered for ") + type.name());
	return *rows_[row->second].ctrl;
}

bool GameCtrl::isStarted(std::type_index type) const
{
	auto row = byType_->find(type);
	return row != byType_->end() && rows_[row->second].started && !isExpired(*rows_[row->second].ctrl);
}

CtrlBase *GameCtrl::getCtrl(std::string_view name)
{
	for (auto &row : rows_)
		if (row.started && row.type->name == name && !isExpired(*row.ctrl))
			return row.ctrl.get();
	reportOnce("controller " + std::string(name), "GameCtrl:getCtrl:" + std::string(name) + " not found!");
	return nullptr;
}

std::vector<std::string> GameCtrl::names() const
{
	std::vector<std::string> all;
	for (auto &row : rows_)
		all.push_back(row.type->name);
	return all;
}

void GameCtrl::runStage(Stage stage)
{
	for (auto &row : rows_) {
		if (row.type->stage != stage)
			continue;
		bool wasExpired = isExpired(*row.ctrl);
		// Taken back before anything else, since push() in onMessageRegister() would throw for an
		// expired controller.
		if (wasExpired)
			row.ctrl->v.set("isExpired", false);
		// The first time, the entry's start runs the controller's own steps, and s1 fills its data
		// unless overridden. At later logins initData() is called directly, but a row of stage
		// BEFORE keeps its data unless it had expired.
		if (!std::exchange(row.started, true))
			call(row.type->name, row.type->start(row.ctrl.get()));
		else if (stage != Stage::BEFORE || wasExpired)
			row.ctrl->initData();
		// Needed each time, because ctrlLogout() has removed the listeners.
		row.ctrl->onMessageRegister();
	}
}

Tab GameCtrl::tabStage(Stage stage)
{
	return Tab{{"s1", [this, stage] { runStage(stage); }},
			   {"s2", [this, stage] {
					// Runs when the whole stage has been started, so a controller can rely on the
					// others of it. ENTERGAME reaches started controllers of whatever stage, DELAY
					// those of its own, and other stages none.
					for (auto &row : rows_)
						if (row.started && !isExpired(*row.ctrl) &&
							(stage == Stage::ENTERGAME || (stage == Stage::DELAY && row.type->stage == stage)))
							row.ctrl->onEnterGame();
				}}};
}

Tab GameCtrl::tabCtrlLogout(bool backToLogin)
{
	return Tab{{"s1", [this, backToLogin] {
					// Expired ones are cleared too, as long as they were started.
					for (auto &row : rows_)
						if (row.started)
							row.ctrl->ctrlLogout(backToLogin);
				}}};
}

Tab tabFreeCtrls()
{
	auto expire = [] {
		for (auto &name : gGameCtrl->names())
			if (CtrlBase *ctrl = gGameCtrl->getCtrl(name))
				ctrl->v.set("isExpired", true);
	};
	// Expiry waits for the end of the logout, during which controllers may still need push() and
	// request(). Afterwards they stay in rows_ as started, and runStage() can revive them.
	return Tab{{"s1", [](Context &c) { c.call("s2", gGameCtrl->tabCtrlLogout()); }}, {"s3", expire}};
}

void GameCtrl::update(double seconds)
{
	for (auto &row : rows_)
		if (row.started && row.type->update && !isExpired(*row.ctrl))
			row.ctrl->updateTimeCallBack(seconds);
}

} // namespace game
