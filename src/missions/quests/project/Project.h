#pragma once

#include "missions/quests/project/ProjectItem.h"

namespace TMGquest {

/// All side quests, read from one XML text. The root's children are the quest lines, and a line's children its quests
/// in the order of play.
class Project {
public:
  std::unique_ptr<ProjectItem> root = std::make_unique<ProjectItem>();

  /// False when there is no such text resource, or it is malformed.
  bool Load(std::string_view projectPath);
  /// Replaces the whole tree. A malformed text leaves it empty and gives false.
  bool LoadText(std::string_view text, std::string_view fileName = "quests");
  ProjectItem* FindItemByUID(int uid) const { return uid == 0 ? nullptr : root->FindItemByUID(uid); }

  // The catalogue of enumerations that a quest editor offers in its lists.

  static std::string Helper_DumpTemplateXmlHeader();
  static std::string Helper_DumpTemplateXmlFooter() { return "</project>\n"; }
  static std::string Helper_DumpEnumToTemplateXml(std::string_view id, std::string_view name, bool idIsValue,
                                                  const std::vector<std::string>& valuesIDs,
                                                  const std::vector<std::string>& valuesNames,
                                                  const std::vector<int>& values);
  template <NamedEnum E>
  static std::string Helper_DumpEnumToTemplateXml(std::string_view name, bool idIsValue) {
    return DumpEnum(Reflection::TypeName(typeid(E)), name, idIsValue, EnumTable::Of(EnumDeclaration(E{})).entries);
  }

private:
  static std::string DumpEnum(std::string_view id, std::string_view name, bool idIsValue,
                              std::vector<EnumTable::Entry> members);
};

}  // namespace TMGquest
