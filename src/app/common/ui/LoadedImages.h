#pragma once

#include "engine/node/View.h"

#include <map>
#include <set>
#include <string>
#include <vector>

namespace game {

// Counts who uses a sheet of pictures, so that its last user takes it away.
class imageManager {
public:
	imageManager();
	~imageManager();
	imageManager(const imageManager &) = delete;
	void usePlist(const std::string &sheet) { uses_[sheet]++; }
	void unusePlist(const std::string &sheet);
	int getUses(const std::string &sheet) const;

private:
	std::map<std::string, int> uses_;
};

extern imageManager *gImageManager;

// Sheets that a screen loads for itself. They go when it leaves the scene:
//
//	node.as<LoadedImages>()->loadImages({"album"}, [this] { showAlbum(); }); // album.plist with album.png
class LoadedImages : public View {
public:
	using View::View;
	void loadImages(const std::vector<std::string> &sheets, std::function<void()> callFunc = {}); // called once all are there
	bool isImageLoad(const std::string &sheet) const { return asked_.contains(sheet); }           // or on its way
	void freeImages();
	void keepOnExit() { freeImagesOnExit_ = false; }

private:
	void onExit() override;

	std::set<std::string> asked_, loaded_;
	bool freeImagesOnExit_ = true;
};

} // namespace game
