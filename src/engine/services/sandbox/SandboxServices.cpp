/*
 * Delays the sandbox services' answers and decides which of their steps fail. The first `Later`
 * creates one object that outlives scene changes and runs the replies as tasks.
 */
#include "engine/services/sandbox/SandboxServices.h"

#include "engine/services/Settings.h"

COMPONENT(SandboxServices);

void SandboxServices::Later(std::function<void()> reply, float realSeconds) {
  if (!instance) {
    instance = Object::Create("SandboxServices")->Add<SandboxServices>();
    instance->object->KeepAcrossScenes();
  }
  instance->StartTask(Reply(std::move(reply), realSeconds));
}

// `reply` is taken by value because the coroutine goes on after its caller has returned.
Task SandboxServices::Reply(std::function<void()> reply, float realSeconds) {
  co_await RealSeconds(realSeconds);
  reply();
}

bool SandboxServices::Fails(std::string_view step, std::string_view subject) {
  // "load" in the setting fails that step for all subjects, "load:abc" only for the subject "abc".
  const std::string qualified = fmt::format("{}:{}", step, subject);
  return std::ranges::any_of(Str::Words(Settings::Get("sandbox_failures")),
                             [&](const std::string& failure) { return failure == step || failure == qualified; });
}
