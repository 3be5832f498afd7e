#pragma once

#include "missions/quests/project/ItemProperty.h"

namespace TMGquest {

/// A node of the quest project: the root, a quest line, or a quest. A property may occur several times, and the order
/// of the properties matters.
class ProjectItem {
public:
  ProjectItem* parent = nullptr;
  std::string id;
  int uid = 0;  ///< 0 for an item without a number.
  std::string name;
  std::vector<ItemProperty> properties;
  std::vector<std::unique_ptr<ProjectItem>> childs;
  SourcePlace place;

  /// Filled when a quest is taken, for scenes that have no chart to look its towns up in.
  std::string cachedGiverTownName, cachedTargetTownName, cachedNextGiverTownName;

  void LoadXml(const XmlElement& element);
  void AddChild(const XmlElement& element);

  // Searches. An index is -1 for what is not there.

  const ItemProperty* FindProperty(std::string_view propertyId) const;
  std::vector<const ItemProperty*> FindProperties(std::string_view propertyId) const;
  bool HaveProperty(std::string_view propertyId) const { return FindProperty(propertyId); }
  bool HaveValue(std::string_view propertyId) const { return HaveProperty(propertyId); }
  int GetPropertyIndex(const ItemProperty* property) const;
  int Find(const ProjectItem* child) const;
  /// This item or one below it, depth first.
  ProjectItem* FindItemByUID(int wanted);

  // The first property of that id; a missing one is logged as an error.

  bool BoolValue(std::string_view propertyId) const;
  int IntValue(std::string_view propertyId) const;
  float FloatValue(std::string_view propertyId) const;
  std::string StringValue(std::string_view propertyId) const;
  template <NamedEnum E>
  E EnumValue(std::string_view propertyId) const {
    return ReadFirst(propertyId, "EnumValue", &ItemProperty::EnumValue<E>);
  }

  // Every property of that id, in order.

  std::vector<bool> BoolValues(std::string_view propertyId) const;
  std::vector<int> IntValues(std::string_view propertyId) const;
  std::vector<float> FloatValues(std::string_view propertyId) const;
  std::vector<std::string> StringValues(std::string_view propertyId) const;
  template <NamedEnum E>
  std::vector<E> EnumValues(std::string_view propertyId) const {
    return ReadAll(propertyId, &ItemProperty::EnumValue<E>);
  }

private:
  template <class T>
  T ReadFirst(std::string_view propertyId, std::string_view reader, T (ItemProperty::*read)() const) const {
    if (const ItemProperty* property = FindProperty(propertyId)) return (property->*read)();
    Log::Error("ProjectItem id={} - {} - not found property id={}", id, reader, propertyId);
    return {};
  }
  template <class T>
  std::vector<T> ReadAll(std::string_view propertyId, T (ItemProperty::*read)() const) const {
    std::vector<T> values;
    for (const ItemProperty* property : FindProperties(propertyId)) values.push_back((property->*read)());
    return values;
  }
};

}  // namespace TMGquest
