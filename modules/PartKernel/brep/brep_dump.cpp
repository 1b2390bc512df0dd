// What developers see of a feature for selected cells: how it is made, what it keeps, what it stands for.
#include "PartKernel/brep/QORMfBRep.h"
#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/catalog/FeatureNames.h"
#include "PartKernel/dumps/QORMfBRepDump.h"
#include "PartKernel/interfaces/QORIMfSuperBRepFeature.h"
#include "PartKernel/traces/QORMfTrace.h"
#include "geometry/QORCell.h"
#include "naming/QORBrpScope.h"
#include "system/errors.h"

namespace {
constexpr const char* Warning = "*** WARNING *** ";

template <class... Piece>
void Write(const Piece&... pieces) {
  (QORMfTrace::trace << ... << pieces);
}

template <class... Piece>
void Line(const Piece&... pieces) {
  Write(pieces..., endl);
}

// A feature behind its caption, or a warning that there is none.
void DumpFeature(const char* caption, const char* missing, const QORISpecObject_var& feature) {
  if (!feature) return Line(Warning, missing);
  Write(caption);
  QORMfBRepDump::DumpFTR(feature, 0);
  Line();
}

void DumpTags(const char* caption, const QORListValQORBaseUnknown_var& cells) {
  Write(caption);
  for (const QORBaseUnknown_var& cell : cells) Write(" ", QORMfGetTag(cell));
  Line(")");
}

template <class Work>
void Guarded(const char* failure, Work&& work) {
  QORError* error = qor::Guard(work);
  if (error) Line(comError, failure);
  Flush(error);
}

struct Word {
  unsigned long flag;
  const char* text;
};

constexpr Word modes[] = {
    {MfBRepFlag_Wire, " Wire "},
    {MfBRepFlag_Border, " Border "},
    {MfBRepFlag_Relimited, " Relimited "},
    {MfBRepFlag_Functional, " Functional "},
    {MfBRepFlag_WithoutBody, " WithoutBody "},
    {MfBRepFlag_WithPermanentBody, " WithPermanentBody "},
    {MfBRepFlag_WithTemporaryBody, " WithTemporaryBody "},
    {MfBRepFlag_WithBuildError, " WithError "},
    {MfBRepFlag_WithoutBuildError, " WithoutError "},
};
constexpr Word supports[] = {
    // only the first one counts
    {MfBRepFlag_InitialFeatureSupport, "MfWithInitialFeatureSupport "},
    {MfBRepFlag_LastFeatureSupport, "MfWithLastFeatureSupport "},
    {MfBRepFlag_SelectingFeatureSupport, "MfWithSelectingFeatureSupport "},
    {MfBRepFlag_NoFeatureSupport, "MfWithoutFeatureSupport "},
    {MfBRepFlag_DefaultFeatureSupport, "MfWithDefaultFeatureSupport "},
};
constexpr Word structures[] = {
    {MfBRepFlag_SBWithMonoBody, " SBWithMonoBody "},
    {MfBRepFlag_SBWithMultiBody, " SBWithMultiBody "},
    {MfBRepFlag_Intersection, " Intersection "},
    {MfBRepFlag_SBWithoutSecoursInit, " SBWithoutSecoursInit "},
    {MfBRepFlag_SBWithAutomaticSecoursInits, " SBWithAutomaticSecoursInits "},
    {MfBRepFlag_SBWithSecondaryInits, " SBWithSecondaryInit "},
};

template <std::size_t N>
bool WriteWords(const Word (&words)[N], unsigned long flags, bool onlyFirst = false) {
  bool any = false;
  for (const Word& word : words)
    if (flags & word.flag && !(any && onlyFirst)) {
      Write(word.text);
      any = true;
    }
  return any;
}
}  // namespace

void QORMfBRep::DumpBRepInfo() {
  Guarded("DumpBRepinfo KO", [this] {
    QORISpecAttribute_var stored = GetAttribute(MaBRepType);
    if (!stored->TestValue()) return Line();
    unsigned long flags = stored->GetInteger();
    Write(" MfBRepFlag : ");
    bool hasModes = WriteWords(modes, flags), hasSupport = WriteWords(supports, flags, true),
         hasStructure = WriteWords(structures, flags);
    if (hasModes || hasStructure) return Line(hasSupport ? "" : " <JWR3.SP1> ");
    Write(" <JWR2> ");
    if (flags >= 32) return Line(comError, "Decodage Flag feature brep impossible");
    constexpr const char* bodies[] = {" MfWithTemporaryBody ", " MfWithPermanentBody ", " MfWithoutBody "};
    constexpr const char* types[] = {"MfFunctional", "MfRelimited", "MfBorder", "MfWire"};
    BRepFlags decoded;
    decoded.DecodeFlags(flags);
    Line(bodies[decoded.bodyMode], types[std::min(decoded.type, 3)], " MfWithoutError ");
  });
}

void QORMfBRep::Dump(int level) {
  bool isFull = level == DumpLevel::Block || level == DumpLevel::BlockWithoutLabel;
  bool isShort = level == DumpLevel::Summary || level == DumpLevel::OtherSummary;
  if (!isFull && !isShort) return;
  Guarded("Dump Feature Brep  (Catchee)", [&] {
    constexpr const char* types[] = {"Functional", "Relimited", "Border", "Wire"};
    QORMfBRepType type = GetBRepType();
    Write(isFull ? "--- Dump Feature Brep ----------------- " : "Feature BRep : ");
    QORMfBRepDump::DumpFTR(GetImpl(), 0);
    Line(" ", type < 4 ? types[type] : "*** WARNING *** type BRep inconnu");
    if (isFull) DumpState();
    DumpSupport();
    DumpBRepInfo();
    if (isFull) {
      DumpLinks();
      DumpStored();
      DumpValue();
      Line("--- Location --------------------------");
    }
    Line("label    : ", GetExtendedLabel());
    if (isFull) Line("--- Dump Feature Brep ----------------- ");
  });
}

void QORMfBRep::DumpState() {
  Write(GetBRepVersion() == MFBRepVersion_JWR2 ? "jwr2" : "jwr3_sp2");
  if (HasUpdateError()) Write(" *** ERREUR *** associated sick Body :", QORMfGetTag(GetBodyOf(GetScope(nullptr, 1))));
  Write(IsUpToDate(nullptr) ? " Updated" : " ** Not Updated **");
  Write(GetBuildErrorMode() ? " WithoutBuildError" : " WithBuildError");
  Line(GetBodyMode() == 1 ? " WithPermanentBody" : " WithTemporaryBody");
  Line(IsSuperBRepType(MfSuperBRep) ? "--> Super Feature <-- "
       : IsIntersectionBRep()       ? "--> Feature Brep intersection <-- "
                                    : "--> Basic BRep <-- ");
  QORISpecObject_var father = GetFather();
  DumpFeature("father : ", "   father : NULL  ", father);
  if (QORISpecObject_var above = father ? father->GetFather() : nullptr) DumpFeature(" --> Granfather : ", "", above);
  Line("--- Attributs -------------------------");
}

void QORMfBRep::DumpSupport() {
  QORISpecObject_var support = GetSupport();
  if (!support) return Line(Warning, " support  : NULL ");
  Write("support  : ");
  QORMfBRepDump::DumpFTR(support, 0);
  Write(" {master Support : ");
  QORMfBRepDump::DumpFTR(GetMasterSupport(), 0);
  Line(support->IsUpToDate(nullptr) ? " Updated}" : " NotUpdated}");
}

void QORMfBRep::DumpLinks() {
  if (IsSuperBRepType(MfSuperBRep)) {
    QORISpecObject_var several = GetAttribute(MaSuperBRep)->GetSpecObject();
    DumpFeature("SuperBRepFeature : ", " SuperBRepFeature : NULL ", several);
  } else if (IsIntersectionBRep()) {
    QORISpecObject_var shape1, shape2;
    GetIntersectionShapes(shape1, shape2);
    DumpFeature("Shape1 : ", " Shape1 : NULL ", shape1);
    DumpFeature("Shape2 : ", " Shape2 : NULL ", shape2);
  }
}

void QORMfBRep::DumpStored() {
  Line("--- Gestion Interne -------------------");
  Guarded("Dump donnee interne (Catchee)", [this] {
    QORBrpScope* own = GetScope(nullptr, 1);
    if (!own) return Line(Warning, "pas de scope interne  associe");
    bool isPermanent = GetBodyMode() == 1;
    Line("scope interne : *", own->GetBrpEle(), isPermanent ? " <Suivi> " : " <Stockage> ",
         "  nbnodes : ", own->Size());
    if (!GetScope()) return Line("scope interne verrouille : cellules + body plus en phase avec le body du support ");
    Objects cells;
    ListStoredCells(cells, 0);
    DumpTags("cell internes (", cells);
    QORBody_var body = GetBodyOf(own);
    if (!body) return Line(" pas de body associe ");
    Line("body interne : ", QORMfGetTag(body), isPermanent ? "  <Permanent> " : "");
  });
}

void QORMfBRep::DumpValue() {
  Line("--- Implementation value --------------");
  std::unique_ptr<Objects> cells;
  QORError* error = qor::Guard([&] { cells.reset(GetImplementationValue(QORCell::ClassName())); });
  if (error)
    Line(" Connexity Error GenericNaming ");
  else if (cells)
    DumpTags("implementation value (", *cells);
  else
    Line(Warning, " pas de result ascocie");
  Flush(error);
}
