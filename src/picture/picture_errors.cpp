#include "picture/picture_errors.h"

#include "strings_main.h"
#include "support/message.h"

static int text_of(PictureError error)
{
    switch (error) {
    case PictureError::no_memory:
        return txt::nicht_genuegend_speicher_fuer_das_bild;
    case PictureError::cannot_read:
        return txt::die_datei_kann_nicht_gelesen_werden;
    case PictureError::unknown_kind:
        return txt::das_bildformat_ist_nicht_bekannt;
    case PictureError::unknown_form:
        return txt::datei_enthaelt_ein_format_das_von;
    case PictureError::no_preview:
        return txt::diese_eps_datei_hat_kein_vorschaubild;
    case PictureError::damaged:
        return txt::die_bilddatei_ist_beschaedigt;
    case PictureError::cannot_write:
        return txt::die_datei_kann_nicht_geschrieben_werden;
    case PictureError::cannot_write_kind:
        return txt::bilder_koennen_nicht_in_diesem_format;
    case PictureError::too_large:
        return txt::bild_hat_zu_viele_bildpunkte;
    case PictureError::newer_kind:
        return txt::bildart_der_handys;
    case PictureError::none:
    case PictureError::cancelled:
        break;
    }
    return 0;
}

void pic_show_kit_error(HWND owner, PictureError error, const UiText& caption, const std::string& text)
{
    ui_message(owner, text + "\n\n" + ui_string(text_of(error)), caption, MB_OK | MB_ICONWARNING);
}
