#include "mail/library.h"

extern "C" IMAGE_DOS_HEADER __ImageBase;  // where the linker's module begins

HINSTANCE mail_module() { return reinterpret_cast<HINSTANCE>(&__ImageBase); }

std::string mail_string(int number)
{
    char text[256];
    return std::string(text, LoadStringA(mail_module(), number, text, sizeof text));
}
