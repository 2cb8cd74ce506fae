#pragma once
#include <windows.h>

// What the e-mail library "Postvane" offers to other programs. Texts are zero-terminated; buffers belong to the caller.
// Names and numbers of the exports are fixed (postvane.def).

// 32-bit programs see the plain name too, without the "@20" of its convention.
#define POSTVANE_TEXT2(x) #x
#define POSTVANE_TEXT1(x) POSTVANE_TEXT2(x)
#define POSTVANE_PLAIN(name) __asm__(POSTVANE_TEXT1(__USER_LABEL_PREFIX__) #name)

extern "C" {

// ---- Sending with the user's mail program

// Gives the mail program a message with one attachment. Mode 1 opens its compose window, 2 lets it ask for the logon,
// any other starts a session of its own. 0 when it was not handed over; the last error is then ERROR_CANCELLED if the
// user did not want to send it.
int WINAPI zor_Sende_mail(const char* recipient, const char* attachment_path, const char* subject, const char* body,
                          int mode) POSTVANE_PLAIN(zor_Sende_mail);
// Sends at once, with a logon dialog if need be. 1 when the logon succeeded.
int xemail(HWND parent, const char* recipient, const char* subject, const char* note, const char* attachment_path);

// ---- Dialogs

// Asks for an e-mail address. 1 after OK; otherwise 0 and an empty text.
int WINAPI PostvaneBrowseDialog(HWND parent, const char* caption, char* address, int size, const char* help_file)
    POSTVANE_PLAIN(PostvaneBrowseDialog);
// Asks for a file to attach. Both buffers hold 260 bytes and stay as they are when the user cancels.
void io_dlg_anhang(char* path, char* file_name);

// ---- Reading a mailbox over POP3: create, connent, then the others, at last close. One mailbox at a time.

// 1 or 0; on failure the reason is in the error buffer of at least 34 bytes.
int pop3_create(const char* host, char* error);
int pop3_connent(const char* user, const char* password, char* error);
int pop3_delete(int message, char* error);

int pop3_list();  // number of messages
// 1 when sender, subject and date were found. Each gets at most 255 bytes and a zero.
int pop3_header(int message, char* from, char* subject, char* date, int* size, int* has_attachment);
// 1 = done, 2 = buffers too small: length tells what both need, -1 = failed. Names are separated by commas.
int pop3_getmail(int message, char* text, char* attachment_names, int* length);
int pop3_save_attatch(const char* folder);  // those of the last message fetched; the folder ends with a backslash
int pop3_close();

// ---- Tests of the library itself

int testmail();  // sends a message over the mail server of this computer; 1 when it was taken
void zor_test();
}
