#pragma once
// Sending messages, reading them and answering. Results are told in xco.h. An empty buffer asks for the length.
#include <span>

#include "PipeComm/Name.h"

namespace qor::xco {
int zcosnd(const Name& application, const Name& operation, std::string_view data, int mode, bool continued);
int SendAndWait(const Name& application, const Name& operation, std::string_view data);  // also inside a callback
int zcorcv(const Name& application, std::span<char> buffer, int& length);

int zcorea(std::span<char> buffer, int& length);
int zcowri(std::string_view data, bool continued);

// After a callback: drops what it left unread, and rejects the message that it did not answer.
void xco_a_la_trappe();
}  // namespace qor::xco
