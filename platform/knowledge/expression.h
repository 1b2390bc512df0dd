#pragma once
// Formulas: read into a tree that is checked for types and dimensions, then evaluated as often as needed.
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "knowledge/QORICkeParm.h"
#include "knowledge/magnitudes.h"

namespace cke {

// Numbers are in metres, radians and kilograms.
using Value = std::variant<std::monostate, bool, long, double, QORUnicodeString, QORBaseUnknown_var>;

struct Type {
  enum Kind { Boolean, Number, Text, Object } kind = Number;

  Dimension dimension;  // of a number
};

// What a formula reads: parameters, and features as objects.
using Inputs = std::vector<QORBaseUnknown_var>;
Type TypeOf(const QORBaseUnknown_var& input);
// The same in the dictionary; empty for a bare number and for objects, which know their own.
QORICkeType_var TypeFor(const Type& type);

struct Node {
  Type type;
  std::function<Value(const Inputs&)> evaluate;
  std::optional<double> constant;  // a number written in the formula
};

// The body names its inputs a1, a2 … or as people wrote them, if it is told which is which. Throws a QORInputError that
// tells what is wrong, in the words of the body.
using Names = std::map<std::string, std::string>;
Node Parse(const std::string& body, const Inputs& inputs, const Names& names = {});

// May a result of this type go into that parameter?
bool Fits(const Type& result, const QORICkeParm_var& output);

// The body with other names: every name that is no function, unit or constant is given to the work, in its plain form.
std::string Rename(const std::string& body, const std::function<std::string(const std::string& name)>& work);

// As the name has to be written in a formula: in back-quotes when it has blanks or signs, or is a word of formulas.
std::string Quoted(const std::string& name);

}  // namespace cke
