#include "mail/pop3_session.h"

#include <wincrypt.h>

#include <algorithm>
#include <cstdlib>
#include <new>

#include "mail/library.h"
#include "support/clock.h"

constexpr size_t largest_reply = 64u << 20;

CPop3Session::CPop3Session()
    : reply_event(CreateEventA(nullptr, TRUE, FALSE, nullptr)), exit_event(CreateEventA(nullptr, TRUE, FALSE, nullptr))
{
}

std::string pop3_last_text(CPop3Session& session)
{
    const std::lock_guard guard(session.lock);
    return session.last_text;
}

// For `return pop3_set_error(...)` in functions of either result.
struct Failed {
    operator bool() const { return false; }
    template <class T>
    operator std::optional<T>() const
    {
        return std::nullopt;
    }
};

static Failed pop3_set_error(CPop3Session& session, const char* text)
{
    const std::lock_guard guard(session.lock);
    session.last_text = text;
    return {};
}

static Failed drop_connection(CPop3Session& session, const char* text)
{
    const std::lock_guard guard(session.lock);
    session.connected = session.logged_in = false;
    session.last_text = text;
    return {};
}

static bool is_connected(CPop3Session& session)
{
    const std::lock_guard guard(session.lock);
    return session.connected;
}

// ---- Reader thread

// The end of a reply is looked for in all of it: neither its last line nor a packet of the network tells alone.
static bool is_whole_reply(const std::string& reply, bool many_lines)
{
    if (!reply.ends_with("\r\n"))
        return false;
    return !many_lines || reply.starts_with('-') || reply.ends_with("\r\n.\r\n");
}

static bool append_reply(CPop3Session& session, const char* bytes, size_t count)
{
    const std::lock_guard guard(session.lock);
    if (session.reply.size() + count > largest_reply)
        return false;
    try {
        session.reply.append(bytes, count);
    } catch (const std::bad_alloc&) {
        return false;
    }
    return true;
}

// Takes all that has arrived. Gives the reason when nothing more will come.
static const char* receive(CPop3Session& session)
{
    char buffer[16384];
    for (;;) {
        const int count = recv(session.socket.get(), buffer, sizeof buffer, 0);
        if (count == 0)
            return "Connection Closed!";
        if (count < 0)
            return WSAGetLastError() == WSAEWOULDBLOCK ? nullptr : "Socket Read Error!";
        if (!append_reply(session, buffer, count))
            return "Memory Error!";
    }
}

static void tell_whole_reply(CPop3Session& session)
{
    const std::lock_guard guard(session.lock);
    if (is_whole_reply(session.reply, session.many_lines_expected))
        SetEvent(session.reply_event.get());
}

// Gives the reason for its end.
static const char* read_replies(CPop3Session& session)
{
    const UniqueHandle socket_event(WSACreateEvent());
    if (!socket_event)
        return "WSACreateEvent error!";
    if (WSAEventSelect(session.socket.get(), socket_event.get(), FD_READ | FD_CLOSE))
        return "Event Select Error!";

    const HANDLE events[] = {session.exit_event.get(), socket_event.get()};
    for (;;) {
        const DWORD event = WSAWaitForMultipleEvents(2, events, FALSE, WSA_INFINITE, FALSE);
        WSANETWORKEVENTS network;
        if (event == WSA_WAIT_EVENT_0)
            return "Exit Thread!";
        if (event != WSA_WAIT_EVENT_0 + 1 || WSAEnumNetworkEvents(session.socket.get(), socket_event.get(), &network))
            return "The network subsystem has failed!";
        if (const char* end = receive(session))
            return end;
        tell_whole_reply(session);
        if (network.lNetworkEvents & FD_CLOSE)
            return "Connection Closed!";
    }
}

static DWORD WINAPI pop3_reader_thread(void* argument)
{
    CPop3Session& session = *static_cast<CPop3Session*>(argument);
    drop_connection(session, read_replies(session));
    SetEvent(session.reply_event.get());  // whoever waits takes what has come
    FreeLibraryAndExitThread(mail_module(), 0);
}

// The thread holds the library: its code must not go while it runs, whatever the caller unloads.
static bool start_reader(CPop3Session& session)
{
    HMODULE library;
    if (!GetModuleHandleExA(GET_MODULE_HANDLE_EX_FLAG_FROM_ADDRESS, reinterpret_cast<const char*>(mail_module()),
                            &library))
        return false;
    session.reader_thread = UniqueHandle(CreateThread(nullptr, 0, pop3_reader_thread, &session, 0, nullptr));
    if (!session.reader_thread)
        FreeLibrary(library);
    return static_cast<bool>(session.reader_thread);
}

// ---- Commands

// False when the program is to end; the message stays for its own loop.
static bool pop3_pump_messages()
{
    MSG message;
    while (PeekMessageA(&message, nullptr, 0, 0, PM_REMOVE)) {
        if (message.message == WM_QUIT) {
            PostQuitMessage(static_cast<int>(message.wParam));
            return false;
        }
        TranslateMessage(&message);
        DispatchMessageA(&message);
    }
    return true;
}

static size_t received_bytes(CPop3Session& session)
{
    const std::lock_guard guard(session.lock);
    return session.reply.size();
}

// A reply that did not come in time would be taken for that of the next command, so the connection is given up. A large
// message may take long, but no server needs more than a second for a thousand bytes.
static const char* wait_for_event(CPop3Session& session)
{
    const HANDLE event = session.reply_event.get();
    const uint64_t started = clock_ms(), silence = session.reply_timeout_ms, whole_reply = 10 * silence;
    uint64_t heard = started;
    for (size_t received = 0;;) {
        if (!pop3_pump_messages())
            return "Program ends!";
        const uint64_t now = clock_ms();
        if (const size_t size = received_bytes(session); size != received)
            received = size, heard = now;
        const uint64_t end = std::min(heard + silence, started + whole_reply + received);
        if (now >= end)
            return "Connection TimeOut!";
        const DWORD woken = MsgWaitForMultipleObjects(1, &event, FALSE, static_cast<DWORD>(end - now), QS_ALLINPUT);
        if (woken == WAIT_OBJECT_0)
            return nullptr;
        if (woken == WAIT_FAILED)
            return "Connection TimeOut!";
    }
}

static std::optional<std::string> pop3_wait_reply(CPop3Session& session)
{
    session.waiting = true;
    const char* failure = wait_for_event(session);
    session.waiting = false;
    if (failure)
        return drop_connection(session, failure);

    const std::lock_guard guard(session.lock);
    ResetEvent(session.reply_event.get());
    if (session.reply.empty()) {
        session.last_text = "Receive Buffer is empty!";
        return std::nullopt;
    }
    return std::exchange(session.reply, {});
}

constexpr const char* already_waiting = "Another Command is waiting!";
enum class Reply { one_line, many_lines };

// The server's reply; nothing when there is none or it refuses.
static std::optional<std::string> ask(CPop3Session& session, const std::string& line, Reply kind, const char* refusal)
{
    if (session.waiting)
        return pop3_set_error(session, already_waiting);
    if (!is_connected(session))
        return pop3_set_error(session, "Socket not Create!");
    if (has_line_break(line))
        return pop3_set_error(session, refusal);
    {
        const std::lock_guard guard(session.lock);
        session.many_lines_expected = kind == Reply::many_lines;
    }
    if (!tcp_send(session.socket, line + "\r\n"))
        return drop_connection(session, "Socket error!");
    auto reply = pop3_wait_reply(session);
    if (reply && reply->starts_with('-'))
        return pop3_set_error(session, refusal);
    return reply;
}

static bool is_logged_in(CPop3Session& session)
{
    const std::lock_guard guard(session.lock);
    if (!session.logged_in)
        session.last_text = session.connected ? "Not Connected!" : "Socket not Create!";
    return session.logged_in;
}

static std::optional<std::string> ask_about(CPop3Session& session, const char* command, int message, Reply kind,
                                            const char* refusal)
{
    if (!is_logged_in(session))
        return std::nullopt;
    return ask(session, command + std::to_string(message), kind, refusal);
}

std::optional<std::string> pop3_get_header(CPop3Session& session, int message)
{
    constexpr const char* lines_of_text = " 12";
    if (!is_logged_in(session))
        return std::nullopt;
    return ask(session, "top " + std::to_string(message) + lines_of_text, Reply::many_lines, "Get Mail Header error!");
}

std::optional<std::string> pop3_retrieve(CPop3Session& session, int message)
{
    return ask_about(session, "retr ", message, Reply::many_lines, "Get Mail error!");
}

bool pop3_delete_message(CPop3Session& session, int message)
{
    return ask_about(session, "dele ", message, Reply::one_line, "Delete Mail error!").has_value();
}

// "+OK 2 200": message and size
std::optional<int> pop3_get_size(CPop3Session& session, int message)
{
    const auto reply = ask_about(session, "list ", message, Reply::one_line, "Get Size error!");
    if (!reply)
        return std::nullopt;
    const size_t blank = reply->find(' ', 4);
    return blank == std::string::npos ? 0 : static_cast<int>(strtol(reply->c_str() + blank, nullptr, 10));
}

std::optional<std::vector<std::string>> pop3_list_messages(CPop3Session& session)
{
    if (!is_logged_in(session))
        return std::nullopt;
    const auto reply = ask(session, "list", Reply::many_lines, "Get Mail List error!");
    if (!reply)
        return std::nullopt;
    std::vector<std::string> lines;
    size_t start = 0;
    for (size_t end; (end = reply->find("\r\n", start)) != std::string::npos; start = end + 2) {
        const bool is_status = start == 0;
        if (std::string line = reply->substr(start, end - start); !is_status && line != ".")
            lines.push_back(std::move(line));
    }
    return lines;
}

// ---- Connection

static std::string apop_timestamp(const std::string& greeting)
{
    for (const char* brackets : {"<>", "()"}) {
        const size_t start = greeting.find(brackets[0]);
        if (start == std::string::npos)
            continue;
        const size_t end = greeting.find(brackets[1], start);
        return end == std::string::npos ? "" : greeting.substr(start, end + 1 - start);
    }
    return "";
}

static bool open_socket(CPop3Session& session, const std::string& host, uint16_t port)
{
    session.network.emplace();
    if (session.network->error())
        return pop3_set_error(session, "Initialize Socket Fail!");
    switch (tcp_connect(host, port, session.socket)) {
    case Connecting::unknown_host:
        return pop3_set_error(session, "Hostname Error!");
    case Connecting::no_socket:
        return pop3_set_error(session, "Create Socket Fail!");
    case Connecting::refused:
        return pop3_set_error(session, "Connect POP3 Server Fail!");
    case Connecting::done:
        break;
    }
    return true;
}

bool pop3_connect(CPop3Session& session, const std::string& host, uint16_t port)
{
    if (session.waiting)
        return pop3_set_error(session, already_waiting);
    pop3_disconnect(session);  // also clears away what a failure left
    ResetEvent(session.reply_event.get());
    ResetEvent(session.exit_event.get());
    if (!open_socket(session, host, port))
        return false;

    session.last_text = "Connect POP3 Server Succeed!";
    session.connected = true;
    session.many_lines_expected = false;
    if (!start_reader(session))
        return drop_connection(session, "Memory Error!");
    const auto greeting = pop3_wait_reply(session);
    if (!greeting)
        return false;
    if (greeting->starts_with('-'))
        return drop_connection(session, "Connect POP3 Server Fail!");
    session.apop_timestamp = apop_timestamp(*greeting);
    return true;
}

static bool log_in(CPop3Session& session, const std::string& user, const std::string& password)
{
    return ask(session, "user " + user, Reply::one_line, "User Name error!") &&
           ask(session, "pass " + password, Reply::one_line, "User or Password error!");
}

static std::string pop3_md5_hex(std::string_view text)
{
    HCRYPTPROV provider = 0;
    HCRYPTHASH hash = 0;
    BYTE digest[16] = {};
    DWORD size = sizeof digest;
    if (CryptAcquireContextA(&provider, nullptr, nullptr, PROV_RSA_FULL, CRYPT_VERIFYCONTEXT) &&
        CryptCreateHash(provider, CALG_MD5, 0, 0, &hash) &&
        CryptHashData(hash, reinterpret_cast<const BYTE*>(text.data()), static_cast<DWORD>(text.size()), 0))
        CryptGetHashParam(hash, HP_HASHVAL, digest, &size, 0);
    if (hash)
        CryptDestroyHash(hash);
    if (provider)
        CryptReleaseContext(provider, 0);

    std::string hex;
    for (BYTE byte : digest)
        for (int digit : {byte >> 4, byte & 15})
            hex += "0123456789abcdef"[digit];
    return hex;
}

// Sends the password only as a digest.
static bool log_in_by_apop(CPop3Session& session, const std::string& user, const std::string& password)
{
    if (is_connected(session) && session.apop_timestamp.empty())
        return pop3_set_error(session, "Apop error!");
    const std::string digest = pop3_md5_hex(session.apop_timestamp + password);
    return ask(session, "apop " + user + " " + digest, Reply::one_line, "Username or Password error!").has_value();
}

bool pop3_login(CPop3Session& session, const std::string& user, const std::string& password, bool use_apop)
{
    if (session.waiting)
        return pop3_set_error(session, already_waiting);
    const bool accepted = use_apop ? log_in_by_apop(session, user, password) : log_in(session, user, password);
    const std::lock_guard guard(session.lock);
    session.logged_in = accepted && session.connected;
    return session.logged_in;
}

// The server deletes what was marked when it reads this; its answer is not waited for.
static void pop3_send_quit(CPop3Session& session)
{
    if (is_logged_in(session) && !tcp_send(session.socket, "quit\r\n"))
        pop3_set_error(session, "Socket error!");
}

static void close_connection(CPop3Session& session)
{
    if (session.reader_thread) {
        SetEvent(session.exit_event.get());
        WaitForSingleObject(session.reader_thread.get(), INFINITE);
        session.reader_thread.reset();
    }
    session.socket.reset();
    session.network.reset();
}

// The reader thread writes into the session as long as it runs.
CPop3Session::~CPop3Session() { close_connection(*this); }

void pop3_disconnect(CPop3Session& session)
{
    pop3_send_quit(session);
    close_connection(session);
    session.reply.clear();
    session.apop_timestamp.clear();
}
