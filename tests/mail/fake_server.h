#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <thread>

#include "mail/tcp.h"

// A server for one connection that plays a script, to show what real servers do only on bad days.
class FakeServer {
public:
    explicit FakeServer(std::function<void(FakeServer&)> script)
    {
        listener_ = UniqueSocket(socket(AF_INET, SOCK_STREAM, IPPROTO_TCP));
        sockaddr_in address = {};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        int size = sizeof address;
        bind(listener_.get(), reinterpret_cast<sockaddr*>(&address), size);
        listen(listener_.get(), 1);
        getsockname(listener_.get(), reinterpret_cast<sockaddr*>(&address), &size);
        port_ = ntohs(address.sin_port);
        thread_ = std::thread([this, script = std::move(script)] {
            client_ = UniqueSocket(accept(listener_.get(), nullptr, nullptr));
            const int at_once = 1;  // each piece in a packet of its own
            setsockopt(client_.get(), IPPROTO_TCP, TCP_NODELAY, reinterpret_cast<const char*>(&at_once),
                       sizeof at_once);
            script(*this);
            client_.reset();
        });
    }
    ~FakeServer() { join(); }
    void join()
    {
        listener_.reset();  // if nobody came
        if (thread_.joinable())
            thread_.join();
    }

    uint16_t port() const { return port_; }

    // For the script:
    void send(std::string_view text)
    {
        tcp_send(client_, text);
        Sleep(30);  // so that the client reads it before the next piece comes
    }
    std::string next_line()  // without its end; empty when the client has gone
    {
        std::string line;
        for (char c; recv(client_.get(), &c, 1, 0) == 1 && c != '\n';)
            if (c != '\r')
                line += c;
        lines += line + "\n";
        return line;
    }
    std::string answer(std::string_view text)
    {
        std::string line = next_line();
        send(text);
        return line;
    }

    std::string lines;  // all that was read, to look at when the script has ended

private:
    SocketLibrary network_;
    UniqueSocket listener_, client_;
    uint16_t port_;
    std::thread thread_;
};
