/*
 * Shows the address being contacted, waits for the request, then replaces that text with the
 * reply's body, whether or not the request succeeded.
 */
#include "net/web/ConnectionTest.h"

#include "engine/render/Text.h"
#include "engine/services/HttpRequest.h"
#include "engine/services/Settings.h"

COMPONENT(ConnectionTest, FIELDS(url));

Task ConnectionTest::Fetch() {
  if (url.empty()) url = Settings::Get("connection_test_url");
  object->Require<Text>().text = "Connecting to: " + url;
  const HttpRequest request = HttpRequest::Get(url);
  co_await request.Done();
  object->Require<Text>().text = request.Body();
}
