#include <windows.h>
#include <psapi.h>

#include <gtest/gtest.h>

#include "barcode/series.h"
#include "doc/document_operations.h"
#include "print/print_job.h"
#include "print/print_run.h"
#include "print/sheet_pages.h"
#include "program.h"
#include "support/files.h"
#include "support/measure.h"
#include "text/text_metrics.h"
#include "timing.h"

constexpr int sheets = 1000, labels_per_sheet = 24;

// 24 labels of an address, a frame and a number that goes on from label to label
static Document numbered_labels()
{
    SheetFormat format;
    format.code = "xx";
    format.sheet_width = 210, format.sheet_height = 297, format.paper_code = DMPAPER_A4;
    format.columns = 3, format.rows = 8;
    format.label_width = format.pitch_x = 70, format.label_height = format.pitch_y = 36, format.top_offset = 4.5;
    Document document = doc_new_on_format(format, 1);

    ElementRecord text;
    text.kind = ElementKind::text, text.face_name = "Arial", text.font_height = -42, text.left = 10;
    Elements label;
    for (const char* line : {"Gärtnerei Blattgrün", "Am Mühlenbach 12", "24937 Flensburg"}) {
        text.top = static_cast<int16_t>(text.top + 20);
        text.text = line;
        label.push_back(text);
    }
    ElementRecord frame;
    frame.kind = ElementKind::shape, frame.weight = 1, frame.strike_out = 2;
    frame.left = frame.top = 4, frame.right = 250, frame.bottom = 120, frame.size_kept = 1;
    frame.set_ends({4, 4}, {250, 120});
    label.push_back(frame);
    for (LabelPosition& position : document.labels)
        position.elements = label;

    ElementRecord number = text;
    number.kind = ElementKind::running_number, number.sub_kind = sub_kind_number_as_text;
    number.text = number.source = "1", number.top = 100, number.link_number = 1, number.series_step = 1;
    number.series_count = sheets * labels_per_sheet;
    document.elements().push_back(number);
    ser_spread_series(document, static_cast<int>(document.elements().size()) - 1);
    return document;
}

static size_t used_memory()
{
    PROCESS_MEMORY_COUNTERS memory = {};
    GetProcessMemoryInfo(GetCurrentProcess(), &memory, sizeof memory);
    return memory.PagefileUsage;
}

// What somebody writes who prints these sheets and no others
static void print_by_hand(HDC dc, const Document& document)
{
    const double px = GetDeviceCaps(dc, LOGPIXELSX) / 25.4, unit = px / units_per_mm;
    const LOGFONTA font = text_element_font(document.elements()[0], static_cast<int>(-42 * px * 25.4 / 300));
    for (int sheet = 0; sheet < sheets; ++sheet) {
        StartPage(dc);
        SetBkMode(dc, TRANSPARENT);
        for (int label = 0; label < labels_per_sheet; ++label) {
            const int x = static_cast<int>(label % 3 * 70 * px), y = static_cast<int>((4.5 + label / 3 * 36) * px);
            for (const ElementRecord& element : document.labels[label].elements) {
                const int left = x + static_cast<int>(element.left * unit),
                          top = y + static_cast<int>(element.top * unit);
                if (element.kind == ElementKind::shape) {
                    const HPEN pen = CreatePen(PS_SOLID, static_cast<int>(unit), 0);
                    const HGDIOBJ before = SelectObject(dc, pen), brush = SelectObject(dc, GetStockObject(NULL_BRUSH));
                    Rectangle(dc, left, top, x + static_cast<int>(250 * unit), y + static_cast<int>(120 * unit));
                    SelectObject(dc, before), SelectObject(dc, brush);
                    DeleteObject(pen);
                    continue;
                }
                const std::string text =
                    element.is_series() ? std::to_string(sheet * labels_per_sheet + label + 1) : element.text;
                const HFONT own = CreateFontIndirectA(&font);
                const HGDIOBJ before = SelectObject(dc, own);
                TextOutA(dc, left, top, text.c_str(), static_cast<int>(text.size()));
                SelectObject(dc, before);
                DeleteObject(own);
            }
        }
        EndPage(dc);
    }
}

static const std::string output = "Z:\\dev\\null";

static int WINAPI start_into_file(HDC dc, const DOCINFOA* document)
{
    DOCINFOA into_file = *document;
    into_file.lpszOutput = output.c_str();
    return StartDocA(dc, &into_file);
}

TEST(PrintRun, ThousandSheetsCostAtMostAFifthMoreThanTheBareCalls)
{
    const TestFolder folder;
    const Document document = numbered_labels();
    const auto printer = prt_open_printer("Etikett");
    ASSERT_TRUE(printer);
    ASSERT_EQ(prt_count_pages(document), sheets);
    g_printer_calls.start_document = start_into_file;

    const double by_hand = fastest_ms("1000 sheets, bare calls", 1, [&] {
        const UniqueDc dc(CreateDCA("WINSPOOL", "Etikett", nullptr, &printer->mode()));
        const DOCINFOA info = {sizeof info, "Bench", output.c_str(), nullptr, 0};
        StartDocA(dc.get(), &info);
        print_by_hand(dc.get(), document);
        EndDoc(dc.get());
    });
    static int pages = 0;
    static size_t after_first_pages = 0;
    g_printer_calls.end_page = [](HDC dc) WINAPI {
        if (++pages == 50)
            after_first_pages = used_memory();
        return EndPage(dc);
    };
    const double printed = fastest_ms("the same printed", 1, [&] {
        EXPECT_TRUE(prt_print_pages(nullptr, prt_document_pages(document, ""), *printer, {}));
    });
    g_printer_calls = {};
    EXPECT_LE(printed, 1.2 * by_hand);
    const size_t after = used_memory();
    printf("memory after 50 sheets %zu KB, after 1000 %zu KB\n", after_first_pages / 1024, after / 1024);
    EXPECT_LE(after, after_first_pages + (4u << 20));
}

// On each label a heading and two bars, all three with a gradient or in one colour
static Document advertising_labels(bool with_gradients)
{
    Document document = numbered_labels();
    ElementRecord heading = document.labels[0].elements[0];
    heading.text = "Gärtnerei", heading.font_height = -80, heading.weight = 700, heading.left = 140, heading.top = 40;
    if (with_gradients)
        heading.style_flags = style_gradient | style_transparent;
    ElementRecord bar;
    bar.kind = ElementKind::shape, bar.strike_out = with_gradients ? 152 : 4;
    heading.color = bar.color = RGB(0, 0, 255), heading.gradient_color = bar.gradient_color = RGB(255, 0, 0);
    for (LabelPosition& position : document.labels) {
        std::erase_if(position.elements, [](const ElementRecord& element) { return element.is_series(); });
        for (const int top : {6, 104}) {
            bar.set_ends({10, top}, {200, top + 12});
            position.elements.push_back(bar);
        }
        position.elements.push_back(heading);
        heading.gradient_dir = 90 - heading.gradient_dir;  // the next one the other way
    }
    return document;
}

static size_t printed_bytes(const Document& document)
{
    static std::string file;
    file = "Z:\\tmp\\printed-" + std::to_string(GetCurrentProcessId()) + ".ps";
    const PrinterCalls real = g_printer_calls;
    g_printer_calls.start_document = [](HDC dc, const DOCINFOA* info) WINAPI {
        DOCINFOA into_file = *info;
        into_file.lpszOutput = file.c_str();
        return StartDocA(dc, &into_file);
    };
    EXPECT_TRUE(prt_print_pages(nullptr, prt_document_pages(document, ""), *prt_open_printer("Etikett"), {}));
    g_printer_calls = real;
    const size_t size = read_file(file, SIZE_MAX).value_or(Bytes()).size();
    DeleteFileA(file.c_str());
    return size;
}

TEST(PrintRun, GradientsMakeAPageAtMostTwiceAsLarge)
{
    const TestFolder folder;
    const size_t usual = printed_bytes(advertising_labels(false)),
                 with_gradients = printed_bytes(advertising_labels(true));
    printf("page of 24 labels %zu KB, with 72 gradients %zu KB\n", usual / 1024, with_gradients / 1024);
    EXPECT_LE(with_gradients, 2 * usual);
}
