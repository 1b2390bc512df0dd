// Inputs of contexts. What a part takes from elsewhere in the assembly depends on where both of them stand, so an input
// remembers the place of its source, as seen from the part, at its last update. It is out of date as soon as one of the
// two has moved, and when the source goes or comes back. When the assembly no longer tells where they stand, since the
// part was taken out of it perhaps, they stay where they were.
#include "products/QORIPrdContextInput.h"

#include <cstdio>

#include "features/QORIAlias.h"
#include "features/records/QORSpecObjectExt.h"
#include "features/records/attributes.h"
#include "features/records/catalogs.h"
#include "features/update/Update.h"
#include "products/QORIConnector.h"
#include "products/successors.h"
#include "system/traces.h"

using features::Feature, products::Attribute;

class QORPrdContextInput : public qor::Answers<QORSpecObjectExt, QORIPrdContextInput> {
  QOR_CLASS(QORPrdContextInput, QORSpecObjectExt)

  HRESULT GetConnector(QORIConnector_var& connector) override {
    connector = QORBaseUnknown_var(features::ReadExternal(Record(), Attribute().connector, 0));
    return connector ? S_OK : E_FAIL;
  }

  int LinkTo(const QORIConnector_var& connector) override {
    return connector ? features::WriteLink(Record(), Attribute().connector, connector, 0) : E_FAIL;
  }

  int IsUpToDate(QORIDomain_var domain) override;

  int Build() override;

 private:
  bool HasSource();
  bool IsAsBuilt();
  QORMathTransformation PlaceOfSource();
  void TellMove(const QORMathTransformation& place);
};
QOR_REGISTER(QORPrdContextInput, DataExtension, "QORProductStructure1", "PRDCONTEXTINPUT")
QOR_ANSWERS(QORPrdContextInput, QORISpecObject)
QOR_ANSWERS(QORPrdContextInput, QORIPrdContextInput)

bool QORPrdContextInput::HasSource() {
  QORIConnector_var connector;
  return GetConnector(connector) == S_OK && connector->GiveReferenceObject();
}

QORMathTransformation QORPrdContextInput::PlaceOfSource() {
  QORIConnector_var connector;
  GetConnector(connector);
  Feature *context = Record().father,
          *source = connector ? products::RecordOf(connector->GiveAssociatedConnectable()) : nullptr;
  auto part = context && source ? products::PlaceInContext(*context) : std::nullopt;
  return part ? part->Inverse() * products::WorldPlace(*source) : products::OwnPlace(Record());
}

static QORTrace drawingsTold("ASSEMBLY", "which drawing follows what it is drawn on");

void QORPrdContextInput::TellMove(const QORMathTransformation& place) {
  if (!drawingsTold.IsActive() || !features::Size(Record(), Attribute().place)) return;
  const QORMathTransformation was = products::OwnPlace(Record());
  if (products::IsSamePlace(was, place)) return;
  QORIConnector_var connector;
  GetConnector(connector);
  char way[40];
  std::snprintf(way, sizeof way, " by %.3f\n", (place.GetVector() - was.GetVector()).Norm());
  const QORBaseUnknown_var part = Record().father->father, source = connector->GiveAssociatedConnectable();
  drawingsTold.Put((qor::AliasOf(part) + ", Its drawing follows " + qor::AliasOf(source)).ToUtf8().append(way).c_str());
}

static constexpr char SourceWasGone[] = "SourceWasGone";

int QORPrdContextInput::Build() {
  QORIConnector_var connector;
  if (GetConnector(connector) == S_OK) products::FindSuccessor(*features::FeatureOf(connector));
  const bool hasSource = HasSource();
  if (hasSource) {
    const QORMathTransformation place = PlaceOfSource();
    TellMove(place);
    products::SetOwnPlace(Record(), place);
  }
  Record().SetProperty(SourceWasGone, hasSource ? std::optional<CORBAAny>() : CORBAAny(short(1)));
  return 0;
}

bool QORPrdContextInput::IsAsBuilt() {
  bool hadSource = features::Size(Record(), Attribute().place) > 0 && !Record().properties.count(SourceWasGone);
  return HasSource() == hadSource &&
         (!hadSource || products::IsSamePlace(products::OwnPlace(Record()), PlaceOfSource()));
}

int QORPrdContextInput::IsUpToDate(QORIDomain_var) {
  QORIConnector_var connector;
  if (GetConnector(connector) == S_OK) AddINObject(connector);  // from now on the input is asked after any change
  return features::IsUpToDate(Record(), IsAsBuilt());
}
