// What developers see of a feature for selected cells: how it is made, what it keeps, what it stands for.
#include "PartKernel/brep/QORMfBRep.h"
#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/catalog/FeatureNames.h"
#include "PartKernel/dumps/lines.h"
#include "PartKernel/interfaces/QORIMfSuperBRepFeature.h"
#include "PartKernel/traces/QORMfTrace.h"
#include "geometry/QORCell.h"
#include "naming/QORBrpScope.h"
#include "system/errors.h"

using namespace dumps;

namespace {
void DumpTags(const char* caption, const QORListValQORBaseUnknown_var& cells) {
  Write(comment, caption);
  WriteList(cells, [](const QORBaseUnknown_var& cell) { Write(QORMfGetTag(cell)); });
  Write(")", endl);
}

template <class Work>
void TellFailure(const char* failure, Work&& work) {
  QORError* error = qor::Guard(work);
  if (error) WriteLine(comError, failure);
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

constexpr Word kinds[] = {{MfSimpleBRep, " MfSimpleBRep "},
                          {MfSuperBRep, " MfSuperBRep "},
                          {MfIntersectionBRep, " MfIntersectionBRep "},
                          {MfSBWithMonoBody, " MfSBWithMonoBody "},
                          {MfSBWithMultiBody, " MfSBWithMultiBody "},
                          {MfSBWithoutSecoursInit, " MfSBWithoutSecoursInit "},
                          {MfSBWithAutomaticSecoursInits, " MfSBWithAutomaticSecoursInits "},
                          {MfSBWithSecondaryInits, " MfSBWithSecondaryInits "},
                          {MfSBWithoutSecondaryInit, " MfSBWithoutSecondaryInit "}};
}  // namespace

void QORMfBRep::DumpBRepInfo() {
  TellFailure("DumpBRepinfo KO", [this] {
    QORISpecAttribute_var stored = GetAttribute(MaBRepType);
    if (!stored->TestValue()) return Write(endl);
    unsigned long flags = stored->GetInteger();
    Write(comment, " MfBRepFlag : ");
    bool hasModes = WriteWords(modes, flags), hasSupport = WriteWords(supports, flags, true),
         hasStructure = WriteWords(structures, flags);
    if (hasModes || hasStructure) return Write(hasSupport ? "" : " <JWR3.SP1> ", endl);
    Write(" <JWR2> ");
    if (flags >= 32) return Write(comError, "Decodage Flag feature brep impossible", endl);
    constexpr const char* bodies[] = {" MfWithTemporaryBody ", " MfWithPermanentBody ", " MfWithoutBody "};
    constexpr const char* types[] = {"MfFunctional", "MfRelimited", "MfBorder", "MfWire"};
    BRepFlags decoded;
    decoded.DecodeFlags(flags);
    Write(bodies[decoded.bodyMode], types[std::min(decoded.type, 3)], " MfWithoutError ", endl);
  });
}

void QORMfBRep::DumpSuperBRepType() {
  TellFailure("DumpSperBRepType KO", [this] {
    Write(comment, " SuperBRepType : ");
    WriteWords(kinds, GetSuperBRepType());
    Write(endl);
  });
}

static const char* WordOfType(QORMfBRepType type) {
  constexpr const char* types[] = {"Functional", "Relimited", "Border", "Wire"};
  return type >= 0 && type < int(std::size(types)) ? types[type] : "*** WARNING *** type BRep inconnu";
}

void QORMfBRep::Dump(int level) {
  bool isFull = level == DumpLevel::Block || level == DumpLevel::BlockWithoutLabel;
  bool isShort = level == DumpLevel::Summary || level == DumpLevel::OtherSummary;
  if (isFull) TellFailure("Dump Feature Brep  (Catchee)", [this] { DumpAll(); });
  if (isShort) TellFailure("Dump Feature Brep  (Catchee)", [this] { DumpSummary(); });
}

void QORMfBRep::DumpSummary() {
  WriteLine("Feature BRep : ", Named{GetImpl()}, " ", WordOfType(GetBRepType()), "  support  : ", Named{GetSupport()});
  DumpBRepInfo();
  QORMfBRepDump::DumpAttr(GetAttribute(MaSupport));
  QORMfBRepDump::DumpLabel(GetImpl());
}

void QORMfBRep::DumpAll() {
  static constexpr const char* title = "--- Dump Feature Brep ----------------- ";
  WriteLine(title);
  DumpState();
  DumpLinks();
  DumpStored();
  DumpValue();
  WriteLine("--- Location --------------------------");
  QORMfBRepDump::DumpLabel(GetImpl());
  WriteLine(title);
}

void QORMfBRep::DumpState() {
  Write(comment, Named{GetImpl()}, " ", WordOfType(GetBRepType()));
  Write(GetBRepVersion() == MFBRepVersion_JWR2 ? " jwr2" : " jwr3_sp2");
  if (HasUpdateError()) Write(" *** ERREUR *** associated sick Body :", QORMfGetTag(GetBodyOf(GetScope(nullptr, 1))));
  Write(IsUpToDate(nullptr) ? " Updated" : " ** Not Updated **");
  Write(GetBuildErrorMode() ? " WithoutBuildError" : " WithBuildError");
  Write(GetBodyMode() == BodyMode::Permanent ? " WithPermanentBody" : " WithTemporaryBody", endl);
  WriteLine(IsSuperBRepType(MfSuperBRep) ? "--> Super Feature <-- "
            : IsIntersectionBRep()       ? "--> Feature Brep intersection <-- "
                                         : "--> Basic BRep <-- ");
  QORISpecObject_var father = GetFather(), above = father ? father->GetFather() : nullptr;
  if (!father) return WriteLine(comWarning, "   father : NULL  ");
  Write(comment, "father : ", Named{father});
  if (above) Write(" --> Granfather : ", Named{above});
  Write(endl);
}

void QORMfBRep::DumpLinks() {
  auto show = [](const char* caption, const char* missing, const QORISpecObject_var& feature) {
    feature ? WriteLine(caption, Named{feature}) : WriteLine(comWarning, missing);
  };
  WriteLine("--- Attributs -------------------------");
  QORISpecObject_var support = GetSupport();
  if (!support) {
    WriteLine(comWarning, " support  : NULL ");
  } else if (QORISpecObject_var master = MasterOf(support)) {
    WriteLine("support  : ", Named{support}, " {master Support : ", Named{master},
              support->IsUpToDate(nullptr) ? " Updated}" : " NotUpdated}");
  } else {
    WriteLine("support  : ", Named{support}, " (*** WARNING ***  father Support : NULL)  ");
  }
  show("label    : ", " label    : NULL ", GetAttribute(MaLabel)->GetSpecObject());
  if (IsSuperBRepType(MfSuperBRep)) {
    QORISpecObject_var several = GetAttribute(MaSuperBRep)->GetSpecObject();
    several ? several->Dump(0) : WriteLine(comWarning, " SuperBRepFeature : NULL ");
    DumpSuperBRepType();
  } else if (IsIntersectionBRep()) {
    QORISpecObject_var shape1, shape2;
    GetIntersectionShapes(shape1, shape2);
    show("Shape1 : ", " Shape1 : NULL ", shape1);
    show("Shape2 : ", " Shape2 : NULL ", shape2);
  }
  DumpBRepInfo();
}

void QORMfBRep::DumpStored() {
  WriteLine("--- Gestion Interne -------------------");
  TellFailure("Dump donnee interne (Catchee)", [this] {
    QORMfBRepDump::DumpDelegatedGeometry(GetImpl());
    QORBrpScope* own = GetScope(nullptr, 1);
    if (!own) return WriteLine(comWarning, "pas de scope interne  associe ");
    bool isPermanent = GetBodyMode() == BodyMode::Permanent;
    WriteLine("scope interne : *", own->GetBrpEle(), isPermanent ? " <Suivi> " : " <Stockage> ",
              "  nbnodes : ", own->Size());
    if (!GetScope())
      return WriteLine("scope interne verrouille : cellules + body plus en phase avec le body du support ");
    Objects cells;
    ListStoredCells(cells, 0);
    DumpTags("cell internes (", cells);
    QORBody_var body = GetBodyOf(own);
    if (!body) return WriteLine(" pas de body associe ");
    WriteLine("body interne : ", QORMfGetTag(body), isPermanent ? "  <Permanent> " : "");
  });
}

void QORMfBRep::DumpValue() {
  WriteLine("--- Implementation value --------------");
  std::unique_ptr<Objects> cells;
  QORError* error = qor::Guard([&] { cells.reset(GetImplementationValue(QORCell::ClassName())); });
  if (error)
    WriteLine(" Connexity Error GenericNaming ");
  else if (cells)
    DumpTags("implementation value (", *cells);
  else
    WriteLine(comWarning, " pas de result ascocie");
  Flush(error);
}
