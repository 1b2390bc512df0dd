#include "NumKit/services/QORZRKErrorLog.h"

#include "NumKit/QORMathErrors.h"

QORZRKErrorLog* QORZRKErrorLog::_Log = nullptr;

void QORZRKErrorLog::Open() {
  if (!_Log) _Log = new QORZRKErrorLog;
}

void QORZRKErrorLog::Close() { delete std::exchange(_Log, nullptr); }

QORZRKErrorLog::~QORZRKErrorLog() {
  for (Entry& entry : entries) Flush(entry.error);
}

void QORZRKErrorLog::Log(const char* name, QORError* error) {
  entries.push_back({name ? name : "", error ? error->CloneSelf() : nullptr});
}

void QORZRKErrorLog::Print(QORZRKOutput& output) const {
  const std::string stars(58, '*');
  for (auto entry = entries.rbegin(); entry != entries.rend(); ++entry) {
    output << stars.c_str() << "\n"
           << " Error in Operator : " << entry->name.c_str() << "\n";
    if (QORError* error = entry->error) {
      output << "    Fichier : " << error->GetFile() << "\n"
             << "    Ligne   : " << error->GetLine() << "\n"
             << "\n";
      output << "    Message : "
             << "\n"
             << "--------------------------"
             << "\n";
      output << error->GetMessageText().ConvertToChar() << "\n";
    }
    output << stars.c_str() << "\n";
  }
}

void QORThrowOnNullPointer(const char* file, int line) {
  QORZRKOutput::_std_out << "<** QORNullPointerThrow() in "
                         << "\"" << file << "\""
                         << " [ line : " << line << " ]"
                         << "\n";
  qor::Raise((new QORMathIntError("MathIntNullPointer_ERR_100", "NumKit"))->Setup(file, line));
}
