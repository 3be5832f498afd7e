#pragma once

#include "engine/Engine.h"

class CubeMap;

/// Photographs the layer "Sky" in all six directions, for the backdrop and for the sea to mirror.
class RenderCubemap : public Component {
public:
  Ref<Object> cubeCamera;                      ///< Where the picture is taken from.
  int id = 0;                                  ///< The number that `RenderCube` answers to.
  std::vector<std::shared_ptr<Material>> mat;  ///< They get the picture as "_Cube".
  bool callDiffuseConverter = false;

  static int SizeForScreen(int screenHeight);

  void SetBkgColor(Color color) { bkg = color; }
  void RenderCube(int i);
  /// Bit k of the mask selects face k.
  Task UpdateCubemap(int faceMask);

private:
  void OnDisabled() override;
  void MakeCamera();

  int cubemapSize = 128;
  Color bkg = kBlack;
  std::shared_ptr<CubeMap> cubemap;
  Ref<Camera> cam;
};
