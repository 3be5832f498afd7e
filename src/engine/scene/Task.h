#pragma once

#include <coroutine>
#include <exception>
#include <memory>

struct RunningTask;

/// A routine that spreads over frames. It does nothing until a component starts it with `StartTask` or
/// another task awaits it; its first step then runs inside that call.
///
/// Take parameters by value, and objects as `Ref`. A lambda with captures must not be a task: the
/// captures die with the statement that started it.
class [[nodiscard]] Task {
public:
  struct promise_type;
  using Handle = std::coroutine_handle<promise_type>;

  struct ReturnToCaller {
    bool await_ready() const noexcept { return false; }
    std::coroutine_handle<> await_suspend(Handle finished) const noexcept;
    void await_resume() const noexcept {}
  };

  struct promise_type {
    Task get_return_object();
    std::suspend_always initial_suspend() const noexcept { return {}; }
    ReturnToCaller final_suspend() const noexcept { return {}; }
    void return_void() const {}
    void unhandled_exception();

    RunningTask* running = nullptr;
    Handle caller;
    std::exception_ptr failure;
  };

  Task(Task&& other) noexcept;
  Task& operator=(Task&& other) noexcept;
  ~Task();

  bool await_ready() const { return false; }
  std::coroutine_handle<> await_suspend(Handle caller) const;
  void await_resume() const;

private:
  friend struct RunningTask;
  explicit Task(Handle handle) : handle(handle) {}

  Handle handle;
};

/// A pause in a task; made by the functions below and used with `co_await`.
class [[nodiscard]] Pause {
public:
  enum class Kind { frames, seconds, realSeconds, physicsStep, endOfFrame };

  Pause(Kind kind, double amount) : kind(kind), amount(amount) {}
  bool await_ready() const { return kind == Kind::frames && amount <= 0; }
  void await_suspend(Task::Handle task) const;
  void await_resume() const {}

private:
  Kind kind;
  double amount;
};

/// Tasks go on after every `Update` of a frame and before every `LateUpdate`.
Pause NextFrame();
Pause Frames(int count);
/// Scaled time; at least one frame.
Pause Seconds(float seconds);
Pause RealSeconds(float seconds);
Pause PhysicsStep();
/// After the current frame is drawn.
Pause EndOfFrame();

/// Watches or stops a started task. Dropping the handle leaves the task running.
class TaskHandle {
public:
  TaskHandle() = default;
  explicit TaskHandle(std::weak_ptr<RunningTask> task) : task(std::move(task)) {}

  bool IsRunning() const;
  /// A task that stops itself runs on to its next pause.
  void Stop() const;

private:
  std::weak_ptr<RunningTask> task;
};
