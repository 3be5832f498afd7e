#pragma once

class Bakery;

/// Effects and calls from the recipes of `content/sounds/`, and tunes from the scores of `content/music/`,
/// each as `sounds/<folder>/<name>.ogg`.
void AddSounds(Bakery& bakery);
