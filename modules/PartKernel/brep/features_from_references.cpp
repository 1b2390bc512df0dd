// Features from the naming references that logs and scripts keep of them.
#include <memory>

#include "PartKernel/brep/brep_kinds.h"
#include "PartKernel/errors/mf_assert.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/interfaces/QORIMfPointOnEdge.h"
#include "PartKernel/interfaces/QORIMfPropagation.h"
#include "PartKernel/interfaces/QORIMfSuperBRep.h"
#include "PartKernel/interfaces/QORIMfSuperBRepFeature.h"
#include "PartKernel/selection/QORMfBRepResolve.h"
#include "PartKernel/selection/reference_words.h"
#include "features/QORIContainer.h"
#include "features/QORIDescendants.h"
#include "features/QORINamingContext.h"
#include "geometry/QORCell.h"
#include "naming/QORReportLabels.h"

using Utils = QORMfBRepUtils;
using Resolve = QORMfBRepResolve;
using Selector = std::unique_ptr<QORReportSelect>;

struct QORMfBRepFactory::Decoded {
  const Kind* kind = nullptr;  // of the feature, or of the one for the face that it comes with
  QORUnicodeString label, extension;
  BRepModes modes;
  QORBaseUnknown_var support;
};

namespace {
// What a reference says in its own words.
struct Words {
  enum { Unreadable, Complete, Older };

  explicit Words(QORNamingReference* reference) {
    int isSubElement;
    form = Resolve::DecodeMfNamingReference(reference, element, kind, isSubElement, extension, modes.bodyMode,
                                            modes.withoutBuildError, superBRepKind, modes.supportMode);
    if (form == Unreadable) MfRefuse("decodage chaine journaling impossible");
  }

  int form;
  QORNamingReference* element = nullptr;  // names the cells; missing when the reference is made of others
  QORUnicodeString kind, extension;
  BRepModes modes;
  unsigned long superBRepKind;
};

QORINamingContext_var ContextOf(const QORBaseUnknown_var& container) {
  QORINamingContext_var context = container;
  MfAssert(context, "!!namingContext");
  return context;
}

// A functional feature stands on the one that made the cells, and on no other. The name of a border does not tell it.
QORBaseUnknown_var FunctionalSupport(const QORISpecObject_var& initial, const QORISpecObject_var& given) {
  if (!initial) return given;
  return !given || given == initial || Utils::GetResultFeature(given) == initial ? initial : nullptr;
}

// Where the cells begin as they are found in the result of the given feature, if that is where they begin. Who picks
// them finds it in the same way: the label alone does not tell it of cells that lie flush with another wall.
QORBaseUnknown_var SupportInResult(const QORISpecObject_var& given, QORReportSelect* selector) {
  QORBrpScope* scope = given ? Utils::GetFeatureScope(Utils::GetResultFeature(given), nullptr) : nullptr;
  Resolve::Objects cells;
  if (scope) Flush(qor::Guard([&] { Resolve::ResolveBRep(selector, scope, cells); }));
  for (const QORIBRepAccess_var cell : cells)
    if (QORISpecObject_var initial = cell->GetInitialFeature())
      if (QORBaseUnknown_var support = FunctionalSupport(initial, given)) return support;
  return nullptr;
}

// What limits a piece where it was selected may not be there yet where its maker left it.
QORUnicodeString NameWhereMade(QORReportSelect* piece, const QORISpecObject_var& maker) {
  const std::unique_ptr<QORString> own(piece->GetExtendedLabel()), whole(BuildWholeLabel(*own));
  QORBrpScope* scope = *own == *whole ? nullptr : Utils::GetFeatureScope(maker, nullptr);
  Resolve::Objects cells;
  if (scope) Flush(qor::Guard([&] { Resolve::Resolve(piece, scope, cells); }));
  if (!cells.Size()) return whole->Characters();
  return Resolve::GetExtendedLabel(Selector(Resolve::GetSelector(scope, cells[1], BRepType::Relimited)).get());
}
}  // namespace

QORMfBRepFactory::Decoded QORMfBRepFactory::Decode(Reference reference, Support anySupport) {
  // Relimited faces and edges lose what limits them when nobody says where they were.
  static const struct {
    const QORUnicodeString& word;
    const Kind &withSupport, &withoutSupport;
  } kinds[] = {{strMfFsur, fsur, fsur},
               {strMfRsur, rsur, fsur},
               {strMfFedge, fedge, fedge},
               {strMfRedge, redge, fedge},
               {strMfBorderRedge, borderRedge, borderRedge},
               {strMfWireRedge, wireRedge, wireRedge},
               {strMfFvertex, fvertex, fvertex},
               {strMfBorderFvertex, borderFvertex, borderFvertex},
               {strMfWireFvertex, wireFvertex, wireFvertex}};

  QORINamingContext_var context = ContextOf(GetImpl());
  Words words(reference);
  Decoded decoded;
  decoded.extension = words.extension;
  decoded.modes = words.modes;
  Selector selector(words.element ? Resolve::GetSelector(words.element, context) : nullptr);
  if (!selector) return decoded;

  QORISpecObject_var givenFeature = anySupport;
  QORBaseUnknown_var given = QORISpecAttribute_var(anySupport) ? anySupport : QORBaseUnknown_var(givenFeature);
  if (words.form == Words::Older) {
    decoded.support = Resolve::GetInitialFeature(selector.get(), context);
    MfAssert(decoded.support, "!!validSupport");
    QORIGeometricalElement_var element = decoded.support;
    Resolve::GetBRepStrTypeJWR2(selector.get(), element ? element->GetScope() : nullptr, words.kind);
  }
  auto* row = std::ranges::find_if(kinds, [&](auto& row) { return row.word == words.kind; });
  if (row == std::end(kinds)) MfRefuse("Invalid BRep Journaling String");
  decoded.kind = given ? &row->withSupport : &row->withoutSupport;

  bool isFunctional = decoded.kind->findSupport == Utils::GetFunctionalSupport;
  if (!decoded.support && isFunctional) {
    QORISpecObject_var initial = Resolve::GetInitialFeature(selector.get(), context);
    decoded.support = given && !givenFeature ? nullptr : FunctionalSupport(initial, givenFeature);
    if (!decoded.support) decoded.support = SupportInResult(givenFeature, selector.get());
  } else if (!decoded.support) {
    if (!given) MfRefuse("Invalid support for Relimited BRep Feature");
    decoded.support = givenFeature ? QORBaseUnknown_var(Utils::GetResultFeature(givenFeature)) : given;
  }
  if (!decoded.support) MfRefuse("Support not found");
  decoded.label =
      isFunctional ? NameWhereMade(selector.get(), decoded.support) : Resolve::GetExtendedLabel(selector.get());
  return decoded;
}

QORIMfBRep_var QORMfBRepFactory::CreateBRepFromNamingReference(Reference reference, Support given) {
  MfAssert(reference, "MfNamingReference");
  Decoded decoded = Decode(reference, given);
  auto& [kind, label, extension, modes, support] = decoded;
  if (extension == MfLabelIntersectionBRepExtension) return CreateIntersection(reference, given);
  if (extension == MfLabelSuperBRepExtension) return CreateSeveral(reference, given);
  if (!kind) return nullptr;
  if (extension == MfLabelBRepExtension) return CreateFromLabel(*kind, label, modes, support);

  const struct {
    const QORUnicodeString& extension;
    const char* type;
  } subElements[] = {{MfLabelAxisExtension, "FeatureAXIS"},
                     {MfLabelExtremityExtension, "FeatureEXTREMITY"},
                     {MfLabelPlanarSubElementExtension, "FeaturePLANARSUBELEMENT"}};

  for (auto& known : subElements)
    if (extension == known.extension) return CreateSubElementFromLabel(known.type, *kind, label, modes, support);
  return nullptr;  // a point on an edge
}

QORIMfBRep_var QORMfBRepFactory::CreateIntersection(Reference reference, Support given) {
  QORINamingContext_var context = ContextOf(GetImpl());
  QORNamingReference* initial;
  QORISpecObject_var shape1, shape2;
  if (!Resolve::DecodeInterBRepNamingReference(reference, context, initial, shape1, shape2)) return nullptr;
  QORBaseUnknown_var support = given;
  if (!QORISpecAttribute_var(given) && !QORISpecObject_var(given)) {
    Words words(initial);
    Selector selector(words.element ? Resolve::GetSelector(words.element, context) : nullptr);
    MfAssert(selector.get(), "Selector");
    support = Resolve::GetInitialFeature(selector.get(), context);
  }
  QORIMfBRep_var edge = CreateBRepFromNamingReference(initial, support);
  MfAssert(edge, "!!redge");
  edge->SetIntersectionShapes(shape1, shape2);
  return edge;
}

QORIMfBRep_var QORMfBRepFactory::CreateSeveral(Reference reference, Support given) {
  QORNamingReference *initial, *propagation, *inits, *secours;
  if (!Resolve::DecodeSuperBRepNamingReference(reference, initial, propagation, inits, secours))
    MfRefuse("decodage impossibe de la superRedge");
  QORIMfBRep_var brep = CreateBRepFromNamingReference(initial, given);
  MfAssert(brep, "!!brep");
  QORUnicodeString kindOfPropagation;
  if (!Resolve::DecodePropagationNamingReference(propagation, kindOfPropagation)) MfRefuse("propagation non decodee");
  brep->CreateSuperBRep(CreatePropagation(kindOfPropagation), KindOfSeveral(Words(initial).superBRepKind));
  if (!inits) return brep;
  QORIMfSuperBRep_var view = brep;
  MfAssert(view, "!!superbrep");
  view->GetSuperBRep()->SetInits(inits);
  view->GetSuperBRep()->SetSecours(secours);
  SeekAnew(brep);
  return brep;
}

// The point owns its edge.
QORIMfPointOnEdge_var QORMfBRepFactory::CreatePointOnEdgeFromNamingReference(Reference reference, Support given) {
  Decoded decoded = Decode(reference, given);
  double ratio = Resolve::GetRatioFromNamingReference(reference);
  QORISpecObject_var edge = CreateFromLabel(redge, decoded.label, decoded.modes, decoded.support);
  if (!edge) MfRefuse("Edge for PointOnEdge creation failed");
  QORIMfPointOnEdge_var point = CreatePointOnEdge(edge, ratio, nullptr);
  if (!point) MfRefuse("PointOnEdge creation failed");
  QORIDescendants_var descendants = point;
  if (!descendants) MfRefuse("PointOnEdge feature cannot catch edge");
  descendants->AppendChild(edge);
  return point;
}
