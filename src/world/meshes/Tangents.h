#pragma once

class Mesh;

/// Gives each vertex the direction in which u grows, square to its normal; w is -1 where the picture is mirrored.
/// The mesh must have normals and texture coordinates.
void SolveTangents(Mesh& mesh);
