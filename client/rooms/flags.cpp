#include "client/rooms/flags.h"
#include <algorithm>

namespace {

// In the order of their pictures: rows of 16, from the top left corner, 256 to a sheet.
constexpr std::string_view codes = " AA AB AC AD AE AF AG AI AK AL AM AN AO AQ AR AS"
                                   " AT AU AW AX AY AZ BA BB BD BE BF BG BH BI BJ BL"
                                   " BM BN BO BQ BR BS BT BU BV BW BY BZ CA CC CD CF"
                                   " CG CH CI CK CL CM CN CO CP CR CS CU CV CW CX CY"
                                   " CZ DE DG DJ DK DM DO DY DZ EA EC EE EG EH EN ER"
                                   " ES ET EU EW FI FJ FK FL FM FO FR FX GA GB GC GD"
                                   " GE GF GG GH GI GL GM GN GP GQ GR GS GT GU GW GY"
                                   " HE HK HM HN HR HT HU IC ID IE IL IM IN IO IQ IR"
                                   " IS IT JA JE JM JO JP KA KE KG KH KI KM KN KP KR"
                                   " KW KY KZ LA LB LC LF LI LK LR LS LT LU LV LY MA"
                                   " MC MD ME MF MG MH MK ML MM MN MO MP MQ MR MS MT"
                                   " MU MV MW MX MY MZ NA NC NE NF NG NI NL NO NP NR"
                                   " NU NZ OM PA PE PF PG PH PI PK PL PM PN PR PS PT"
                                   " PW PY QA RA RB RC RE RH RI RL RM RN RO RP RS RU"
                                   " RW RZ SA SB SC SD SE SF SG SH SI SJ SK SL SM SN"
                                   " SO SQ SR SS ST SU SV SX SY SZ TA TC TD TF TG TH"

                                   " TJ TK TL TM TN TO TP TR TT TV TW TZ UA UG UK UM"
                                   " US UY UZ VA VC VE VG VI VN VU WA WF WG WL WO WS"
                                   " WV YE YT YU YV ZA ZM ZR ZW GAY LGG LSB TRN BIS MLM NBY"
                                   " ENG WAL SCT NIR ";

constexpr int side = 16, rowLength = 16, sheetLength = 256;
}

AtlasData FlagManager::GetFlagInfoByCode(std::string_view code) {
    const size_t at = code.find(' ') == code.npos ? codes.find(" " + std::string(code) + " ") : codes.npos;
    const int flag = at == codes.npos ? 0 : int(std::count(codes.begin(), codes.begin() + at, ' '));
    const int cell = flag % sheetLength;
    return {flag < sheetLength ? "../textures/flag0.tga" : "../textures/flag1.tga",
            {double(cell % rowLength * side), double(cell / rowLength * side), side, side}};
}
