/*
 * Looks up uniforms in a program's texts and stamps each ProgramState with the time it was made.
 */
#include "engine/draw/Program.h"

#include "engine/node/Director.h"

#include <cctype>

namespace engine {

bool Program::hasUniform(std::string_view name) const
{
	auto part = [](char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; };
	for (const std::string *text : {&vertex, &fragment})
		for (size_t at = text->find(name); at != std::string::npos; at = text->find(name, at + 1)) {
			size_t end = at + name.size();
			// Only whole words count: "u_step" is not found in "u_stepper". The search for
			// "uniform" then starts at the nearest statement or line break before the name.
			if ((at > 0 && part((*text)[at - 1])) || (end < text->size() && part((*text)[end])))
				continue;
			size_t line = text->find_last_of(";{}\n", at);
			if (text->find("uniform", line == std::string::npos ? 0 : line) < at)
				return true;
		}
	return false;
}

ProgramState::ProgramState(Ref<Program> of) : program(std::move(of)), made(seconds()) {}

double ProgramState::seconds()
{
	return hasDirector() ? director().scheduler().now() : 0;
}

} // namespace engine
