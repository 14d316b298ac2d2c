/*
 * Calls the vector array functions of OpenGL ES through pointers looked up by name at each use.
 * Without a current context or the extension, creating gives id 0 and the other calls do nothing.
 */
#include "app/common/primitive/opengl_ext.h"

#include <EGL/egl.h>
#include <GLES2/gl2.h>
#include <GLES2/gl2ext.h>

#include <string_view>

namespace game {

template <class Function> static Function find(const char *name)
{
	// eglGetProcAddress may return a pointer even for a function the driver lacks, so the
	// extension is checked first.
	return isVAOSupported() ? reinterpret_cast<Function>(eglGetProcAddress(name)) : nullptr;
}

bool isVAOSupported()
{
	auto extensions =
		eglGetCurrentContext() != EGL_NO_CONTEXT ? reinterpret_cast<const char *>(glGetString(GL_EXTENSIONS)) : nullptr;
	return extensions && std::string_view(extensions).find("GL_OES_vertex_array_object") != std::string_view::npos;
}

VertexArray createVAO()
{
	VertexArray buffer;
	if (auto create = find<PFNGLGENVERTEXARRAYSOESPROC>("glGenVertexArraysOES"))
		create(1, &buffer.buffer_id);
	return buffer;
}

void deleteVAO(VertexArray buffer)
{
	if (auto remove = find<PFNGLDELETEVERTEXARRAYSOESPROC>("glDeleteVertexArraysOES"))
		remove(1, &buffer.buffer_id);
}

void bindVAO(VertexArray buffer)
{
	if (auto bind = find<PFNGLBINDVERTEXARRAYOESPROC>("glBindVertexArrayOES"))
		bind(buffer.buffer_id);
}

} // namespace game
