#include "Checks.h"
#include "engine/Engine.h"
#include "engine/render/Graphics.h"
#include "engine/render/Material.h"
#include "engine/scene/SceneFile.h"
#include "ui/buttons/MUI_backButton.h"

namespace {

/// The windows that the back key must not close.
constexpr std::array<std::string_view, 2> kWithoutBack{
    "DefeatWindow",  // Its buttons are a choice, and one of them gives up the ships that are left.
    "InfoBox",       // It stands while a request runs, and every request times out.
};

void VerifyWayOut(Object& object) {
  const bool isWindow = object.Find("Sheet") && object.Find("Frame");
  if (!isWindow || std::ranges::count(kWithoutBack, object.name) > 0) return;
  if (!object.GetInChildren<MUI_backButton>(true)) Log::Error("The window {} has no back button", object.Path());
}

void VerifyTree(Object& root) {
  for (const Component* component : root.GetAllInChildren<Component>(true)) component->Verify();
  for (Object* object : root.Subtree(true)) VerifyWayOut(*object);
}

void CheckFile(const std::string& file, void (*check)(const std::string&)) {
  try {
    check(file);
  } catch (const ContentError& problem) {
    Log::Error("{}", problem.what());
  }
}

void CheckScene(const std::string& file) {
  for (Object* root : SceneFile::BuildScene(Blueprint::OfScene(file))) VerifyTree(*root);
  Scene::Clear();
}

/// Gathers what the element places: "templates/ui/button.xml" for a Use, "templates/sea/windows/" for an Include.
void GatherPlaced(const XmlElement& element, std::set<std::string>& placed) {
  if (element.name == "Use") placed.insert(Str::ToLower(Blueprint::TemplateFile(element.Get("template"))));
  if (element.name == "Include") placed.insert(Str::ToLower("templates/" + element.Get("folder") + "/"));
  for (const XmlElement& child : element.children) GatherPlaced(child, placed);
}

void CheckTemplate(const std::string& file) {
  const size_t first = file.find('/') + 1;
  VerifyTree(*Templates::Load(file.substr(first, file.rfind('.') - first)));
}

// A template that other files place is checked where it stands, for its paths may lead out of it. One with
// parameters that nothing places yet is only read.
void CheckScenesAndTemplates() {
  std::set<std::string> placed;
  for (const char* folder : {"scenes", "templates"}) {
    for (const std::string& file : Content::List(folder, ".xml")) GatherPlaced(Content::Xml(file), placed);
  }
  for (const std::string& file : Content::List("scenes", ".xml")) CheckFile(file, CheckScene);
  for (const std::string& file : Content::List("templates", ".xml")) {
    const std::string lower = Str::ToLower(file);
    const bool isPlaced = std::ranges::any_of(placed, [&](const std::string& each) { return lower.starts_with(each); });
    if (!isPlaced && Content::Xml(file).name != "Template") CheckFile(file, CheckTemplate);
  }
}

void CheckMaterials() {
  Material::LoadAll();
  Graphics::CheckShaders();
}

const bool kRegistered = Checks::Add("scenes", CheckScenesAndTemplates) && Checks::Add("materials", CheckMaterials);

}  // namespace
