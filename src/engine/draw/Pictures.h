#pragma once

#include "engine/draw/Animation.h"
#include "engine/draw/Atlas.h"
#include "engine/draw/HDResMgr.h"
#include "engine/draw/PaintingQueue.h"
#include "engine/draw/Program.h"

#include <functional>
#include <optional>
#include <string_view>

namespace engine {

class FigurePages;
class Recipes;
class Scenery;

// A picture that an art recipe has drawn.
struct Art {
	Pixels pixels;
	double scale = 1;           // pixels a point
	Rect middle;                // nine-slice: what stretches, in points from the top left
	bool isListed = false;      // HDResMgr's list has a finer file for the picture
	bool isPlaceHolder = false; // this is a smaller one, shown until that file has come
	Ref<ListedFrame> addTo(Atlas &small, Atlas &finer, const std::string &name) const; // of a listed one
};

// All pictures and GPU programs by their names. The director has one.
//
// A frame is looked up in what has been added, in loaded sheets, in files, and at last drawn by the art
// recipes. What none of them has is reported once.
class Pictures {
public:
	Pictures();
	~Pictures();

	// Draws a picture from its name, or returns nothing. It replaces the game's own recipes.
	using Recipe = std::function<std::optional<Art>(const std::string &name)>;
	void setRecipe(Recipe recipe) { recipe_ = std::move(recipe); }

	Ref<SpriteFrame> frame(std::string_view name); // "#name" and "name" are one
	// The same for code that only shows it: with a window, other threads paint it, and until then the frame has only its size.
	Ref<SpriteFrame> frameSoon(std::string_view name);
	Ref<SpriteFrame> loadedFrame(std::string_view name) const; // without looking further
	void addFrame(std::string_view name, const Ref<SpriteFrame> &frame, std::string_view sheet = {});
	// The frames of a property list, "sheet.plist", on a given texture or the picture file beside it.
	bool addSheet(const std::string &file, Ref<Texture> texture = nullptr);
	void removeSheet(std::string_view sheet); // frames that another sheet has too stay
	bool hasSheet(std::string_view sheet) const { return sheets_.contains(std::string(sheet)); }

	Ref<Texture> load(const std::string &path); // nothing when the file is missing or broken
	void load(const Owner &owner, const std::string &path,
			  std::function<void(Ref<Texture>)> callback); // the same, answered after this frame
	Ref<Texture> ownTexture(const std::string &name);      // any picture, even a drawn one, in its own texture, so it can repeat
	Ref<Texture> ownTextureSoon(const std::string &name);  // transparent until it has been painted, as with frameSoon()
	Ref<Texture> texture(const std::string &key) const;
	void addTexture(const std::string &key, const Ref<Texture> &texture);
	void removeTexture(const std::string &key);
	void dropUnused(); // frames and textures that nothing shows, unless they are held

	// --- finer pictures that come while the game runs
	HDResMgr &hd() { return hd_; }
	// Until the picture's file comes, it is empty or looks like `shown`, and has that size.
	void addPlaceHolder(std::string_view name, Size size, const Ref<SpriteFrame> &shown = nullptr);
	void addEmptyTexture(const std::string &name, const Ref<Texture> &shown); // the same for a picture with its own texture
	// A listed file has come: pictures of it that are in memory change to it, wherever they are shown.
	void reload(const Owner &owner, const std::string &path, std::function<void()> done);

	Atlas &atlas() { return atlas_; }
	Scenery &scenery() { return *scenery_; }
	FigurePages &figures() { return *figures_; }
	Size sizeOf(std::string_view name); // of an art picture, without painting it; {0, 0} when there is no recipe

	// --- pictures that are still being painted
	void setPaintedBeside(bool flag); // off: each is painted when it is asked for
	bool isPaintedBeside() const { return isPaintedBeside_; }
	void takePainted(double seconds, bool waits = true); // what gets ready in that time; without waits, what is ready now
	void finish(const SpriteFrame &frame);               // this one, now
	void finishAll();
	uint64_t lastPainting() const { return queue_.lastNumber(); }
	bool isPainted(uint64_t upTo) const { return queue_.isDone(upTo); } // all that was asked for up to that lastPainting()

	Ref<Animation> animation(const std::string &name) const;
	void addAnimation(const std::string &name, const Ref<Animation> &animation); // replaces one of that name

	Ref<Program> program(const std::string &key) const; // never dropped
	Ref<Program>
	programNamed(const std::string &name); // built from "Shaders/<name>.fsh" and .vsh when it is new; see res/Shaders
	Ref<Program> addProgram(const std::string &key, std::string vertex, std::string fragment);

private:
	struct Entry {
		Ref<SpriteFrame> frame;
		std::vector<std::string> sheets;
	};
	Ref<SpriteFrame> find(const std::string &name, bool isSoon);
	Ref<SpriteFrame> look(std::string_view name, bool isSoon);
	Ref<SpriteFrame> order(const std::string &name, HDResMgr::Painting painting);
	void takeOver(ListedFrame &frame, std::optional<Art> &art, bool wasHere);
	void dropOldPages();
	void fitOwn(Art &art, const std::string &name);
	ListedFrame *placeHolder(const std::string &name) const; // null: it is none
	Ref<SpriteFrame> findInSheet(const std::string &name, const HDResMgr::Picture &picture);
	void reloadSheet(const std::string &path);
	HDResMgr::Painting prepare(const std::string &name, const char *event); // how it is painted, on any thread
	Recipes &recipes();

	HDResMgr hd_;
	Atlas atlas_, finer_;
	std::map<std::string, Entry, std::less<>> frames_;
	std::map<std::string, std::vector<std::string>> sheets_;
	std::map<std::string, Ref<Texture>> textures_;
	std::map<std::string, Ref<Animation>> animations_;
	std::map<std::string, Ref<Program>> programs_;
	int pagesSeen_ = 0;
	Recipe recipe_;
	std::unique_ptr<Scenery> scenery_;
	std::unique_ptr<FigurePages> figures_;
	std::unique_ptr<Recipes> recipes_; // read when they are needed for the first time
	bool isPaintedBeside_ = false, isReloading_ = false;
	PaintingQueue queue_; // last: its threads use the recipes
};

Ref<SpriteFrame> frameNamed(std::string_view name);                      // of the director's pictures; empty when there is none
Ref<SpriteFrame> frameOf(const Ref<Texture> &texture, double scale = 1); // the whole texture

} // namespace engine
