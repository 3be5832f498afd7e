#pragma once

#include "engine/Engine.h"
#include "ships/rigging/RigMarks.h"

class RigElement;
class RopesBuilder;

/// The root of a ship's rigging. In the ship's first frames it gathers the marked parts, runs the
/// same scheme of ropes between their hooks on every ship, sets the staysails on their stays and
/// merges all that does not move into one mesh. A hook that the model lacks just gets no rope.
class RigBuilder : public Component {
public:
  static constexpr size_t kMaxElements = 256;

  /// One end of a rope.
  struct End {
    RigSegment segment;
    RigLevel level;
    RigType type;
    RopeHook hook;
  };

  float ropeWidthScale = 1;

  /// How far up its stay the tack of a staysail lies, as a share of the stay.
  static float TackShare(RigSegment mast, RigLevel level);

  void Register(RigElement& element);
  RigElement* GetParent(const RigElement& element) const;
  Object* FindHook(End end) const;
  RigElement* FindElement(RigSegment segment, RigLevel level, RigType type, SailType sailType) const;

private:
  void Start() override { StartTask(StartYielded()); }
  Task StartYielded();

  void BuildRopes();
  void AddHeadStays();
  void AddStaysBefore(RigSegment mast);
  void AddBoomLines(RigSegment mast);
  void AddLevelLines(RigSegment mast, RigLevel level);
  void AddLine(End from, End to, float width, bool dynamic);
  /// A stay and the staysail on it, whose tack lies `pos` of the way up from `to`.
  void AddLineAndFok(End from, End to, float width, float pos);

  std::vector<Ref<RigElement>> part;
  Ref<RopesBuilder> ropesBuilder;
};
