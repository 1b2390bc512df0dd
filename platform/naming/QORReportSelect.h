#pragma once
// Selectors: what a selection stands for, found again in any later result.
#include "naming/QORBrpScope.h"
#include "naming/QORReportLabels.h"
class QORBrpGraph;
class QORNamingReference;
QOR_DECLARE(QORCell)
QOR_DECLARE(QORIContainer)
QOR_DECLARE(QORINamingContext)
QOR_DECLARE(QORISpecObject)
class QORReportSelect;
using QORListPtrQORReportSelect = QORListPtr<QORReportSelect*>;

// A value over a label: copies are made through the text of the label. Lists, texts and references are new at each
// call and belong to the caller. What a scope does not hold any more throws QORReportConnexityError.
class QORReportSelect {
 public:
  // The very piece that the cell is, or the whole face, edge or vertex that it is a piece of.
  enum Code { FacePiece = 1, EdgePiece, VertexPiece, WholeFace = 7, WholeEdge, WholeVertex };

  // Where faces were merged from several, beside an edge, too, the names of some of these may be wanted.
  static QORReportSelect* GetSelect(QORBrpScope* scope, const QORCell_var& cell, int code,
                                    const QORListPtrQORBrpObject& as = {});
  static QORReportSelect* GetSelect(const QORString* label);  // null when it cannot be read
  static QORReportSelect* GetSelect(const QORISpecObject_var& labelFeature);
  // Null when a feature that it names is gone.
  static QORReportSelect* GetSelect(const QORNamingReference* reference, const QORINamingContext_var& context);
  virtual ~QORReportSelect() = default;

  virtual const char* IsA() const = 0;  // one of the kinds' GetSelectType, compared as a pointer

  // The nodes side by side, and how they are grouped: (n) for n faces; (n, n) for n edges, first all first sides, then
  // all second ones; a number for each face around a vertex. Null when the scope holds no cells at all.
  QORListPtrQORBrpObject* GetRsurNodes(const QORBrpScope* scope, QORRawCollint*& cards);
  QORListValQORBaseUnknown_var* GetRsurBrep(const QORBrpScope* scope, QORRawCollint*& cards);  // the nodes' cells
  QORListValQORBaseUnknown_var* GetBrep(const QORBrpScope* scope, const QORBrpGraph* graph);   // the cells named

  // One for each cell that GetBrep found last: 1 for an edge that runs with the border of the first face, -1 against
  // it, 0 for other cells.
  QORRawCollint* GetOrientations(const QORBrpScope* = nullptr) const { return new QORRawCollint(orientations); }

  // What else is to be known of the last result to find the selection in the next one; null when the label is enough.
  QORString GetMemory(const QORBrpScope* scope) const;
  void Remember(const QORString& memory);

  void RememberPlace(const QORBaseUnknown_var& body) { lastPlace = body; }  // of the cells that were found then

  // Whether what was found hangs together.
  enum Connexity { Separate = 0, Connected = 1, NothingAsked = 2 };

  int GetConnexity() const { return connexity; }

  QORString* GetExtendedLabel() const;
  QORNamingReference* GetNamingReference(const QORINamingContext_var& context) const;
  QORISpecObject_var CreateSpecObject(const QORIContainer_var& container) const;  // a feature that stores the label
  QORListPtrQORString* GetSupportLabel() const;  // labels of the faces, in the order of the label
  long GetIDScope() const;                       // number of the feature that made the first of them
  QORRawCollint* GetNecessarySpec() const;       // numbers of all features in the label, each once
  int IsImpactedBy(long feature) const;
  int IsEqual(const QORReportSelect* other) const;  // same kind and label, whatever the order of faces

 protected:
  explicit QORReportSelect(const qor::naming::Label* label) : label(label) {}

  const qor::naming::Label* label;  // null when it was made from a text that is none

 private:
  const qor::naming::Label& Readable() const;

  std::vector<const qor::naming::Label*> last;  // names of what was found
  QORBaseUnknown_var lastPlace;
  QORRawCollint orientations;
  int connexity = NothingAsked;
};

// A face; of a wire body an edge.
class QORReportRsur : public QORReportSelect {
 public:
  explicit QORReportRsur(const QORString* label);

  explicit QORReportRsur(const qor::naming::Label* label) : QORReportSelect(label) {}

  static const char* GetSelectType();

  const char* IsA() const override { return GetSelectType(); }

  QORString* GetName() const;
  QORListPtrQORString* GetFathers() const;

 private:
  const qor::naming::Label* Face() const;
};

// An edge between two faces; of a wire body a vertex between two edges.
class QORReportIRedge : public QORReportSelect {
 public:
  explicit QORReportIRedge(const QORString* label);

  explicit QORReportIRedge(const qor::naming::Label* label) : QORReportSelect(label) {}

  static const char* GetSelectType();

  const char* IsA() const override { return GetSelectType(); }
};

// A border edge or border vertex.
class QORReportBRedge : public QORReportSelect {
 public:
  explicit QORReportBRedge(const QORString* label);

  explicit QORReportBRedge(const qor::naming::Label* label) : QORReportSelect(label) {}

  static const char* GetSelectType();

  const char* IsA() const override { return GetSelectType(); }
};

// A vertex where faces meet.
class QORReportVertex : public QORReportSelect {
 public:
  explicit QORReportVertex(const QORString* label);

  explicit QORReportVertex(const qor::naming::Label* label) : QORReportSelect(label) {}

  static const char* GetSelectType();

  const char* IsA() const override { return GetSelectType(); }
};
