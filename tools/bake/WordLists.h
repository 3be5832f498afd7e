#pragma once

class Bakery;

/// The chat filter's lists of foul words, "profanity/<language>.json".
void AddWordLists(Bakery& bakery);
