#include "engine/draw/Pictures.h"

#include "engine/art/Recipes.h"
#include "engine/base/Log.h"
#include "engine/draw/Png.h"
#include "engine/files/FileUtils.h"
#include "engine/node/Director.h"

namespace engine {

Pictures::Pictures() = default;
Pictures::~Pictures() = default;

Ref<SpriteFrame> Pictures::frame(std::string_view name)
{
	if (name.starts_with('#'))
		name.remove_prefix(1);
	if (auto known = loadedFrame(name))
		return known;
	std::string key(name);
	Ref<SpriteFrame> found = find(key);
	if (found)
		addFrame(key, found);
	else
		reportOnce("picture " + key, "missing picture: " + key);
	return found;
}

Ref<SpriteFrame> Pictures::loadedFrame(std::string_view name) const
{
	if (name.starts_with('#'))
		name.remove_prefix(1);
	auto at = frames_.find(name);
	return at == frames_.end() ? nullptr : at->second.frame;
}

Ref<SpriteFrame> Pictures::find(const std::string &name)
{
	if (name.empty())
		return {};
	if (auto texture = this->texture(name))
		return frameOf(texture);
	if (auto pixels = loadPng(name))
		return atlas_.add(name, *pixels);
	std::optional<Art> art = recipe_ ? recipe_(name) : drawArt(name);
	if (!art)
		return {};
	auto frame = atlas_.add(name, art->pixels, art->scale);
	frame->middle = art->middle;
	return frame;
}

std::optional<Art> Pictures::drawArt(const std::string &name)
{
	if (!recipes_)
		recipes_ = std::make_unique<Recipes>();
	double scale = std::clamp(director().screen().contentScaleFactor, 1.0, 2.0);
	Recipes::Picture picture;
	if (!recipes_->draw(name, scale, picture))
		return {};
	return Art{std::move(picture.pixels), picture.scale, picture.middle};
}

void Pictures::addFrame(std::string_view name, const Ref<SpriteFrame> &frame, std::string_view sheet)
{
	Entry &entry = frames_[std::string(name)];
	entry.frame = frame;
	if (sheet.empty())
		return;
	entry.sheets.emplace_back(sheet);
	sheets_[std::string(sheet)].emplace_back(name);
}

void Pictures::removeSheet(std::string_view sheet)
{
	auto at = sheets_.find(std::string(sheet));
	if (at == sheets_.end())
		return;
	for (auto &name : at->second) {
		auto entry = frames_.find(name);
		if (entry == frames_.end())
			continue;
		std::erase(entry->second.sheets, sheet);
		if (entry->second.sheets.empty())
			frames_.erase(entry);
	}
	sheets_.erase(at);
}

Ref<Texture> Pictures::load(const std::string &path)
{
	if (auto known = texture(path))
		return known;
	auto pixels = loadPng(path);
	if (!pixels)
		return {};
	auto texture = make<Texture>(std::move(*pixels), path);
	textures_[path] = texture;
	return texture;
}

Ref<Texture> Pictures::texture(const std::string &key) const
{
	auto at = textures_.find(key);
	return at == textures_.end() ? nullptr : at->second;
}

void Pictures::addTexture(const std::string &key, const Ref<Texture> &texture) { textures_[key] = texture; }
void Pictures::removeTexture(const std::string &key) { textures_.erase(key); }

void Pictures::dropUnused()
{
	auto unused = [](const auto &object) { return !object->isShared() && !object->isHeld(); };
	std::erase_if(frames_, [&](auto &entry) {
		auto &[frame, sheets] = entry.second;
		auto &pages = atlas_.pages(); // what stands in them cannot be given back
		return sheets.empty() && unused(frame) && std::find(pages.begin(), pages.end(), frame->texture) == pages.end();
	});
	std::erase_if(textures_, [&](auto &entry) { return unused(entry.second); });
}

Ref<Animation> Pictures::animation(const std::string &name) const
{
	auto at = animations_.find(name);
	return at == animations_.end() ? nullptr : at->second;
}

void Pictures::addAnimation(const std::string &name, const Ref<Animation> &animation) { animations_[name] = animation; }

Ref<Program> Pictures::program(const std::string &key) const
{
	auto at = programs_.find(key);
	return at == programs_.end() ? nullptr : at->second;
}

Ref<Program> Pictures::programNamed(const std::string &name)
{
	if (auto known = program(name))
		return known;
	auto text = [&](const char *ending) { return hasFiles() && FileUtils::isSafeName(name) ? files().read("Shaders/" + name + ending) : std::string(); };
	std::string vertex = text(".vsh"), fragment = text(".fsh");
	if (vertex.empty() && fragment.empty()) {
		reportOnce("program " + name, "missing program: " + name);
		return {};
	}
	return addProgram(name, std::move(vertex), std::move(fragment));
}

Ref<Program> Pictures::addProgram(const std::string &key, std::string vertex, std::string fragment)
{
	return programs_[key] = make<Program>(std::move(vertex), std::move(fragment));
}

Ref<SpriteFrame> frameNamed(std::string_view name) { return director().pictures().frame(name); }

Ref<SpriteFrame> frameOf(const Ref<Texture> &texture, double scale)
{
	auto frame = make<SpriteFrame>();
	frame->name = texture->name();
	frame->texture = texture;
	frame->scale = scale;
	frame->area = {0, 0, double(texture->width()), double(texture->height())};
	frame->size = {texture->width() / scale, texture->height() / scale};
	return frame;
}

} // namespace engine
