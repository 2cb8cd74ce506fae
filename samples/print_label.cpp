// Prints a sheet full of one label without opening the program.
#include <cstdio>

#include "doc/complete_elements.h"
#include "doc/label_file.h"
#include "formats/format_record.h"
#include "print/print_run.h"
#include "render/element_engines.h"

int main(int count, char** arguments)
{
    if (count != 3 || !fmt_load_database(arguments[1]))
        return puts("print_label FORMAT_DATABASE LABEL_FILE"), 1;
    start_element_engines();
    char path[MAX_PATH] = "";
    GetFullPathNameA(arguments[2], sizeof path, path, nullptr);  // its pictures lie beside it
    LabelFile file = doc_read_label_file(path);
    const auto printer = prt_current_printer(nullptr);
    if (!file || !printer)
        return puts("print_label: the label cannot be read, or there is no printer"), 1;
    doc_complete_file(file, path);
    for (LabelPosition& label : file.document.labels)
        label = file.document.labels.front();
    return prt_print_pages(nullptr, prt_document_pages(file.document, ""), *printer, {}) ? 0 : 1;
}
