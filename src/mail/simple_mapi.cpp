#include <windows.h>
#include <mapi.h>

#include <algorithm>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "mail/library.h"
#include "mail/postvane.h"
#include "strings_postvane.h"
#include "support/handles.h"
#include "support/message.h"
#include "support/paths.h"
#include "support/text.h"

// Sending through the mail program that the user has chosen (Simple MAPI).

struct MailSystem {
    LPMAPILOGON logon;
    LPMAPILOGOFF logoff;
    LPMAPISENDMAIL send_mail;
    LPMAPIRESOLVENAME resolve_name;
    LPMAPIFREEBUFFER free_buffer;
    UniqueLibrary library;
};

struct MailRecipient {
    ULONG role;  // MAPI_TO, MAPI_CC or MAPI_BCC
    std::string name, address;
};

struct MailFile {
    std::string path, shown_name;
};

struct MailMessage {
    std::vector<MailRecipient> recipients;
    std::string subject, body;
    std::vector<MailFile> files;
};

// Nothing when there is no mail system or it lacks one of the entry points.
static std::optional<MailSystem> load_mail_system(std::span<const char* const> entry_points)
{
    UniqueLibrary library(LoadLibraryA("MAPI32.DLL"));
    auto entry = [&](const char* name) { return library ? GetProcAddress(library.get(), name) : nullptr; };
    if (!std::all_of(entry_points.begin(), entry_points.end(), entry))
        return std::nullopt;
    return MailSystem{
        .logon = reinterpret_cast<LPMAPILOGON>(entry("MAPILogon")),
        .logoff = reinterpret_cast<LPMAPILOGOFF>(entry("MAPILogoff")),
        .send_mail = reinterpret_cast<LPMAPISENDMAIL>(entry("MAPISendMail")),
        .resolve_name = reinterpret_cast<LPMAPIRESOLVENAME>(entry("MAPIResolveName")),
        .free_buffer = reinterpret_cast<LPMAPIFREEBUFFER>(entry("MAPIFreeBuffer")),
        .library = std::move(library),
    };
}

static char* mapi_text(const std::string& text) { return text.empty() ? nullptr : const_cast<char*>(text.c_str()); }

// Recipients and subject become header lines: a line break in them would add others.
static std::string one_line(std::string text)
{
    std::replace_if(
        text.begin(), text.end(), [](char c) { return c == '\r' || c == '\n'; }, ' ');
    return text;
}

static ULONG send(const MailSystem& mail, LHANDLE session, HWND parent, const MailMessage& message, FLAGS flags,
                  MapiMessage record = {})
{
    std::vector<MapiRecipDesc> recipients;
    for (const MailRecipient& recipient : message.recipients)
        recipients.push_back({.ulReserved = 0,
                              .ulRecipClass = recipient.role,
                              .lpszName = const_cast<char*>(recipient.name.c_str()),
                              .lpszAddress = mapi_text(recipient.address),
                              .ulEIDSize = 0,
                              .lpEntryID = nullptr});
    constexpr ULONG not_in_body = static_cast<ULONG>(-1);
    std::vector<MapiFileDesc> files;
    for (const MailFile& file : message.files)
        files.push_back({.ulReserved = 0,
                         .flFlags = 0,
                         .nPosition = not_in_body,
                         .lpszPathName = mapi_text(file.path),
                         .lpszFileName = mapi_text(file.shown_name),
                         .lpFileType = nullptr});

    record.lpszSubject = mapi_text(message.subject);
    record.lpszNoteText = mapi_text(message.body);
    record.nRecipCount = static_cast<ULONG>(recipients.size());
    record.lpRecips = recipients.empty() ? nullptr : recipients.data();
    record.nFileCount = static_cast<ULONG>(files.size());
    record.lpFiles = files.empty() ? nullptr : files.data();
    return mail.send_mail(session, reinterpret_cast<ULONG_PTR>(parent), &record, flags, 0);
}

// ---- zor_Sende_mail

// A session with the given profile, else the one that the mail program has open.
static std::optional<LHANDLE> log_on(const MailSystem& mail, std::string profile)
{
    LHANDLE session = lhSessionNull;
    std::string no_password;
    const ULONG result = mail.logon(0, profile.data(), no_password.data(), MAPI_NEW_SESSION, 0, &session);
    if (result == SUCCESS_SUCCESS)
        return session;
    if (result != MAPI_USER_ABORT && mail.logon(0, nullptr, nullptr, 0, 0, &session) == SUCCESS_SUCCESS)
        return session;
    return std::nullopt;
}

// The name as the address book has it; as typed when it is not there.
static std::string resolved_name(const MailSystem& mail, LHANDLE session, std::string name)
{
    lpMapiRecipDesc resolved = nullptr;
    if (mail.resolve_name(session, 0, name.data(), 0, 0, &resolved) != SUCCESS_SUCCESS || !resolved)
        return name;
    if (resolved->lpszName)
        name = resolved->lpszName;
    mail.free_buffer(resolved);
    return name;
}

static ULONG hand_over(const char* recipient, const char* attachment_path, const char* subject, const char* body,
                       int mode)
{
    constexpr int compose_window = 1, logon_dialog = 2;
    if (!GetProfileIntA("MAIL", "MAPI", 0))
        return MAPI_E_NOT_SUPPORTED;
    constexpr const char* entry_points[] = {"MAPILogon",       "MAPILogoff",     "MAPISendMail",
                                            "MAPIResolveName", "MAPIFreeBuffer", "MAPISendDocuments"};
    const auto mail = load_mail_system(entry_points);
    if (!mail)
        return MAPI_E_NOT_SUPPORTED;
    MailMessage message = {.recipients = {}, .subject = one_line(subject), .body = body, .files = {}};
    if (const std::string name = trimmed(one_line(recipient)); !name.empty())
        message.recipients.push_back({MAPI_TO, name, ""});
    if (*attachment_path)
        message.files.push_back({attachment_path, app_get_file_name(attachment_path)});

    // A mail program that shows its window logs on by itself. Nobody else could while it is closed, or has 32 bits and
    // this program 64: then it takes nothing but the message. Without an owner its window might open behind all others.
    if (mode == compose_window)
        return send(*mail, lhSessionNull, GetActiveWindow(), message, MAPI_DIALOG | MAPI_LOGON_UI);
    const auto session = log_on(*mail, "Zor");
    if (!session)
        return MAPI_E_LOGON_FAILURE;
    for (MailRecipient& to : message.recipients)
        to.name = resolved_name(*mail, *session, to.name);
    const ULONG result = send(*mail, *session, nullptr, message,
                              mode == logon_dialog ? MAPI_LOGON_UI : MAPI_LOGON_UI | MAPI_NEW_SESSION);
    mail->logoff(*session, 0, 0, 0);
    return result;
}

int WINAPI zor_Sende_mail(const char* recipient, const char* attachment_path, const char* subject, const char* body,
                          int mode)
{
    const ULONG result = hand_over(recipient, attachment_path, subject, body, mode);
    SetLastError(result == MAPI_USER_ABORT ? ERROR_CANCELLED : ERROR_SUCCESS);
    return result == SUCCESS_SUCCESS;
}

// ---- xemail

int xemail(HWND parent, const char* recipient, const char* subject, const char* note, const char* attachment_path)
{
    constexpr const char* entry_points[] = {"MAPILogon",    "MAPILogoff",     "MAPISendMail", "MAPISendDocuments",
                                            "MAPIFindNext", "MAPIReadMail",   "MAPISaveMail", "MAPIDeleteMail",
                                            "MAPIAddress",  "MAPIFreeBuffer", "MAPIDetails",  "MAPIResolveName"};
    const auto mail = load_mail_system(entry_points);
    if (!mail)
        return 0;

    MailMessage message = {.recipients = {}, .subject = one_line(subject), .body = note, .files = {}};
    if (const std::string address = one_line(recipient); !address.empty())
        message.recipients.push_back({MAPI_TO, address, "SMTP:" + address});
    if (*attachment_path)
        message.files.push_back({attachment_path, app_get_file_name(attachment_path)});

    constexpr FLAGS flags = MAPI_LOGON_UI | MAPI_NEW_SESSION;
    const auto owner = reinterpret_cast<ULONG_PTR>(parent);
    LHANDLE session = lhSessionNull;
    if (mail->logon(owner, nullptr, nullptr, flags, 0, &session) != SUCCESS_SUCCESS) {
        ui_message(GetFocus(), mail_string(mail_txt::email_programm_laesst_sich_nicht), "",
                   MB_ICONERROR | MB_SYSTEMMODAL);
        return 0;
    }
    std::string originator_name = "ONE", date = "1991/03/23 12:00";
    MapiRecipDesc originator = {};
    originator.ulRecipClass = MAPI_ORIG;
    originator.lpszName = originator_name.data();
    MapiMessage record = {};
    record.lpszDateReceived = date.data();
    record.flFlags = MAPI_UNREAD;
    record.lpOriginator = &originator;
    send(*mail, session, parent, message, flags, record);  // the mail program tells the user what went wrong
    mail->logoff(session, owner, 0, 0);
    return 1;
}
