#include "system/errors.h"

#include <cstdio>
#include <exception>

#include "system/QORIErrorDetails.h"
#include "system/at_load.h"
#include "system/catalogs.h"
#include "system/lists.h"

QOR_REGISTER(QORError, Implementation, "SysKernel")
QOR_REGISTER(QORInputError, Implementation, "SysKernel")
QOR_REGISTER(QORInternalError, Implementation, "SysKernel")

std::atomic<long> QORError::live = 0;

// A copy has a count of its own: only what the error says is copied.
QORError::QORError(const QORError& other) : qor::Object() {
  ++live;
  *this = other;
}

QORError& QORError::operator=(const QORError& other) {
  id = other.id;
  key = other.key;
  catalog = other.catalog;
  file = other.file;
  line = other.line;
  std::copy(std::begin(other.parameters), std::end(other.parameters), parameters);
  nlsParameters = other.nlsParameters;
  return *this;
}

void QORError::Throw(const char* where, int at, int) {
  if (file.empty()) Setup(where, at);
  throw this;
}

QORError* QORError::Setup(const char* where, int at) {
  file = where ? where : "";
  line = at;
  return this;
}

void QORError::AddParameter(double value) {
  char out[40];
  std::snprintf(out, sizeof out, "%g", value);
  parameters[1].push_back(out);
}

void QORError::GetErrorTable(unsigned* count, const QORErrDsc** table) {
  *count = 0;
  *table = nullptr;
}

const QORErrDsc* QORError::Descriptor() const {
  unsigned count = 0;
  const QORErrDsc* table = nullptr;
  const_cast<QORError*>(this)->GetErrorTable(&count, &table);
  for (unsigned i = 0; i < count; ++i)
    if (table[i].number == id) return &table[i];
  return nullptr;
}

QORUnicodeString QORError::Compose(const QORErrTxt& text) const {
  std::string out;
  const char* literal = text.literal;
  for (int i = 0; i < text.pieceCount; ++i) {
    unsigned char piece = text.pieces[i];
    if (piece & 0x80) {
      out.append(literal, piece - 0x80);
      literal += piece - 0x80;
      continue;
    }
    auto& ofKind = parameters[(piece >> 4) - 1];
    if (size_t number = piece & 15; number >= 1 && number <= ofKind.size()) {
      out += ofKind[number - 1];
    }
  }
  return out;
}

QORUnicodeString QORError::GetTitleText() const {
  auto* descriptor = Descriptor();
  return descriptor ? Compose(descriptor->title) : QORUnicodeString(GetName());
}

QORUnicodeString QORError::GetMessageText() const {
  auto* descriptor = Descriptor();
  return descriptor ? Compose(descriptor->message) : QORUnicodeString(GetName());
}

// Fills error boxes, so it is never empty.
QORUnicodeString QORError::GetNLSMessage() const {
  QORUnicodeString text =
      QORMsgCatalog::BuildMessage(GetCatalog(), GetKey(), nlsParameters.data(), int(nlsParameters.size()));
  if (text.IsEmpty()) text = GetMessageText();
  if (text.IsEmpty()) text = GetName();
  QORIErrorDetails_var details = QORBaseUnknown_var(const_cast<QORError*>(this));
  return details ? text + details->GetDetails() : text;
}

// A program that catches nothing ends with the reason.
static std::terminate_handler otherwise = nullptr;

static void TellAndEnd() {
  if (std::exception_ptr thrown = std::current_exception()) try {
      std::rethrow_exception(thrown);
    } catch (QORError* error) {
      std::fprintf(stderr, "%s\n", error->GetNLSMessage().ConvertToChar());
      std::abort();
    } catch (...) {
    }
  otherwise();
}

QOR_AT_LOAD { otherwise = std::set_terminate(TellAndEnd); };

void Flush(QORError* error) {
  if (error) error->Release();
}

// Mistakes of programs: the reason stands where they would crash otherwise.
[[noreturn]] static void RefuseUse(const char* key, const QORUnicodeString& first,
                                   const QORUnicodeString& second = {}) {
  auto* error = new QORInputError(key, "QORHandles");
  error->SetNLSParameters(2, &first, &second);
  qor::Raise(error);
}

void qor::RefusePosition(int position, int size) {
  RefuseUse("NoElement", std::to_string(position), std::to_string(size));
}

void qor::RefuseCall(const char* interface) { RefuseUse("NoObject", interface); }
