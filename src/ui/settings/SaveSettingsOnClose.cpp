/*
 * Writes the whole settings string whenever the component is disabled.
 */
#include "ui/settings/SaveSettingsOnClose.h"

#include "ui/settings/MUI_data.h"

COMPONENT(SaveSettingsOnClose);

void SaveSettingsOnClose::OnDisabled() { MUI_data::Save(); }
