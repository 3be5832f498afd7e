#pragma once

#include "engine/Engine.h"

class PalmGenerator;

/// The bushes at the feet of the palms that are nearest to the camera, and the rocks between them and the water. It
/// sits on a child of their generator, which calls it.
class Undergrowth : public Component {
public:
  void Cover(const PalmGenerator& grove);
};
