#include "engine/services/Device.h"

#include <cstdlib>
#include <fstream>

#include "engine/services/DataFolderClaim.h"
#include "engine/services/Secrets.h"
#include "engine/services/Settings.h"
#include "support/EngineTest.h"

namespace {

using DeviceTest = EngineTest;

TEST_F(DeviceTest, OpensOnlyWebAndStoreAddresses) {
  std::vector<std::string> opened;
  // Collects the addresses instead of opening them, so the final comparison also shows that the
  // accepted ones arrive unchanged and the refused ones not at all.
  Device::urlOpener = [&](const std::string& url) { opened.push_back(url); };
  EXPECT_FALSE(Device::OpenUrl("://nothing"));
  EXPECT_FALSE(Device::OpenUrl("market://details?id=a"));

  // The market address was refused above and passes only once its scheme is named as the store's.
  Device::storeScheme = "market";
  const std::vector<std::string> good{"https://example.com/?a=$(b);c", "HTTP://example.com", "market://details?id=a"};
  for (const std::string& url : good) EXPECT_TRUE(Device::OpenUrl(url));
  for (const char* url :
       {"", "file:///etc/passwd", "/bin/sh", "--help", "javascript:a//https://b", " https://a", "https://a\nb"})
    EXPECT_FALSE(Device::OpenUrl(url)) << url;
  EXPECT_EQ(opened, good);
}

TEST_F(DeviceTest, ADataFolderServesOneGameAtATime) {
  EXPECT_THROW(DataFolderClaim(), std::runtime_error);
  // Closing the app gives up its claim, so a new one succeeds.
  App::Close();
  EXPECT_NO_THROW(DataFolderClaim());
}

TEST_F(DeviceTest, ASettingComesFromTheEnvironmentThenTheDataFolderThenTheContent) {
  // The commented line must not count, the value keeps its second equals sign, and the carriage
  // return is dropped.
  AddContent("settings/probe.txt", "# probe_a = no\nprobe_a = https://a/?x=1\r\nprobe_b = content\nprobe_c = content");
  std::ofstream(Device::DataFolder() / "settings.txt") << "probe_b = own\nprobe_c = own\n";
  // The variable's name is a prefix and the setting's name in capitals. It wins over both files,
  // as the data folder wins over the content.
  setenv("GALLEONIX_PROBE_C", "environment", 1);
  Settings::Reload();
  EXPECT_EQ(Settings::Get("probe_a"), "https://a/?x=1");
  EXPECT_EQ(Settings::Get("probe_b"), "own");
  EXPECT_EQ(Settings::Get("probe_c"), "environment");
}

TEST_F(DeviceTest, WithoutAKeyringASecretLastsTheRunAndReachesNoFile) {
  // No bus listens at this path, so no keyring can be reached. Set() reports that with false, yet
  // the secret can be read until it is deleted.
  setenv("DBUS_SESSION_BUS_ADDRESS", "unix:path=/nonexistent", 1);
  EXPECT_FALSE(Secrets::Set("password", "swordfish"));
  EXPECT_EQ(Secrets::Get("password"), "swordfish");
  EXPECT_FALSE(WasLogged("swordfish"));
  EXPECT_TRUE(std::filesystem::is_empty(Device::DataFolder()));
  Secrets::Delete("password");
  EXPECT_FALSE(Secrets::Get("password"));
}

}  // namespace
