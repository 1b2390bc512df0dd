#include "ReelCore/QORMMediaAVIGenerator.h"

#include <iostream>

#include "ReelCore/chunks.h"
#include "ReelCore/frames.h"

using namespace reel;

QORMMediaAVIGenerator::QORMMediaAVIGenerator() : frameCodec(new rgb24) {}

QORMMediaAVIGenerator::~QORMMediaAVIGenerator() { CloseMovie(); }

void QORMMediaAVIGenerator::SetRate(double given) {
  if (given >= 1 && given <= 1e6) rate = given;
}

void* QORMMediaAVIGenerator::CreateMovie(const QORString& path, int) {
  CloseMovie();
  std::cout << "Create AVI Movie: " << path.Characters() << '\n';
  frameCount = 0;
  stream = std::make_unique<chunkstream>();
  if ((result = stream->Create(path))) stream.reset();
  return stream.get();
}

void QORMMediaAVIGenerator::WriteHeaders() {
  frameCodec->Init(stream.get(), width, height, frameCount);
  stream->Make<riffChunk>(chunkstream::AsChild, "AVI RIFF", qor::FourCC("AVI "))->write();
  headers = stream->Make<hdrlListChunk>(chunkstream::AsChild, "hdrl list", width, height, int(rate), *frameCodec);
  headers->MakeChildren();
  headers->write();
  frames = stream->Make<listChunk>(chunkstream::AsSibling, "movi chunk", qor::FourCC("movi"));
  frames->write();
}

int QORMMediaAVIGenerator::AddFrame(const unsigned char* pixels, int w, int h, int bytesPerPixel) {
  Frame frame = stream ? MakeFrame(pixels, w, h, bytesPerPixel) : nullptr;
  if (!frame) {
    result = qor::MovieBadCall;
    return NotWritten;
  }
  chunkstream::Mark before = stream->GetMark();
  if (!stream->GetRoot()) {
    width = w;
    height = h;
    WriteHeaders();
  }
  result = frameCodec->WriteFrame(*frame, frameCount) ? stream->GetResult() : qor::MovieNotWritten;
  if (result) {
    stream->BackTo(before);
    return NotWritten;
  }
  ++frameCount;
  return Written;
}

int QORMMediaAVIGenerator::CloseMovie() {
  if (!stream) {
    result = qor::MovieBadCall;
    return 0;
  }
  frameCodec->Finish();
  if (chunk* root = stream->GetRoot()) {
    headers->PatchFrameCount(frames->CountChildren());
    root->done(false);
  }
  result = stream->Close();
  stream.reset();
  return !result;
}
