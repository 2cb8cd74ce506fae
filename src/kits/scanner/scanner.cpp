#include "kits/scanner/scanner.h"

#include "kits/imaging/dib_conversion.h"
#include "kits/scanner/twain.h"
#include "support/handles.h"

static TwainEntry system_twain()
{
    for (const char* name : {"twaindsm.dll", "twain_32.dll"})
        if (const HMODULE library = LoadLibraryA(name))
            if (const FARPROC entry = GetProcAddress(library, "DSM_Entry"))
                return reinterpret_cast<TwainEntry>(entry);
    return nullptr;
}
TwainEntry (*load_twain)() = system_twain;

static TwainIdentity this_program()
{
    constexpr uint16_t german = 6, germany = 49;
    return {.major = 1,
            .language = german,
            .country = germany,
            .version = "1.0",
            .protocol_major = 1,
            .protocol_minor = 9,
            .groups = twain_control | twain_image,
            .maker = "Quorvantel",
            .family = "Quorvantel",
            .name = "Quorvantel"};
}

// The manager of all sources, open as long as this lives
class Manager {
public:
    explicit Manager(HWND owner) : entry_(load_twain()), owner_(owner)
    {
        is_open_ = entry_ && ask(twain_control, twain_owner, twain_open_manager, &owner_) == twain_success;
    }
    ~Manager()
    {
        if (is_open_)
            ask(twain_control, twain_owner, twain_close_manager, &owner_);
    }
    Manager(const Manager&) = delete;
    Manager& operator=(const Manager&) = delete;
    explicit operator bool() const { return is_open_; }

    int ask(uint32_t group, uint16_t data, uint16_t message, void* content, TwainIdentity* source = nullptr)
    {
        return entry_(&program_, source, group, data, message, content);
    }

private:
    TwainIdentity program_ = this_program();
    const TwainEntry entry_;
    HWND owner_;
    bool is_open_ = false;
};

// The scanner that the user chose, open as long as this lives
class Source {
public:
    explicit Source(Manager& manager) : manager_(manager)
    {
        is_open_ = manager_.ask(twain_control, twain_identity, twain_open_source, &source_) == twain_success;
    }
    ~Source()
    {
        if (is_open_)
            manager_.ask(twain_control, twain_identity, twain_close_source, &source_);
    }
    Source(const Source&) = delete;
    Source& operator=(const Source&) = delete;
    explicit operator bool() const { return is_open_; }

    int ask(uint32_t group, uint16_t data, uint16_t message, void* content)
    {
        return manager_.ask(group, data, message, content, &source_);
    }

private:
    Manager& manager_;
    TwainIdentity source_ = {};  // without a name: the chosen one
    bool is_open_ = false;
};

// Its window gets its messages through the program's loop. True when a picture is ready, false when the user closes it.
static bool wait_for_picture(Source& source)
{
    MSG message;
    while (GetMessageA(&message, nullptr, 0, 0) > 0) {
        TwainEvent event = {&message, 0};
        if (source.ask(twain_control, twain_event, twain_process_event, &event) == twain_other_event) {
            TranslateMessage(&message);
            DispatchMessageA(&message);
        }
        if (event.notice == twain_picture_ready || event.notice == twain_user_closes)
            return event.notice == twain_picture_ready;
    }
    PostQuitMessage(static_cast<int>(message.wParam));
    return false;
}

static Dib take_picture(Source& source)
{
    HGLOBAL memory = nullptr;
    const bool is_done = source.ask(twain_image, twain_whole_picture, twain_get, &memory) == twain_picture_done;
    const UniqueGlobal picture(memory);
    TwainPending pending = {};
    source.ask(twain_control, twain_pending, twain_end_picture, &pending);
    if (pending.count)
        source.ask(twain_control, twain_pending, twain_reset, &pending);  // further pages are not wanted
    return is_done && memory ? dib_from_packed(LockedGlobal(memory).bytes()) : Dib();
}

bool scanner_choose(HWND owner)
{
    Manager manager(owner);
    TwainIdentity chosen = {};
    return manager && manager.ask(twain_control, twain_identity, twain_choose_source, &chosen) != twain_failure;
}

ScannedPage scanner_scan_page(HWND owner)
{
    Manager manager(owner);
    if (!manager)
        return {};
    Source source(manager);
    if (!source)
        return {};
    ScannedPage page = {true};
    TwainUserInterface window = {TRUE, TRUE, owner};
    const int enabled = source.ask(twain_control, twain_user_interface, twain_enable_source, &window);
    if (enabled != twain_success && enabled != twain_check_status)
        return page;
    const bool was_enabled = !EnableWindow(owner, FALSE);
    if (wait_for_picture(source))
        page.picture = take_picture(source);
    EnableWindow(owner, was_enabled);
    source.ask(twain_control, twain_user_interface, twain_disable_source, &window);
    return page;
}
