/*
 * Builds a node of the quest tree from XML and searches it by property id, by address or by uid.
 * LoadXml and AddChild call each other, so one call on an element brings in the items nested below
 * it at any depth. The typed readers go through the templates ReadFirst and ReadAll, which find
 * the properties and leave the conversion to ItemProperty.
 */
#include "missions/quests/project/ProjectItem.h"

namespace TMGquest {

void ProjectItem::LoadXml(const XmlElement& element) {
  place = element.place;
  for (const XmlElement& child : element.children) {
    if (child.name == "template_id") {
      id = InnerText(child);
    } else if (child.name == "uid") {
      // A uid that is no number counts as 0, the mark of an item without one.
      uid = Str::ParseInt(InnerText(child)).value_or(0);
    } else if (child.name == "name") {
      name = InnerText(child);
    } else if (child.name == "property") {
      // Growing this vector may move its elements, so a pointer from FindProperty holds only until
      // the next property is added.
      properties.emplace_back().LoadXml(child);
    } else if (child.name == "item") {
      AddChild(child);
    }
  }
}

void ProjectItem::AddChild(const XmlElement& element) {
  // The vector holds pointers, so an item keeps its address when childs grows; the parent pointers
  // of its own children depend on that.
  ProjectItem& child = *childs.emplace_back(std::make_unique<ProjectItem>());
  child.parent = this;
  child.LoadXml(element);
}

const ItemProperty* ProjectItem::FindProperty(std::string_view propertyId) const {
  const auto found = std::ranges::find(properties, propertyId, &ItemProperty::id);
  return found == properties.end() ? nullptr : &*found;
}

std::vector<const ItemProperty*> ProjectItem::FindProperties(std::string_view propertyId) const {
  std::vector<const ItemProperty*> found;
  for (const ItemProperty& property : properties) {
    if (property.id == propertyId) found.push_back(&property);
  }
  return found;
}

// Compares addresses, not ids, because an id may occur several times; an equal copy gives -1.
int ProjectItem::GetPropertyIndex(const ItemProperty* property) const {
  const auto found = std::ranges::find_if(properties, [&](const ItemProperty& own) { return &own == property; });
  return found == properties.end() ? -1 : int(found - properties.begin());
}

int ProjectItem::Find(const ProjectItem* child) const {
  const auto found = std::ranges::find_if(childs, [&](const auto& own) { return own.get() == child; });
  return found == childs.end() ? -1 : int(found - childs.begin());
}

// Tests itself before its children, so among items with the same uid the first in document order
// wins. A wanted 0 would match an item without a number; Project::FindItemByUID keeps 0 away from
// here.
ProjectItem* ProjectItem::FindItemByUID(int wanted) {
  if (uid == wanted) return this;
  for (const auto& child : childs) {
    if (ProjectItem* found = child->FindItemByUID(wanted)) return found;
  }
  return nullptr;
}

bool ProjectItem::BoolValue(std::string_view propertyId) const {
  return ReadFirst(propertyId, "BoolValue", &ItemProperty::BoolValue);
}

int ProjectItem::IntValue(std::string_view propertyId) const {
  return ReadFirst(propertyId, "IntValue", &ItemProperty::IntValue);
}

float ProjectItem::FloatValue(std::string_view propertyId) const {
  return ReadFirst(propertyId, "FloatValue", &ItemProperty::FloatValue);
}

std::string ProjectItem::StringValue(std::string_view propertyId) const {
  return ReadFirst(propertyId, "StringValue", &ItemProperty::StringValue);
}

// Unlike with the single readers, an absent id gives an empty list and no error. A property of the
// wrong type still adds a default value, so the list is as long as that of FindProperties.
std::vector<bool> ProjectItem::BoolValues(std::string_view propertyId) const {
  return ReadAll(propertyId, &ItemProperty::BoolValue);
}

std::vector<int> ProjectItem::IntValues(std::string_view propertyId) const {
  return ReadAll(propertyId, &ItemProperty::IntValue);
}

std::vector<float> ProjectItem::FloatValues(std::string_view propertyId) const {
  return ReadAll(propertyId, &ItemProperty::FloatValue);
}

std::vector<std::string> ProjectItem::StringValues(std::string_view propertyId) const {
  return ReadAll(propertyId, &ItemProperty::StringValue);
}

}  // namespace TMGquest
