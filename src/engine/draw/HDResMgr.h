#pragma once

#include "engine/base/Geometry.h"
#include "engine/base/Owner.h"
#include "engine/base/Value.h"

#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct Art;

// The finer pictures that a game fetches while it runs: which there are, and which are here.
//
// A game that ships small has a list of files ("hdpackage.json") and an index of the pictures in them
// ("data/plist_config.json"). Until its finer one has come, a picture has half the pixels. The listener hears of each
// missing file that is looked for, and has it fetched. A file that isn't what the list says is deleted and asked for again.
class HDResMgr : public Owner {
public:
	HDResMgr();
	~HDResMgr() { endLife(); }

	void init(const Value &list);
	bool hasList() const { return !pictures_.empty(); }
	void setIsUsed(bool isUsed) { isUsed_ = isUsed; } // a weak machine keeps its small pictures
	bool isUsed() const { return isUsed_; }

	// Of UpdateDef::HDResEvent. Called inside the look-up, which goes on with what the listener has added. What has been looked
	// for before there was one is told at once.
	using Listener = std::function<void(const std::string &eventName, const std::string &param)>;
	void addResEventListener(const Owner &owner, Listener listener);
	// Told of each listed file that is here and can't be used, as long as there is a listener; the name is that of its first
	// picture, or the path.
	std::function<void(const std::string &path, const std::string &name)> damaged;
	void setIsResChecked(const std::string &path, bool isChecked);                        // false: the next look-up is told again
	void check(const char *eventName, const std::string &path, const std::string &param); // tells of a missing file, once

	struct Picture {
		std::string path; // of its file, or of the sheet that has it
		Size size;        // in points
		Rect middle;      // nine-slice, in points
		bool isInSheet = false;
	};
	const Picture *find(std::string_view name) const; // null for what no list has
	std::vector<std::string> namesIn(const std::string &path) const;
	bool isHere(const std::string &path) const;

	using Painting = std::function<std::optional<Art>()>; // done on any thread
	// A listed file that is read on any thread, or one that no list has. Null: it isn't here, and who fetches it is told. What it
	// gives is empty when the file is damaged: then it is fetched anew.
	using Reading = std::function<std::string()>;
	Reading reading(const char *eventName, const std::string &path);

	// The file of a picture, when it is here, with so many pixels a point.
	Painting painting(const std::string &name, double pixelsPerPoint);

	static constexpr const char *frameEvent = "ResEventCheckAndCreateSpriteFrame",
								*textureEvent = "ResEventCheckAndCreateTexture", *mediaEvent = "ResEventCheckHDMedia",
								*soundEvent = "ResEventCheckSound";

private:
	struct Broken { // told by any thread
		std::mutex mutex;
		std::map<std::string, const char *> events; // by path: the one that has it fetched
	};
	struct Missing {
		std::string eventName, param;
	};
	void poll();

	std::map<std::string, Picture, std::less<>> pictures_; // by name
	std::map<std::string, std::string> digests_;           // by path
	std::set<std::string> checked_;
	std::map<std::string, Missing> unheard_; // by path
	std::pair<Owner::Life, Listener> listener_;
	bool isUsed_ = true, isPolled_ = false;
	std::shared_ptr<Broken> broken_ = std::make_shared<Broken>();
};

} // namespace engine
