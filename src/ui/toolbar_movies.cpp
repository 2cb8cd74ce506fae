#include <windows.h>
#include <commctrl.h>
#include <windowsx.h>

#include <span>

#include "ui/help.h"

// The buttons of the main toolbar are known by where they stand: each movie belongs to 22 pixels.
struct ButtonMovie {
    int left;
    const char* movie;
};
constexpr int button_width = 22;

constexpr ButtonMovie shared_movies[] = {
    {0, "IM0103.SCM"},     {22, "IM0104.SCM"},    {44, "IM011302.SCM"},  {66, "IM010101.SCM"},  {88, "IM070507.SCM"},
    {110, "IM070508.SCM"}, {132, "IM040401.SCM"}, {154, "IM040202.SCM"}, {176, "IM040601.SCM"}, {198, "IM040301.SCM"},
    {242, "IM1202.SCM"},   {396, "IS0012.SCM"},   {418, "IM0601.SCM"},   {440, "IM0604.SCM"},   {462, "IM040105.SCM"},
    {495, "IM050109.SCM"}, {528, "IM050402.SCM"}};
constexpr ButtonMovie standard_movies[] = {{561, "IM040103.SCM"}, {583, "IM050203.SCM"}, {605, "IM050204.SCM"},
                                           {627, "IM050205.SCM"}, {649, "IM050206.SCM"}, {671, "IM050101.SCM"},
                                           {693, "IM050102.SCM"}, {715, "IM050104.SCM"}, {737, "IM050105.SCM"},
                                           {759, "IM050201.SCM"}, {792, "IM060901.SCM"}, {814, "IM011203.SCM"}};
constexpr ButtonMovie professional_movies[] = {
    {539, "IM050203.SCM"}, {561, "IM060901.SCM"}, {583, "IM0702.SCM"},   {605, "IM0801.SCM"},   {627, "IM11001.SCM"},
    {649, "IM060705.SCM"}, {671, "IM040103.SCM"}, {693, "IM040104.SCM"}, {715, "IM0408.SCM"},   {759, "IM050106.SCM"},
    {781, "IM041002.SCM"}, {825, "IM060709.SCM"}, {847, "IM040102.SCM"}, {869, "IM0205.SCM"},   {891, "IM041003.SCM"},
    {913, "IM040902.SCM"}, {935, "IM041001.SCM"}, {957, "IM060802.SCM"}, {979, "IM070501.SCM"}, {1001, "IM020702.SCM"},
    {1023, "IM011203.SCM"}};

static const char* movie_at(int x, std::span<const ButtonMovie> movies)
{
    for (const ButtonMovie& button : movies)
        if (x > button.left && x < button.left + button_width)
            return button.movie;
    return nullptr;
}

const char* toolbar_movie_at(int x, bool professional)
{
    if (const char* movie = movie_at(x, shared_movies))
        return movie;
    return professional ? movie_at(x, professional_movies) : movie_at(x, standard_movies);
}

static LRESULT CALLBACK toolbar_movies(HWND toolbar, UINT message, WPARAM wparam, LPARAM lparam, UINT_PTR,
                                       DWORD_PTR professional)
{
    if (message == WM_RBUTTONDOWN && IsWindowVisible(toolbar))
        if (const char* movie = toolbar_movie_at(GET_X_LPARAM(lparam), professional))
            help_play_video(toolbar, movie);
    return DefSubclassProc(toolbar, message, wparam, lparam);
}

void help_attach_toolbar_movies(HWND toolbar, bool professional)
{
    if (help_has_movies())
        SetWindowSubclass(toolbar, toolbar_movies, 1, professional);
}
