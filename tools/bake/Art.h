#pragma once

class Bakery;

/// Vector art: `content/art/x.svg` becomes `art/x.png`, and every icon of the icon set that
/// content or code names becomes `icons/<name>.png`, white on transparent.
void AddArt(Bakery& bakery);
