/*
 * Fills the brace expressions of a text with values that are looked up by name or worked out.
 * Substitute cuts out each expression and tries it as a plain name first; only if that finds
 * nothing does an Evaluator read it. The evaluator parses and computes in one pass: its methods
 * take their part off the front of `rest` and hand back text, from Choice, the loosest level, down
 * to Atom, which returns to Choice inside parentheses. A problem at any level throws ContentError.
 */
#include "engine/scene/Parameters.h"

#include <fmt/core.h>

#include <cctype>

#include "engine/core/Math.h"
#include "engine/core/Str.h"
#include "engine/core/Xml.h"

namespace {

/// Evaluates one expression by recursive descent; each method is one level of precedence.
class Evaluator {
public:
  Evaluator(std::string_view expression, const Parameters& parameters)
      : expression(expression), rest(expression), parameters(parameters) {}

  std::string Evaluate() {
    std::string value = Choice();
    if (!Str::Trim(rest).empty()) Fail("cannot be read");
    return value;
  }

private:
  std::string Choice() {
    std::string condition = Logic();
    if (!Take("?")) return condition;
    // Both branches are evaluated, as that is how they are read past, so an unknown name in the
    // branch not chosen still fails.
    const std::string yes = Choice();
    Expect(":");
    const std::string no = Choice();
    return Parameters::IsTrue(condition) ? yes : no;
  }

  /// "&&" and "||" rank alike and go from left to right.
  std::string Logic() {
    std::string value = Comparison();
    for (;;) {
      const bool either = Take("||");
      if (!either && !Take("&&")) return value;
      // The right side is evaluated even when the left decides, since it has to be taken off
      // `rest`. With equal rank, "true || true && false" is (true || true) && false, which gives
      // false.
      const bool left = Parameters::IsTrue(value), right = Parameters::IsTrue(Comparison());
      value = Flag(either ? left || right : left && right);
    }
  }

  std::string Comparison() {
    std::string left = Sum();
    if (Take("==")) return Flag(Same(left, Sum()));
    if (Take("!=")) return Flag(!Same(left, Sum()));
    // The two-character signs come before "<" and ">", which would match their first half and
    // leave "=" behind. There is one comparison at most: in "1 < 2 < 3" the second sign stays
    // unread and Evaluate fails.
    if (Take("<=")) return Flag(Number(left) <= Number(Sum()));
    if (Take(">=")) return Flag(Number(left) >= Number(Sum()));
    if (Take("<")) return Flag(Number(left) < Number(Sum()));
    if (Take(">")) return Flag(Number(left) > Number(Sum()));
    return left;
  }

  std::string Sum() {
    std::string value = Product();
    for (;;) {
      const bool plus = Take("+");
      if (!plus && !Take("-")) return value;
      const float right = Number(Product());
      value = Str::FromFloat(Number(value) + (plus ? right : -right));
    }
  }

  std::string Product() {
    std::string value = Signed();
    for (;;) {
      if (Take("*")) {
        value = Str::FromFloat(Number(value) * Number(Signed()));
      } else if (Take("/")) {
        value = Str::FromFloat(Number(value) / Number(Signed()));
      } else if (Take("%")) {
        value = Str::FromFloat(Repeat(Number(value), Number(Signed())));
      } else {
        return value;
      }
    }
  }

  std::string Signed() {
    if (Take("-")) return Str::FromFloat(-Number(Signed()));
    if (Take("!")) return Flag(!Parameters::IsTrue(Signed()));
    std::string value = Atom();
    for (const std::string_view axis : {".x", ".y", ".z", ".w"}) {
      // axis[1] is the letter after the dot, so ".z" gives index 2. The suffix is taken before a
      // leading minus applies: "-a.x" negates the coordinate.
      if (Take(axis)) return Coordinate(value, std::string_view("xyzw").find(axis[1]));
    }
    return value;
  }

  std::string Atom() {
    if (Take("(")) {
      std::string value = Choice();
      Expect(")");
      return value;
    }
    if (Take("'")) {
      // Blanks inside the quotes are kept, since only Take skips them. There is no escape, so the
      // text cannot hold a quote itself.
      const std::string_view text = TakeWhile([](unsigned char c) { return c != '\''; });
      Expect("'");
      return std::string(text);
    }
    const std::string_view number = TakeWhile([](unsigned char c) { return std::isdigit(c) || c == '.'; });
    if (!number.empty()) return std::string(number);
    const std::string_view name = TakeWhile([](unsigned char c) { return std::isalnum(c) || c == '_'; });
    // A name before "(" is a function even if a parameter has the same name. Further down, a
    // parameter hides the words true and false.
    if (Take("(")) return Str::FromFloat(Function(name));
    if (const std::string* value = parameters.Find(name)) return *value;
    if (name == "true" || name == "false") return std::string(name);
    Fail(fmt::format("uses the unknown parameter \"{}\"", name));
  }

  float Function(std::string_view name) {
    const float first = Number(Choice());
    // A missing second argument repeats the first, so min(3) is 3.
    const float second = Take(",") ? Number(Choice()) : first;
    Expect(")");
    if (name == "min") return std::min(first, second);
    if (name == "max") return std::max(first, second);
    if (name == "floor") return std::floor(first);
    if (name == "abs") return std::abs(first);
    if (name == "sin") return std::sin(first * kDegToRad);
    if (name == "cos") return std::cos(first * kDegToRad);
    Fail(fmt::format("uses the unknown function \"{}\"", name));
  }

  /// As in a vector field, one number fills all coordinates and a missing one is 0.
  static std::string Coordinate(std::string_view vector, size_t axis) {
    const std::vector<std::string> numbers = Str::Words(vector);
    return numbers.size() == 1 ? numbers[0] : axis < numbers.size() ? numbers[axis] : "0";
  }

  static std::string Flag(bool value) { return value ? "true" : "false"; }

  static bool Same(const std::string& a, const std::string& b) {
    // The check that `a` is a number keeps two other texts from matching as two empty results. "1"
    // and "1.0" are the same.
    return a == b || (Str::ParseFloat(a) && Str::ParseFloat(a) == Str::ParseFloat(b));
  }

  float Number(const std::string& value) const {
    if (const std::optional<float> number = Str::ParseFloat(value)) return *number;
    if (value == "true") return 1;
    if (!Parameters::IsTrue(value)) return 0;
    Fail(fmt::format("needs a number, not \"{}\"", value));
  }

  template <class Test>
  std::string_view TakeWhile(Test test) {
    const std::string_view taken = rest.substr(0, std::ranges::find_if_not(rest, test) - rest.begin());
    rest.remove_prefix(taken.size());
    return taken;
  }

  bool Take(std::string_view token) {
    // Blanks go even when the token does not match, which is why Atom can read a number or a name
    // straight after its failed Takes.
    TakeWhile([](char c) { return c == ' '; });
    if (!rest.starts_with(token)) return false;
    rest.remove_prefix(token.size());
    return true;
  }

  void Expect(std::string_view token) {
    if (!Take(token)) Fail(fmt::format("lacks a \"{}\"", token));
  }

  // Never returns, so Atom, Function and Number need no result after it.
  [[noreturn]] void Fail(std::string_view problem) const {
    throw ContentError(fmt::format("{{{}}} {}", expression, problem));
  }

  // `expression` stays whole for the error messages while `rest` shrinks. Both look into the
  // caller's text, which must outlive the evaluator.
  std::string_view expression, rest;
  const Parameters& parameters;
};

}  // namespace

// Adds without replacing: Find searches from the back, so the latest value of a name wins.
void Parameters::Set(std::string name, std::string value) { values.emplace_back(std::move(name), std::move(value)); }

// The pointer leads into `values` and may dangle after the next Set.
const std::string* Parameters::Find(std::string_view name) const {
  for (auto entry = values.rbegin(); entry != values.rend(); ++entry) {
    if (entry->first == name) return &entry->second;
  }
  return nullptr;
}

std::string Parameters::Substitute(std::string_view text) const {
  std::string result;
  for (size_t open; (open = text.find('{')) != text.npos;) {
    result += text.substr(0, open);
    text.remove_prefix(open + 1);
    // A doubled brace stands for one: with `end` at 0 the last line of the loop drops just the
    // second brace, so "a{{b" gives "a{b". Otherwise the first "}" ends the expression.
    const size_t end = text.starts_with('{') ? 0 : text.find('}');
    if (end == text.npos) throw ContentError("a brace is never closed");
    const std::string_view expression = text.substr(0, end);
    if (text.starts_with('{')) {
      result += '{';
    } else if (const std::string* plain = Find(expression)) {
      // The value goes in as it is; braces in it are not looked at again.
      result += *plain;
    } else {
      result += Evaluator(expression, *this).Evaluate();
    }
    text.remove_prefix(end + 1);
  }
  return result.append(text);
}

// A test of the text and not of the number: "0.0" is true.
bool Parameters::IsTrue(std::string_view value) { return !value.empty() && value != "0" && value != "false"; }
