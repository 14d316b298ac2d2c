#pragma once

#include "engine/text/TextLayout.h"

#include <map>

namespace engine {

// The named text styles of the game: labels take one by its name and change with it at once.
class FontModelMgr {
public:
	struct Model {
		std::string name, font;
		std::optional<Color> color;
		double fontSize = 0, lineHeight = 0; // 0: the label's own
		std::optional<TextStyle::Line> outline;
		void applyTo(TextStyle &style) const; // what the model doesn't say stays
	};

	static FontModelMgr &getInstance();
	void clear() { models_.clear(); }
	void setFontFileDirPrefix(std::string prefix) { prefix_ = std::move(prefix); }
	// The JSON text of one row: {name, color {r, g, b}, fontSize, lineHeight, outline, outlineColor {r, g, b}}
	void addFontModel(std::string_view json);
	const Model *find(std::string_view name) const;

private:
	std::map<std::string, Model, std::less<>> models_;
	std::string prefix_;
};

} // namespace engine
