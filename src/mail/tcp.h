#pragma once
#include <winsock2.h>

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>

// Connections to mail servers.

// The system's socket library, started for as long as this lives.
class SocketLibrary {
public:
    SocketLibrary() : error_(WSAStartup(MAKEWORD(2, 2), &data_)) {}
    ~SocketLibrary()
    {
        if (!error_)
            WSACleanup();
    }
    SocketLibrary(const SocketLibrary&) = delete;
    SocketLibrary& operator=(const SocketLibrary&) = delete;
    int error() const { return error_; }
    bool has_version_2_2() const { return !error_ && data_.wVersion == MAKEWORD(2, 2); }

private:
    WSADATA data_;
    int error_;
};

class UniqueSocket {
public:
    explicit UniqueSocket(SOCKET socket = INVALID_SOCKET) : socket_(socket) {}
    UniqueSocket(UniqueSocket&& other) noexcept : socket_(std::exchange(other.socket_, INVALID_SOCKET)) {}
    UniqueSocket& operator=(UniqueSocket&& other) noexcept
    {
        std::swap(socket_, other.socket_);
        return *this;
    }
    ~UniqueSocket() { reset(); }

    void reset()
    {
        if (socket_ != INVALID_SOCKET)
            closesocket(std::exchange(socket_, INVALID_SOCKET));
    }
    SOCKET get() const { return socket_; }
    explicit operator bool() const { return socket_ != INVALID_SOCKET; }

private:
    SOCKET socket_;
};

enum class Connecting { done, unknown_host, no_socket, refused };
// Tries the addresses of the host, a name or an address, one after the other.
Connecting tcp_connect(const std::string& host, uint16_t port, UniqueSocket& socket);
bool tcp_send(const UniqueSocket& socket, std::string_view text);  // all of it

// A command or header line takes no text of a caller that would end it early.
inline bool has_line_break(std::string_view text)
{
    return text.find_first_of(std::string_view("\r\n\0", 3)) != std::string_view::npos;
}
