#pragma once
// Labels: what names a face, edge or vertex, and the text that it travels in.
//
//   node     F(tag,name{,label})              name and labels may be empty
//   piece    P(node;limit{,limit}[;#k/n])
//   edge     E(node,node[;limits;limits][;#k/n])
//   border   B(node[;limits][;#k/n])
//   vertex   V(node,node{,node}[;#k/n])
//   corner   C(node,node{,node}[;limits][;#k/n])
//   begin    S(corner{,corner})               only among limits
//   end      T(corner{,corner})
//   lower    L(node[;#k/n])                   likewise, and the same for U(…), upper
//
// A corner is a vertex whose faces stand in their order around it, anticlockwise as seen from outside: where a round
// wall meets an edge twice, that tells one end from the other. One of two faces divides their edge: no third one is
// there, and its limits are the corners between which that edge lies. Limits of a piece are what bounds it: its
// corners, ends and closed edges. Callers may also give the faces beside it. A piece of an edge says of its corners
// where it begins and where it ends, as the border of the edge's first node runs: on the other side of the corner lies
// another piece. Older labels don't. Where faces of several shapes are one, a corner there has several names, of which
// the first one that is found counts. A closed edge says at which end of a round face it lies, as the axis of that face
// runs: the two ends of a bore through a round wall have nothing else that tells them apart. The only end of a bore is
// 1/1: it is still meant where the bore leads to the other side, and has only one end there. Where a bore ends several
// times in one face, as in a ring that is round all over, the end itself says which of them, along the axis. In older
// labels the edge does, which counts pieces by their place in space.
//
// A node that comes again is written @i, the i-th "F(" of the text, else chains of dress-ups would double at each step.
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "system/text.h"

namespace qor::naming {
// Equal labels are one object that lives as long as the program: compare and keep pointers. They never change.
struct Label {
  enum Kind : char {
    Node = 'F',
    Piece = 'P',
    Edge = 'E',
    Border = 'B',
    Vertex = 'V',
    Corner = 'C',
    Begin = 'S',
    End = 'T',
    Lower = 'L',
    Upper = 'U'
  };

  using List = std::vector<const Label*>;

  Kind kind = Node;
  int tag = 0;         // of a node: the feature that made it,
  std::string name{};  // and which of its faces this is
  List parts{};        // fathers of a node, where null stands for an empty one; else the nodes that meet
  List limits[2]{};    // labels around a piece; an edge has a list for each of its sides
  int rank = 0;        // which of several that are alike, from 1; 0 when no rank is needed
  int count = 0;       // how many these were

  bool operator==(const Label& other) const {
    return kind == other.kind && tag == other.tag && name == other.name && parts == other.parts &&
           limits[0] == other.limits[0] && limits[1] == other.limits[1] && rank == other.rank && count == other.count;
  }

  struct Known {  // what was asked about it before
    QORString text;
    const Label *sorted = nullptr, *head = nullptr;
    int serial = 0;  // in order of appearance
  };

  mutable Known known{};
};

constexpr std::size_t MostLimits = 8;  // enough to know a piece by, also one with thousands of corners

// Limits that need no search: on which side of a corner a piece lies, and at which end of a round face.
inline bool TellsWay(const Label& limit) { return limit.kind == Label::Begin || limit.kind == Label::End; }

inline bool TellsRoundEnd(const Label& limit) { return limit.kind == Label::Lower || limit.kind == Label::Upper; }

const Label* Intern(Label label);
const Label* Parse(std::string_view text);  // null when it is no label
const QORString& Text(const Label* label);

// One form for all orders of fathers, sides, faces and limits: two labels mean the same when these are one object.
const Label* Sorted(const Label* label);
// Whether both name the same cell. The last of many limits only tells from when on a piece is one of its own, and
// earlier labels have another one in its place.
bool MeanSame(const Label* a, const Label* b);
// A node without its fathers: only feature and short name.
const Label* Head(const Label* node);
// A lasting order of nodes: smaller tags first, then by text.
bool ComesBefore(const Label* a, const Label* b);

// All numbers of features in the order of the text, each once.
std::vector<int> Tags(const Label* label);
// The same label with other numbers; null when one of them turns into 0.
const Label* WithTags(const Label* label, const std::function<int(int)>& change);
// The same label where the nodes that this feature made come from others.
const Label* WithFathers(const Label* label, int feature, const std::function<const Label*(const Label*)>& change);
// The same label where both ends of this feature, which have these short names, have changed places.
const Label* WithEndsExchanged(const Label* label, int feature, const std::string& top, const std::string& bottom);
// What the label means on a solid that was mirrored: the order around its corners is the other one there.
const Label* Mirrored(const Label* label);
// The same label where others stand for these nodes.
const Label* Exchanged(const Label* label, const std::map<const Label*, const Label*>& others);

// Copies in another part call a node of this feature and short name so: F(57,0,F(12,r1)) becomes
// F(200,57.0,F(200,12.r1)).
std::string NameAbroad(int tag, std::string_view name);
bool IsPlainInName(char c);  // in a short name; other characters are written %XX
std::string Escape(std::string_view text, const std::function<bool(char)>& plain);
bool Unescape(std::string_view text, std::string& out);  // false for a % without two digits behind it
}  // namespace qor::naming
