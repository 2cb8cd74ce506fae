#include "mail/tcp.h"

#include <ws2tcpip.h>

#include <algorithm>
#include <cstring>
#include <memory>

struct FreeAddresses {
    void operator()(addrinfo* addresses) const { freeaddrinfo(addresses); }
};

Connecting tcp_connect(const std::string& host, uint16_t port, UniqueSocket& socket)
{
    addrinfo wanted = {};
    wanted.ai_socktype = SOCK_STREAM;
    addrinfo* found = nullptr;
    if (host.empty() || getaddrinfo(host.c_str(), std::to_string(port).c_str(), &wanted, &found) || !found)
        return Connecting::unknown_host;

    const std::unique_ptr<addrinfo, FreeAddresses> addresses(found);
    Connecting result = Connecting::no_socket;
    addrinfo address;
    for (const addrinfo* next = found; next; next = address.ai_next) {
        std::memcpy(&address, next, sizeof address);  // Wine puts the second one at any address of memory
        UniqueSocket attempt(::socket(address.ai_family, SOCK_STREAM, IPPROTO_TCP));
        if (!attempt)
            continue;
        if (connect(attempt.get(), address.ai_addr, static_cast<int>(address.ai_addrlen)) == 0) {
            socket = std::move(attempt);
            return Connecting::done;
        }
        result = Connecting::refused;
    }
    return result;
}

bool tcp_send(const UniqueSocket& socket, std::string_view text)
{
    while (!text.empty()) {
        const int piece = static_cast<int>(std::min<size_t>(text.size(), 1 << 16));
        const int sent = send(socket.get(), text.data(), piece, 0);
        if (sent <= 0)
            return false;
        text.remove_prefix(sent);
    }
    return true;
}
