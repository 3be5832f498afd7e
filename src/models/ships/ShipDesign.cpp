/*
 * Turns rows of the ship_designs table into records. `Find` looks a design up by its id, fills its
 * gaps from the design it is like, and reads the result; `Rig` then looks up the rig that the
 * design names.
 */
#include "models/ships/ShipDesign.h"

RECORD(MastDesign,
       FIELDS(at, height, rake, square, course, lower, spread, gaff, gaffTopsail, lateen, lug, stays, extraStay));
RECORD(RigDesign, FIELDS(name, bowsprit, steeve, spritsail, Mast));
RECORD(ShipDesign, FIELDS(id, rig, spars, length, beam, gunDecks, bulwark, sheer, tumblehome, fullness, stem, counter,
                          transom, bow, stern, aft, fore, step, livery, accent, canvas, device, with));

namespace {

const XmlElement* FindRow(std::string_view kind, std::string_view key, std::string_view value) {
  for (const XmlElement& row : TableRows("ship_designs"))
    if (row.name == kind && row.Get(key) == value) return &row;
  return nullptr;
}

/// The row with the attributes that it leaves to the design it is like.
XmlElement Completed(XmlElement row) {
  const std::string like = row.Get("like");
  if (like.empty()) return row;
  const XmlElement* model = FindRow("Design", "id", like);
  // A model must come earlier in the table, so the recursion below moves towards the top and has
  // to end.
  if (!model || model->place.line >= row.place.line)
    throw ContentError(row.place, "no design " + like + " comes before this one");
  std::erase_if(row.attributes, [](const auto& attribute) { return attribute.name == "like"; });
  // The row's own attributes win. The model is completed first, so values pass down a chain of
  // likenesses, the nearest design taking precedence.
  for (const XmlElement::Attribute& attribute : Completed(*model).attributes)
    if (!row.Find(attribute.name)) row.attributes.push_back(attribute);
  return row;
}

}  // namespace

std::optional<ShipDesign> ShipDesign::Find(int id) {
  const XmlElement* row = FindRow("Design", "id", std::to_string(id));
  if (!row) return std::nullopt;
  return ReadRecord<ShipDesign>(Completed(*row));
}

RigDesign ShipDesign::Rig() const {
  const XmlElement* row = FindRow("Rig", "name", rig);
  if (!row) throw ContentError(fmt::format("ship_designs.xml has no rig \"{}\" for design {}", rig, id));
  return ReadRecord<RigDesign>(*row);
}
