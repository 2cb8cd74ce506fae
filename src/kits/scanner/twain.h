#pragma once
#include <windows.h>

#include <cstdint>

// What the program uses of TWAIN, the interface to scanners and cameras. Each device is a "source" of its manager.

#pragma pack(push, 2)
struct TwainIdentity {
    uint32_t id = 0;  // given by the manager
    uint16_t major = 0, minor = 0, language = 0, country = 0;
    char version[34] = "";
    uint16_t protocol_major = 0, protocol_minor = 0;
    uint32_t groups = 0;
    char maker[34] = "", family[34] = "", name[34] = "";
};
struct TwainUserInterface {
    uint16_t is_shown, is_modal;
    HANDLE owner;
};
struct TwainEvent {
    MSG* message;
    uint16_t notice;  // what it means to the program, a TwainMessage
};
struct TwainPending {
    uint16_t count;
    uint32_t reserved;
};
#pragma pack(pop)

enum TwainGroup : uint32_t { twain_control = 1, twain_image = 2 };
enum TwainData : uint16_t {
    twain_event = 2,
    twain_identity = 3,
    twain_owner = 4,
    twain_pending = 5,
    twain_user_interface = 9,
    twain_whole_picture = 0x104
};
enum TwainMessage : uint16_t {
    twain_get = 1,
    twain_reset = 7,
    twain_picture_ready = 0x101,
    twain_user_closes = 0x102,
    twain_open_manager = 0x301,
    twain_close_manager = 0x302,
    twain_open_source = 0x401,
    twain_close_source = 0x402,
    twain_choose_source = 0x403,
    twain_disable_source = 0x501,
    twain_enable_source = 0x502,
    twain_process_event = 0x601,
    twain_end_picture = 0x701
};
enum TwainResult : uint16_t {
    twain_success,
    twain_failure,
    twain_check_status,
    twain_cancel,
    twain_its_event,
    twain_other_event,
    twain_picture_done
};

using TwainEntry = uint16_t(WINAPI*)(TwainIdentity* program, TwainIdentity* source, uint32_t group, uint16_t data,
                                     uint16_t message, void* content);

extern TwainEntry (*load_twain)();  // none = not installed; tests put their own manager here
