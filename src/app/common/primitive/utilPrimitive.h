#pragma once

#include "app/common/primitive/sphere.h"
#include "engine/files/FileUtils.h"

// Writes meshes as data files, which readTableText() reads back.
namespace game::utilPrimitive {

// An array in lines of `sep` numbers, each in the format.
std::string strArray(const std::vector<double> &array, size_t sep, std::string_view format, std::string_view name);
std::string strVerts(const MeshData &mesh);
std::string strNormals(const MeshData &mesh);
std::string strUV(const MeshData &mesh);
std::string strTriangles(const MeshData &mesh);
std::string strMeshData(const MeshData &mesh);
std::string strHeadInfo(const MeshData &mesh, std::string_view filename = {}); // comments: the name and how many numbers

// Into the folder "output" of the person's data, and opens it with what the desktop has for it.
FileResult outPutMeshData(const MeshData &mesh, std::string_view filename);

} // namespace game::utilPrimitive
