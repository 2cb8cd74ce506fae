#include "print/printer.h"

#include <winspool.h>

#include <cmath>
#include <map>
#include <memory>
#include <vector>

#include "formats/format_lookup.h"
#include "strings_main.h"
#include "support/gdi.h"
#include "support/message.h"
#include "ui/dialog_procedure.h"

struct ClosePrinterHandle {
    void operator()(HANDLE printer) const { ClosePrinter(printer); }
};
using UniquePrinter = std::unique_ptr<std::remove_pointer_t<HANDLE>, ClosePrinterHandle>;

static UniquePrinter open_handle(const std::string& name)
{
    HANDLE printer = nullptr;
    std::string changeable = name;
    return UniquePrinter(!name.empty() && OpenPrinterA(changeable.data(), &printer, nullptr) ? printer : nullptr);
}

static std::string port_of(HANDLE printer)
{
    DWORD size = 0;
    GetPrinterA(printer, 2, nullptr, 0, &size);
    Bytes info(size + sizeof(PRINTER_INFO_2A));
    if (!GetPrinterA(printer, 2, info.data(), static_cast<DWORD>(info.size()), &size))
        return {};
    const char* port = reinterpret_cast<PRINTER_INFO_2A*>(info.data())->pPortName;
    return port ? port : "";
}

// What the user has set for printers in their dialogs, by name
static std::map<std::string, Bytes> settings_of_user;

std::optional<Printer> prt_open_printer(const std::string& name)
{
    const UniquePrinter handle = open_handle(name);
    if (!handle)
        return std::nullopt;
    Printer printer = {name, port_of(handle.get()), {}};
    if (const auto kept = settings_of_user.find(name); kept != settings_of_user.end()) {
        printer.settings = kept->second;
        return printer;
    }
    const LONG size = DocumentPropertiesA(nullptr, handle.get(), printer.name.data(), nullptr, nullptr, 0);
    if (size < static_cast<LONG>(sizeof(DEVMODEA)))
        return std::nullopt;
    printer.settings.resize(size);
    if (DocumentPropertiesA(nullptr, handle.get(), printer.name.data(), &printer.mode(), nullptr, DM_OUT_BUFFER) < 0)
        return std::nullopt;
    return printer;
}

static std::string default_printer_name()
{
    DWORD size = 0;
    GetDefaultPrinterA(nullptr, &size);
    std::string name(size, '\0');
    if (size == 0 || !GetDefaultPrinterA(name.data(), &size))
        return {};
    return name.c_str();
}

// ---- The program's own choice. It is no setting: a second window of the program may print on another printer.

static std::string program_printer;

void prt_keep_program_printer(const std::string& name) { program_printer = name; }

void prt_keep_program_printer(const Printer& printer)
{
    program_printer = printer.name;
    settings_of_user[printer.name] = printer.settings;
}

void prt_forget_settings(const std::string& printer) { settings_of_user.erase(printer); }

std::string prt_program_printer_name()
{
    return open_handle(program_printer) ? program_printer : default_printer_name();
}

constexpr DialogLook missing_look = {
    .position_key = "NoprinterDialog", .title = txt::hinweis, .banner = txt::drucken_4100};

static void on_missing_command(HWND dialog, int control, int)
{
    if (control == IDOK || control == IDCANCEL)
        EndDialog(dialog, IDOK);
}

std::optional<Printer> prt_current_printer(HWND owner)
{
    std::optional<Printer> printer = prt_open_printer(prt_program_printer_name());
    if (printer)
        prt_set_copies(*printer, 1);  // some drivers remember those of the job before
    else
        run_dialog(owner, "NOPRINTER", dialog_procedure<missing_look, nothing_to_set_up, on_missing_command>);
    return printer;
}

// ---- Settings of a job

void prt_set_copies(Printer& printer, int copies)
{
    printer.mode().dmCopies = static_cast<short>(copies);
    printer.mode().dmFields |= DM_COPIES;
}

// The sheet is turned like the page of a book: its labels lie mirrored across it.
bool prt_set_sides(Printer& printer, const SheetFormat& format, bool with_backs)
{
    const bool both =
        with_backs && DeviceCapabilitiesA(printer.name.c_str(), printer.port.c_str(), DC_DUPLEX, nullptr, nullptr) == 1;
    const short turned = format.sheet_width > format.sheet_height ? DMDUP_HORIZONTAL : DMDUP_VERTICAL;
    printer.mode().dmDuplex = both ? turned : DMDUP_SIMPLEX;
    printer.mode().dmFields |= DM_DUPLEX;
    return both;
}

static constexpr int user_defined = 256, tractor_feed = 8;

struct PaperSize {
    double width, height;                          // millimetres
    bool operator==(const PaperSize& other) const  // drivers round their papers, some from inches
    {
        return std::abs(width - other.width) < 1 && std::abs(height - other.height) < 1;
    }
};

static PaperSize sheet_as_fed(const SheetFormat& format, bool turned)
{
    const PaperSize lying = {format.sheet_width, format.sheet_height};
    return turned ? PaperSize{lying.height, lying.width} : lying;
}

struct Paper {
    int code;
    PaperSize size;
};

static std::vector<Paper> papers_of(const Printer& printer)
{
    const char *name = printer.name.c_str(), *port = printer.port.c_str();
    const int count = static_cast<int>(DeviceCapabilitiesA(name, port, DC_PAPERS, nullptr, nullptr));
    if (count <= 0)
        return {};
    std::vector<WORD> codes(count);
    std::vector<POINT> sizes(count);  // tenths of a millimetre
    DeviceCapabilitiesA(name, port, DC_PAPERS, reinterpret_cast<char*>(codes.data()), nullptr);
    DeviceCapabilitiesA(name, port, DC_PAPERSIZE, reinterpret_cast<char*>(sizes.data()), nullptr);
    std::vector<Paper> papers;
    for (int i = 0; i < count; ++i)
        papers.push_back({codes[i], {sizes[i].x / 10.0, sizes[i].y / 10.0}});
    return papers;
}

// The printer's own number for a paper: that of the format if several have its size, nothing when none has it.
static std::optional<int> choose_paper(const std::vector<Paper>& papers, int named, PaperSize size)
{
    std::optional<int> code;
    for (const Paper& paper : papers)
        if (paper.size == size && (!code || paper.code == named))
            code = paper.code;
    return code;
}

bool prt_is_large_enough(const Printer& printer, const SheetFormat& format, bool turned)
{
    constexpr double inch = 25.4, spare_mm = 5;
    const PaperSize sheet = sheet_as_fed(format, turned);
    const UniqueDc info(CreateICA("WINSPOOL", printer.name.c_str(), nullptr, &printer.mode()));
    if (!info)
        return false;
    const double width = GetDeviceCaps(info.get(), PHYSICALWIDTH) * inch / GetDeviceCaps(info.get(), LOGPIXELSX);
    const double height = GetDeviceCaps(info.get(), PHYSICALHEIGHT) * inch / GetDeviceCaps(info.get(), LOGPIXELSY);
    return width > sheet.width - spare_mm && height > sheet.height - spare_mm;
}

// Some drivers take any size as it is told and then print on the paper that they have.
static PaperSize largest_paper(const Printer& printer)
{
    static constexpr int most = INT16_MAX;
    const DWORD told = DeviceCapabilitiesA(printer.name.c_str(), printer.port.c_str(), DC_MAXEXTENT, nullptr, nullptr);
    const auto side = [](WORD tenths) { return (tenths == 0 ? most : std::min<int>(tenths, most)) / 10.0; };
    return {side(LOWORD(told)), side(HIWORD(told))};
}

// Sheets up to the width of an office printer go in as they lie; but its own papers are the labels of a label printer,
// which can only come as they are on the roll.
static std::optional<int> choose_turned_paper(const std::vector<Paper>& papers, const SheetFormat& format,
                                              PaperSize sheet)
{
    constexpr double office_feed_mm = 216;
    if (fmt_is_envelope(format))
        return std::nullopt;
    const auto paper = choose_paper(papers, format.paper_code, {sheet.height, sheet.width});
    const bool is_too_wide = sheet.width > std::max(sheet.height, office_feed_mm);
    return paper && (is_too_wide || *paper >= DMPAPER_USER) ? paper : std::nullopt;
}

static void ask_for_paper(Printer& printer, const SheetFormat& format, PaperSize sheet)
{
    DEVMODEA& mode = printer.mode();
    mode.dmFields &= ~(DM_PAPERSIZE | DM_PAPERWIDTH | DM_PAPERLENGTH | DM_FORMNAME);
    mode.dmOrientation = DMORIENT_PORTRAIT;
    mode.dmFields |= DM_ORIENTATION;
    const std::vector<Paper> papers = papers_of(printer);
    auto paper = choose_paper(papers, format.paper_code, sheet);
    if (!paper) {
        paper = choose_turned_paper(papers, format, sheet);
        if (paper)
            mode.dmOrientation = DMORIENT_LANDSCAPE;
    }
    mode.dmPaperSize = static_cast<short>(paper.value_or(user_defined));
    if (paper) {
        mode.dmFields |= DM_PAPERSIZE;
    } else {  // drivers that see the number as well take the first special paper of their list
        const PaperSize most = largest_paper(printer);
        mode.dmPaperWidth = static_cast<short>(std::min(sheet.width, most.width) * 10);
        mode.dmPaperLength = static_cast<short>(std::min(sheet.height, most.height) * 10);
        mode.dmFields |= DM_PAPERWIDTH | DM_PAPERLENGTH;
    }
    if (format.paper_code == continuous_paper) {
        mode.dmDefaultSource = tractor_feed;
        mode.dmFields |= DM_DEFAULTSOURCE;
    }
    const bool fills_sheet = format.label_count() == 1 && static_cast<int>(format.left_offset + format.top_offset) <= 2;
    if (!fills_sheet) {  // else the user may have chosen to make it smaller
        mode.dmScale = 100;
        mode.dmFields |= DM_SCALE;
    }
}

// The driver makes of what was asked for what it can do.
static bool let_driver_decide(Printer& printer)
{
    const UniquePrinter handle = open_handle(printer.name);
    Bytes wanted = printer.settings;
    return handle && DocumentPropertiesA(nullptr, handle.get(), printer.name.data(), &printer.mode(),
                                         reinterpret_cast<DEVMODEA*>(wanted.data()), DM_IN_BUFFER | DM_OUT_BUFFER) >= 0;
}

bool prt_set_paper(Printer& printer, const SheetFormat& format, bool turned)
{
    ask_for_paper(printer, format, sheet_as_fed(format, turned));
    return let_driver_decide(printer) && prt_is_large_enough(printer, format, turned);
}

void prt_set_test_paper(Printer& printer)
{
    SheetFormat a4;
    a4.sheet_width = 210, a4.sheet_height = 297, a4.paper_code = DMPAPER_A4;
    a4.columns = a4.rows = 2;  // nothing that would fill the page
    const Bytes own = printer.settings;
    if (!prt_set_paper(printer, a4))
        printer.settings = own;
}

// Most office printers take envelopes only with their narrow side first.
static bool takes_it_turned(Printer printer, const SheetFormat& format)
{
    return fmt_is_envelope(format) && prt_set_paper(printer, format, true);
}

bool prt_set_paper_or_tell(HWND owner, Printer& printer, const SheetFormat& format, bool turned)
{
    if (prt_set_paper(printer, format, turned))
        return true;
    if (!open_handle(printer.name))
        ui_error(owner, txt::drucker_ist_nicht_bereit_bitte);
    else if (!turned && takes_it_turned(printer, format))
        ui_error(owner, txt::ihr_drucker_zieht_dieses_kuvert);
    else
        ui_error(owner, txt::das_gewaehlte_format_laesst_sich_an);
    return false;
}
