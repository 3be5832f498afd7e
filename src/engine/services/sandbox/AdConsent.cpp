/*
 * Decides whether the consent form is needed, shows it and stores the answer. `UpdateInformation`
 * has to come first in each run, because the flags that `ShowFormIfRequired` reads live only in
 * memory; just the answer itself is kept in the preferences.
 */
#include "engine/services/sandbox/AdConsent.h"

#include "engine/services/Device.h"
#include "engine/services/Prefs.h"
#include "engine/services/sandbox/SandboxServices.h"
#include "engine/services/sandbox/ServiceScreen.h"

namespace {

constexpr const char* kGiven = "AdConsent_Given";

}  // namespace

void AdConsent::UpdateInformation(const Request& request, Done done) {
  // A failed update leaves the flags as they were.
  if (SandboxServices::Fails("consent")) return SandboxServices::Later([done] { done("the service did not answer"); });
  exempt = request.debugGeography == kUnregulatedArea;
  formAvailable = !exempt && !request.underAgeOfConsent;
  formRequired = formAvailable && (!CanRequestAds() || std::ranges::count(request.testDevices, Device::Id()) > 0);
  SandboxServices::Later([done] { done({}); });
}

void AdConsent::ShowFormIfRequired(Done done) {
  if (formRequired) return ShowForm(std::move(done));
  SandboxServices::Later([done] { done({}); });
}

bool AdConsent::CanRequestAds() { return exempt || Prefs::GetInt(kGiven) != 0; }

void AdConsent::ShowForm(Done done) {
  if (SandboxServices::Fails("consent-form")) return SandboxServices::Later([done] { done("the form did not load"); });
  ServiceScreen::Open("Consent", [done](const std::string& answer) {
    // A refusal is stored as 0, so `CanRequestAds` stays false and the next update requires the
    // form again. `done` gets no error either way.
    Prefs::SetInt(kGiven, answer == "allow");
    Prefs::Save();
    done({});
  });
}
