/*
 * Decides once, when the object is created, whether it belongs in the running build. SuitsBuild
 * goes from the Platform flags to the matching showIf field, and an object that does not suit is
 * hidden and, if so configured, destroyed.
 */
#include "frame/platform/PlatformCondition.h"

#include "frame/platform/Platform.h"

COMPONENT(PlatformCondition,
          FIELDS(showIfGoogle, showIfGoogle_4_PC, showIfGoogle_ChromeOS, showIfAmazonAppstore, showIfUDP,
                 showIfWindowsPhone, showIfWindowsStore, showIfWindowsSteam, showIfWindowsOther, showIfIOS,
                 showIfMacOsAppStore, showIfMacOsSteam, showIfLinuxSteam, destroyIfNotShow));

void PlatformCondition::OnCreated() {
  if (SuitsBuild()) return;
  object->SetActive(false);
  if (destroyIfNotShow) object->Destroy();
}

bool PlatformCondition::SuitsBuild() const {
  if (Platform::google) {
    const bool onPC = Platform::google_4_PC();
    const bool onChromebook = Platform::google_ChromeOS();
    // showIfGoogle speaks for phones and tablets, so it counts only when the device is neither a
    // PC nor a Chromebook.
    if (!onPC && !onChromebook) return showIfGoogle;
    // A device that reports both needs just one of the two permissions.
    return (onPC && showIfGoogle_4_PC) || (onChromebook && showIfGoogle_ChromeOS);
  }
  if (Platform::amazon) return showIfAmazonAppstore;
  if (Platform::udp) return showIfUDP;
  if (Platform::winPhone) return showIfWindowsPhone;
  if (Platform::winStore) return showIfWindowsStore;
  // The Steam rows share this flag with the plain ones, so steam picks between them.
  if (Platform::winStandalone) return Platform::steam ? showIfWindowsSteam : showIfWindowsOther;
  if (Platform::iOS) return showIfIOS;
  if (Platform::macOsStandalone) return Platform::steam ? showIfMacOsSteam : showIfMacOsAppStore;
  return Platform::linuxStandalone && showIfLinuxSteam;
}
