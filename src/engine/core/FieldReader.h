#pragma once

#include <string>
#include <string_view>
#include <vector>

/// Reads the separated fields of a text that came from outside: a save, a reply, a packet.
///
/// A read that finds no field, no number or a number out of range gives a harmless value and marks
/// the reader as failed, so a parser reads everything into a value and asks `Ok` once at the end.
class FieldReader {
public:
  FieldReader(std::string_view text, char separator);

  std::string Text();
  int Int();
  /// Both bounds are allowed. A failed read gives `min`.
  int Int(int min, int max);
  /// Always finite.
  float Float();
  /// Any non-zero integer is true.
  bool Bool() { return Int() != 0; }
  /// One of the values from 0 to `last`.
  template <class Enum>
  Enum EnumUpTo(Enum last) {
    return Enum(Int(0, int(last)));
  }

  /// The next field without taking it; empty at the end.
  std::string_view Peek() const;
  void Skip(int count = 1);
  int Position() const { return next; }
  int Remaining() const { return int(fields.size()) - next; }
  bool AtEnd() const { return Remaining() == 0; }

  void Fail() { failed = true; }
  bool Ok() const { return !failed; }

private:
  std::vector<std::string> fields;
  int next = 0;
  bool failed = false;
};
