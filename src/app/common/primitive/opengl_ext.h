#pragma once

namespace game {

// Vertex array objects, where the graphics driver has them: ask isVAOSupported() first.
struct VertexArray {
	unsigned buffer_id = 0; // 0: none
};
bool isVAOSupported();
VertexArray createVAO();
void deleteVAO(VertexArray buffer);
void bindVAO(VertexArray buffer = {}); // none ends the binding

} // namespace game
