#pragma once

#include "engine/Engine.h"

enum class eTask;

/// Something that can be seen and touched only at certain steps of the tutorial.
class TaskVisibility : public Component {
protected:
  void OnCreated() override;
  void Update() override;
  virtual bool IsWanted() const = 0;
  void Show(bool on);

  bool visible = true;

private:
  double time = 0;  ///< Of the last look at the step.
  Ref<Renderer> r;
  Ref<BoxCollider> box;
};

/// A marker that draws the eye to what the tutorial wants pressed next.
class TaskMarker : public TaskVisibility {
public:
  bool townOnly = false;
  bool pulse = true;

protected:
  virtual bool IsItsStep() const = 0;

private:
  void OnCreated() override;
  void Update() override;
  bool IsWanted() const override;

  Vec3 scale;
  float timer = 0;  ///< The phase of the pulse.
};

/// A marker for one sub-step of one step.
class ShowWhenTask : public TaskMarker {
public:
  eTask task{};
  int subTask = 0;

private:
  bool IsItsStep() const override;
};

/// A marker for any of several steps.
class ShowWhenTasks : public TaskMarker {
public:
  std::vector<eTask> task;

private:
  bool IsItsStep() const override;
};

/// Keeps something out of the way during certain steps.
class HideWhenTasks : public TaskVisibility {
public:
  std::vector<eTask> task;

private:
  bool IsWanted() const override;
};
