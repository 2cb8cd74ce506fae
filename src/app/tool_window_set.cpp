#include "app/tool_window_set.h"

#include "paint/picture_editor.h"
#include "strings_main.h"

static constexpr ToolButton turning[] = {{169, "BTT_DREH"},
                                         {282, "BTT_DREH_M"},
                                         {281, "BTT_DREH_L"},
                                         {283, "BTT_DREH_R"},
                                         {590, "BTT_EMIR", txt::text_und_grafik_spiegeln_es_muss}};
static constexpr ToolButton aligning[] = {{660, "BT_FLEFT"},      {670, "BT_FRIGHT"}, {680, "BT_FUP"},
                                          {690, "BT_FDOWN"},      {730, "BT_FUD"},    {720, "BT_FLR"},
                                          {750, "BT_FBUD"},       {740, "BT_FBLR"},   {890, "BTT_ZEILABST"},
                                          {269, "BT_ABS_ABULUT"}, {510, "BTT_EM"},    {520, "BTT_EP"}};
static constexpr ToolButton sizes[] = {{224, "BTT_MAX", txt::markierte_grafik_auf_maximale_groesse},
                                       {430, "BTT_A_L", txt::grafiken_bis_zum_linken_rand_zoomen},
                                       {431, "BTT_A_O", txt::grafiken_bis_zum_oberen_rand_zoomen},
                                       {428, "BTT_A_R", txt::grafiken_bis_zum_rechten_rand_zoomen},
                                       {426, "BTT_A_U", txt::grafiken_bis_zum_unteren_rand_zoomen},
                                       {238, "BTT_AUSR"},
                                       {980, "BTT_SIZE"},
                                       {791, "BTT_SAME"},
                                       {236, "BTT_SHIGH"},
                                       {274, "BTT_SWIDTH"},
                                       {325, "BTT_PLATZ"}};
static constexpr ToolButton series[] = {{960, "BTT_LNR"},  {165, "BTT_REG", txt::registerserien_anlegen},
                                        {226, "BTT_MON"},  {407, "BTT_BARCSER"},
                                        {162, "BTT_JAHR"}, {250, "BTT_DB_SER"}};
static constexpr ToolButton pictures[] = {{910, "BT_BILD"},        {248, "BT_BACK"},       {1100, "BTT_SCAN"},
                                          {990, "BTT_VIDEO"},      {452, "BTT_AVISAVE"},   {453, "BTT_AVILOAD"},
                                          {157, "BTT_BILDFREI"},   {342, "BTT_BILD_CUT"},  {343, "BTT_BILD_AUSER"},
                                          {344, "BTT_BILD_INNER"}, {272, "BTT_BILD_TRANZ"}};
static constexpr ToolButton text_shapes[] = {
    {12346, "BTT_TB"}, {246, "BTT_TXTFORM"}, {12347, "BTT_TK"}, {229, "BTT_TPOLY"}};
static constexpr ToolButton locks_and_groups[] = {
    {382, "BTT_FEST"}, {383, "BTT_FREIFEST"}, {152, "BTT_ALLFREIFEST"},
    {231, "BTT_VERB"}, {232, "BTT_VERBFREI"}, {629, "BT_NOTPRINT", txt::text_grafik_nicht_drucken}};
static constexpr ToolButton copying[] = {
    {550, "BTT_COPY"},    {1570, "BTT_PASTE", txt::einfuegen_aus_der_zwischenablage},
    {460, "BTT_CPA"},     {940, "BTT_CPB"},
    {600, "BTT_CPF"},     {701, "BTT_SPIEGEL_180"},
    {950, "BTT_DELAUFKL"}};
static constexpr ToolButton work_areas[] = {{206, "BTT_ANEW", txt::neuer_arbeitsbereich},
                                            {235, "BTT_ASIZ", txt::arbeitsbereichs_groesse},
                                            {205, "BTT_AAN", txt::arbeitsbereich_aktivieren}};
static constexpr ToolButton text_lines[] = {{440, "BTT_TXTCUT"}, {570, "BTT_TXTVERB"}};
static constexpr ToolButton added_texts[] = {{245, "BTT_TXTANF"}, {401, "BTT_ORDNUNG"}};
static constexpr ToolButton view_aids[] = {{268, "BTT_FILELINE"},
                                           {1130, "BTT_GITTER"},
                                           {1210, "BTT_PUNKTE"},
                                           {1140, "BTT_HMITTE"},
                                           {163, "BTT_REGI", txt::registerdeckblatt_einteilung},
                                           {1190, "BTT_LASCHE", txt::kuvert_rueckseite},
                                           {1170, "BTT_ADRESS", txt::adressposition}};
static constexpr ToolButton date_and_time[] = {{780, "BTT_DATE"}, {790, "BTT_TIME"}};
static constexpr ToolButton database[] = {{250, "BTT_DB_SER"},      {261, "BTT_DB_NEU"},        {270, "BTT_DB_OPEN"},
                                          {662, "BTT_DB_CHANGE"},   {360, "BTT_DB_BEARBEITEN"}, {290, "BTT_DB_TEINF"},
                                          {1290, "BTT_DB_KONVERT"}, {370, "BTT_DB_EINGABE"},    {661, "BTT_DB_INDEX"}};
static constexpr ToolButton barcodes[] = {{189, "BTT_BARC"}, {449, "BTT_BARC_SCAN"}};
static constexpr ToolButton catalogue[] = {{287, "BTT_MEMO", txt::aufkleber_katalogisieren_32977},
                                           {345, "BTT_MEMOSUCH", txt::nach_katalogisiertem_aufkleber_suchen}};
static constexpr ToolButton lines_and_shapes[] = {{630, "BTT_ARROW", txt::texteingabe},
                                                  {385, "BT_LINE", txt::linie_kreis_rechteck},
                                                  {158, "BTT_POLY", txt::polygon},
                                                  {801, "BTS_LINE", txt::linie_einfuegen},
                                                  {802, "BTS_ELLI", txt::kreis_einfuegen},
                                                  {803, "BTS_RECT", txt::rechteck_einfuegen},
                                                  {384, "BTS_POINT", txt::freihand_zeichnen},
                                                  {492, "BT_PALETTE", txt::farbe_auswaehlen_32506},
                                                  {197, "BTT_LS", txt::linienstaerke_auswaehlen_32236}};
static constexpr ToolButton painting[] = {{40019, "BTS_POINT", txt::zeichnen},
                                          {458, "BTS_PIPETTE"},
                                          {40020, "BTS_LINE", txt::linie_zeichnen},
                                          {40021, "BTS_RECT", txt::rechteck_zeichnen},
                                          {40022, "BTS_ELLI", txt::ellipse_zeichnen},
                                          {40024, "BTS_COL", txt::farbe_auswaehlen_32235},
                                          {40025, "BTS_LS", txt::linienstaerke_auswaehlen_32236},
                                          {195, "BTS_RR", txt::region_rechteck},
                                          {193, "BTS_RE", txt::region_ellipse},
                                          {197, "BTS_RF", txt::region_frei_hand},
                                          {196, "BTS_RFRE", txt::region_freigeben},
                                          {40017, "BTS_RCUT", txt::region_ausschneiden_und_loeschen}};

// The first command of those that bring a window up is a button of the main toolbar. Most of them do nothing else.
static constexpr ToolWindow windows[] = {
    {txt::drehen, turning, {392, 169, 281, 282, 283, 590}},
    {txt::ausrichten_zueinander, aligning, {363}},
    {txt::grafik_groesse_zoomen, sizes, {393, 238}},
    {txt::serien, series, {394, 165, 226, 407, 960}},
    {txt::grafik_32960, pictures, {395, 910, 990, 1100}},
    {txt::textformen, text_shapes, {357}},
    {txt::festsetzen_verbinden, locks_and_groups, {387, 231, 232, 382, 383}},
    {txt::kopieren_32987, copying, {391, 460, 600}},
    {txt::arbeitsbereich_386, work_areas, {389, 205, 206, 235}},
    {txt::textzeile, text_lines, {404, 440, 570}},
    {txt::hinzufuegen_32989, added_texts, {405, 245, 401}},
    {txt::hilfslinien_32806, view_aids, {409}},
    {txt::datum_uhrzeit_einfuegen, date_and_time, {419}},
    {txt::datenbank_421, database, {421}},
    {txt::barcode_32452, barcodes, {451}},
    {txt::katalog, catalogue, {457}},
    {txt::linie_kreis_rechteck, lines_and_shapes, {385, 158, 197, 384, 432, 433, 435, 436, 437, 438, 439,
                                                   441, 442, 443, 444, 492, 645, 646, 647, 648, 649}},
};
std::span<const ToolWindow> tb_tool_windows() { return windows; }

const ToolWindow tb_paint_palette = {txt::toolbar, painting, {}, &g_hwnd_paint_frame};
