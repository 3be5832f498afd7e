#pragma once

#include "engine/Engine.h"
#include "ui/conditions/Concealment.h"

/// Hides or removes its object unless the game is in one of the listed languages.
class ShowLanguageCondition : public Component {
public:
  std::vector<std::string> showForLanguage;
  bool reverseShowCondition = false;
  bool destroyIfNotShow = false;

  void UpdateShow(bool atCreation);
  void EnableCollidersAndRenderers(bool enable) { concealment.SetShown(*object, enable); }

private:
  void OnCreated() override;
  void OnEnabled() override { UpdateShow(false); }

  Concealment concealment;
};

/// Swaps its object's picture for one made for keyboards, or for the one whose name ends in "_" and
/// the code of the current language.
class ChangedTexture : public Component {
public:
  std::vector<std::string> localizedTextures;
  std::vector<std::string> localizedMaterials;
  std::shared_ptr<Texture> keyboardAvailableTexture;
  std::shared_ptr<Material> keyboardAvailableMaterial;

  void Verify() const override;

private:
  void Start() override;
};

/// A button action that stores a fixed language for the next start.
class ForceLanguage : public Component {
public:
  std::string language = "EN";

  void Force() const;
};
