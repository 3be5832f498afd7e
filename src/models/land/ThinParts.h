#pragma once

class Mesh;

namespace Masonry {

/// Levels of detail for a mesh that is complete, without the parts that are thinner than a pixel from so far away.
void AddCoarse(const std::shared_ptr<Mesh>& mesh);

}  // namespace Masonry
