// Stands in for the system's MAPI32.DLL: writes down what it is asked and answers as a test wants.
#include "mail/mapi_stand_in.h"

static MapiStandIn state;

static std::string text(const char* value) { return value ? value : "-"; }
static void note(const std::string& line) { state.calls += line + "\n"; }

extern "C" {

MapiStandIn* mapi_stand_in() { return &state; }

ULONG WINAPI MAPILogon(ULONG_PTR, LPSTR profile, LPSTR, FLAGS flags, ULONG, LPLHANDLE session)
{
    note("logon " + text(profile) + " " + std::to_string(flags));
    const bool joins_open_session = !profile;
    const ULONG result = joins_open_session ? state.joining_result : state.logon_result;
    if (result == SUCCESS_SUCCESS)
        *session = 7;
    return result;
}

ULONG WINAPI MAPILogoff(LHANDLE session, ULONG_PTR, FLAGS, ULONG)
{
    note("logoff " + std::to_string(session));
    return SUCCESS_SUCCESS;
}

ULONG WINAPI MAPISendMail(LHANDLE session, ULONG_PTR, lpMapiMessage message, FLAGS flags, ULONG)
{
    note("send " + std::to_string(session) + " " + std::to_string(flags) + " " + text(message->lpszSubject) + "/" +
         text(message->lpszNoteText));
    for (ULONG i = 0; i < message->nRecipCount; ++i) {
        const MapiRecipDesc& recipient = message->lpRecips[i];
        note("to " + std::to_string(recipient.ulRecipClass) + " " + text(recipient.lpszName) + " " +
             text(recipient.lpszAddress));
    }
    for (ULONG i = 0; i < message->nFileCount; ++i) {
        const MapiFileDesc& file = message->lpFiles[i];
        note("file " + std::to_string(static_cast<int>(file.nPosition)) + " " + text(file.lpszPathName) + " " +
             text(file.lpszFileName));
    }
    return state.send_result;
}

ULONG WINAPI MAPIResolveName(LHANDLE, ULONG_PTR, LPSTR, FLAGS, ULONG, lpMapiRecipDesc* resolved)
{
    static MapiRecipDesc entry;
    entry.lpszName = const_cast<char*>(state.known_name);
    *resolved = state.known_name ? &entry : nullptr;
    return state.resolves ? SUCCESS_SUCCESS : MAPI_E_UNKNOWN_RECIPIENT;
}

ULONG WINAPI MAPIFreeBuffer(LPVOID)
{
    note("free");
    return SUCCESS_SUCCESS;
}
}
