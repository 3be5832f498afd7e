#pragma once

#include "state/fleet/Manifest.h"

/// The papers of a ship that another player brings or gives; null unless there is such a ship.
ManifestPtr ReadStrangersPapers(std::string_view field);
