/*
 * Turns a mesh into the text of a Lua table and writes it to a file. strArray() lays out one flat
 * list, the functions after it choose list and format, and strMeshData() joins their texts.
 * outPutMeshData() puts the head lines in front, saves the whole and may then open it.
 */
#include "app/common/primitive/utilPrimitive.h"

#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/files/Codes.h"

#include <SDL.h>

namespace game::utilPrimitive {

std::string strArray(const std::vector<double> &array, size_t sep, std::string_view format, std::string_view name)
{
	std::string text = std::string(name) + "={\n";
	for (size_t i = 0; i < array.size(); i++) {
		text += engine::format(format, {array[i]});
		// Seven numbers with a sep of 3 break after the third, sixth and seventh. sep must not be
		// 0.
		if ((i + 1) % sep == 0 || i + 1 == array.size())
			text += '\n';
	}
	return text + "}";
}

std::string strVerts(const MeshData &mesh)
{
	return strArray(mesh.vertices, 3, "%f,", "vertices");
}

std::string strNormals(const MeshData &mesh)
{
	return strArray(mesh.normals, 3, "%f,", "normals");
}

std::string strUV(const MeshData &mesh)
{
	return strArray(mesh.uv, 2, "%f,", "uv");
}

std::string strTriangles(const MeshData &mesh)
{
	return strArray({mesh.triangles.begin(), mesh.triangles.end()}, 3, "%d,", "triangles");
}

std::string strMeshData(const MeshData &mesh)
{
	return format("local mesh = {\n%s,\n%s,\n%s,\n%s,\nis3d = true,\n}\n\nreturn mesh\n\t",
				  {strVerts(mesh), strNormals(mesh), strUV(mesh), strTriangles(mesh)});
}

std::string strHeadInfo(const MeshData &mesh, std::string_view filename)
{
	// The counts are list lengths: a single triangle gives tris:3.
	return format("--meshInfo:%s\n--verts:%d,tris:%d,normals:%d\n",
				  {filename, mesh.vertices.size(), mesh.triangles.size(), mesh.normals.size()});
}

FileResult outPutMeshData(const MeshData &mesh, std::string_view filename)
{
	// A line break in the name would end the comment line that strHeadInfo() writes it into.
	if (!FileUtils::isSafeName(filename) || filename.find('\n') != filename.npos)
		return {"no file name: " + std::string(filename)};
	std::string path = files().writablePath() + "output/" + std::string(filename);
	log("outputName = " + path);
	FileResult result = files().write(path, strHeadInfo(mesh, filename) + strMeshData(mesh));
	if (!result)
		return result;
	log("输出成功: " + path);
	if (SDL_WasInit(SDL_INIT_VIDEO)) { // nobody is there to look otherwise
		std::string address = "file://";
		for (char c : path)
			address += c == '/' ? "/" : urlEncode(std::string(1, c));
		// The file is already written, so a failure to open it is only logged.
		if (SDL_OpenURL(address.c_str()) != 0)
			log(SDL_GetError());
	}
	return result;
}

} // namespace game::utilPrimitive
