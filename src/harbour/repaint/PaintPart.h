#pragma once

#include "engine/Engine.h"

ENUM(RepaintColorType, Hull, ExtraCabin, Rig, Sails, SailSymbol);

/// A part of a ship that takes one colour. The index names the colour of that part's material, or one of an emblem's
/// two.
struct PaintPart {
  RepaintColorType type = RepaintColorType::Hull;
  int index = 1;

  static constexpr int kCannonPorts = 5;  ///< An index of the hull.
  static constexpr size_t kSailsSlot = 6;

  /// The parts that a ship with so many colours offers, in the order of the arrows.
  static std::vector<PaintPart> Ring(size_t slotCount, bool hasCannonPorts);

  bool IsEmblem() const { return type == RepaintColorType::SailSymbol; }
  bool IsCannonPorts() const { return type == RepaintColorType::Hull && index == kCannonPorts; }
  /// Its place among the ship's colours.
  size_t GetManifestColorIndexFromType(size_t slotCount) const;
  const char* LabelKey() const;
  /// The colour that a material of its palette stands for.
  Color ColorOf(const Material& paint) const;

  bool operator==(const PaintPart&) const = default;
};
