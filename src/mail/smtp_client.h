#pragma once
#include <optional>
#include <string>
#include <vector>

#include "mail/tcp.h"

// Sends one message of plain text over a mail server (RFC 5321). Reasons of failures go to the standard output.

struct CSmtpRecipient {
    std::string address, name;
};

struct CSmtpConnection {
    CSmtpConnection();
    ~CSmtpConnection();

    std::string sender_address, sender_name, subject, body;
    std::vector<CSmtpRecipient> to, cc, bcc;

    SocketLibrary network;
    UniqueSocket socket;
    bool connected = false;
    DWORD patience_ms = 60000;  // for a whole reply, however slowly it comes
};

bool smtp_connect(CSmtpConnection& connection, const std::string& host, uint16_t port = 0);  // 0 = the usual one
bool smtp_send_message(CSmtpConnection& connection);
bool smtp_quit(CSmtpConnection& connection);

std::optional<std::string> smtp_format_header(const CSmtpConnection& connection);
