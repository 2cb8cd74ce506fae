#pragma once

void dbs_show_record_again();  // the one that the boxes of the label have shown last, if it has any
