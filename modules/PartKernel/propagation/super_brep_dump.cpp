// What developers see of a selection of several cells.
#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/catalog/FeatureNames.h"
#include "PartKernel/dumps/QORMfBRepDump.h"
#include "PartKernel/errors/mf_assert.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/interfaces/QORIMfPropagation.h"
#include "PartKernel/propagation/QORMfSuperBRepFeature.h"
#include "PartKernel/traces/QORMfTrace.h"

static void DumpMember(const QORUnicodeString& caption, const QORISpecObject_var& feature) {
  QORMfTrace& out = QORMfTrace::trace;
  out << comment;
  if (feature)
    out << caption << feature->GetName() << "  #" << QORMfGetDiezele(feature) << endl;
  else
    out << yellow << "*** WARNING ***  " << caption << "NULL " << white << endl;
}

void QORMfSuperBRepFeature::Dump(int) {
  constexpr const char* Title = "---- SuperBrep ------------------------";
  QORMfTrace& out = QORMfTrace::trace;
  auto head = [&](const char* text) { out << comment << green << text << white << endl; };
  QORError* error = qor::Guard([&] {
    head(Title);
    out << comment << "name        : " << GetName() << endl;
    if (QORISpecObject_var father = GetInitialBRep())
      out << comment << "father      : " << father->GetName() << endl;
    else
      out << comment << yellow << "*** WARNING ***    father : NULL  " << white << endl;
    out << comment << "diezele     #" << QORMfGetDiezele(GetImpl()) << endl;
    out << comment << "this        <" << static_cast<const void*>(this) << "> IsA : " << ClassName() << endl;
    out << comment << "GetImpl()   <" << static_cast<const void*>(GetImpl()) << "> IsA : " << GetImpl()->IsA() << endl;
    head("--- attributs -------------------------");
    DumpMember("Propagation : ", GetAttribute(MaPropagation)->GetSpecObject());
    for (auto& [name, list] : {std::pair("Init ", inits), std::pair("Secours ", secours)}) {
      int index = 0;
      for (const QORISpecObject_var& entry : EntriesOf(list))
        DumpMember(QORUnicodeString(name + std::to_string(++index) + " : "), entry);
    }
    DumpKnown();
    head(Title);
  });
  if (error) out << red << "*** ERROR *** Dump Feature SuperBrep  (Catchee)" << white << endl;
  Flush(error);
}

static QORUnicodeString Numbered(const char* name, int index) {
  return QORUnicodeString(name + ("[" + std::to_string(index)) + "] ");
}

void QORMfSuperBRepFeature::DumpKnown() {
  constexpr const char* Title = "--- donnees cache SuperBRepFeature ---- ";
  QORMfTrace& out = QORMfTrace::trace;
  auto dumpCell = [](const char* name, int index, const QORBaseUnknown_var& cell) {
    QORMfBRepDump::DumpGEO(Numbered(name, index).ConvertToChar(), cell);
  };
  out << enter << Title << endl;
  QORMfBRepDump::DumpScope(" CurrentInitialScope_  ", GetImpl(), known.scope);
  out << comment << "--1-- CurrentInitialSelector_ " << static_cast<const void*>(known.initialSelector.get()) << endl;
  out << comment << "nbCurrentInitialCells_ : " << known.initialCells.Size() << endl;
  for (int i = 1; i <= known.initialCells.Size(); ++i) dumpCell("CurrentInitialCells_", i, known.initialCells[i]);

  int nbPicks = int(known.picks.size()), nbCells = 0;
  out << comment << "--2-- nbCurrentSelectors_ == nbCurrentSpecs_ : " << nbPicks << endl;
  for (int i = 1; i <= nbPicks; ++i) {
    const Known::Pick& pick = known.picks[i - 1];
    nbCells += pick.cells.Size();
    QORMfBRepDump::DumpFTR(Numbered("CurrentSpecs_", i).ConvertToChar(), pick.label);
    out << comment << Numbered("CurrentSelectors_", i) << static_cast<const void*>(pick.selector.get()) << endl;
  }

  out << comment << "--3-- nbCurrentCells_==nbCurrentCellsIndiceSelector_ : " << nbCells << endl;
  int index = 0;
  for (int i = 1; i <= nbPicks; ++i)
    for (const QORBaseUnknown_var& cell : known.picks[i - 1].cells) {
      dumpCell("CurrentCells_", ++index, cell);
      out << comment << Numbered("CurrentCellsIndiceSelector_", index) << i << endl;
    }
  out << leave << Title << endl;
}
