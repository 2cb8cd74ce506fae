#include "ui/choosers.h"

#include <commctrl.h>
#include <shlobj.h>

#include <algorithm>
#include <sstream>
#include <vector>

#include "strings_main.h"
#include "support/com.h"
#include "support/foremost.h"
#include "support/message.h"
#include "support/paths.h"
#include "support/settings.h"
#include "ui/dialog_parts.h"
#include "ui/questions.h"

static BOOL system_open_dialog(OPENFILENAMEW& dialog) { return GetOpenFileNameW(&dialog); }
static BOOL system_save_dialog(OPENFILENAMEW& dialog) { return GetSaveFileNameW(&dialog); }
static BOOL system_color_dialog(CHOOSECOLORA& dialog) { return ChooseColorA(&dialog); }
BOOL (*run_open_dialog)(OPENFILENAMEW&) = system_open_dialog;
BOOL (*run_save_dialog)(OPENFILENAMEW&) = system_save_dialog;
BOOL (*run_color_dialog)(CHOOSECOLORA&) = system_color_dialog;

// The system says nothing when it could not show its dialog.
static void tell_dialog_failure(HWND owner, DWORD error)
{
    if (error == CDERR_DIALOGFAILURE)
        ui_error(owner, txt::nicht_genuegend_speicherplatz_um_9600);
    else if (error)
        ui_error(owner, ui_string(txt::fehler) + " " + std::to_string(error));
}

static std::optional<std::string> choose_file(HWND owner, FileChoice& choice, BOOL (*run)(OPENFILENAMEW&), DWORD flags)
{
    std::wstring filter = to_wide(choice.filter);
    std::replace(filter.begin(), filter.end(), L'|', L'\0');
    filter += std::wstring(2, L'\0');
    // One whose drive is away would be the system's reason to show that of the program.
    const bool has_folder = choice.folder.empty() || folder_exists(choice.folder);
    // "D:" alone is the folder where the program works on that drive.
    const std::wstring folder = wide_path(has_folder ? with_backslash(choice.folder) : known_folder(CSIDL_PERSONAL)),
                       title = to_wide(choice.title), page = to_wide(choice.dialog ? choice.dialog : "");
    std::vector<wchar_t> path(32768);
    wide_path(choice.name).copy(path.data(), path.size() - 1);

    OPENFILENAMEW dialog = {};
    dialog.lStructSize = sizeof dialog;
    dialog.hwndOwner = foremost(owner);
    dialog.lpstrFilter = choice.filter.empty() ? nullptr : filter.c_str();
    dialog.nFilterIndex = choice.filter_index;
    dialog.lpstrFile = path.data();
    dialog.nMaxFile = static_cast<DWORD>(path.size());
    dialog.lpstrInitialDir = folder.empty() ? nullptr : folder.c_str();
    dialog.lpstrTitle = title.empty() ? nullptr : title.c_str();
    dialog.Flags = OFN_EXPLORER | OFN_HIDEREADONLY | OFN_NOCHANGEDIR | flags;
    if (choice.dialog) {
        dialog.Flags |= OFN_ENABLETEMPLATE | OFN_ENABLEHOOK;
        dialog.hInstance = GetModuleHandleA(nullptr);
        dialog.lpTemplateName = page.c_str();
        dialog.lpfnHook = choice.procedure;
        dialog.lCustData = reinterpret_cast<LPARAM>(choice.record);
    }
    if (!run(dialog)) {
        tell_dialog_failure(owner, CommDlgExtendedError());
        return std::nullopt;
    }
    choice.filter_index = static_cast<int>(dialog.nFilterIndex);
    const std::string chosen = take_chosen_path(owner, path.data());
    return chosen.empty() ? std::nullopt : std::optional(chosen);
}

// Of each kind in the filter, such as "*.vit;*.vms"
static std::vector<std::string> offered_patterns(const FileChoice& choice)
{
    std::vector<std::string> parts(1);  // name and pattern of each kind, in turn
    for (const char letter : choice.filter)
        if (letter == '|' || letter == '\0')
            parts.emplace_back();
        else
            parts.back() += letter;
    std::vector<std::string> patterns;
    for (size_t i = 1; i < parts.size(); i += 2)
        patterns.push_back(parts[i]);
    return patterns;
}

// Such as ".vit" and ".vms"; none for all files.
static std::vector<std::string> extensions_in(const std::string& patterns)
{
    std::vector<std::string> extensions;
    std::istringstream parts(patterns);
    for (std::string pattern; std::getline(parts, pattern, ';');)
        if (const std::string extension = file_extension(pattern); extension != ".*")
            extensions.push_back(extension);
    return extensions;
}

static std::vector<std::string> chosen_extensions(const FileChoice& choice)
{
    const std::vector<std::string> patterns = offered_patterns(choice);
    const size_t place = std::max(choice.filter_index, 1) - 1;
    return extensions_in(place < patterns.size() ? patterns[place] : "");
}

bool ui_is_of_kind(const std::string& path, const std::string& patterns)
{
    return std::ranges::any_of(extensions_in(patterns),
                               [&path](const std::string& extension) { return has_extension(path, extension); });
}

using ChooseFile = std::optional<std::string>(HWND owner, FileChoice& choice);

static std::optional<std::string> choose_where_user_was_last(HWND owner, FileChoice& choice, ChooseFile& choose)
{
    if (!choice.last_folder)
        return choose(owner, choice);
    if (const std::string folder = ini_read("Path", choice.last_folder); folder_exists(folder))
        choice.folder = folder;
    const auto path = choose(owner, choice);
    if (path)
        ini_write("Path", choice.last_folder, app_get_folder(*path));
    return path;
}

static void show_typed_again(FileChoice& choice, const std::string& path)
{
    choice.folder = app_get_folder(path);
    choice.name = app_get_file_name(path);
}

// The system would look for a name as it was typed, before anything is added to it. So it gives any name, and the
// dialog comes again when there is no such file.
static std::optional<std::string> choose_to_open(HWND owner, FileChoice& choice)
{
    for (;;) {
        const auto path = choose_file(owner, choice, run_open_dialog, OFN_PATHMUSTEXIST);
        if (!path || file_exists(*path))
            return path;
        const std::vector<std::string> extensions = chosen_extensions(choice);
        for (const std::string& extension : extensions)
            if (file_exists(*path + extension))
                return *path + extension;
        if (choice.may_be_new)
            return extensions.empty() ? *path : with_extension(*path, extensions.front());
        ui_error(owner, fill_in(txt::die_datei_prozent_s_ist_nicht, {*path}));
        show_typed_again(choice, *path);
    }
}

static std::optional<std::string> choose_to_save(HWND owner, FileChoice& choice)
{
    for (;;) {
        const auto path = choose_file(owner, choice, run_save_dialog, OFN_OVERWRITEPROMPT | OFN_PATHMUSTEXIST);
        const auto is_told = [&path](const std::string& patterns) { return ui_is_of_kind(*path, patterns); };
        if (!path || std::ranges::any_of(offered_patterns(choice), is_told))
            return path;
        const std::string whole = *path + chosen_extensions(choice).at(0);  // "Größe 2.5" has none yet
        if (ui_may_replace(owner, whole, txt::hinweis))                     // the system has asked about another name
            return whole;
        show_typed_again(choice, *path);
    }
}

std::optional<std::string> ui_choose_open_file(HWND owner, FileChoice& choice)
{
    return choose_where_user_was_last(owner, choice, choose_to_open);
}

std::optional<std::string> ui_choose_save_file(HWND owner, FileChoice& choice)
{
    return choose_where_user_was_last(owner, choice, choose_to_save);
}

std::optional<COLORREF> ui_choose_color(HWND owner, COLORREF current)
{
    static std::vector<COLORREF> own_colors(16, RGB(255, 255, 255));  // the user's, as long as the program runs
    CHOOSECOLORA dialog = {};
    dialog.lStructSize = sizeof dialog;
    dialog.hwndOwner = foremost(owner);
    dialog.rgbResult = current;
    dialog.lpCustColors = own_colors.data();
    dialog.Flags = CC_FULLOPEN | CC_RGBINIT;
    if (!run_color_dialog(dialog))
        return std::nullopt;
    return dialog.rgbResult;
}

struct FolderBrowsing {
    const std::string& first;   // shown when it opens
    std::string selected = {};  // in the tree; empty for what is no folder, such as the network
    std::string typed = {};     // into its text field, wherever the tree stands
};

// Posted, since the tree may take the focus and put another folder into the field after the dialog was set up.
constexpr UINT show_first_folder = WM_APP;

static HWND text_field(HWND window) { return FindWindowExA(window, nullptr, "Edit", nullptr); }

// The field shows but the name of the selected folder: who changes that means one beside it, or one below.
static std::string typed_folder(const FolderBrowsing& dialog, const std::string& typed)
{
    if (is_absolute_path(typed) || dialog.selected.empty())
        return typed;
    const std::string below = join_path(dialog.selected, typed);
    return folder_exists(below) ? below : join_path(app_get_folder(dialog.selected), typed);
}

// Not every Windows reads the field by itself.
static LRESULT CALLBACK take_typed_folder(HWND window, UINT message, WPARAM wparam, LPARAM lparam, UINT_PTR,
                                          DWORD_PTR data)
{
    auto& dialog = *reinterpret_cast<FolderBrowsing*>(data);
    if (message == show_first_folder) {
        SetWindowTextA(text_field(window), dialog.first.c_str());
        dialog.selected = dialog.first;  // the tree may not get there, as to a hidden folder
    }
    if (message == WM_COMMAND && LOWORD(wparam) == IDOK) {
        wchar_t text[1024] = L"";
        GetWindowTextW(text_field(window), text, std::size(text));
        const std::string typed = trimmed(take_chosen_path(window, text));
        if (typed.empty() && *text)
            return 0;
        const bool is_told = is_absolute_path(typed) || SendMessageA(text_field(window), EM_GETMODIFY, 0, 0);
        dialog.typed = is_told && !typed.empty() ? typed_folder(dialog, typed) : "";
        if (!dialog.typed.empty() && !(is_absolute_path(dialog.typed) && folder_exists(dialog.typed))) {
            ui_error(window, fill_in(txt::der_ordner_ist_nicht_vorhanden, {typed}));
            return 0;
        }
    }
    return DefSubclassProc(window, message, wparam, lparam);
}

static std::wstring path_of_items(LPCITEMIDLIST items)
{
    wchar_t path[MAX_PATH];
    return SHGetPathFromIDListW(items, path) ? path : L"";
}

static int CALLBACK set_up_folder_dialog(HWND window, UINT message, LPARAM items, LPARAM data)
{
    auto& dialog = *reinterpret_cast<FolderBrowsing*>(data);
    if (message == BFFM_SELCHANGED)
        dialog.selected = take_path(path_of_items(reinterpret_cast<LPCITEMIDLIST>(items)));
    if (message != BFFM_INITIALIZED)
        return 0;
    SetWindowSubclass(window, take_typed_folder, 1, static_cast<DWORD_PTR>(data));
    if (folder_exists(dialog.first)) {
        SendMessageA(window, BFFM_SETSELECTIONA, TRUE, reinterpret_cast<LPARAM>(dialog.first.c_str()));
        PostMessageA(window, show_first_folder, 0, 0);
    }
    return 0;
}

static std::optional<std::string> system_folder_dialog(HWND owner, const std::string& title, const std::string& first)
{
    const ComUse com;
    FolderBrowsing dialog = {first};
    BROWSEINFOA browser = {};
    browser.hwndOwner = foremost(owner);
    browser.lpszTitle = title.c_str();
    browser.ulFlags = BIF_RETURNONLYFSDIRS | BIF_NEWDIALOGSTYLE | BIF_EDITBOX;
    browser.lpfn = set_up_folder_dialog;
    browser.lParam = reinterpret_cast<LPARAM>(&dialog);

    std::optional<std::string> folder;
    if (LPITEMIDLIST items = SHBrowseForFolderA(&browser)) {
        folder = dialog.typed.empty() ? take_chosen_path(owner, path_of_items(items)) : dialog.typed;
        CoTaskMemFree(items);
    }
    return folder && folder->empty() ? std::nullopt : folder;
}
std::optional<std::string> (*run_folder_dialog)(HWND, const std::string&, const std::string&) = system_folder_dialog;

std::optional<std::string> ui_choose_folder(HWND owner, const std::string& shown_first)
{
    return run_folder_dialog(owner, ui_string(txt::durchsuchen_32760), shown_first);
}

void ui_browse_folder_to_control(HWND dialog, int control)
{
    if (auto folder = ui_choose_folder(dialog, ui_get_text(dialog, control)))
        ui_set_text(dialog, control, *folder);
}
