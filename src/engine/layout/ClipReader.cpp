/*
 * Turns the JSON text of one keyframe clip into a Clip that is shared and no longer changed. Text
 * that can't be decoded or has no name is reported as a fault and gives null, so callers must
 * check the result. Tracks come from five lists, one for each property, while the events of all
 * event tracks run together into one list. Keys and events leave here sorted by frame, whatever
 * their order in the JSON.
 */
#include "engine/base/Faults.h"
#include "engine/files/Json.h"
#include "engine/layout/Timeline.h"

#include <algorithm>

namespace engine {

namespace {

Clip::Numbers readNumbers(const Value &value)
{
	if (value.isNumber())
		return {value.toReal()};
	return {value["x"].toReal(), value["y"].toReal(), value["z"].toReal(), value["w"].toReal()};
}

std::string readPath(const Value &track)
{
	std::string path = track["path"].toText();
	// "/body/arm" becomes "body/arm"; a path of nothing but slashes becomes empty, as erasing up
	// to npos clears it.
	path.erase(0, path.find_first_not_of('/'));
	return path;
}

} // namespace

std::shared_ptr<const Clip> readClip(std::string_view json)
{
	auto decoded = Json::decode(json);
	if (!decoded || !decoded.value["name"].isText()) {
		reportFault("a keyframe clip can't be read: " + (decoded ? "it has no name" : decoded.error));
		return nullptr;
	}
	const Value &record = decoded.value;
	auto clip = std::make_shared<Clip>();
	clip->name = record["name"].toText();
	clip->frames = std::max(record["duration"].toReal(), 0.0);
	clip->speed = record["speed"].toReal(1);
	using Property = Clip::Property;
	for (auto [list, property] : {std::pair("position3D", Property::position3D),
								  {"rotation3D", Property::rotation3D},
								  {"positionX", Property::x},
								  {"positionY", Property::y},
								  {"material", Property::material}})
		for (const Value &from : record[list].items()) {
			Clip::Track track;
			track.path = readPath(from);
			track.property = property;
			track.uniform = from["attr"].toText();
			for (const Value &key : from["frames"].items()) {
				Clip::Key to{key["index"].toReal(), readNumbers(key["value"]), {}, {}};
				// One tangent is enough to set both slopes; with neither, slopes stays empty,
				// which differs from a pair of zeros.
				if (key.has("inTangent") || key.has("outTangent"))
					to.slopes = {key["inTangent"].toReal(), key["outTangent"].toReal()};
				track.keys.push_back(std::move(to));
			}
			// Stable, so that keys on the same frame keep their order from the JSON.
			std::stable_sort(track.keys.begin(), track.keys.end(), [](auto &a, auto &b) { return a.frame < b.frame; });
			// A track that gets this far has at least one key.
			if (!track.keys.empty())
				clip->tracks.push_back(std::move(track));
		}
	for (const Value &track : record["event"].items())
		for (const Value &key : track["frames"].items())
			clip->events.push_back({key["index"].toReal(), key["func"].toText()});
	std::stable_sort(clip->events.begin(), clip->events.end(), [](auto &a, auto &b) { return a.frame < b.frame; });
	return clip;
}

} // namespace engine
