#pragma once

constexpr const char* movie_player = "scplayer.exe";  // lies beside the help movies
