#include "features/documents/QORSpecContStream.h"

#include "features/documents/feature_stream.h"
#include "features/records/Document.h"
#include "features/records/Session.h"

QOR_REGISTER(QORSpecContStream, DataExtension, "QORObjectModelerBase")

using features::Container;

const char* QORSpecContStream::EvtRemoveContainer() { return "QORSpecContStreamEvtRemoveContainer"; }

HRESULT QORSpecContStream::Stream(QORStreamArea*& area) {
  area = new QORStreamArea(features::WriteFeatures(dynamic_cast<Container&>(*GetImpl())));
  return S_OK;
}

HRESULT QORSpecContStream::UnStream(QORStreamArea* area) {
  auto& container = dynamic_cast<Container&>(*GetImpl());
  if (!area) return S_OK;
  std::string_view bytes(area->GetBlock(), area->GetLength());
  features::Session::Quiet quiet;
  if (!container.document || !container.document->loading) {  // else the document made the features of all containers
    if (!features::ReadStartUps(container, bytes)) return E_FAIL;
    features::ReadInstances(container, bytes);
  }
  features::ReadValues(container, bytes);
  return S_OK;
}

class QORDefaultStream : public QORSpecContStream {
  QOR_CLASS(QORDefaultStream, QORSpecContStream)
};
QOR_REGISTER(QORDefaultStream, CodeExtension, "QORObjectModelerBase", "QORContainer")
QOR_ANSWERS(QORDefaultStream, QORIStream)
