#pragma once
#include <windows.h>

#include <atomic>
#include <mutex>
#include <string>

#include "support/handles.h"

// A barcode scanner at a serial port. It sends what it reads as characters.

struct ScannerPort {
    int number = 1;  // COM1 to COM4, 5 = a device that calls itself TELNET
    int baud_rate = 9600, data_bits = 8, parity = NOPARITY, stop_bits = ONESTOPBIT;
    bool hardware_handshake = true;
};
ScannerPort scan_load_port_setting();  // only the number is kept for the next time
void scan_keep_port_setting(const ScannerPort& port);

constexpr UINT scan_received = WM_APP + 1;  // to the window that listens: take_received() has something

// A thread of its own waits for characters. At its end the connection is closed.
class ScanConnection {
public:
    ScanConnection() = default;
    ~ScanConnection() { close(); }
    ScanConnection(const ScanConnection&) = delete;
    ScanConnection& operator=(const ScanConnection&) = delete;

    bool open(const ScannerPort& port, HWND listener);  // false: there is no such port, or another program has it
    void close();
    bool is_open() const { return static_cast<bool>(reader_); }
    bool apply(const ScannerPort& port);  // other settings for the open port
    std::string take_received();

private:
    static DWORD WINAPI read(void* connection);

    UniqueHandle port_, reader_;
    HWND listener_ = nullptr;
    std::atomic<bool> closing_ = false;
    std::mutex lock_;
    std::string received_;
};
