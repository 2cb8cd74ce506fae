#pragma once
// Numbers of the controls of the e-mail library, for the code and for its .rc file

#define id_banner 555
#define id_address 2018
#define id_help 1038
