#pragma once
// Turns operands, journal and result of an operation into a scope. Every feature goes through here, none has code of
// its own.
#include <map>
#include <memory>

#include "naming/QORBrpGraph.h"
#include "naming/index.h"
#include "naming/inputs.h"
#include "naming/journal.h"

namespace qor::naming {
// How faces are named that an operation made from others.
enum class Naming {
  AsMade,    // by the feature, the number in the journal and the names of what they were made from
  AsCopies,  // by the feature and the name of the source
  AsBefore,  // by the very name of the source
  Abroad     // as copies in another graph, where the numbers of the source's features mean nothing
};

class Recorder {
 public:
  Recorder(QORBrpGraph& graph, QORReportAppliElt& result, const Inputs& inputs, const Journal& journal, Naming naming);

  // Makes the new scope the active one of its feature. When anything throws, the graph is as before.
  void Record();

  static int PositionOf(const Object& cell);  // among those of its dimension in the body now being recorded, else 0

 private:
  using Nodes = std::vector<QORBrpObject*>;

  // One of the things that a cell comes from: a node of an operand, or something made in this operation.
  struct Strand {
    QORBrpObject* node = nullptr;
    const QORUnicodeString* key = nullptr;  // the role of that node's cell
    const QORBaseUnknown* made = nullptr;   // what was made,
    std::optional<QORString> name{};        // its short name
    Nodes fathers{};                        // and what it was made from
  };

  using Strands = std::vector<Strand>;

  void NameCells();
  Strands Trace(const Object& object, std::vector<Object>& way) const;
  Strands Reach(const Object& object, std::vector<Object>& way) const;
  Strands MakeStrand(const Object& object, const std::vector<const JournalItem*>& items,
                     std::vector<Object>& way) const;
  Strands SourcesOf(const Object& object) const;
  std::optional<QORString> NameOfRole(const QORUnicodeString& key) const;

  Nodes NodesOf(const Strand& strand);
  Nodes MakeNodes(const Strand& strand);
  QORBrpObject* MakeNode(Nodes fathers, const std::optional<QORString>& name);
  Nodes NodesOf(const Strands& strands);
  QORBrpObject* NewNode(QORBrpObject::Kind kind, Nodes parents, const std::optional<QORString>& name = {});
  QORBrpObject* Carry(QORBrpObject* source);  // into another graph
  QORBrpObject* Renew(QORBrpObject* source);  // under the name that it has
  QORString ExternalName(const Object& cell) const;

  // Edges beside merged faces.
  void NameJoints();
  void Meet(const QORCell_var& edge, const QORCell_var& first, const QORCell_var& second, bool isImage,
            Inputs::Pairs& pairs);
  Nodes ImagesOf(const QORBrpObject* node) const;

  QORBrpGraph& graph;
  QORReportAppliElt& result;
  const Inputs& inputs;
  const Journal& journal;
  Naming naming;
  QORBrpScope* scope = nullptr;
  std::unique_ptr<ScopeIndex> index;
  std::map<const QORBaseUnknown*, Nodes> made;           // by what the operation made
  std::map<const QORBrpObject*, Nodes> images;           // by the names that their own were made from
  std::map<const QORBrpObject*, QORBrpObject*> renewed;  // and carried
};
}  // namespace qor::naming
