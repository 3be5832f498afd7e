#pragma once

#include "engine/Engine.h"

class CubeMap;

/// Blurs the sky into the light that it sheds on a matt surface facing each way. Every texel of the result visits
/// every texel of the sky, so this is for tiny cube maps only.
class ComputeDiffuseEnvironmentMap : public Component {
public:
  struct Texel {
    int face = 0, i = 0, j = 0;
  };

  std::vector<std::shared_ptr<Material>> mat;  ///< They get the result as "_CubeL".

  void ComputeConvolution(const CubeMap* src);
  static std::shared_ptr<CubeMap> computeFilteredCubeMap(const CubeMap& src);
  /// From the middle of a cube of side 1 to a texel; zero for an unknown face.
  static Vec3 getDirection(int face, int i, int j, int size);

  // These hide a seam by giving the texels that meet there their mean.
  static void setFaceAverage(CubeMap& cube, Texel a, Texel b);
  static void setCornerAverage(CubeMap& cube, Texel a, Texel b, Texel c);

private:
  void OnDisabled() override;
  void Publish(std::shared_ptr<CubeMap> cube);

  std::shared_ptr<CubeMap> filteredCubeMap;
};
