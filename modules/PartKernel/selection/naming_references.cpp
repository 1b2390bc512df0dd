// Naming references: what a B-Rep feature or a selection adds to the reference that the naming layer gives for its
// element, in words. Documents hold these trees as texts.
#include <algorithm>
#include <cstdio>
#include <memory>
#include <span>

#include "PartKernel/errors/mf_assert.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/selection/QORMfBRepResolve.h"
#include "PartKernel/selection/reference_words.h"
#include "features/QORIContainer.h"
#include "features/QORINamingContext.h"
#include "features/QORISpecObject.h"
#include "naming/QORIJournalingSpec.h"
#include "system/processes.h"

using Reference = QORNamingReference;

// --- Words ---

namespace {
using Words = std::span<const QORUnicodeString* const>;  // in the order of the codes that they stand for

const QORUnicodeString* const buildTypes[] = {&strMfBRepWithTemporaryBody, &strMfBRepWithPermanentBody,
                                              &strMfBRepWithoutBody};
const QORUnicodeString* const buildErrors[] = {&strMfBRepWithBuildError, &strMfBRepWithoutBuildError};
const QORUnicodeString* const supports[] = {&strWithInitialFeatureSupport, &strWithLastFeatureSupport,
                                            &strWithSelectingFeatureSupport, &strWithDefaultFeatureSupport,
                                            &strWithoutFeatureSupport};
const QORUnicodeString* const brepKinds[] = {&strMfFsur,      &strMfRsur,        &strMfFedge,
                                             &strMfRedge,     &strMfFvertex,     &strMfBorderRedge,
                                             &strMfWireRedge, &strMfWireFvertex, &strMfBorderFvertex};
const QORUnicodeString* const selectionKinds[] = {  // by element type
    &strSelRSur,          &strSelREdge,     &strSelFVertex,    &strSelBorderREdge,
    &strSelBorderFVertex, &strSelWireREdge, &strSelWireFVertex};

struct SuperBRepWord {
  const QORUnicodeString* word;
  unsigned long bits;
};

const SuperBRepWord bodies[] = {{&strMfSuperBRepWithMonoBody, MfSBWithMonoBody},
                                {&strMfSuperBRepWithMultiBody, MfSBWithMultiBody}};

struct SubElement {
  const QORUnicodeString *extension, *keyword;
};

const SubElement subElements[] = {{&MfLabelAxisExtension, &strMfAxis},
                                  {&MfLabelExtremityExtension, &strMfExtremity},
                                  {&MfLabelPlanarSubElementExtension, &strMfPlanarSubElement}};
const SubElement composed[] = {{&MfLabelIntersectionBRepExtension, &strMfIntersectionBRep},
                               {&MfLabelSuperBRepExtension, &strMfSuperBRep}};

// --- Trees ---

// The arguments go into the new reference, null ones are left out.
Reference* NewEtiquette(const QORUnicodeString& keyword, std::initializer_list<Reference*> arguments) {
  QORListPtrQORNamingReference given;
  for (Reference* argument : arguments)
    if (argument) given.Append(argument);
  return new QORNamingEtiquette(QORNamingPrintable(keyword), given);
}

Reference* NewAtom(const QORUnicodeString& text) { return new QORNamingAtom(text); }

// An argument that is given away: when the new reference is refused, it goes as well.
class Given {
 public:
  explicit Given(Reference* argument) : argument(qor::Take(argument)) {}

  Reference* HandOver() {
    argument->AddRef();
    return argument;
  }

 private:
  qor::Var<Reference> argument;
};

const QORUnicodeString& WordOf(int code, Words words, const char* refusal) {
  if (code < 0 || code >= int(words.size())) MfRefuse(refusal);
  return *words[std::size_t(code)];
}

QORUnicodeString TextOf(const Reference* reference) {
  return reference ? reference->PrintableName().GetPrintable() : QORUnicodeString();
}

bool IsOneOf(Words words, const QORUnicodeString& text) {
  return std::any_of(words.begin(), words.end(), [&](auto* word) { return *word == text; });
}

int ReadWord(Words words, const Reference* atom, int& code) {
  auto found = std::find_if(words.begin(), words.end(), [text = TextOf(atom)](auto* word) { return *word == text; });
  if (found == words.end()) return 0;
  code = int(found - words.begin());
  return 1;
}

// A keyword with arguments. Other references are refused.
struct Etiquette {
  explicit Etiquette(Reference* reference) : reference(reference) {
    if (!reference || !reference->IsAKindOf(QORNamingEtiquette::ClassName()))
      MfRefuse("Journaling String not a QORINamingReference");
    keyword = TextOf(static_cast<QORNamingEtiquette*>(reference)->GetType());
  }

  const QORListPtrQORNamingReference& Arguments() const {
    return static_cast<QORNamingEtiquette*>(reference)->GetArgument();
  }

  Reference* At(int position) const { return position <= Arguments().Size() ? Arguments()[position] : nullptr; }

  int Size() const { return Arguments().Size(); }

  void Expect(const QORUnicodeString& expected, const char* refusal) const {
    if (!(keyword == expected)) MfRefuse(refusal);
  }

  Reference* reference;
  QORUnicodeString keyword;
};

// Takes an axis, a centre, a plane off its support.
Etiquette SupportOf(const Etiquette& etiquette, int& isSubElement, QORUnicodeString& extension) {
  for (const SubElement& known : subElements)
    if (etiquette.keyword == *known.keyword) {
      Etiquette support(etiquette.At(1));
      isSubElement = 1;
      extension = *known.extension;
      return support;
    }
  return etiquette;
}
}  // namespace

// --- Writing ---

Reference* QORMfBRepResolve::GetNamingReference(QORReportSelect* selector, const QORINamingContext_var& context) {
  MfAssert(selector, "Selector");
  MfAssert(context, "!!namingContext");
  return selector->GetNamingReference(context);
}

Reference* QORMfBRepResolve::GetNamingReference(const QORUnicodeString& label, const QORINamingContext_var& context) {
  return GetNamingReference(std::unique_ptr<QORReportSelect>(GetSelector(label)).get(), context);
}

Reference* QORMfBRepResolve::GetBRepNamingReference(Reference* element, const QORINamingContext_var& context,
                                                    const QORUnicodeString& kind, QORMfBRepBuildType buildType,
                                                    QORMfBRepBuildError buildError, unsigned long superBRepType,
                                                    QORMfBRepSupportType support) {
  MfAssert(element, "GNNamingReference");
  Given given(element);
  MfAssert(context, "!!namingContext");
  // A feature without body is read but never written.
  auto& typeWord = WordOf(buildType, Words(buildTypes).first(2), "invalid argument BuildType");
  auto& errorWord = WordOf(buildError, buildErrors, "invalid argument BuildError");
  auto& supportWord = WordOf(support, supports, "invalid argument SuportFeatureType");
  auto body = std::find_if(std::begin(bodies), std::end(bodies),
                           [&](auto& known) { return (superBRepType & known.bits) == known.bits; });
  return NewEtiquette(kind, {given.HandOver(), NewAtom(typeWord), NewAtom(errorWord), NewAtom(supportWord),
                             body == std::end(bodies) ? nullptr : NewAtom(*body->word)});
}

Reference* QORMfBRepResolve::GetBRepSubElemNamingReference(Reference* support, const QORUnicodeString& extension,
                                                           const QORUnicodeString& text) {
  if (extension == MfLabelPointOnEdgeExtension) return NewEtiquette(strMfPointOnEdge + text, {support});
  return GetBRepAccessSubElemNamingReference(support, extension);
}

Reference* QORMfBRepResolve::GetBRepAccessNamingReference(Reference* element, QORMfBRepAccessElementType type,
                                                          const QORIGeometricalElement_var& scopeAccess) {
  MfAssert(element, "GNNamingReference");
  Given given(element);
  MfAssert(scopeAccess, "!!ScopeAccess");
  auto& kind = WordOf(type, selectionKinds, "invalid argument ElementType");
  return NewEtiquette(kind, {given.HandOver(), GetSpecNamingReference(scopeAccess)});
}

Reference* QORMfBRepResolve::GetBRepAccessSubElemNamingReference(Reference* support,
                                                                 const QORUnicodeString& extension) {
  for (const SubElement& known : subElements)
    if (extension == *known.extension) return NewEtiquette(*known.keyword, {support});
  return support;
}

// The name for scripts; empty when the feature has none.
static QORUnicodeString JournalingNameOf(const QORIJournalingSpec_var& feature) {
  QORUnicodeString name;
  return feature && feature->GetJournalingName(name) == S_OK ? name : QORUnicodeString();
}

Reference* QORMfBRepResolve::GetSpecNamingReference(const QORISpecObject_var& feature) {
  MfAssert(feature, "!!shape");
  QORUnicodeString name = JournalingNameOf(feature);
  return NewAtom(name.IsEmpty() ? feature->GetName() : name);
}

Reference* QORMfBRepResolve::GetIntersectionNamingReference(Reference* initial, Reference* shape1, Reference* shape2,
                                                            const QORINamingContext_var&) {
  MfAssert(initial, "initialBrepNamingReference");
  MfAssert(shape1, "shape1NamingReference");
  MfAssert(shape2, "shape2NamingReference");
  return NewEtiquette(strMfIntersectionBRep, {initial, shape1, shape2});
}

Reference* QORMfBRepResolve::GetIntersectionNamingReference(Reference* initial, const QORISpecObject_var& shape1,
                                                            const QORISpecObject_var& shape2,
                                                            const QORINamingContext_var&) {
  MfAssert(initial, "!!initialBrepNamingReference");
  MfAssert(shape1, "!!Shape1");
  MfAssert(shape2, "!!Shape2");
  return NewEtiquette(strMfIntersectionBRep, {initial, GetSpecNamingReference(shape1), GetSpecNamingReference(shape2)});
}

Reference* QORMfBRepResolve::GetPropagationNamingReference(const QORUnicodeString& kind) {
  return NewEtiquette(strMfPropagation, {NewAtom(kind)});
}

Reference* QORMfBRepResolve::GetSuperBRepFeatureNamingReference(Reference* initial, Reference* propagation,
                                                                Reference* inits, Reference* secours) {
  return NewEtiquette(strMfSuperBRep, {initial, propagation, inits, secours});
}

Reference* QORMfBRepResolve::GetSuperBRepInitsNamingReference(QORListPtrQORNamingReference& inits) {
  return new QORNamingEtiquette(QORNamingPrintable(strMfSuperBRepInits), inits);
}

Reference* QORMfBRepResolve::GetSuperBRepSecoursNamingReference(QORListPtrQORNamingReference& secours) {
  return new QORNamingEtiquette(QORNamingPrintable(strMfSuperBRepSecours), secours);
}

Reference* QORMfBRepResolve::GetSuperBRepSecoursNamingReference(unsigned long superBRepType) {
  bool isAutomatic = superBRepType == MfSBWithAutomaticSecoursInits;
  return NewEtiquette(strMfSuperBRepSecours,
                      {isAutomatic ? NewAtom(strMfSuperBRepWithAutomaticSecours) : GetNoneNamingReference()});
}

Reference* QORMfBRepResolve::GetNoneNamingReference() { return NewAtom(strMfSuperBRepNone); }

// --- Reading ---

namespace {
constexpr const char* OldKind = "old-JWR2";  // the release before stored the bare reference of the element

enum Result { Unknown, Complete, Reduced };
}  // namespace

int QORMfBRepResolve::DecodeMfNamingReference(Reference* reference, Reference*& element, QORUnicodeString& kind,
                                              int& isSubElement, QORUnicodeString& extension,
                                              QORMfBRepBuildType& buildType, QORMfBRepBuildError& buildError,
                                              unsigned long& superBRepType, QORMfBRepSupportType& support) {
  MfAssert(reference, "MfNamingReference");
  element = nullptr;
  kind = OldKind;
  isSubElement = 0;
  buildType = BodyMode::Temporary;
  buildError = BuildError::Stored;
  superBRepType = MfSimpleBRep;
  support = SupportMode::ByKind;

  Etiquette whole(reference);
  for (const SubElement& known : composed)
    if (whole.keyword == *known.keyword) {
      isSubElement = 1;
      extension = *known.extension;
      kind = whole.keyword;
      return Complete;
    }
  int isWrapped = 0;
  QORUnicodeString wrapping = MfLabelBRepExtension;
  Etiquette brep = SupportOf(whole, isWrapped, wrapping);
  if (IsOneOf(selectionKinds, brep.keyword)) return Unknown;  // a selection, which has no such words
  if (whole.keyword.SearchSubString(strMfPointOnEdge) >= 0) {
    brep = Etiquette(whole.At(1));
    isWrapped = 1;
    wrapping = MfLabelPointOnEdgeExtension;
  }
  isSubElement = isWrapped;
  extension = wrapping;

  if (!IsOneOf(brepKinds, brep.keyword)) {
    element = brep.reference;
    return Reduced;
  }
  int size = brep.Size();
  if (size != 1 && (size < 3 || size > 5)) return Unknown;
  element = brep.At(1);
  kind = brep.keyword;
  if (size == 1) return Reduced;
  DecodeBuildTypeNamingReference(brep.At(2), buildType);
  DecodeBuildErrorNamingReference(brep.At(3), buildError);
  if (size == 4 && !DecodeBRepSupportTypeNamingReference(brep.At(4), support))
    DecodeSuperBRepTypeNamingReference(brep.At(4), superBRepType);
  if (size == 5) DecodeSuperBRepTypeNamingReference(brep.At(5), superBRepType);
  return Complete;
}

int QORMfBRepResolve::DecodeMfNamingReference(Reference* reference, Reference*& element, QORUnicodeString& kind,
                                              int& isSubElement, QORUnicodeString& extension, Reference*& scopeAccess) {
  MfAssert(reference, "MfNamingReference");
  element = nullptr;
  scopeAccess = nullptr;
  kind = OldKind;
  isSubElement = 0;
  extension = MfLabelBRepExtension;
  Etiquette selection = SupportOf(Etiquette(reference), isSubElement, extension);
  if (!IsOneOf(selectionKinds, selection.keyword)) {
    element = selection.reference;
    return Reduced;
  }
  int size = selection.Size();
  if (size != 1 && size != 2) return Unknown;
  element = selection.At(1);
  scopeAccess = selection.At(2);
  kind = selection.keyword;
  return scopeAccess ? Complete : Reduced;
}

int QORMfBRepResolve::DecodeBuildTypeNamingReference(Reference* word, QORMfBRepBuildType& buildType) {
  return ReadWord(buildTypes, word, buildType);
}

int QORMfBRepResolve::DecodeBuildErrorNamingReference(Reference* word, QORMfBRepBuildError& buildError) {
  return ReadWord(buildErrors, word, buildError);
}

int QORMfBRepResolve::DecodeBRepSupportTypeNamingReference(Reference* word, QORMfBRepSupportType& support) {
  return ReadWord(supports, word, support);
}

int QORMfBRepResolve::DecodeSuperBRepTypeNamingReference(Reference* word, unsigned long& superBRepType) {
  QORUnicodeString text = TextOf(word);
  for (const SuperBRepWord& known : bodies)
    if (text == *known.word) {
      superBRepType |= known.bits;
      return 1;
    }
  return 0;
}

int QORMfBRepResolve::DecodeInterBRepNamingReference(Reference* reference, const QORINamingContext_var& context,
                                                     Reference*& initial, QORISpecObject_var& shape1,
                                                     QORISpecObject_var& shape2) {
  MfAssert(reference, "MfNamingReference");
  MfAssert(context, "!!namingContext");
  Etiquette intersection(reference);
  intersection.Expect(strMfIntersectionBRep, "not a Intersection brep");
  initial = intersection.At(1);
  shape1 = FindFeature(intersection.At(2), context);
  shape2 = FindFeature(intersection.At(3), context);
  return initial && shape1 && shape2;
}

int QORMfBRepResolve::DecodePropagationNamingReference(Reference* reference, QORUnicodeString& kind) {
  Etiquette propagation(reference);
  if (propagation.Size() != 1) MfRefuse("invalid nb of argument for SuperBRep Propagation Journaling Structure");
  kind = TextOf(propagation.At(1));
  return 1;
}

int QORMfBRepResolve::DecodeSuperBRepNamingReference(Reference* reference, Reference*& initial, Reference*& propagation,
                                                     Reference*& inits, Reference*& secours) {
  Etiquette whole(reference);
  whole.Expect(strMfSuperBRep, "not a Super brep");
  if (whole.Size() != 4) MfRefuse("invalid nb of argument for SuperBRep Jorunaling Structure");
  initial = whole.At(1);
  propagation = whole.At(2);
  inits = whole.At(3);
  secours = whole.At(4);
  return 1;
}

// A word may stand in place of the references.
static QORUnicodeString OnlyWord(const Etiquette& list) {
  return list.Size() == 1 ? TextOf(list.At(1)) : QORUnicodeString();
}

static void AppendLabelFeatures(const Etiquette& list, const QORINamingContext_var& context,
                                QORMfBRepResolve::Features& labelFeatures) {
  for (Reference* element : list.Arguments()) labelFeatures.Append(QORMfBRepResolve::GetSpecLabel(element, context));
}

int QORMfBRepResolve::DecodeSuperBRepInitsNamingReference(Reference* reference, const QORINamingContext_var& context,
                                                          Features& labelFeatures) {
  Etiquette inits(reference);
  inits.Expect(strMfSuperBRepInits, "not a Init of superBRep Feature");
  if (!inits.Size()) MfRefuse("invalid nb of argument for SuperBReps Inits  Journaling Structure");
  if (OnlyWord(inits) == strMfSuperBRepNone) return 0;
  AppendLabelFeatures(inits, context, labelFeatures);
  return 1;
}

int QORMfBRepResolve::DecodeSuperBRepSecoursNamingReference(Reference* reference, const QORINamingContext_var& context,
                                                            Features& labelFeatures, unsigned long& superBRepType) {
  Etiquette secours(reference);
  secours.Expect(strMfSuperBRepSecours, "not a Init of superBRep Feature");
  if (!secours.Size()) MfRefuse("invalid nb of argument for SuperBReps Secours  Journaling Structure");
  QORUnicodeString word = OnlyWord(secours);
  if (word == strMfSuperBRepNone)
    superBRepType = MfSBWithoutSecoursInit;
  else if (word == strMfSuperBRepWithAutomaticSecours)
    superBRepType = MfSBWithAutomaticSecoursInits;
  else
    AppendLabelFeatures(secours, context, labelFeatures);
  return 1;
}

double QORMfBRepResolve::GetRatioFromNamingReference(Reference* pointOnEdge) {
  std::string keyword = Etiquette(pointOnEdge).keyword.ToUtf8();
  std::size_t mark = keyword.find('_');
  if (mark == keyword.npos || mark + 1 == keyword.size()) MfRefuse("Invalid Naming Syntax");
  double ratio = 0.5;  // stays when no number follows
  qor::EnglishNumbers decimalPoint;
  std::sscanf(keyword.c_str() + mark + 1, "%le", &ratio);
  return ratio;
}

// Finds the last one when several have the name.
template <class Name>
static QORISpecObject_var FindMember(const QORIContainer_var& container, const char* interfaceName, Name&& hasName) {
  QORISpecObject_var found;
  for (const QORBaseUnknown_var& member : container->ListMembers(interfaceName))
    if (hasName(member)) found = member;
  return found;
}

QORISpecObject_var QORMfBRepResolve::FindFeature(Reference* word, const QORINamingContext_var& context) {
  QORIContainer_var container = context;
  MfAssert(container, "!!featCont");
  QORUnicodeString name = TextOf(word);
  if (name.IsEmpty()) return nullptr;
  QORISpecObject_var found = FindMember(container, QORIJournalingSpec::ClassName(),
                                        [&](const auto& member) { return JournalingNameOf(member) == name; });
  if (found) return found;
  return FindMember(container, QORISpecObject::ClassName(),
                    [&](const QORISpecObject_var& member) { return member->GetName() == name; });
}
