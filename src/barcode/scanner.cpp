#include "barcode/scanner.h"

#include <utility>

#include "support/settings.h"

ScannerPort scan_load_port_setting()
{
    const int number = ini_read_int("Default", "Port", 1);
    return {.number = number >= 1 && number <= 5 ? number : 1};
}

void scan_keep_port_setting(const ScannerPort& port) { ini_write("Default", "Port", port.number); }

static std::string device_name(const ScannerPort& port)
{
    return port.number < 5 ? "COM" + std::to_string(port.number) : "\\\\.\\TELNET";
}

static bool scan_apply_port_settings(HANDLE port, const ScannerPort& settings)
{
    DCB control = {};
    control.DCBlength = sizeof control;
    if (!GetCommState(port, &control))
        return false;
    control.BaudRate = settings.baud_rate;
    control.ByteSize = static_cast<BYTE>(settings.data_bits);
    control.Parity = static_cast<BYTE>(settings.parity);
    control.StopBits = static_cast<BYTE>(settings.stop_bits);
    control.fBinary = TRUE;
    control.fParity = settings.parity != NOPARITY;
    control.fOutxDsrFlow = control.fOutX = control.fInX = FALSE;
    control.fDtrControl = DTR_CONTROL_ENABLE;
    control.fOutxCtsFlow = settings.hardware_handshake;
    control.fRtsControl = settings.hardware_handshake ? RTS_CONTROL_HANDSHAKE : RTS_CONTROL_ENABLE;
    return SetCommState(port, &control);
}

bool ScanConnection::open(const ScannerPort& port, HWND listener)
{
    close();
    port_ = UniqueHandle(
        CreateFileA(device_name(port).c_str(), GENERIC_READ | GENERIC_WRITE, 0, nullptr, OPEN_EXISTING, 0, nullptr));
    // A read returns with the first characters, or without any after a short while so that the reader can end.
    COMMTIMEOUTS waiting = {.ReadIntervalTimeout = MAXDWORD,
                            .ReadTotalTimeoutMultiplier = MAXDWORD,
                            .ReadTotalTimeoutConstant = 100,
                            .WriteTotalTimeoutMultiplier = 0,
                            .WriteTotalTimeoutConstant = 5000};
    if (port_ && scan_apply_port_settings(port_.get(), port) && SetCommTimeouts(port_.get(), &waiting)) {
        listener_ = listener;
        closing_ = false;
        reader_ = UniqueHandle(CreateThread(nullptr, 0, read, this, 0, nullptr));
    }
    if (!reader_)
        port_.reset();
    return is_open();
}

void ScanConnection::close()
{
    closing_ = true;
    if (reader_)
        WaitForSingleObject(reader_.get(), INFINITE);
    reader_.reset();
    port_.reset();
}

bool ScanConnection::apply(const ScannerPort& port) { return is_open() && scan_apply_port_settings(port_.get(), port); }

DWORD WINAPI ScanConnection::read(void* connection)
{
    auto& self = *static_cast<ScanConnection*>(connection);
    char characters[256];
    while (!self.closing_) {
        DWORD count = 0;
        if (!ReadFile(self.port_.get(), characters, sizeof characters, &count, nullptr)) {
            DWORD errors;
            ClearCommError(self.port_.get(), &errors, nullptr);
            Sleep(100);  // a scanner that was unplugged fails at once, again and again
        }
        if (count == 0)
            continue;
        const std::lock_guard guard(self.lock_);
        self.received_.append(characters, count);
        PostMessageA(self.listener_, scan_received, 0, 0);
    }
    return 0;
}

std::string ScanConnection::take_received()
{
    const std::lock_guard guard(lock_);
    return std::exchange(received_, {});
}
