/*
 * Opens the publisher's page in the browser, or falls back to the built-in page when no address is
 * set or the device can't open it.
 */
#include "game/screens/PrivacyPagePanel.h"

#include "engine/device/Device.h"
#include "engine/ui/Graphics.h"
#include "game/online/ServiceSettings.h"
#include "game/ui/UIRoot.h"

COMPONENT_TYPE(PrivacyPagePanel)

void PrivacyPagePanel::Open() {
    const std::string& address = ServiceSettings::Get().PrivacyPage;
    if (address.empty() || !Device::OpenAddress(address)) UIRoot::Add<PrivacyPagePanel>();
}

void PrivacyPagePanel::Init() {
    SetCurrentSortLayer(10000);                          // above the question that leads here
    PopUpPanel::Init();
    At<Label>("Root/Folder").SetText(Device::DataFolder());
    const ServiceSettings& services = ServiceSettings::Get();
    const bool hasCodes = !services.ConfigEndpoint.empty(), hasCopy = services.HasSaveService();
    // The two sending texts are independent, so both may show at once; this one needs both
    // services to be absent.
    GetNode().Get("Root/SendsNothing").SetActive(!hasCodes && !hasCopy);
    GetNode().Get("Root/SendsForCodes").SetActive(hasCodes);
    GetNode().Get("Root/SendsCopy").SetActive(hasCopy);
}
