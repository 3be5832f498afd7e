/*
 * Runs coroutines across frames. RunningTask::Start lists a task and takes its first step; a Pause
 * then records in the RunningTask what is awaited, and ResumeDue continues it at the right moment
 * of a frame. Tasks that await each other form a chain through `caller` and share one RunningTask,
 * whose `paused` is the innermost. Ended tasks stay listed until Sweep frees them.
 */
#include "engine/scene/Task.h"

#include <utility>

#include "engine/core/Immortal.h"
#include "engine/core/Time.h"
#include "engine/scene/RunningTask.h"

namespace {

/// So that a wait of a whole number of frames' time does not last one frame more through rounding.
constexpr double kClockTolerance = 1e-6;

// Shared, so that a TaskHandle can watch weakly, and held by pointer because promises keep the
// address of their RunningTask.
Immortal<std::vector<std::shared_ptr<RunningTask>>> tasks;

}  // namespace

Task Task::promise_type::get_return_object() { return Task(Handle::from_promise(*this)); }
void Task::promise_type::unhandled_exception() { failure = std::current_exception(); }

// Control passes straight to the awaiting task. The root has no caller, so the no-op coroutine
// returns control to RunningTask::Resume.
std::coroutine_handle<> Task::ReturnToCaller::await_suspend(Handle finished) const noexcept {
  if (const Handle caller = finished.promise().caller) return caller;
  return std::noop_coroutine();
}

Task::Task(Task&& other) noexcept : handle(std::exchange(other.handle, {})) {}

// The task held before passes to `other` and is destroyed along with it.
Task& Task::operator=(Task&& other) noexcept {
  std::swap(handle, other.handle);
  return *this;
}

Task::~Task() {
  if (handle) handle.destroy();
}

// Hands down the RunningTask, so that a pause at any depth can find it, and then starts the
// awaited task at once.
std::coroutine_handle<> Task::await_suspend(Handle caller) const {
  handle.promise().running = caller.promise().running;
  handle.promise().caller = caller;
  return handle;
}

// Throws a failure on into the awaiting task; if no task on the way catches it, it reaches the
// root, where Resume reports it.
void Task::await_resume() const {
  if (handle.promise().failure) std::rethrow_exception(handle.promise().failure);
}

void Pause::await_suspend(Task::Handle task) const {
  RunningTask& running = *task.promise().running;
  const double now = kind == Kind::seconds ? Time::Now() : kind == Kind::realSeconds ? Time::Real() : Time::Frame();
  running.paused = task;
  running.waitsFor = kind;
  // Frames(2) in frame 10 gives just under 12, so frame 12 is the first to satisfy it. Physics
  // steps and frame ends do not use this value.
  running.until = now + amount - kClockTolerance;
  running.pausedInFrame = Time::Frame();
}

Pause NextFrame() { return Frames(1); }
Pause Frames(int count) { return {Pause::Kind::frames, double(count)}; }
Pause Seconds(float seconds) { return {Pause::Kind::seconds, seconds}; }
Pause RealSeconds(float seconds) { return {Pause::Kind::realSeconds, seconds}; }
Pause PhysicsStep() { return {Pause::Kind::physicsStep, 0}; }
Pause EndOfFrame() { return {Pause::Kind::endOfFrame, 0}; }

bool TaskHandle::IsRunning() const {
  const auto running = task.lock();
  return running && running->IsAlive();
}

void TaskHandle::Stop() const {
  if (const auto running = task.lock()) running->stopped = true;
}

// `root` is declared before `paused` and so is already set when its handle is copied. The task has
// not begun, so the root itself is what to resume first.
RunningTask::RunningTask(Component& owner, Task task)
    : root(std::move(task)), paused(root.handle), owner(&owner), epoch(owner.taskEpoch) {
  paused.promise().running = this;
}

TaskHandle RunningTask::Start(Component& owner, Task task) {
  const auto running = std::make_shared<RunningTask>(owner, std::move(task));
  tasks->push_back(running);
  // The first step runs inside Start. A task that finishes here is already marked stopped when its
  // handle is returned.
  running->Resume();
  return TaskHandle(running);
}

void RunningTask::ResumeDue(Moment moment) {
  // Tasks started meanwhile join the end of the list and wait for the next turn.
  for (size_t i = 0, count = tasks->size(); i < count; ++i) {
    // Refers to the task and not to its slot in the list, so it stays valid when a started task
    // makes the list grow.
    RunningTask& task = *(*tasks)[i];
    if (task.IsDue(moment) && task.IsAlive()) task.Resume();
  }
}

void RunningTask::Sweep() {
  // A task's locals may start other tasks as they are destroyed, so the list is put in order first.
  std::vector<std::shared_ptr<RunningTask>> ended;
  // Moving leaves null slots, which are erased below. The tasks themselves are freed when `ended`
  // goes out of scope, after the list is whole again.
  for (auto& task : *tasks) {
    if (!task->IsAlive()) ended.push_back(std::move(task));
  }
  std::erase(*tasks, nullptr);
}

bool RunningTask::IsAlive() const {
  const Component* component = owner;
  // Once the owner's epoch changes, the tasks started under the old one count as ended.
  return !stopped && component && component->taskEpoch == epoch;
}

bool RunningTask::IsDue(Moment moment) const {
  // Waits by frames or time go on only after Update and never in the frame they began, so even
  // Seconds(0) lasts until the next frame.
  const bool laterFrame = moment == Moment::afterUpdate && Time::Frame() > pausedInFrame;
  switch (waitsFor) {
    case Pause::Kind::frames: return laterFrame && Time::Frame() >= until;
    case Pause::Kind::seconds: return laterFrame && Time::Now() >= until;
    case Pause::Kind::realSeconds: return laterFrame && Time::Real() >= until;
    case Pause::Kind::physicsStep: return moment == Moment::afterPhysicsStep;
    case Pause::Kind::endOfFrame: return moment == Moment::endOfFrame;
  }
  return false;
}

void RunningTask::Resume() {
  // Runs until the next pause or the end, possibly through several callers, and `paused` may then
  // be another task.
  paused.resume();
  if (!root.handle.done()) return;
  stopped = true;
  try {
    root.await_resume();
  } catch (const std::exception& problem) {
    owner->ReportProblem(fmt::format("a task failed: {}", problem.what()));
  }
}
