#include "naming/label.h"

#include <algorithm>
#include <charconv>
#include <map>
#include <unordered_set>

namespace qor::naming {
namespace {
// Texts come from documents and scripts: a deeper one is no label of ours and would only exhaust the stack.
constexpr int MaxDepth = 2000;

struct Hash {
  std::size_t operator()(const Label& label) const {
    std::size_t h = std::hash<std::string>{}(label.name);
    auto mix = [&](std::size_t value) { h = h * 1099511628211u + value; };
    for (int number : {int(label.kind), label.tag, label.rank, label.count}) mix(std::size_t(number));
    for (auto* list : {&label.parts, &label.limits[0], &label.limits[1]})
      for (auto* part : *list) mix(std::size_t(part) >> 4);
    return h;
  }
};

std::unordered_set<Label, Hash>& table() {
  static auto* labels = new std::unordered_set<Label, Hash>;  // pointers to labels outlive all static objects
  return *labels;
}

class LabelWriter {
 public:
  std::string out;

  void Write(const Label* label) {
    if (!label) return;
    if (label->kind == Label::Node) {
      auto [known, isNew] = nodes.emplace(label, int(nodes.size()) + 1);
      if (!isNew) {
        out += '@' + std::to_string(known->second);
        return;
      }
    }
    out += char(label->kind);
    out += '(';
    if (label->kind == Label::Node) {
      out += std::to_string(label->tag) + ',' + Escape(label->name, IsPlainInName);
      if (!label->parts.empty()) out += ',';
    }
    WriteList(label->parts);
    if (!label->limits[0].empty()) {
      for (auto& list : label->limits) {
        if (list.empty()) continue;
        out += ';';
        WriteList(list);
      }
    }
    if (label->rank) out += ";#" + std::to_string(label->rank) + '/' + std::to_string(label->count);
    out += ')';
  }

 private:
  void WriteList(const Label::List& list) {
    for (std::size_t i = 0; i < list.size(); ++i) {
      if (i) out += ',';
      Write(list[i]);
    }
  }

  std::map<const Label*, int> nodes;
};

// Each function answers whether what it expects was there.
class LabelReader {
 public:
  explicit LabelReader(std::string_view text) : rest(text) {}

  const Label* ReadAll() {
    auto* label = Read(0);
    return rest.empty() && label && !TellsWay(*label) && !TellsRoundEnd(*label) ? label : nullptr;
  }

 private:
  bool Take(char c) {
    if (rest.empty() || rest.front() != c) return false;
    rest.remove_prefix(1);
    return true;
  }

  bool Take(int& number) {
    auto [end, error] = std::from_chars(rest.data(), rest.data() + rest.size(), number);
    if (error != std::errc()) return false;
    rest.remove_prefix(std::size_t(end - rest.data()));
    return true;
  }

  bool Take(std::string& name) {
    auto length = std::find_if_not(rest.begin(), rest.end(), [](char c) { return IsPlainInName(c) || c == '%'; });
    auto written = rest.substr(0, std::size_t(length - rest.begin()));
    rest.remove_prefix(written.size());
    return Unescape(written, name);
  }

  const Label* Read(int depth) {
    if (depth > MaxDepth) return nullptr;
    int known = 0;
    if (Take('@')) return Take(known) && known >= 1 && known <= int(nodes.size()) ? nodes[known - 1] : nullptr;
    Label label;
    for (auto kind : {Label::Node, Label::Piece, Label::Edge, Label::Border, Label::Vertex, Label::Corner, Label::Begin,
                      Label::End, Label::Lower, Label::Upper})
      if (Take(kind)) {
        label.kind = kind;
        bool isRead = Take('(') && (kind == Label::Node ? ReadNode(label, depth) : ReadOther(label, depth));
        return isRead && Take(')') ? Close(label) : nullptr;
      }
    return nullptr;
  }

  const Label* Close(const Label& label) {
    auto* known = Intern(label);
    if (label.kind == Label::Node) {
      nodes[std::size_t(open.back())] = known;
      open.pop_back();
    }
    return known;
  }

  bool ReadNode(Label& label, int depth) {
    open.push_back(int(nodes.size()));  // nodes count in the order in which they begin
    nodes.push_back(nullptr);
    if (!Take(label.tag) || !Take(',') || !Take(label.name)) return false;
    while (Take(',')) {
      bool isEmpty = !rest.empty() && (rest.front() == ',' || rest.front() == ')');
      label.parts.push_back(isEmpty ? nullptr : Read(depth + 1));
      if (!isEmpty && !label.parts.back()) return false;
    }
    return true;
  }

  bool ReadOther(Label& label, int depth) {
    if (!ReadList(label.parts, depth)) return false;
    int lists = 0;
    while (Take(';')) {
      if (Take('#')) {
        if (!Take(label.rank) || !Take('/') || !Take(label.count)) return false;
        if (label.rank < 1 || label.rank > label.count) return false;
        break;
      }
      if (lists == 2 || !ReadList(label.limits[lists++], depth)) return false;
    }
    if (TellsWay(label) || TellsRoundEnd(label)) {
      auto isCorner = [](auto* part) { return part->kind == Label::Vertex || part->kind == Label::Corner; };
      bool isNode = label.parts.size() == 1 && label.parts.front()->kind == Label::Node;
      return !lists && (TellsWay(label) ? !label.rank && std::ranges::all_of(label.parts, isCorner) : isNode);
    }
    for (auto* part : label.parts)
      if (part->kind != Label::Node && !(part->kind == Label::Border && label.kind == Label::Vertex)) return false;
    auto is = [&](std::size_t nodes, int mostLists) { return label.parts.size() == nodes && lists <= mostLists; };
    switch (label.kind) {
      case Label::Piece:
        return is(1, 1) && (lists || label.rank);
      case Label::Edge:
        return is(2, 2) && lists != 1;
      case Label::Border:
        return is(1, 1);
      case Label::Corner:
        return label.parts.size() == 2 ? lists <= 1 : label.parts.size() > 2 && !lists;
      default:
        return label.parts.size() >= 2 && !lists;
    }
  }

  bool ReadList(Label::List& list, int depth) {
    do {
      list.push_back(Read(depth + 1));
      if (!list.back()) return false;
    } while (Take(','));
    return true;
  }

  std::string_view rest;
  Label::List nodes;      // null while a node is being read: it cannot contain itself
  std::vector<int> open;  // positions of these
};

const Label* Turned(const Label* limit) {
  if (!TellsWay(*limit)) return limit;
  return Intern({.kind = limit->kind == Label::Begin ? Label::End : Label::Begin, .parts = limit->parts});
}

const Label* Sort(const Label* label) {
  if (!label) return nullptr;
  auto serial = [](const Label* a) { return a ? a->known.serial : 0; };
  auto before = [&](const Label* a, const Label* b) { return serial(a) < serial(b); };
  Label copy = *label;
  for (auto* list : {&copy.parts, &copy.limits[0], &copy.limits[1]})
    for (auto*& part : *list) part = Sorted(part);
  for (auto& list : copy.limits) std::sort(list.begin(), list.end(), before);
  if (label->kind == Label::Edge) {
    auto side = [&](int i) { return std::make_pair(serial(copy.parts[std::size_t(i)]), copy.limits[i]); };
    if (side(1) < side(0)) {
      std::swap(copy.parts[0], copy.parts[1]);
      std::swap(copy.limits[0], copy.limits[1]);
      for (auto& list : copy.limits) {  // seen from the other face the edge runs the other way
        for (auto*& limit : list) limit = Turned(limit);
        std::sort(list.begin(), list.end(), before);
      }
    }
  } else if (label->kind == Label::Corner) {  // begins anywhere, and may have two faces of one name
    auto first = copy.parts;
    for (std::size_t i = 1; i < first.size(); ++i) {
      std::rotate(copy.parts.begin(), copy.parts.begin() + 1, copy.parts.end());
      if (std::ranges::lexicographical_compare(copy.parts, first, before)) first = copy.parts;
    }
    copy.parts = first;
  } else {
    std::sort(copy.parts.begin(), copy.parts.end(), before);
  }
  return Intern(std::move(copy));
}
}  // namespace

const Label* Intern(Label label) {
  label.known = {};
  auto [interned, isNew] = table().insert(std::move(label));
  if (isNew) interned->known.serial = int(table().size());
  return &*interned;
}

const Label* Parse(std::string_view text) { return LabelReader(text).ReadAll(); }

const QORString& Text(const Label* label) {
  auto& text = label->known.text;
  if (text.IsNull()) {
    LabelWriter writer;
    writer.Write(label);
    text = QORString(writer.out);
  }
  return text;
}

const Label* Sorted(const Label* label) {
  if (!label) return nullptr;
  if (!label->known.sorted) {
    auto* sorted = Sort(label);
    sorted->known.sorted = sorted;
    label->known.sorted = sorted->known.sorted;
  }
  return label->known.sorted;
}

bool MeanSame(const Label* a, const Label* b) {
  auto sorted = [](const Label* label) {
    if (!label || label->limits[0].size() < MostLimits) return Sorted(label);
    Label copy = *label;
    copy.limits[0].pop_back();
    return Sorted(Intern(std::move(copy)));
  };
  return sorted(a) == sorted(b);
}

const Label* Head(const Label* node) {
  if (!node->known.head) node->known.head = node->parts.empty() ? node : Intern({Label::Node, node->tag, node->name});
  return node->known.head;
}

bool ComesBefore(const Label* a, const Label* b) { return a->tag != b->tag ? a->tag < b->tag : Text(a) < Text(b); }

std::vector<int> Tags(const Label* label) {
  std::vector<int> tags;
  std::map<const Label*, bool> seen;
  std::function<void(const Label*)> walk = [&](const Label* at) {
    if (!at || seen[at]) return;
    seen[at] = true;
    if (at->kind == Label::Node && std::find(tags.begin(), tags.end(), at->tag) == tags.end()) tags.push_back(at->tag);
    for (auto* list : {&at->parts, &at->limits[0], &at->limits[1]})
      for (auto* part : *list) walk(part);
  };
  walk(label);
  return tags;
}

// All labels in it are changed, the outer ones first; null when one of them cannot be.
static const Label* Changed(const Label* label, const std::function<bool(Label&)>& change,
                            std::map<const Label*, const Label*> done = {}) {
  std::function<const Label*(const Label*)> walk = [&](const Label* at) -> const Label* {
    auto [known, isNew] = done.emplace(at, nullptr);
    if (!isNew) return known->second;
    Label copy = *at;
    if (!change(copy)) return nullptr;
    for (auto* list : {&copy.parts, &copy.limits[0], &copy.limits[1]})
      for (auto*& part : *list)
        if (part && !(part = walk(part))) return nullptr;
    return done[at] = Intern(std::move(copy));
  };
  return walk(label);
}

const Label* WithTags(const Label* label, const std::function<int(int)>& change) {
  return Changed(label, [&](Label& at) { return at.kind != Label::Node || (at.tag = change(at.tag)); });
}

const Label* WithFathers(const Label* label, int feature, const std::function<const Label*(const Label*)>& change) {
  return Changed(label, [&](Label& at) {
    if (at.kind == Label::Node && at.tag == feature)
      for (auto*& father : at.parts)
        if (father) father = change(father);
    return true;
  });
}

const Label* WithEndsExchanged(const Label* label, int feature, const std::string& top, const std::string& bottom) {
  return Changed(label, [&](Label& at) {
    if (at.kind == Label::Node && at.tag == feature && (at.name == top || at.name == bottom))
      at.name = at.name == top ? bottom : top;
    if (TellsRoundEnd(at) && at.parts.front()->tag == feature) {
      at.kind = at.kind == Label::Lower ? Label::Upper : Label::Lower;
      if (at.rank) at.rank = at.count + 1 - at.rank;
    }
    return true;
  });
}

const Label* Mirrored(const Label* label) {
  return Changed(label, [](Label& at) {
    if (at.kind == Label::Corner) std::ranges::reverse(at.parts);
    if (TellsWay(at)) at.kind = at.kind == Label::Begin ? Label::End : Label::Begin;
    return true;
  });
}

const Label* Exchanged(const Label* label, const std::map<const Label*, const Label*>& others) {
  return Changed(
      label, [](Label&) { return true; }, others);
}

std::string NameAbroad(int tag, std::string_view name) { return std::to_string(tag) + '.' + std::string(name); }

bool IsPlainInName(char c) {
  return (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') || c == '_' || c == '.' || c == '-';
}

std::string Escape(std::string_view text, const std::function<bool(char)>& plain) {
  static const char digits[] = "0123456789ABCDEF";
  std::string out;
  for (char c : text) {
    if (plain(c)) {
      out += c;
    } else {
      out += '%';
      out += digits[(c >> 4) & 15];
      out += digits[c & 15];
    }
  }
  return out;
}

bool Unescape(std::string_view text, std::string& out) {
  for (std::size_t i = 0; i < text.size(); ++i) {
    if (text[i] != '%') {
      out += text[i];
      continue;
    }
    int value = 0;
    if (i + 2 >= text.size()) return false;
    auto [end, error] = std::from_chars(text.data() + i + 1, text.data() + i + 3, value, 16);
    if (error != std::errc() || end != text.data() + i + 3) return false;
    out += char(value);
    i += 2;
  }
  return true;
}
}  // namespace qor::naming
