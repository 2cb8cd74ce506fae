#pragma once

// Shows a record of the open label's dBase table in its database edit boxes; while a form is filled in, also in its
// fields. The position counts from 1 in the order of the index that the document names. False when the table is gone.
bool dbs_show_record_by_index(int position);

void dbs_show_record_again();  // the one that the boxes of the label have shown last, if it has any
