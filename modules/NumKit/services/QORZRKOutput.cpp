#include "NumKit/services/QORZRKOutput.h"

#include <fstream>
#include <iostream>
#include <sstream>

#include "system/environment.h"
#include "system/traces.h"

// In production nobody reads the kernel's diagnostics: the standard channels are silent.
static std::ostream* InDevelopment(std::ostream& stream) { return QORDevelopmentStage(0) ? &stream : nullptr; }

QORZRKOutput QORZRKOutput::_std_out(InDevelopment(std::cout));
QORZRKOutput QORZRKOutput::_std_err(InDevelopment(std::cerr));
QORZRKOutput QORZRKOutput::_std_format(QORZRKOutput::Format);

QORZRKOutput::QORZRKOutput(Mode mode, const char* fileName, FileOpen open) : isFormat(mode == Format) {
  if (mode == StandardOutput) stream = &std::cout;
  if (mode == StandardError) stream = &std::cerr;
  if (mode == File && fileName)
    owned = std::make_unique<std::ofstream>(fileName, open == Append ? std::ios::app : std::ios::trunc);
  if (mode == Memory) owned = std::make_unique<std::ostringstream>();
  if (owned) stream = owned.get();
}

QORZRKOutput& QORZRKOutput::operator=(const QORZRKOutput& other) {
  if (this == &other) return *this;
  stream = other.owned ? nullptr : other.stream;
  owned.reset();
  width = other.width;
  isFormat = other.isFormat;
  return *this;
}

void QORZRKOutput::precision(int digits) {
  if (stream) stream->precision(digits);
}

void QORZRKOutput::close() {
  if (auto* file = dynamic_cast<std::ofstream*>(owned.get())) file->close();
}

void QORZRKOutput::flush() {
  if (stream) stream->flush();
}

const char* QORZRKOutput::str() {
  auto* memory = dynamic_cast<std::ostringstream*>(owned.get());
  if (!memory) return nullptr;
  text = memory->str();
  return text.c_str();
}

std::string QORZRKOutput::Take() {
  if (!str()) return "";
  static_cast<std::ostringstream&>(*owned).str("");
  return text;
}

QORZRKOutput& QORZRKOutput::operator<<(const char* characters) {
  if (stream && characters) *stream << characters << std::flush;
  return *this;
}

QORZRKOutput& QORZRKOutput::operator<<(const QORZRKOutput& format) {
  if (format.isFormat) SetSetwFormat(format.width);
  return *this;
}

void QORZRKOutput::SetSetwFormat(int value) {
  width = short(value);
  if (stream) stream->width(width);
}

QORZRKOutput& QORZRKOutput::SetFormat(unsigned long value) {
  _std_format.SetSetwFormat(short(value));
  return _std_format;
}

void QORZRKOutput::SetTraceMode(short on) {
  _std_out.stream = on ? &std::cout : nullptr;
  _std_err.stream = on ? &std::cerr : nullptr;
}

const char* QORZRKOutput::PrintLine(const char* file, int line) {
  static const bool wanted = QORGetEnv("ZRKLinePrinting") != nullptr;
  static thread_local std::string text;
  text = wanted && _std_out.stream ? std::string(file) + ": line " + std::to_string(line) + "\n" : "";
  return text.c_str();
}
