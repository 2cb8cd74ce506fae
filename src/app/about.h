#pragma once

void app_show_about();
