#include "server/Calendar.h"

#include "engine/files/Json.h"
#include "server/ActivityEnum.h"
#include "server/Feature.h"

#include <algorithm>
#include <charconv>
#include <limits>

namespace server {

namespace {

constexpr int64_t firstMonday = 4 * World::secondsOfDay;
constexpr int64_t never = std::numeric_limits<int64_t>::max();

} // namespace

int64_t secondsOf(const Value &time)
{
	if (!time.isText())
		return time.toWhole();
	int64_t sum = 0;
	std::string_view text = time.text();
	while (!text.empty()) {
		int64_t number = 0;
		auto end = std::from_chars(text.data(), text.data() + text.size(), number).ptr;
		auto unit = std::string_view("smhd").find(end == text.data() + text.size() ? 's' : *end);
		constexpr int64_t seconds[] = {1, 60, 3600, World::secondsOfDay};
		sum += unit < std::size(seconds) ? number * seconds[unit] : 0;
		text.remove_prefix(std::min(text.size(), static_cast<size_t>(end - text.data()) + 1));
	}
	return sum;
}

static int64_t lengthOf(const Value &row)
{
	return secondsOf(row["endTime"]) - secondsOf(row["beginTime"]);
}

std::optional<Run> runAt(const Value &row, int64_t moment)
{
	int64_t begin = secondsOf(row["beginTime"]), end = secondsOf(row["endTime"]), cycle = secondsOf(row["cycle"]);
	if (end <= begin)
		return {};
	if (cycle <= 0)
		return moment < end ? std::optional(Run{begin, end, 1}) : std::nullopt;
	int64_t past = std::max<int64_t>(0, (moment - firstMonday - end) / cycle); // whole cycles, or one too few
	while (firstMonday + past * cycle + end <= moment)
		past++;
	return Run{firstMonday + past * cycle + begin, firstMonday + past * cycle + end, static_cast<int>(past) + 1};
}

void Calendar::touch()
{
	world_.changes().lend({0, "calendar"}, [this] {
		return Changes::Step{
			[this, activities = activities_, begun = begun_] { activities_ = activities, begun_ = begun; },
			[this, activities = activities_, begun = begun_] { return !(activities_ == activities && begun_ == begun); }};
	});
}

const Activity *Calendar::activity(int id) const
{
	auto found = activities_.find(id);
	return found == activities_.end() ? nullptr : &found->second;
}

Activity *Calendar::activity(int id)
{
	touch();
	auto found = activities_.find(id);
	return found == activities_.end() ? nullptr : &found->second;
}

Activity *Calendar::activityOf(int type)
{
	for (auto &[id, activity] : activities_)
		if (activity.activityType == type)
			return this->activity(id);
	return nullptr;
}

void Calendar::start(int id)
{
	finish(id);
	begin(id, world_.now(), runAt(world_.table("activity_config")[id], world_.now()).value_or(Run{.round = 1}).round);
}

// All later stages move along, so that each keeps its length.
void Calendar::nextStage(int id)
{
	Activity *one = activity(id);
	if (!one)
		return;
	int64_t early = one->stageEnd() - world_.now();
	for (size_t i = static_cast<size_t>(one->stageCurrent); i < one->stageTimestamp.size(); i++)
		one->stageTimestamp[i] -= early;
	one->endTimestamp -= early;
	reach(id, one->stageCurrent + 1);
}

void Calendar::finish(int id)
{
	if (Activity *one = activity(id)) {
		one->endTimestamp = world_.now();
		reach(id, static_cast<int>(one->stageTimestamp.size()) + 1);
		begun_[id] = world_.now(); // developers may have told it stages of long ago
	}
}

void Calendar::move()
{
	int64_t now = world_.now();
	auto moveStages = [&] {
		for (auto &[id, activity] : std::map(activities_))
			while (activities_.contains(id) && activities_[id].stageEnd() <= now)
				reach(id, activities_[id].stageCurrent + 1);
	};
	moveStages(); // one round may end as the next one begins
	for (auto [key, row] : world_.table("activity_config").entries()) {
		int id = key.toInt();
		auto run = runAt(row, now);
		if (run && run->begin <= now && !activities_.contains(id) && begun_[id] < run->begin)
			begin(id, run->begin, run->round);
	}
	moveStages();
}

int64_t Calendar::nextChange(int64_t after) const
{
	int64_t next = never;
	for (auto &[id, activity] : activities_)
		next = std::min(next, activity.stageEnd());
	for (auto [key, row] : world_.table("activity_config").entries())
		if (auto run = runAt(row, after); run && run->begin > after)
			next = std::min(next, run->begin);
	return std::max(next, after + 1);
}

void Calendar::begin(int id, int64_t at, int round)
{
	const Value &row = world_.table("activity_config")[id];
	Activity activity{.id = id, .round = round};
	activity.activityType = engine::membersOf<ActivityTypeEnum>().value(row["type"].text()).value_or(0);
	for (const Value &offset : row["stage"].items())
		activity.stageTimestamp.push_back(at + secondsOf(offset));
	activity.endTimestamp = at + lengthOf(row);
	if (const Value &chapters = row["chapterID"]; chapters.isList() && !chapters.empty())
		activity.chapterID = chapters.at(1 + (round - 1) % static_cast<int64_t>(chapters.size())).toInt();
	else if (chapters)
		activity.chapterID = chapters.toInt();
	if (row["parameter"])
		activity.parameter = engine::Json::encode(row["parameter"]);
	if (activity.stageTimestamp.empty())
		activity.stageTimestamp.push_back(at);
	touch();
	activities_[id] = activity;
	reach(id, 1);
}

// Features first: what they put into the event goes out with it.
void Calendar::reach(int id, int stage)
{
	touch();
	Activity &activity = activities_.at(id);
	activity.stageCurrent = stage;
	for (const Feature &feature : features())
		if (feature.stageBegan)
			world_.attempt(feature.name + ": stage of an event", [&] { return feature.stageBegan(world_, activity), true; });
	tell(activity, stage == 1 ? "new" : "stageChange");
	if (activity.isOver()) {
		begun_[id] = activity.stageTimestamp.front();
		activities_.erase(id);
	}
}

void Calendar::tell(const Activity &activity, const char *syncType)
{
	Value message = Value::table({{"activity", engine::toRecord(activity)}, {"syncType", syncType}});
	for (auto &player : world_.people())
		player->push("activityChange", message);
}

void Calendar::load(Player &player)
{
	Value all = Value::list();
	for (auto &[id, activity] : player.world().calendar().activities())
		all.push(engine::toRecord(activity));
	player.state("activitySync").set("activitys", all);
}

const Register calendar{{.name = "calendar", .load = Calendar::load}};

Value Calendar::toRecord() const
{
	return Value::table({{"activities", engine::toRecord(activities_)}, {"begun", engine::toRecord(begun_)}});
}

// One wrong digit doesn't end an event for those who have paid in it. One that is lost begins again, with the same end.
void Calendar::take(const Value &record)
{
	const Value &rows = world_.table("activity_config");
	auto all = engine::fromRecord<std::map<int, Activity>>(record["activities"]);
	for (auto &[key, kept] : all) {
		int id = rows[kept.id] && !all.contains(kept.id) ? kept.id : key;
		Activity &activity = activities_[id] = kept;
		activity.id = id;
		if (activity.stageTimestamp.empty())
			continue;
		if (size_t stages = rows[id]["stage"].size(); stages && stages < activity.stageTimestamp.size())
			activity.stageTimestamp.resize(stages); // an update has ended the last ones
		activity.stageCurrent = std::min(activity.stageCurrent, static_cast<int>(activity.stageTimestamp.size()));
		if (activity.endTimestamp < activity.stageTimestamp.back())
			activity.endTimestamp = activity.stageTimestamp.front() + lengthOf(rows[id]);
	}
	engine::readRecord(record["begun"], begun_);
}

} // namespace server
