#pragma once
#include <windows.h>

#include <optional>

#include "setup/wizard_look.h"
#include "ui/dialog_look.h"
#include "ui/dialog_parts.h"
#include "ui/property_sheet.h"

// The pages of the installation wizard in their order. All share the InstallRun as their record.
INT_PTR CALLBACK StartPageProc(HWND, UINT, WPARAM, LPARAM);
INT_PTR CALLBACK WelcomePageProc(HWND, UINT, WPARAM, LPARAM);
INT_PTR CALLBACK LicenceAgreementPageProc(HWND, UINT, WPARAM, LPARAM);
INT_PTR CALLBACK UserInfoPageProc(HWND, UINT, WPARAM, LPARAM);
INT_PTR CALLBACK TargetFolderPageProc(HWND, UINT, WPARAM, LPARAM);
INT_PTR CALLBACK ProgramGroupPageProc(HWND, UINT, WPARAM, LPARAM);
INT_PTR CALLBACK CopyPageProc(HWND, UINT, WPARAM, LPARAM);
INT_PTR CALLBACK FinishPageProc(HWND, UINT, WPARAM, LPARAM);
INT_PTR CALLBACK ServerNotePageProc(HWND, UINT, WPARAM, LPARAM);
INT_PTR CALLBACK DataFolderPageProc(HWND, UINT, WPARAM, LPARAM);

// What all of them do, with the question before leaving. The title may name the product. Without a result the message
// is the page's own.
std::optional<INT_PTR> setup_page(HWND page, int title, UINT message, WPARAM wparam, LPARAM lparam);
int clicked_control(UINT message, WPARAM wparam);  // 0 for other messages
