#include "barcode/series_texts.h"

#include <ranges>
#include <string_view>

#include "strings_main.h"
#include "support/text.h"

// ---- Registers: what stands on the tabs of a file

// clang-format off
// A line for each register, its texts apart by bars
static constexpr const char* registers[] = {
    "A - Kz|L - Z",
    "Aa - Fz|Ga - Kz|La - Sz|Scha - Z",
    "Aa - Dz|Ea - Gz|Haa - Kz|La - Qu|Ra - Schz|Sta - Zz",
    "Aa - Bz|Ca - Ez|Fa - Hz|I - Kz|La - Nz|Oa - Sz|Scha - Stz|Ta - Zz",
    "Aa - Bn|Boa - Dz|Ea - Fz|Ga - Hd|Hea - Jz|Kaa - Kz|Laa - Mn|Mo - Qu|Ra - Sz|Schaa - Schz|Sta - Vz|Waa - Zz",
    "Aa - Bd|Bea - Bn|Boa - Bz|Ca - Dq|Dr - Ez|Fa - Fz|Gaa - Gz|Haa - Hek|Hel - Ht|Hua - Kd|Kea - Kod|Koea - Kz|"
    "Laa - Lz|Maa - Mn|Moa - Nz|Oa - Qu|Raa - Rz|Saa - Sz|Schaa - Schmz|Schna - Schz|Staa - Tg|Tha - Vz|Waa - Wh|"
    "Wia - Zz",
    "Aa - Az|Baa - Beg|Beh - Bk|Bla - Brd|Bre - Bz|Ca - Dh|Dia - Dz|Ea - Ez|Faa - Frn|Fro - Gld|Gle - Gz|Haa - Hd|"
    "Hea - Hh|Hia - Ht|Hua - Jz|Kaa - Kk|Kla - Koh|Koi - Kz|Laa - Ln|Loa - Mat|Mau - Moe|Mof - Nd|Nea - Oz|Paa - Pq|"
    "Pra - Reiz|Rek - Ror|Ros - Sh|Sia - Sz|Schaa - Schmh|Schmi - Scht|Schua - Steh|Stei - Th|Ti - Vz|Waa - Weiz|"
    "Wek - Wn|Woa - Zz",
    "Aa - Ar|As - Bat|Baua - Beq|Bera - Bk|Bla - Bq|Braa - Bud|Bue - Cz|Daa - Die|Dif - Dz|Ea - Em|En - Fh|Fia - Frn|"
    "Fro - Gei|Gek - Gq|Graa - Gz|Haa - Haq|Har - Hek|Hel - Hh|Hia - Hog|Hoh - Iz|Jaa - Kaq|Kar - Kio|Kip - Knz|"
    "Koa - Krd|Krea - Kz|Laa - Lem|Len - Lz|Maa - Mauz|Mav - Mn|Moa - Mueller A - Z|Muf - Nh|Nia - Oz|Paa - Ph|"
    "Pi - Q|Raa - Reiz|Rek - Roe|Rof - Rz|Saa - Sik|Sil - Sz|Schaa - Schk|Schla - Schnz|Schoa - Schv|Schwa - Stei|"
    "Stek - Stz|Ta - Tz|Ua - Vz|Waa - Weh|Weia - Wh|Wia - Wok|Wol - Zz",
    "Aa - Alz|Am - Az|Baa - Bat|Baua - Bei|Bek - Bh|Bia - Blh|Bli - Bor|Bos - Brn|Broa - Buq|Bur - Cz|Daa - Dh|"
    "Dia - Doe|Dof - Dz|Ea - Eiz|Ek - Ez|Faa - Fir|Fis - Frh|Fria - Fz|Gaa - Gei|Gek - Gn|Goa - Grn|Groa - Gz|"
    "Haa - Hah|Hai - Hartmann A - Z|Has - Hek|Hel - Herz|Hes - Hod|Hoea - Hok|Hol - Hz|Ia - Jh|Ji - Kaq|Kar - Kh|"
    "Kia - Klei|Klek - Knn|Knoa - Koez|Kof - Krd|Krea - Kue|Kuf - Lam|Lan - Leh|Lei - Lin|Lio - Lz|Maa - Maq|"
    "Mara - Mayer A - Z|Mea - Mh|Mia - Mt|Mua - Mz|Naa - Nh|Nia - Ok|Ol - Pez|Pfa - Pn|Poa - Qu|Raa - Reh|Reia - Rh|"
    "Ria - Ror|Ros - Rz|Saa - Sh|Sia - Soz|Spa - Sz|Schaa - Schel|Schem - Schlz|Schma - Schnz|Schoa - Scht|"
    "Schua - Schwd|Schwea - Std|Stea - Stn|Stoa - Stz|Ta - Tq|Tra - Uz|Va - Vz|Waa - Wd|Wea - Weir|Weis - Wh|"
    "Wia - Wn|Woa - Wz|X - Zz",
    "Aa - Aj|Ak - Aq|Ar - Az|Ba - Baq|Bar - Bd|Be - Beq|Ber - Bh|Bi - Bk|Bla - Boem|Boen - Bq|Bra - Brh|Bri - Bud|"
    "Bue - Bz|Ca - Cz|Da - Dem|Den - Dig|Dih - Dq|Dra - Dz|Ea - Ehz|Ei - Em|En - Ez|Fa - Fh|Fi - Fq|Fra - Fris|"
    "Frit - Fz|Ga - Gd|Ge - Gk|Gla - Gq|Gra - Gross I - Z|Gru - Gz|Ha - Haez|Haf - Haq|Har - Hd|He - Hek|"
    "Hel - Hermann A-Z|Herr - Hil|Him - Hoez|Hof - Hoq|Hor - Hz|I - Jag|Jah - Jung A-Z|Ka - Kas|Kat - Kh|Ki - Kk|"
    "Kl - Km|Kn - Kod|Koe - Kohler A-Z|Kol - Krd|Kre - Kt|Ku - Kz|La - Lat|Lau - Len|Leo - Ln|Lo - Lz|Ma - Maq|"
    "Mar - Mayer P-Z|Me - Mex|Mey - Mog|Moh - Mz|Mueller A - Mueller W-Z|Na - Nh|Ni - Nz|Oa - Oz|Pa - Pez|Pfa - Ph|"
    "Pi - Pq|Pr - Q|Ra - Rd|Re - Rg|Rh - Rn|Ro - Roth A-Z|Ru - Rz|Sa - See|Sef - Siez|Sif - Soz|Sp - Sz|Sch - Schd|"
    "Sche - Schk|Schl - Schmz|Schmid A-E - Schmitt A-Z|Schn - Schoez|Schof - Scht|Schu - Schv|Schwa - Schz|"
    "Sta - Stej|Stek - Stq|Stra - Stz|Ta - Tn|To - Tz|U - Vh|Vi - Vz|Wa - Wals|Walt - Weh|Wei - Wej|Wek - Wh|"
    "Wi - Wim|Win - Wn|Wo - Wt|Wu - Zez|Zf - Zz",
    "Aa - Ag|Ah - Alz|Am - As|At - Az|Ba - Bak|Bal - Barz|Bas - Bd|Be - Beh|Bei - Bern|Bero - Bh|Bi - Bil|Bim - Bk|"
    "Bla - Bn|Bo - Bok|Bol - Bq|Br - Braun I-Z|Bre - Brn|Bro - Bt|Bu - Buez|Buf - Bz|Ca - Cz|Da - Deh|Dei - Dh|"
    "Di - Dn|Do - Drej|Drek - Dz|Ea - Egz|Eh - Ek|El - Eq|Er - Ez|Fa - Fem|Fen - Fischer I-Z|Fl - Fq|Fra - Frh|"
    "Fri - Ft|Fu - Fz|Ga - Gan|Gao - Gd|Ge - Gg|Gh - Gln|Glo - Gq|Gra - Grn|Gro - Gt|Gu - Gz|Ha - Had|Hae - Haf|"
    "Hag - Ham|Han - Hartmann A-Z|Has - Hd|He - Hej|Hek - Heo|Hep - Herz|Hes - Hik|Hil - Hn|Ho - Hoez|Hof - Hok|"
    "Hol - Ht|Hu - Hz|Ia - Iz|Ja - Jd|Je - Jung A-Z|Ka - Kam|Kan - Kd|Ke - Kh|Ki - Kim|Kin - Kk|Kla - Klem|Klen - Km|"
    "Kn - Knz|Ko - Koehler A-Z|Koek - Koez|Kof - Kq|Kra - Krh|Kri - Kuez|Kuf - Kz|La - Lam|Lan - Ld|Le - Lel|"
    "Lem - Lh|Li - Ln|Lo - Lt|Lu - Lutz A-Z|Ma - Mag|Maier A-B - Maier S-Z|Mar - Md|Mayer A-B - Mayer S-Z|Me - Mes|"
    "Met - Mn|Mo - Mt|Mu - Mz|Mueller A - Mueller He-Hz|Mueller I-Kk - Mueller W-Z|Na - Nee|Nef - Nh|Ni - Nz|Oa - Oq|"
    "Or - Pd|Pe - Pfd|Pfe - Ph|Pi - Pn|Po - Prh|Pri - Qu|Ra - Rao|Rap - Rd|Re - Rej|Rek - Riez|Rif - Roez|"
    "Rof - Roth A-Z|Ru - Rz|Sa - Sd|Se - Sem|Sen - Siez|Sif - Sn|So - Sph|Spi - Sz|Scha - Schak|Schal - Scheq|"
    "Scher - Schk|Schl - Schlz|Schm - Schmz|Schmid A-D - Schmidt A-Z|Schn - Schnz|Scho - Schq|Schra - Scht|"
    "Schu - Schulze A-Z|Schum - Schwarz A-Z|Schwe - Schz|Sta - Std|Ste - Sth|Sti - Stq|Stra - Stt|Stu - Td|Te - Thz|"
    "Ti - Trh|Tri - Tz|U - Uz|Va - Vn|Vo - Vz|Wa - Waj|Wak - Wd|We - Weio|Weip - Wem|Wen - Wh|Wi - Wilz|Wim - Wirz|"
    "Wis - Woez|Wof - Wor|Wos - XY|Za - Zh|Zi - Zz",
    "Aa - Adz|Ae - Alk|All - Ao|Ap - Arz|As - Az|Ba - Bai|Bak - Baq|Bar - Bauer I-Z|Bauf - Bd|Be - Beg|Beh - Beq|"
    "Ber - Berm|Bern - Bh|Bi - Bim|Bin - Bk|Bla - Bn|Bo - Boem|Boen - Bok|Bol - Bq|Bra - Brat|Brau - Brh|Bri - Brt|"
    "Bru - Bud|Bue - Bum|Bun - Bz|Ca - Ck|Cla - Cz|Da - Dd|De - Deq|Der - Dh|Di - Diez|Dif - Dn|Do - Dq|Dra - Dt|"
    "Du - Dz|Ea - Ecz|Ed - Ehz|Ei - Ej|Ek - Eo|Ep - Erz|Es - Ez|Fa - Fd|Fe - Fh|Fi - Fischer R-Z|Fla - Fq|Fra - Frh|"
    "Fri - Frn|Fro - Ft|Fu - Fz|Ga - Gao|Gap - Gd|Ge - Gen|Geo - Gk|Gla - Gn|Go - Gq|Gra - Grh|Gri - Grt|Gru - Gt|"
    "Gu - Gz|Ha - Had|Hae - Haez|Haf - Halz|Ham - Harz|Hartmann A-B - Hartmann S-Z|Has - Hd|He - Heh|Hei - Hej|"
    "Hek - Heo|Hep - Hermann I-Z|Herr - Hh|Hi - Him|Hin - Hn|Ho - Hoer|Hoes - Hofmann R-Z|Hog - Hom|Hon - Ht|Hu - Hz|"
    "Ia - Iz|Ja - Jam|Jan - Jn|Jo - Jz|Ka - Kaiser I-Z|Kak - Kat|Kau - Keller A-Z|Kem - Kh|Ki - Kik|Kil - Kk|"
    "Kla - Klem|Klen - Km|Kn - Knz|Ko - Koeg|Koeh - Koet|Kof - Kol|Kom - Kq|Kra - Krd|Kre - Krn|Kro - Kt|Ku - Kuk|"
    "Kul - Kz|La - Lak|Lal - Lat|Lau - Ld|Le - Lej|Lek - Lh|Li - Lim|Lin - Loe|Lof - Lt|Lu - Lz|Ma - Maj|"
    "Maier A-B - Maier S-Z|Mak - Marz|Mas - Md|Mayer A-B - Mayer S-Z|Me - Meo|Mer - Metzger I-Z|Meu - Mh|Mi - Moez|"
    "Mof - Mt|Mu - Mz|Mueller A - Mueller He-Hz|Mueller I-J - Mueller Wi-Z|Na - Nd|Ne - Neul|Neum - Nn|No - Nz|"
    "Oa - Ok|Ol - Oz|Pa - Pd|Pe - Pez|Pfa - Pfh|Pfi - Ph|Pi - Pn|Po - Pq|Pr - Prn|Pro - Qu|Ra - Rao|Rap - Rd|"
    "Re - Reig|Reih - Rej|Rek - Rg|Rh - Riem|Rien - Rn|Ro - Rog|Roh - Rt|Ru - Ruk|Rul - Rz|Sa - Sd|Se - Sej|Sek - Sh|"
    "Si - Sig|Sih - Sn|So - Speh|Spei - Spq|Spr - Sz|Scha - Schaefer N-Z|Schaf - Schd|Sche - Schet|Scheu - Schk|"
    "Schla - Schlz|Schm - Schmied A-Z|Schmidt A-B - Schmidt S-Z|Schmit - Schneider A-Z|Schni - Schoeo|Schoep - Schq|"
    "Schr - Scht|Schu - Schuk|Schul - Schv|Schw - Schwd|Schwe - Schz|Sta - Std|Ste - Stej|Stek - Sth|Sti - Stq|"
    "Str - Strn|Stro - Stz|Ta - Thh|Thi - Tn|To - Trh|Tri - Tz|U - Uz|Va - Vh|Vi - Vogt A-Z|Voh - Vz|Wa - Wah|"
    "Wai - Wals|Walt - Waz|We - Weh|Wei - Weim|Wein - Wej|Wek - Weq|Wer - Wh|Wi - Wiez|Wif - Winz|Wio - Wn|Wo - Woh|"
    "Woi - Wt|Wu - Wz|X - Zh|Zi - Zk|Zl - Zz"};
// clang-format on

static std::vector<TextList> make_register_lists()
{
    std::vector<TextList> lists;
    for (const std::string_view texts : registers)
        for (TextList& list = lists.emplace_back(); const auto text : std::views::split(texts, '|'))
            list.texts.emplace_back(text.begin(), text.end());
    for (const int first : {1, 26}) {
        TextList& numbers = lists.emplace_back();
        for (int number = first; number < first + 25; ++number)
            numbers.texts.push_back(std::to_string(number));
    }
    for (size_t i = 0; i < lists.size(); ++i)
        lists[i].heading = ui_string(txt::registerserien_2_teilig + static_cast<int>(i));
    return lists;
}

// ---- Months

static TextList list_of(int heading, std::initializer_list<int> texts)
{
    TextList list = {ui_string(heading), {}};
    for (const int text : texts)
        list.texts.push_back(ui_string(text));
    return list;
}

static std::vector<TextList> make_month_lists()
{
    return {list_of(txt::monatsserien_1_teilig,
                    {txt::januar, txt::februar, txt::maerz, txt::april, txt::mai, txt::juni, txt::juli, txt::august,
                     txt::september, txt::oktober, txt::november, txt::dezember}),
            list_of(txt::monatsserien_2_teilig,
                    {txt::jan_feb, txt::maer_apr, txt::mai_jun, txt::jul_aug, txt::sep_okt, txt::nov_dez}),
            list_of(txt::monatsserien_3_teilig, {txt::jan_maer, txt::apr_jun, txt::jul_sep, txt::okt_dez})};
}

// ---- For elements

const std::vector<TextList>& ser_text_lists(ElementKind kind)
{
    static const std::vector<TextList> months = make_month_lists(), registers = make_register_lists();
    return kind == ElementKind::month_series ? months : registers;
}

const TextList& ser_text_list(ElementKind kind, int list)
{
    const auto& lists = ser_text_lists(kind);
    return lists[list > 0 && list < static_cast<int>(lists.size()) ? list : 0];
}

std::string ser_build_placeholder(const TextList& list, int alignment)
{
    const std::string& first = list.texts.front();
    return (alignment == series_right ? "" : "|<") + first + (alignment == series_left ? "" : ">|");
}
