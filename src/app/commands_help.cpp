#include "app/commands.h"

static constexpr Command commands[] = {
    {1370, "willkommen.htm", "IM1201.SCM", nullptr, by_pointer | by_movie},
    {398, "Die_Direkthilfe.htm", "IM1202.SCM"},
    {1380, "info.htm", "IM1203.SCM"},
    {454, "homepage.htm", "IM1205.SCM"},
    {659, "Support.htm", "IM1206.SCM"},
    {215, "Die_Videohilfe.htm", "", nullptr, by_pointer | by_page},
    {237, "willkommen.htm", "", nullptr, by_pointer},
    {249, "willkommen.htm", "", nullptr, by_pointer | by_page},
    {253, "willkommen.htm", "", nullptr, by_pointer},
    {481, "homepage.htm", "IM1205.SCM"},
    {482, "homepage.htm", "IM1205.SCM"},
    {1160, "willkommen.htm", "IM1204.SCM"},
};
const std::span<const Command> help_commands = commands;
