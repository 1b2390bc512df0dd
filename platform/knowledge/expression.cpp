#include "knowledge/expression.h"

#include <charconv>
#include <cmath>
#include <map>

#include "NumKit/QORMathConstants.h"
#include "knowledge/QORCkeError.h"
#include "knowledge/QORICkeFeature.h"
#include "knowledge/QORICkeInst.h"
#include "knowledge/QORParmDictionary.h"
#include "knowledge/literals.h"

namespace cke {
namespace {
[[noreturn]] void Refuse(const std::string& reason) { QORCkeError::Refuse(reason); }

struct Token {
  enum Kind { End, Number, Text, Name, Quoted, Sign } kind = End;

  std::string text;  // without quotes
  double number = 0;
  Dimension dimension;  // of a number with a unit
  std::size_t start = 0, end = 0;

  bool Is(const char* word) const { return (kind == Sign || kind == Name) && text == word; }
};

bool IsLetter(char c) { return std::isalpha(static_cast<unsigned char>(c)) || c == '_' || (c & 0x80); }

bool IsLetterOrDigit(char c) { return IsLetter(c) || std::isdigit(static_cast<unsigned char>(c)); }

class Reader {
 public:
  explicit Reader(const std::string& text) : text(text) {}

  Token Next() {
    SkipBlanks();
    Token token;
    token.start = at;
    if (at < text.size()) Read(token);
    token.end = at;
    return token;
  }

 private:
  void SkipBlanks() {
    while (at < text.size() && std::isspace(static_cast<unsigned char>(text[at]))) ++at;
  }

  std::string Word() {
    std::size_t start = at;
    while (at < text.size() && IsLetterOrDigit(text[at])) ++at;
    return text.substr(start, at - start);
  }

  void Read(Token& token) {
    char c = text[at];
    if (std::isdigit(static_cast<unsigned char>(c)) || c == '.') {
      ReadNumber(token);
    } else if (c == '"' || c == '`') {
      token.kind = c == '"' ? Token::Text : Token::Quoted;
      token.text = ReadQuoted(c);
    } else if (IsLetter(c)) {
      token.kind = Token::Name;
      token.text = Word();
    } else {
      token.kind = Token::Sign;
      for (const char* sign : {"**", "==", "<>", "<=", ">="})
        if (text.compare(at, 2, sign) == 0) token.text = sign;
      if (token.text.empty()) token.text = std::string(1, c);
      at += token.text.size();
    }
  }

  void ReadNumber(Token& token) {
    token.kind = Token::Number;
    auto read = std::from_chars(text.data() + at, text.data() + text.size(), token.number);
    if (read.ec != std::errc()) Refuse("\"" + text.substr(at) + "\" is no number");
    at = read.ptr - text.data();
    std::size_t behind = at;
    SkipBlanks();
    if (const UnitRecord* unit = at < text.size() && IsLetter(text[at]) ? FindUnit(Word()) : nullptr) {
      token.number /= unit->perMKS;
      token.dimension = RecordOf(unit->magnitude).dimension;
    } else {
      at = behind;
    }
    token.text = text.substr(token.start, at - token.start);
  }

  std::string ReadQuoted(char quote) {  // a doubled quote stands for one
    std::string content;
    for (++at; at < text.size(); ++at) {
      if (text[at] != quote) {
        content += text[at];
      } else if (at + 1 < text.size() && text[at + 1] == quote) {
        content += text[at++];
      } else {
        ++at;
        return content;
      }
    }
    Refuse(std::string("a closing ") + quote + " is missing");
  }

  const std::string& text;
  std::size_t at = 0;
};

double Number(const Value& value) { return std::get<double>(value); }

// Lengths count in metres, of which hardly any number of millimetres is stored exactly: 36 mm is three times 12 mm only
// but for the last digits.
bool AreEqual(double x, double y) { return std::fabs(x - y) <= 1e-12 * std::max(std::fabs(x), std::fabs(y)) + 1e-15; }

// Without such digits, which would lead to the next whole number.
double Clean(double x) {
  const double half = std::round(2 * x) / 2;
  return AreEqual(x, half) ? half : x;
}

using Evaluate = std::function<Value(const Inputs&)>;

struct MathFunction {
  // Of the dimensions. Numbers and angles come of what has none; of others come the same ones, or their half.
  enum Rule { Number, Angle, Plain, Root, Same } rule;

  std::size_t count;  // of arguments; 0: one or more
  double (*compute)(const std::vector<double>&);
};

const std::map<std::string, MathFunction>& MathFunctions() {
  using List = const std::vector<double>&;
  static const std::map<std::string, MathFunction> all = {
      {"sin", {MathFunction::Number, 1, [](List x) { return std::sin(x[0]); }}},
      {"cos", {MathFunction::Number, 1, [](List x) { return std::cos(x[0]); }}},
      {"tan", {MathFunction::Number, 1, [](List x) { return std::tan(x[0]); }}},
      {"asin", {MathFunction::Angle, 1, [](List x) { return std::asin(x[0]); }}},
      {"acos", {MathFunction::Angle, 1, [](List x) { return std::acos(x[0]); }}},
      {"atan", {MathFunction::Angle, 1, [](List x) { return std::atan(x[0]); }}},
      {"exp", {MathFunction::Number, 1, [](List x) { return std::exp(x[0]); }}},
      {"ln", {MathFunction::Number, 1, [](List x) { return std::log(x[0]); }}},
      {"log", {MathFunction::Number, 1, [](List x) { return std::log10(x[0]); }}},
      {"round", {MathFunction::Plain, 1, [](List x) { return std::round(Clean(x[0])); }}},
      {"floor", {MathFunction::Plain, 1, [](List x) { return std::floor(Clean(x[0])); }}},
      {"ceil", {MathFunction::Plain, 1, [](List x) { return std::ceil(Clean(x[0])); }}},
      {"sqrt", {MathFunction::Root, 1, [](List x) { return std::sqrt(x[0]); }}},
      {"abs", {MathFunction::Same, 1, [](List x) { return std::fabs(x[0]); }}},
      {"min", {MathFunction::Same, 0, [](List x) { return *std::min_element(x.begin(), x.end()); }}},
      {"max", {MathFunction::Same, 0, [](List x) { return *std::max_element(x.begin(), x.end()); }}},
  };
  return all;
}

class Parser {
 public:
  Parser(const std::string& body, const Inputs& inputs, const Names& names)
      : reader(body), inputs(inputs), names(names) {
    Advance();
  }

  Node Whole() {
    Node node = Expression();
    if (token.kind != Token::End) Refuse("\"" + token.text + "\" is not expected here");
    return node;
  }

 private:
  void Advance() { token = reader.Next(); }

  bool Accept(const char* word) {
    bool found = token.Is(word);
    if (found) Advance();
    return found;
  }

  void Demand(const char* word) {
    if (!Accept(word)) Refuse(std::string("\"") + word + "\" is missing");
  }

  std::string AcceptOneOf(std::initializer_list<const char*> words) {
    for (const char* word : words)
      if (Accept(word)) return word;
    return "";
  }

  // Each level takes room on the stack, when it is read and when it is evaluated.
  class Level {
   public:
    explicit Level(int& depth) : depth(depth) {
      constexpr int Most = 300;
      if (++depth > Most) Refuse("it has too many levels");
    }

    ~Level() { --depth; }

    Level(const Level&) = delete;

   private:
    int& depth;
  };

  Node Expression() {
    Level level(depth);
    if (!Accept("if")) return Or();
    Demand("(");
    Node condition = Expression();
    Want(condition, Type::Boolean);
    Demand(")");
    Node yes = Expression();
    Demand("else");
    Node no = Expression();
    if (yes.type.kind != no.type.kind) Refuse("both branches of an \"if\" must be of one type");
    Type type = yes.type.kind == Type::Number ? Common(yes, no) : yes.type;
    return {type,
            [c = std::move(condition.evaluate), y = std::move(yes.evaluate),
             n = std::move(no.evaluate)](const Inputs& in) { return std::get<bool>(c(in)) ? y(in) : n(in); },
            {}};
  }

  Node Or() { return Decided("or", true, &Parser::And); }

  Node And() { return Decided("and", false, &Parser::Not); }

  // The first operand with that answer decides.
  Node Decided(const char* word, bool answer, Node (Parser::*operand)()) {
    Node first = (this->*operand)();
    if (!token.Is(word)) return first;
    Want(first, Type::Boolean);
    std::vector<Evaluate> operands{std::move(first.evaluate)};
    while (Accept(word)) operands.push_back(Want((this->*operand)(), Type::Boolean).evaluate);
    return {{Type::Boolean, {}},
            [operands = std::move(operands), answer](const Inputs& in) -> Value {
              auto decides = [&](const Evaluate& one) { return std::get<bool>(one(in)) == answer; };
              return std::ranges::any_of(operands, decides) == answer;
            },
            {}};
  }

  Node Not() {
    if (!Accept("not")) return Comparison();
    Level level(depth);
    return {{Type::Boolean, {}},
            [a = Want(Not(), Type::Boolean).evaluate](const Inputs& in) -> Value { return !std::get<bool>(a(in)); },
            {}};
  }

  Node Comparison() {
    Node left = Sum();
    std::string sign = AcceptOneOf({"==", "<>", "<=", ">=", "<", ">"});
    if (sign.empty()) return left;
    Node right = Sum();
    if (left.type.kind != right.type.kind) Refuse("\"" + sign + "\" compares two different types");
    if (left.type.kind == Type::Number)
      Common(left, right);
    else if (sign != "==" && sign != "<>")
      Refuse("only numbers can be compared with \"" + sign + "\"");
    auto evaluate = [sign, a = std::move(left.evaluate), b = std::move(right.evaluate)](const Inputs& in) -> Value {
      Value x = a(in), y = b(in);
      const bool isEqual = std::holds_alternative<double>(x) ? AreEqual(Number(x), Number(y)) : x == y;
      // "<=" and ">=" hold for equal ones, too, as they end in "=".
      if (isEqual || sign == "==" || sign == "<>") return isEqual == (sign.back() == '=');
      return (Number(x) < Number(y)) == (sign.front() == '<');
    };
    return {{Type::Boolean, {}}, evaluate, {}};
  }

  // Operands that are combined from left to right, in one loop however many there are.
  class Series {
   public:
    explicit Series(Node first) : whole(std::move(first)), first(std::move(whole.evaluate)) {}

    const Node& Whole() const { return whole; }  // its type, and its number when that is constant

    void Add(Node operand, const Type& type, double (*combine)(double, double)) {
      whole.type = type;
      bool isConstant = whole.constant && operand.constant;
      whole.constant = isConstant ? std::optional(Finite(combine(*whole.constant, *operand.constant))) : std::nullopt;
      steps.push_back({combine, std::move(operand.evaluate)});
    }

    Node End() && {
      whole.evaluate = steps.empty()
                           ? std::move(first)
                           : Evaluate([first = std::move(first), steps = std::move(steps)](const Inputs& in) -> Value {
                               double result = Number(first(in));
                               for (auto& [combine, operand] : steps)
                                 result = Finite(combine(result, Number(operand(in))));
                               return result;
                             });
      return std::move(whole);
    }

   private:
    struct Step {
      double (*combine)(double, double);
      Evaluate operand;
    };

    Node whole;
    Evaluate first;
    std::vector<Step> steps;
  };

  Node Sum() {
    Series sum(Product());
    for (std::string sign; !(sign = AcceptOneOf({"+", "-"})).empty();) {
      Node right = Product();
      Type type = Common(sum.Whole(), right);
      if (sign == "+")
        sum.Add(std::move(right), type, [](double x, double y) { return x + y; });
      else
        sum.Add(std::move(right), type, [](double x, double y) { return x - y; });
    }
    return std::move(sum).End();
  }

  Node Product() {
    Series product(Signed());
    for (std::string sign; !(sign = AcceptOneOf({"*", "/"})).empty();) {
      Node right = Signed();
      Want(product.Whole(), Type::Number);
      Want(right, Type::Number);
      Dimension a = product.Whole().type.dimension, b = right.type.dimension;
      if (sign == "*")
        product.Add(std::move(right), {Type::Number, a + b}, [](double x, double y) { return x * y; });
      else
        product.Add(std::move(right), {Type::Number, a + b.Times(-1)}, [](double x, double y) {
          if (y == 0) Refuse("a division by zero");
          return x / y;
        });
    }
    return std::move(product).End();
  }

  Node Signed() {
    bool isNegative = token.Is("-");
    if (!isNegative && !token.Is("+")) return Power();
    Level level(depth);
    Advance();
    Node operand = Want(Signed(), Type::Number);
    if (!isNegative) return operand;
    if (operand.constant) return Constant(-*operand.constant, {});
    return {operand.type, [x = std::move(operand.evaluate)](const Inputs& in) -> Value { return -Number(x(in)); }, {}};
  }

  Node Power() {
    Node base = Primary();
    if (!Accept("**")) return base;
    Level level(depth);
    Node exponent = Signed();
    Want(base, Type::Number);
    Want(exponent, Type::Number);
    if (!exponent.type.dimension.IsNone()) Refuse("an exponent has no unit");
    Type type = base.type;
    if (!type.dimension.IsNone()) {
      if (!exponent.constant) Refuse("a number with a unit needs a constant exponent");
      type.dimension = type.dimension.Times(*exponent.constant);
    }
    Series power(std::move(base));
    power.Add(std::move(exponent), type, [](double x, double y) { return std::pow(x, y); });
    return std::move(power).End();
  }

  Node Primary() {
    Token given = token;
    Advance();
    if (given.Is("(")) {
      Node inner = Expression();
      Demand(")");
      return inner;
    }
    switch (given.kind) {
      case Token::Number:
        return Constant(given.number, given.dimension);
      case Token::Text:
        return {{Type::Text, {}}, [text = QORUnicodeString(given.text)](const Inputs&) -> Value { return text; }, {}};
      case Token::Name:
        if (token.Is("(")) return Call(given.text);
        if (given.text == "PI") return Constant(QORPI, {});
        if (given.text == "true" || given.text == "false")
          return {{Type::Boolean, {}}, [yes = given.text == "true"](const Inputs&) -> Value { return yes; }, {}};
        return Input(given.text);
      case Token::Quoted:
        return Input(given.text);
      case Token::End:
        Refuse("something is missing at the end");
      default:
        Refuse("\"" + given.text + "\" is not expected here");
    }
  }

  Node Input(const std::string& written) {
    auto known = names.find(written);
    const std::string& name = known == names.end() ? written : known->second;
    std::size_t number = 0;
    const char* end = name.data() + name.size();
    if (name[0] != 'a' || std::from_chars(name.data() + 1, end, number).ptr != end || !number || number > inputs.size())
      Refuse("\"" + name + "\" is unknown");
    Type type = TypeOf(inputs[number - 1]);
    return {type, [type, number](const Inputs& in) { return Read(in[number - 1], type); }, {}};
  }

  static Value Read(const QORBaseUnknown_var& input, const Type& type) {
    QORICkeParm_var parameter = input;
    if (!parameter) return input;
    QORICkeInst_var value = parameter->Value();
    switch (type.kind) {
      case Type::Boolean:
        return value->AsBoolean() == QORCke::True;
      case Type::Number:
        return value->AsReal();
      case Type::Text:
        return value->AsText();
      default:
        return value->AsObject();
    }
  }

  Node Call(const std::string& name) {
    std::vector<Node> arguments;
    Demand("(");
    if (!Accept(")")) {
      do arguments.push_back(Expression());
      while (Accept(","));
      Demand(")");
    }
    auto known = MathFunctions().find(name);
    if (known != MathFunctions().end()) return CallMath(name, known->second, arguments);
    const QORCkeFunction* function = QORParmDictionary::FindFunction(name);
    if (!function) Refuse("the function \"" + name + "\" is unknown");
    return CallDictionary(*function, arguments);
  }

  Node CallMath(const std::string& name, const MathFunction& function, const std::vector<Node>& arguments) {
    if (arguments.empty() || (function.count && function.count != arguments.size()))
      Refuse("\"" + name + "\" got a wrong number of arguments");
    Type type = arguments[0].type;
    for (const Node& argument : arguments) {
      Want(argument, Type::Number);
      if (function.rule == MathFunction::Same) type = Common({type, {}, {}}, argument);
      if (function.rule <= MathFunction::Plain && !type.dimension.IsNone()) Refuse("\"" + name + "\" takes no unit");
    }
    if (function.rule < MathFunction::Plain) type.dimension = {.angle = double(function.rule == MathFunction::Angle)};
    if (function.rule == MathFunction::Root) type.dimension = type.dimension.Times(0.5);
    auto evaluate = [compute = function.compute, arguments, name](const Inputs& in) -> Value {
      std::vector<double> numbers;
      for (const Node& argument : arguments) numbers.push_back(Number(argument.evaluate(in)));
      return Finite(compute(numbers));
    };
    return {type, evaluate, {}};
  }

  Node CallDictionary(const QORCkeFunction& function, const std::vector<Node>& arguments) {
    QORListVal<QORICkeType_var> types;
    for (const Node& argument : arguments) types.Append(KnowledgeType(argument));
    if (!function.check(function, types)) Refuse("\"" + function.name.ToUtf8() + "\" does not take these arguments");
    auto evaluate = [&function, arguments, types](const Inputs& in) -> Value {
      QORListValQORICkeParm_var given;
      for (int i = 1; i <= types.Size(); ++i) given.Append(MakeVolatile(types[i], arguments[i - 1].evaluate(in)));
      QORICkeParm_var result = MakeVolatile(function.result, {});
      function.evaluator(given, result);
      return Read(result, TypeOf(result));
    };
    return {TypeOf(MakeVolatile(function.result, {})), evaluate, {}};
  }

  QORICkeType_var KnowledgeType(const Node& argument) {
    if (argument.type.kind != Type::Object) return TypeFor(argument.type);
    QORICkeFeature_var feature = std::get<QORBaseUnknown_var>(argument.evaluate(inputs));
    return !feature ? QORICkeType_var() : feature->GetType();
  }

  static Node Constant(double number, Dimension dimension) {
    std::optional<double> constant;
    if (dimension.IsNone()) constant = number;
    return {{Type::Number, dimension}, [number](const Inputs&) -> Value { return number; }, constant};
  }

  static double Finite(double result) {
    if (!std::isfinite(result)) Refuse("the result is no number");
    return result;
  }

  static const Node& Want(const Node& node, Type::Kind kind) {
    static const char* const names[] = {"true or false", "a number", "a text", "an object"};
    if (node.type.kind != kind) Refuse(std::string(names[kind]) + " is expected instead of " + names[node.type.kind]);
    return node;
  }

  // Both sides of a sum or comparison have one dimension. A bare number counts as metres, radians or kilograms, and so
  // does an angle beside others, as stored formulas may have it.
  static Type Common(const Node& a, const Node& b) {
    Want(a, Type::Number);
    Want(b, Type::Number);
    if (a.type.dimension.IsBare() || (a.type.dimension.IsNone() && !b.type.dimension.IsNone())) return b.type;
    if (!b.type.dimension.IsNone() && !(a.type.dimension == b.type.dimension))
      Refuse("numbers of different magnitudes cannot be combined");
    return a.type;
  }

  Reader reader;
  const Inputs& inputs;
  const Names& names;
  Token token;
  int depth = 0;
};
}  // namespace

Node Parse(const std::string& body, const Inputs& inputs, const Names& names) {
  return Parser(body, inputs, names).Whole();
}

static bool IsWord(const std::string& text) {  // of the language
  static const std::string words[] = {"if", "else", "and", "or", "not", "true", "false", "PI"};
  return std::ranges::count(words, text) > 0;
}

std::string Rename(const std::string& body, const std::function<std::string(const std::string&)>& work) {
  Reader reader(body);
  std::string renamed;
  auto add = [&](const std::string& text) {  // what only back-quotes kept apart stays apart
    bool wouldJoin = !renamed.empty() && !text.empty() && IsLetterOrDigit(renamed.back()) && IsLetterOrDigit(text[0]);
    renamed += (wouldJoin ? " " : "") + text;
  };
  std::size_t copied = 0;
  for (Token token = reader.Next(), next; token.kind != Token::End; token = next) {
    next = reader.Next();
    if (token.kind != Token::Quoted && (token.kind != Token::Name || IsWord(token.text) || next.Is("("))) continue;
    add(body.substr(copied, token.start - copied));
    add(work(token.text));
    copied = token.end;
  }
  add(body.substr(copied));
  return renamed;
}

std::string Quoted(const std::string& name) {
  bool plain = !name.empty() && IsLetter(name[0]) && std::all_of(name.begin(), name.end(), IsLetterOrDigit);
  if (plain && !IsWord(name)) return name;
  std::string quoted = "`";
  for (char c : name) quoted += c == '`' ? "``" : std::string(1, c);
  return quoted + "`";
}
}  // namespace cke
