#pragma once

#include "engine/Engine.h"
#include "engine/Sandbox.h"
#include "fuzz/FuzzTarget.h"

/// A target with the game running around it, unseen and unheard.
class GameTarget : public FuzzTarget {
protected:
  /// In what we write ourselves, such as quests, a logged error is how the writer learns of his mistake. Nobody
  /// else's input may cause one.
  enum class Author { stranger, ourselves };

  static constexpr int kTown = 101;
  static constexpr int kKetch = 304;

  explicit GameTarget(Author author);
  ~GameTarget() override;

  /// Long frames, so that few of them reach what waits for seconds.
  static void RunFrames(int count);
  static void EmptyScene();
  static void LoadScene(std::string_view name);
  /// Past the tutorial, with one ketch in Maracaibo; saved.
  static void StartCareer();
  /// Takes the fleet there without a voyage.
  static void Arrive(int area);

  /// Turns to a server that answers every request with the text last given to `Serve`, which also logs Anne in anew.
  void GoOnline();
  void Serve(std::string_view text);
  /// Runs frames until no request is under way.
  static void AwaitReplies();

private:
  struct Web;

  Sandbox sandbox;
  Log::Listener listener;
  std::unique_ptr<Web> web;
};
