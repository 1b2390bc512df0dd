#include "products/QORPrdProduct.h"

#include <algorithm>

#include "features/LifeCycleObject.h"
#include "features/QORIContainer.h"
#include "features/QORILinkableObject.h"
#include "features/QORISpecObject.h"
#include "features/records/attributes.h"
#include "features/records/catalogs.h"
#include "features/records/copy.h"
#include "knowledge/QORIParmPublisher.h"
#include "products/QORIConnector.h"
#include "products/QORIPrdContextInput.h"
#include "products/QORIPrdCtxShape.h"
#include "products/model.h"

QOR_REGISTER(QORPrdProduct, DataExtension, "QORProductStructure1", "ASMPRODUCT")
QOR_ANSWERS(QORPrdProduct, QORIProduct)
QOR_ANSWERS(QORPrdProduct, QORIProductInSession)
QOR_ANSWERS(QORPrdProduct, QORIPrdProperties)

using features::Feature, features::Read, products::Attribute, products::RecordOf;

static QORBaseUnknown_var AsHandle(Feature* record) { return record; }

Feature& QORPrdProduct::Record() const { return *static_cast<Feature*>(GetImpl()); }

Feature& QORPrdProduct::Reference() const { return products::ReferenceOf(Record()); }

// --- The tree ---

QORIProduct_var QORPrdProduct::ReferenceOf() { return AsHandle(&Reference()); }

QORIProduct_var QORPrdProduct::FatherOf() { return AsHandle(products::FatherOf(Record())); }

QORIProduct_var QORPrdProduct::ComponentIn(const QORIProduct_var& reference) {
  Feature *holder = RecordOf(reference), &component = products::Behind(Record());
  return holder && component.father == &products::ReferenceOf(*holder) ? AsHandle(&component) : nullptr;
}

static Feature* FindUnder(Feature& product, const Feature& component) {
  if (&products::Behind(product) == &component) return &product;
  for (Feature* below : products::Below(product))
    if (Feature* found = FindUnder(*below, component)) return found;
  return nullptr;
}

QORIProduct_var QORPrdProduct::InstanceUnder(const QORIProduct_var& root) {
  Feature* top = RecordOf(root);
  if (!top) return nullptr;
  for (Feature* step = &Record(); step; step = products::FatherOf(*step))
    if (step == top) return AsHandle(&Record());
  return AsHandle(FindUnder(*top, products::Behind(Record())));
}

// --- Texts ---

QORUnicodeString QORPrdProduct::Text(features::Name name) const { return Read<QORUnicodeString>(Reference(), name, 0); }

void QORPrdProduct::SetText(features::Name name, const QORUnicodeString& text) { Reference().Write(name, text); }

QORUnicodeString QORPrdProduct::GetIdentifierText() { return Text(Attribute().partNumber); }

void QORPrdProduct::SetIdentifierText(const QORUnicodeString& text) { SetText(Attribute().partNumber, text); }

QORUnicodeString QORPrdProduct::GetRevision() { return Text(Attribute().revision); }

void QORPrdProduct::SetRevision(const QORUnicodeString& text) { SetText(Attribute().revision, text); }

QORUnicodeString QORPrdProduct::GetDefinition() { return Text(Attribute().definition); }

void QORPrdProduct::SetDefinition(const QORUnicodeString& text) { SetText(Attribute().definition, text); }

QORUnicodeString QORPrdProduct::GetNomenclature() { return Text(Attribute().nomenclature); }

void QORPrdProduct::SetNomenclature(const QORUnicodeString& text) { SetText(Attribute().nomenclature, text); }

QORUnicodeString QORPrdProduct::GetReferenceDescription() { return Text(Attribute().description); }

void QORPrdProduct::SetReferenceDescription(const QORUnicodeString& text) { SetText(Attribute().description, text); }

QORUnicodeString QORPrdProduct::GetInstanceName() { return products::Behind(Record()).name; }

void QORPrdProduct::SetInstanceName(const QORUnicodeString& name) {
  products::Behind(Record()).SetNames(name, false, {});
}

// --- Content ---

int QORPrdProduct::AddShape(const QORUnicodeString& type, const QORUnicodeString& path, const QORUnicodeString& text,
                            int) {
  features::Write(Reference(), Attribute().shapeTypes, type, 0);
  features::Write(Reference(), Attribute().shapePaths, path, 0);
  features::Write(Reference(), Attribute().shapeTexts, text, 0);
  return 0;
}

QORListValQORUnicodeString QORPrdProduct::ListShapes() {
  QORListValQORUnicodeString paths;
  for (int i = 1, count = features::Size(Reference(), Attribute().shapePaths); i <= count; ++i)
    paths.Append(Read<QORUnicodeString>(Reference(), Attribute().shapePaths, i));
  return paths;
}

int QORPrdProduct::AttachContent(const QORILinkableObject_var& content, const QORUnicodeString&,
                                 QORBaseUnknown_var& out, int) {
  out = content;
  return features::WriteLink(Reference(), Attribute().content, content, 0);
}

QORILinkableObject_var QORPrdProduct::ContentOf(int) {
  return AsHandle(Read<Feature*>(Reference(), Attribute().content, 0));
}

// The session learns of documents by itself.
int QORPrdProduct::SetContentInSession(int, int, int) { return 0; }

QORIParmPublisher_var QORPrdProduct::GetParameterSet() {
  Feature& reference = Reference();
  if (Feature* set = Read<Feature*>(reference, Attribute().parameters, 0)) return AsHandle(set);
  Feature* startUp = features::FindStartUp(*reference.container, "ParameterSet", "ParameterSet");
  if (!startUp) return nullptr;
  auto made = features::Instanciate(*startUp, "", *reference.container);
  features::WriteLink(reference, Attribute().parameters, &*made, 0);
  return AsHandle(made);
}

// --- Connectors ---

static Feature* NewConnector(Feature& product) {
  features::Container& home = *products::RootOf(product).container;
  Feature* startUp = features::FindStartUp(home, "CONNECTOR", "CONNECTOR");
  if (!startUp) return nullptr;
  auto made = features::Instanciate(*startUp, "", home);
  products::HoldConnector(*made, product);
  return made;
}

QORIConnector_var QORPrdProduct::MakeConnector(const QORILinkableObject_var& target,
                                               const QORIConnector_var& existing) {
  Feature* connector = existing ? features::FeatureOf(existing) : NewConnector(Record());
  if (!connector || !target) return nullptr;
  products::WritePath(*connector, Record());
  QORIConnector_var face = AsHandle(connector);
  face->SetConnectorElement(target);
  return face;
}

// --- Contexts ---

Feature* QORPrdProduct::Context(int number) const {
  return number > 0 ? Read<Feature*>(Reference(), Attribute().contexts, number) : nullptr;
}

// The newest is in use.
int QORPrdProduct::CurrentContext() { return ContextCount(); }

int QORPrdProduct::ContextCount() { return features::Size(Reference(), Attribute().contexts); }

int QORPrdProduct::AddContext(const QORIProduct_var& instance) {
  Feature &reference = Reference(), *product = RecordOf(instance);
  Feature* startUp = features::FindStartUp(*reference.container, "PRDCONTEXT", "PRDCONTEXT");
  if (!product || !startUp) return E_FAIL;
  auto context = features::Instanciate(*startUp, "", *reference.container);
  products::WritePath(*context, *product);
  features::WriteLink(reference, Attribute().contexts, &*context, 0);
  return ContextCount();
}

QORIProduct_var QORPrdProduct::ContextInstance(int number) {
  Feature* context = Context(number);
  return context ? AsHandle(products::ReadPath(*context)) : nullptr;
}

int QORPrdProduct::AddContextInput(const QORIPrdContextInput_var& input, int number) {
  Feature* context = Context(number);
  return context && input ? features::WriteLink(*context, Attribute().inputs, input, 0) : E_FAIL;
}

// The connector in the assembly goes with the last that needs it, unless the assembly would get a change to save by
// that alone: people may work in the window of the part.
int QORPrdProduct::RemoveContextInput(const QORIPrdContextInput_var& input, int number) {
  Feature *context = Context(number), *record = features::FeatureOf(input);
  if (!context || !record || record->father != context) return E_FAIL;
  QORIConnector_var connector;
  input->GetConnector(connector);
  LifeCycleObject_var(AsHandle(record))->remove(0);
  Feature* unused = features::FeatureOf(connector);
  if (unused && unused->container->document->IsChanged()) products::RemoveUnused(*unused);
  return S_OK;
}

QORListValQORBaseUnknown_var QORPrdProduct::ListContextInputs(int number) {
  QORListValQORBaseUnknown_var inputs;
  if (Feature* context = Context(number))
    for (Feature* input : features::Components(*context)) inputs.Append(input);
  return inputs;
}

// First the context goes, then the content learns of it: what it lets go of finds no context any more.
int QORPrdProduct::DropContext(int number) {
  Feature* context = Context(number);
  if (!context) return E_FAIL;
  LifeCycleObject_var(AsHandle(context))->remove(0);
  QORIPrdCtxShape_var shape = ContentOf(0);
  return shape ? shape->RemoveContext() : S_OK;
}
