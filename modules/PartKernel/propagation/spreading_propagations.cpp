// Selections that spread over their body as long as there is no bend. What counts as one is up to the body.
#include "PartKernel/propagation/QORMfPropagation.h"
#include "PartKernel/selection/reference_words.h"
#include "geometry/QORBody.h"
#include "geometry/QORCell.h"
#include "geometry/QORFace.h"

// Without a body the selection stays as it is.
class SpreadingPropagation : public QORMfPropagation {
 public:
  void Resolve(QORBrpScope* scope, Cells& cells, QORMfResolution resolution) override {
    Cells initial;
    if (!ResolveInitialCells(scope, initial, resolution)) return;
    if (QORBody_var body = GetBody(scope))
      Spread(body, initial, cells);
    else
      cells = initial;
  }

 protected:
  virtual void Spread(const QORBody_var& body, const Cells& initial, Cells& cells) = 0;

  // The answer holds the initial cells, too.
  static void SpreadCells(const QORBody_var& body, const Cells& initial, Cells& cells) {
    QORListValQORCell_var given;
    for (const QORBaseUnknown_var& cell : initial) given.Append(cell);
    for (const QORCell_var& cell : body->propagateCells(given, 1, 0)) cells.Append(cell);
  }
};

class QORMfAdjacentPropagation : public SpreadingPropagation {
  QOR_CLASS(QORMfAdjacentPropagation, QORMfPropagation)

  QORUnicodeString GetJournalingName() override { return strMfAdjacentPropagation; }

 protected:
  void Spread(const QORBody_var& body, const Cells& initial, Cells& cells) override {
    SpreadCells(body, initial, cells);
  }
};
QOR_REGISTER(QORMfAdjacentPropagation, DataExtension, "RidadudovaZavuzaz", "FeatureAdjacentPropagation")
QOR_ANSWERS(QORMfAdjacentPropagation, QORIMfPropagation)

class QORMfTangencyPropagation : public SpreadingPropagation {
  QOR_CLASS(QORMfTangencyPropagation, QORMfPropagation)

  QORUnicodeString GetJournalingName() override { return strMfTangencyPropagation; }

 protected:
  // The first cell stands for all: those of one selection are of one dimension. Vertices have nothing to follow.
  void Spread(const QORBody_var& body, const Cells& initial, Cells& cells) override {
    enum { Edge = 1, Face = 2 };

    int dimension = QORCell_var(initial[1])->GetDimension();
    if (dimension == Edge) return SpreadCells(body, initial, cells);
    QORListValQORFace_var given, reached;
    for (const QORFace_var face : initial)
      if (face) given.Append(face);
    if (dimension == Face) reached = body->propagateFaces(given);
    cells = initial;
    for (const QORFace_var& face : reached) cells.Append(face);
  }
};
QOR_REGISTER(QORMfTangencyPropagation, DataExtension, "RidadudovaZavuzaz", "FeatureTangencyPropagation")
QOR_ANSWERS(QORMfTangencyPropagation, QORIMfPropagation)
