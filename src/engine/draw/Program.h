#pragma once

#include "engine/draw/Texture.h"

#include <array>
#include <map>
#include <string>
#include <variant>

namespace engine {


// A GPU program by its two texts. Compiled when it is drawn with for the first time; one that does not
// build is reported once and draws like the plain sprite program.
class Program : public Object {
public:
	Program(std::string vertexText, std::string fragmentText) : vertex(std::move(vertexText)), fragment(std::move(fragmentText)) {}
	const std::string vertex, fragment;
};

// The uniforms that one drawn thing gives its program. May be shared by several nodes.
class ProgramState : public Object {
public:
	using Uniform = std::variant<int, float, std::array<float, 2>, std::array<float, 3>, std::array<float, 4>, std::array<float, 16>, Ref<Texture>>;

	explicit ProgramState(Ref<Program> of) : program(std::move(of)) {}
	const Ref<Program> program;
	void set(const std::string &uniform, Uniform value)
	{
		uniforms_[uniform] = std::move(value);
		version_++;
	}
	const std::map<std::string, Uniform> &uniforms() const { return uniforms_; }
	uint32_t version() const { return version_; }

private:
	std::map<std::string, Uniform> uniforms_;
	uint32_t version_ = 0;
};

} // namespace engine
