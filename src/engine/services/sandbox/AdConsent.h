#pragma once

#include <functional>
#include <string>
#include <vector>

/// Asks the player whether ads may be shown. A yes is remembered; after a no the next start asks again.
class AdConsent {
public:
  /// Gets the error, or an empty text.
  using Done = std::function<void(const std::string& error)>;

  /// The debug geography of a country whose law asks for no form.
  static constexpr int kUnregulatedArea = 2;

  struct Request {
    bool underAgeOfConsent = false;
    /// On one of these devices the form is shown whatever was answered before.
    std::vector<std::string> testDevices;
    int debugGeography = -1;
  };

  static void UpdateInformation(const Request& request, Done done);
  static void ShowFormIfRequired(Done done);
  static bool CanRequestAds();

  static bool IsFormAvailable() { return formAvailable; }
  static void ShowForm(Done done);

private:
  static inline bool formAvailable = false;
  static inline bool formRequired = false;
  static inline bool exempt = false;
};
