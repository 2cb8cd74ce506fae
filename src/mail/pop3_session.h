#pragma once
#include <mutex>
#include <optional>
#include <string>
#include <vector>

#include "mail/tcp.h"
#include "support/handles.h"

// A mailbox read over POP3 (RFC 1939). The caller's thread sends a command and keeps its windows alive while it waits;
// a reader thread collects what the server sends. A function without a result has left the reason in the last text.
struct CPop3Session {
    CPop3Session();
    ~CPop3Session();
    CPop3Session(const CPop3Session&) = delete;
    CPop3Session& operator=(const CPop3Session&) = delete;

    DWORD reply_timeout_ms = 10000;  // for a server that sends nothing; ten times that for a whole reply
    std::string apop_timestamp;      // of the greeting, brackets included; empty when the server does not know APOP

    // The caller's thread only.
    std::optional<SocketLibrary> network;
    UniqueSocket socket;
    UniqueHandle reader_thread;
    bool waiting = false;

    UniqueHandle reply_event;  // a reply is complete or will never be
    UniqueHandle exit_event;   // the reader thread is to end

    // Both threads, under the lock.
    std::mutex lock;
    bool connected = false, logged_in = false;
    bool many_lines_expected = false;
    std::string reply;
    std::string last_text;
};

bool pop3_connect(CPop3Session& session, const std::string& host, uint16_t port);
bool pop3_login(CPop3Session& session, const std::string& user, const std::string& password, bool use_apop);
std::optional<std::vector<std::string>> pop3_list_messages(CPop3Session& session);
std::optional<std::string> pop3_get_header(CPop3Session& session, int message);  // whole reply, as it was sent
std::optional<std::string> pop3_retrieve(CPop3Session& session, int message);    // likewise
std::optional<int> pop3_get_size(CPop3Session& session, int message);
bool pop3_delete_message(CPop3Session& session, int message);
void pop3_disconnect(CPop3Session& session);  // in any state, also from a window's message while a command waits

std::string pop3_last_text(CPop3Session& session);
