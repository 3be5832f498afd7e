#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

/// One way in for text or bytes from outside. It is made once, and then given input after input: by libFuzzer under
/// `scripts/fuzz`, or by the test that replays `cases/<name>/`. A finding is a crash, a hang, a sanitizer's report or
/// a broken `Require`.
class FuzzTarget {
public:
  using Maker = std::function<std::unique_ptr<FuzzTarget>()>;

  virtual ~FuzzTarget() = default;

  /// A target that keeps a scene from input to input may have several, such as the kinds of match.
  virtual int StageCount() const { return 1; }
  virtual void SetStage(int) {}
  /// Reads the input as the program would, and tells whether it was accepted.
  virtual bool Take(std::string_view input) = 0;
  /// Goes on with an accepted input where that is slow. The fuzzer has time to do so for only some.
  virtual void Play(std::string_view) {}

  /// Returns true, so that a source file can call it in the initialiser of a constant.
  template <class Target>
  static bool Add(const std::string& name) {
    return Add(name, [] { return std::make_unique<Target>(); });
  }
  /// Throws for an unknown name.
  static std::unique_ptr<FuzzTarget> Make(const std::string& name);

  /// Aborts unless it holds.
  static void Require(bool holds, std::string_view what);
  static void RequireEqual(std::string_view a, std::string_view b, std::string_view what);

private:
  static bool Add(const std::string& name, Maker maker);
};
