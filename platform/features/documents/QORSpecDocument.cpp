#include "features/documents/QORSpecDocument.h"

#include "features/LifeCycleObject.h"
#include "features/QORIDocEvents.h"
#include "features/QORInit.h"
#include "features/documents/QORDocument.h"
#include "features/documents/files.h"
#include "features/journal/Journal.h"
#include "features/octets.h"
#include "system/at_load.h"

QOR_REGISTER(QORSpecDocument, DataExtension, "QORObjectModelerBase")
QOR_REGISTER(QORSpecNotification, Implementation, "QORObjectModelerBase")

QORDocument& QORSpecDocument::Document() const { return dynamic_cast<QORDocument&>(*GetImpl()); }

int QORSpecDocument::Dirty() { return Document().IsChanged(); }

void QORSpecDocument::Save() { Document().Save(Document().GetStorageName()); }

void QORSpecDocument::SaveAs(const char* path, unsigned char) { Document().Save(path); }

void QORSpecDocument::SaveAs_B(_SEQUENCE_octet path, unsigned char flag) { SaveAs(SequenceToUnicode(path), flag); }

void QORSpecDocument::Load(const char* path, unsigned char) { Document().Load(path); }

void QORSpecDocument::Load_B(_SEQUENCE_octet path, unsigned char flag) { Load(SequenceToUnicode(path), flag); }

// What documents answer whose own types say nothing else.
class QORDefaultDocument : public qor::Answers<QORSpecDocument, LifeCycleObject, QORIDocEvents> {
  QOR_CLASS(QORDefaultDocument, QORSpecDocument)

  void remove(int) override { Document().Close(); }

  const char* GetCutDeleteEvent() override { return "QORDocCutDeleteEvent"; }

  const char* GetPasteEvent() override { return "QORDocPasteEvent"; }

  const char* GetEditLinksEvent() override { return "QORDocEditLinksEvent"; }

  const char* GetStateChangeEvent() override { return "QORDocStateChangeEvent"; }

  const char* GetAfterUndoRedoEvent() override { return "QORDocAfterUndoRedoEvent"; }

  const char* GetBeforeUndoRedoEvent() override { return "QORDocBeforeUndoRedoEvent"; }
};
QOR_REGISTER(QORDefaultDocument, CodeExtension, "QORObjectModelerBase", "QORDocument")
QOR_ANSWERS(QORDefaultDocument, QORIPersistent)
QOR_ANSWERS(QORDefaultDocument, LifeCycleObject)
QOR_ANSWERS(QORDefaultDocument, QORIDocEvents)

// Of a type that nobody knows. What was read from a file needs no preparation to be kept as it is.
class QORUnknownDocument : public qor::Answers<qor::Object, QORInit> {
  QOR_CLASS(QORUnknownDocument, QORBaseUnknown)

  void Init(int) override { features::RefuseFile("UnknownType", GetImpl()->IsA()); }

  QORBaseUnknown* GetRootContainer(const char*) override { return nullptr; }
};
QOR_REGISTER(QORUnknownDocument, CodeExtension, "QORObjectModelerBase", "QORDocument")

static int IsNew(QORBaseUnknown* document, const GUID*) {
  return dynamic_cast<QORDocument&>(*document->GetImpl()).compound->containers.empty();
}
QOR_ANSWERS_IF(QORUnknownDocument, QORInit, IsNew)

// Each document hears of its own features, in the order in which they were touched.
static void TellDocuments(bool before, const std::vector<features::Ref<features::Feature>>& touched) {
  std::vector<std::pair<features::Ref<QORDocument>, QORListValQORBaseUnknown_var>> paths;
  for (auto& feature : touched) {
    auto* document = static_cast<QORDocument*>(feature->container->document);
    if (!document) continue;
    auto of = std::find_if(paths.begin(), paths.end(), [&](auto& path) { return path.first == document; });
    if (of == paths.end()) of = paths.insert(of, {document, {}});
    of->second.Append(&*feature);
  }
  for (auto& [document, path] : paths) {
    QORIDocEvents_var events(&*document);
    if (!events) continue;
    QORSpecNotification notification(path);
    const char* event = before ? events->GetBeforeUndoRedoEvent() : events->GetAfterUndoRedoEvent();
    GetDefaultCallbackManager(document)->DispatchCallbacks(event, &notification);
  }
}

QOR_AT_LOAD { features::Journal::Get().onTurn = TellDocuments; };
