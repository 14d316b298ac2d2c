#pragma once

#include "engine/draw/Texture.h"

#include <array>
#include <map>
#include <string>
#include <variant>

namespace engine {

// A GPU program by its two texts; Shaders.h tells what they find declared. Compiled when it is drawn with for
// the first time; one that does not build is reported once and draws like the plain sprite program.
class Program : public Object {
public:
	Program(std::string vertexText, std::string fragmentText) : vertex(std::move(vertexText)), fragment(std::move(fragmentText))
	{
	}
	const std::string vertex, fragment;
	bool hasUniform(std::string_view name) const; // declared in one of the texts
};

// The uniforms that one drawn thing gives its program. May be shared by several nodes.
class ProgramState : public Object {
public:
	using Uniform = std::variant<int, float, std::array<float, 2>, std::array<float, 3>, std::array<float, 4>,
								 std::array<float, 16>, Ref<Texture>>;

	explicit ProgramState(Ref<Program> of);
	const Ref<Program> program;
	const double made; // when, for u_age

	void set(const std::string &uniform, Uniform value) // one that the program lacks is ignored
	{
		uniforms_[uniform] = std::move(value);
		version_++;
	}
	// a vec2 that grows by so much a second, fractions only
	void move(const std::string &uniform, Point rate) { moving_[uniform] = rate; }
	const std::map<std::string, Uniform> &uniforms() const { return uniforms_; }
	const std::map<std::string, Point> &movingUniforms() const { return moving_; }
	uint32_t version() const { return version_; }

	static double seconds(); // since the start, by the director's clock

private:
	std::map<std::string, Uniform> uniforms_;
	std::map<std::string, Point> moving_;
	uint32_t version_ = 0;
};

} // namespace engine
