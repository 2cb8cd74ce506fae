#pragma once
#include <windows.h>

#include <functional>
#include <memory>

#include "print/printer.h"
#include "support/gdi.h"
#include "ui/long_work.h"

// One document in a printer's queue. While it lives the program's windows are locked and the user can cancel. Without
// finish() nothing of it is printed.
class PrintJob {
public:
    // Nothing after telling the user why, or when he cancelled. Printers list their jobs by name.
    static std::unique_ptr<PrintJob> start(HWND owner, const Printer& printer, const std::string& name = "");
    ~PrintJob();
    PrintJob(const PrintJob&) = delete;
    PrintJob& operator=(const PrintJob&) = delete;

    // Prints a page. The drawing may ask go_on() and end early. False once the user has cancelled or the printer has
    // refused; then finish() is all that is left.
    bool add_page(const std::function<void(HDC)>& draw);
    bool go_on();
    LongWork& work() { return *work_; }

    bool finish();  // false: nothing is printed. When that was not the user's wish he was told

private:
    PrintJob(HWND owner, UniqueDc dc);

    HWND owner_;
    UniqueDc dc_;
    std::unique_ptr<LongWork> work_;
    bool open_ = true, refused_ = false;
};

// What a job asks of the system. Tests put printers there that refuse.
struct PrinterCalls {
    int(WINAPI* start_document)(HDC, const DOCINFOA*) = StartDocA;
    int(WINAPI* start_page)(HDC) = StartPage;
    int(WINAPI* end_page)(HDC) = EndPage;
    int(WINAPI* end_document)(HDC) = EndDoc;
    int(WINAPI* abort_document)(HDC) = AbortDoc;
};
extern PrinterCalls g_printer_calls;
