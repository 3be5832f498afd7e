#pragma once

class Bakery;

/// Tiling noise textures: the recipe `content/art/x.noise` becomes `art/x.png`.
void AddNoiseArt(Bakery& bakery);
