/*
 * Passes texts, visibility and a material on to the parts of a window, leaving out parts that are
 * not there.
 */
#include "ui/widgets/MUI_DialogWindow.h"

#include "engine/render/Text.h"
#include "ui/UI.h"

COMPONENT(MUI_DialogWindow, FIELDS(textMesh, button, picture),
          MESSAGES(SetText0, SetText1, SetText2, SetText3, ShowButton, HideButton));

void MUI_DialogWindow::SetText(int index, const std::string& text) {
  // As size_t a negative index is huge and fails the same test.
  if (size_t(index) < textMesh.size()) UI::SetText(textMesh[index], text);
}

void MUI_DialogWindow::SetButtonActive(int index, bool on) {
  if (size_t(index) < button.size()) SetActive(button[index], on);
}

void MUI_DialogWindow::SetPictureMaterial(const std::shared_ptr<Material>& material) {
  if (picture) picture->Require<Renderer>().SetMaterial(material);
}
