/*
 * Steps through the split fields with one index, and every read goes through Text, which moves on
 * even when the field then proves unusable. A failure is remembered and never reset here.
 */
#include "engine/core/FieldReader.h"

#include <algorithm>

#include "engine/core/Str.h"

FieldReader::FieldReader(std::string_view text, char separator) : fields(Str::Split(text, separator)) {}

std::string FieldReader::Text() {
  if (!AtEnd()) return fields[next++];
  Fail();
  return {};
}

int FieldReader::Int() {
  const std::optional<int> value = Str::ParseInt(Text());
  if (!value) Fail();
  return value.value_or(0);
}

int FieldReader::Int(int min, int max) {
  const std::optional<int> value = Str::ParseInt(Text());
  if (value && *value >= min && *value <= max) return *value;
  Fail();
  return min;
}

float FieldReader::Float() {
  const std::optional<float> value = Str::ParseFloat(Text());
  if (!value) Fail();
  return value.value_or(0);
}

// The view points into the reader's own field and must not outlive it.
std::string_view FieldReader::Peek() const { return AtEnd() ? std::string_view() : fields[next]; }

void FieldReader::Skip(int count) {
  if (count < 0 || count > Remaining()) Fail();
  // Skipping 5 with 2 left fails and moves 2; a negative count fails and stays. The index thus
  // never passes the end, which AtEnd relies on.
  next += std::clamp(count, 0, Remaining());
}
