#include "mail/smtp_client.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>

#include "support/clock.h"

static bool failed(const char* reason)
{
    printf("%s\r\n", reason);
    return false;
}

CSmtpConnection::CSmtpConnection()
{
    if (network.error())
        printf("WSAStartup %d\r\n", network.error());
    else if (!network.has_version_2_2())
        failed("Can't find a useable WinSock DLL");
}

CSmtpConnection::~CSmtpConnection()
{
    if (connected)
        smtp_quit(*this);
}

// ---- Commands

static void set_patience(CSmtpConnection& connection, int direction, DWORD milliseconds)
{
    setsockopt(connection.socket.get(), SOL_SOCKET, direction, reinterpret_cast<const char*>(&milliseconds),
               sizeof milliseconds);
}

// The code of a reply, which may have several lines; 0 when the connection ended or the server sends no reply.
static int read_reply(CSmtpConnection& connection)
{
    constexpr size_t longest_reply = 65536;
    std::string reply;
    char buffer[4096];
    const uint64_t end = clock_ms() + connection.patience_ms;
    for (uint64_t now; reply.size() < longest_reply && (now = clock_ms()) < end;) {
        set_patience(connection, SO_RCVTIMEO, static_cast<DWORD>(end - now));
        const int count = recv(connection.socket.get(), buffer, sizeof buffer, 0);
        if (count <= 0)
            break;
        reply.append(buffer, count);
        if (!reply.ends_with('\n'))
            continue;
        const size_t before_last = reply.rfind('\n', reply.size() - 2);
        const size_t last_line = before_last == std::string::npos ? 0 : before_last + 1;
        if (reply.size() < last_line + 4 || reply[last_line + 3] != '-')
            return atoi(reply.c_str() + last_line);
    }
    connection.socket.reset();  // a late reply would be taken for the next one
    return 0;
}

static bool send_text(CSmtpConnection& connection, const std::string& text)
{
    if (tcp_send(connection.socket, text))
        return true;
    printf("Socket send error: %d\r\n", WSAGetLastError());
    return false;
}

// The code of the server's reply.
static int command(CSmtpConnection& connection, const std::string& line)
{
    if (has_line_break(line) || !send_text(connection, line + "\r\n"))
        return 0;
    return read_reply(connection);
}

// ---- Connection

static uint16_t usual_port()
{
    const servent* service = getservbyname("mail", "tcp");
    return service ? ntohs(static_cast<u_short>(service->s_port)) : 25;
}

// How this computer introduces itself.
static std::string own_name()
{
    char name[256] = "";
    gethostname(name, sizeof name - 1);
    const std::string_view host = name;
    constexpr const char* allowed = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-.";
    return host.empty() || host.find_first_not_of(allowed) != std::string_view::npos ? "localhost" : name;
}

bool smtp_connect(CSmtpConnection& connection, const std::string& host, uint16_t port)
{
    if (connection.connected)
        smtp_quit(connection);
    connection.socket.reset();
    if (tcp_connect(host, port ? port : usual_port(), connection.socket) != Connecting::done)
        return failed("Invalid socket");

    set_patience(connection, SO_SNDTIMEO, connection.patience_ms);
    connection.connected = read_reply(connection) == 220 && command(connection, "HELO " + own_name()) == 250;
    return connection.connected;
}

bool smtp_quit(CSmtpConnection& connection)
{
    if (!connection.connected)
        return failed("Not connected to server!");
    connection.connected = false;
    const bool sent = send_text(connection, "QUIT\r\n");
    if (sent)
        read_reply(connection);
    connection.socket.reset();
    return sent;
}

// ---- Message

static std::string full_address(const CSmtpRecipient& recipient)
{
    return recipient.name + "<" + recipient.address + ">";
}

static std::string joined(const std::vector<CSmtpRecipient>& recipients)
{
    std::string text;
    for (const CSmtpRecipient& recipient : recipients)
        text += (text.empty() ? "" : ",") + full_address(recipient);
    return text;
}

// English in every system, as mail servers want it.
static std::string current_date()
{
    constexpr const char* days[] = {"Sun", "Mon", "Tue", "Wed", "Thu", "Fri", "Sat"};
    constexpr const char* months[] = {"Jan", "Feb", "Mar", "Apr", "May", "Jun",
                                      "Jul", "Aug", "Sep", "Oct", "Nov", "Dec"};
    SYSTEMTIME now;
    GetSystemTime(&now);
    char text[64];
    snprintf(text, sizeof text, "%s, %02d %s %d %02d:%02d:%02d +0000", days[now.wDayOfWeek], now.wDay,
             months[now.wMonth - 1], now.wYear, now.wHour, now.wMinute, now.wSecond);
    return text;
}

std::optional<std::string> smtp_format_header(const CSmtpConnection& connection)
{
    if (connection.to.empty()) {
        failed("Please add a message recipient!");
        return std::nullopt;
    }
    std::vector<std::string> lines = {
        "DATE: " + current_date(),
        "FROM: " + full_address({connection.sender_address, connection.sender_name}),
        "To: " + joined(connection.to),
        "Cc: " + joined(connection.cc),
    };
    if (!connection.subject.empty())
        lines.push_back("Subject: " + connection.subject);
    lines.push_back("MIME-Version: 1.0");
    lines.push_back("Content-type: text/plain; charset=US-ASCII");

    std::string header;
    for (const std::string& line : lines) {
        if (has_line_break(line))
            return std::nullopt;
        header += line + "\r\n";
    }
    return header + "\r\n";
}

// Whole lines, and one more dot before those that begin with one: a dot alone would end the message.
static std::string lines_to_send(const std::string& body)
{
    std::string text;
    bool at_line_start = true;
    for (size_t i = 0; i < body.size(); ++i) {
        const char c = body[i];
        if (at_line_start && c == '.')
            text += '.';
        at_line_start = c == '\n' || (c == '\r' && body.substr(i + 1, 1) != "\n");
        if (at_line_start)
            text += "\r\n";
        else if (c != '\r')
            text += c;
    }
    return text;
}

static bool accepts_recipients(CSmtpConnection& connection, const std::vector<CSmtpRecipient>& recipients)
{
    return std::all_of(recipients.begin(), recipients.end(), [&](const CSmtpRecipient& recipient) {
        const int code = command(connection, "RCPT TO: <" + recipient.address + ">");
        return code == 250 || code == 251;  // 251: taken, will be forwarded
    });
}

bool smtp_send_message(CSmtpConnection& connection)
{
    if (connection.sender_address.empty())
        return failed("Please specifiy a sender email address");
    const auto header = smtp_format_header(connection);
    if (!header)
        return failed("Failed to format message header");

    return command(connection, "MAIL FROM: <" + connection.sender_address + ">") == 250 &&
           accepts_recipients(connection, connection.to) && accepts_recipients(connection, connection.cc) &&
           accepts_recipients(connection, connection.bcc) && command(connection, "DATA") == 354 &&
           send_text(connection, *header + lines_to_send(connection.body) + "\r\n.\r\n") &&
           read_reply(connection) == 250;
}
