#pragma once

#include "engine/Engine.h"
#include "engine/services/HttpRequest.h"

/// Fetches pictures by their address, a few at a time and each once in a run, and keeps them in the data folder.
class TextureWWWDownloader : public Component {
public:
  /// The caller looks at it every frame until it is done.
  struct DownloadedTexture {
    std::string filePath;
    bool done = false;
    std::shared_ptr<Texture> texture;  ///< Stays empty when the download fails.
    std::optional<HttpRequest> request;
  };

  /// A built-in picture of `resourcesFolder` that is named like the file spares the download.
  static std::shared_ptr<const DownloadedTexture> GetTexture(const std::string& filePath,
                                                             const std::string& resourcesFolder = "");
  /// What follows the last slash.
  static std::string GetFileName(const std::string& filePath) { return filePath.substr(filePath.rfind('/') + 1); }

private:
  void OnCreated() override;
  void Update() override;

  static inline Ref<TextureWWWDownloader> instance;

  std::vector<std::shared_ptr<DownloadedTexture>> textures;
};
