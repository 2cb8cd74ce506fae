#include "print/print_job.h"

#include "strings_main.h"
#include "support/message.h"

PrinterCalls g_printer_calls;

// Some printers write a file and ask the user for its name.
static bool was_cancelled(DWORD error) { return error == ERROR_CANCELLED || error == ERROR_PRINT_CANCELLED; }

std::unique_ptr<PrintJob> PrintJob::start(HWND owner, const Printer& printer, const std::string& job_name)
{
    UniqueDc dc(CreateDCA("WINSPOOL", printer.name.c_str(), nullptr, &printer.mode()));
    if (!dc) {
        ui_error(owner, txt::das_gewaehlte_format_laesst_sich_an);
        return nullptr;
    }
    if (GetDeviceCaps(dc.get(), LOGPIXELSX) != GetDeviceCaps(dc.get(), LOGPIXELSY))
        ui_message(owner, txt::bei_dieser_einstellung_kann_es_zu, txt::drucken_4100);

    const std::string name = job_name.empty() ? ui_string(txt::drucke_daten) : job_name;
    DOCINFOA document = {};
    document.cbSize = sizeof document;
    document.lpszDocName = name.c_str();
    SetLastError(ERROR_SUCCESS);
    if (g_printer_calls.start_document(dc.get(), &document) <= 0) {
        if (!was_cancelled(GetLastError()))
            ui_error(owner, txt::drucker_ist_nicht_bereit_bitte);
        return nullptr;
    }
    return std::unique_ptr<PrintJob>(new PrintJob(owner, std::move(dc)));
}

PrintJob::PrintJob(HWND owner, UniqueDc dc)
    : owner_(owner),
      dc_(std::move(dc)),
      work_(std::make_unique<LongWork>(owner, txt::drucke_daten, txt::druck_abgebrochen))
{
}

PrintJob::~PrintJob()
{
    if (open_)
        g_printer_calls.abort_document(dc_.get());
}

bool PrintJob::go_on() { return work_->go_on() && !refused_; }

bool PrintJob::add_page(const std::function<void(HDC)>& draw)
{
    if (!go_on())
        return false;
    refused_ = g_printer_calls.start_page(dc_.get()) <= 0;
    if (refused_)
        return false;
    draw(dc_.get());
    if (work_->cancelled())  // half a page: its end would print it
        return false;
    refused_ = g_printer_calls.end_page(dc_.get()) <= 0;
    return !refused_;
}

bool PrintJob::finish()
{
    const bool cancelled = work_->cancelled();
    open_ = false;
    if (cancelled || refused_)  // an EndDoc after this would print the job all the same
        g_printer_calls.abort_document(dc_.get());
    else
        refused_ = g_printer_calls.end_document(dc_.get()) <= 0;
    work_.reset();
    if (refused_ && !cancelled)
        ui_error(owner_, txt::drucker_ist_nicht_bereit_bitte);
    return !cancelled && !refused_;
}
