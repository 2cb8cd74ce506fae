#include "overlays/guide_marks.h"

// Places
static constexpr GuidePlace first_edge = {GuidePlace::first_edge}, last_edge = {GuidePlace::last_edge},
                            middle = {GuidePlace::half}, third = {GuidePlace::third},
                            two_thirds = {GuidePlace::two_thirds};
static constexpr GuidePlace at(double mm) { return {GuidePlace::near_side, mm}; }
static constexpr GuidePlace end(double mm, int px = 0) { return {GuidePlace::far_side, mm, px}; }
static constexpr double old_mm(double value) { return value / 1.21; }  // products measured in the program's old unit

// Marks
static constexpr GuideMark vertical(GuidePlace x, GuidePlace from = first_edge, GuidePlace to = last_edge,
                                    GuidePen pen = GuidePen::dashed)
{
    return {.shape = GuideMark::line, .a = {x, from}, .b = {x, to}, .pen = pen};
}
static constexpr GuideMark horizontal(GuidePlace y, GuidePlace from = first_edge, GuidePlace to = last_edge,
                                      GuidePen pen = GuidePen::dashed)
{
    return {.shape = GuideMark::line, .a = {from, y}, .b = {to, y}, .pen = pen};
}
static constexpr GuideMark vertical(double x) { return vertical(at(x)); }
static constexpr GuideMark horizontal(double y) { return horizontal(at(y)); }
static constexpr GuideMark solid_vertical(GuidePlace x, GuidePlace from = first_edge, GuidePlace to = last_edge)
{
    return vertical(x, from, to, GuidePen::solid);
}
static constexpr GuideMark solid_horizontal(GuidePlace y, GuidePlace from = first_edge, GuidePlace to = last_edge)
{
    return horizontal(y, from, to, GuidePen::solid);
}
static constexpr GuideMark line(GuidePoint from, GuidePoint to)
{
    return {.shape = GuideMark::line, .a = from, .b = to};
}
static constexpr GuideMark line(double x1, double y1, double x2, double y2)
{
    return line({at(x1), at(y1)}, {at(x2), at(y2)});
}
static constexpr GuideMark box(GuideMark::Shape shape, double x1, double y1, double x2, double y2,
                               GuidePen pen = GuidePen::dashed)
{
    return {.shape = shape, .a = {at(x1), at(y1)}, .b = {}, .size = {x2 - x1, y2 - y1}, .pen = pen};
}
static constexpr GuideMark hole(double x1, double y1, double x2, double y2)
{
    return box(GuideMark::ellipse, x1, y1, x2, y2);
}
static constexpr GuideMark slot(double x, double y, double width, double height, double corner)
{
    return {.shape = GuideMark::round_frame,
            .a = {at(x), at(y)},
            .b = {},
            .size = {width, height},
            .corner_mm = corner,
            .pen = GuidePen::solid};
}
static constexpr GuideMark block(double x, double y, double width, double height, COLORREF color = 0)
{
    return {.shape = GuideMark::block, .a = {at(x), at(y)}, .b = {}, .size = {width, height}, .color = color};
}
static constexpr GuideMark outline(double x, double y, std::span<const GuideOffset> way)
{
    return {.shape = GuideMark::polyline, .a = {at(x), at(y)}, .b = {}, .way = way};
}

// ---- Folds across the whole label

static constexpr GuideMark folds_14_vertical[] = {vertical(14), vertical(29), vertical(180), vertical(185)};
static constexpr GuideMark folds_15_vertical[] = {vertical(15), vertical(30), vertical(181), vertical(186)};
static constexpr GuideMark folds_19_hole_16[] = {horizontal(19), horizontal(34), horizontal(274), horizontal(280),
                                                 hole(16, 202, 45, 231)};
static constexpr GuideMark folds_19_hole_5[] = {horizontal(19), horizontal(34), horizontal(274), horizontal(280),
                                                hole(5, 202, 34, 231)};
static constexpr GuideMark folds_15_hole_16[] = {horizontal(15), horizontal(30), horizontal(267), horizontal(273),
                                                 hole(16, 125, 45, 154)};
static constexpr GuideMark folds_15_hole_2[] = {horizontal(15), horizontal(30), horizontal(267), horizontal(273),
                                                hole(2, 125, 31, 154)};
static constexpr GuideMark folds_14_hole_2[] = {horizontal(14), horizontal(29), horizontal(268), horizontal(274),
                                                hole(2, 124, 32, 154)};

static constexpr GuideMark halved[] = {horizontal(middle)};
static constexpr GuideMark below_middle[] = {horizontal({GuidePlace::half, 0, 0, 5})};
static constexpr GuideMark left_of_middle[] = {vertical({GuidePlace::half, 0, -1})};
static constexpr GuideMark halved_upright[] = {vertical(middle)};
static constexpr GuideMark in_thirds[] = {horizontal(third), horizontal(two_thirds)};
static constexpr GuideMark third_with_upper_tab[] = {horizontal(third), horizontal(two_thirds),
                                                     vertical(end(old_mm(70)), first_edge, third)};
static constexpr GuideMark third_with_lower_tab[] = {horizontal(third), horizontal(two_thirds),
                                                     vertical(end(old_mm(70)), two_thirds, last_edge)};

static constexpr GuideMark shape_7[] = {vertical(15), vertical(39)};
static constexpr GuideMark shape_8[] = {vertical(11), vertical(18)};
static constexpr GuideMark shape_9[] = {vertical(10), vertical(22), vertical(87)};
static constexpr GuideMark shape_10[] = {vertical(14.5), vertical(30), vertical(92)};
static constexpr GuideMark shape_11[] = {vertical(61), vertical(76)};
static constexpr GuideMark shape_12[] = {vertical(72), vertical(87)};
static constexpr GuideMark shape_13[] = {vertical(54.5), vertical(64.5)};
static constexpr GuideMark shape_14[] = {vertical(11), vertical(16)};
static constexpr GuideMark shape_15[] = {horizontal(168)};
static constexpr GuideMark shape_16[] = {horizontal(124), horizontal(139)};
static constexpr GuideMark shape_17[] = {horizontal(101.5), horizontal(117.5)};
static constexpr GuideMark shape_18[] = {horizontal(123), horizontal(147.5)};
static constexpr GuideMark shape_19[] = {horizontal(11), horizontal(17.5), horizontal(116.5)};
static constexpr GuideMark shape_59[] = {vertical(30)};
static constexpr GuideMark spines_6_5[] = {vertical(6.5), vertical(end(6.5))};
static constexpr GuideMark folds_129[] = {horizontal(129), horizontal(144)};
static constexpr GuideMark folds_7[] = {vertical(7), vertical(39), vertical(173), vertical(179)};
static constexpr GuideMark folds_11[] = {vertical(11), vertical(44)};
static constexpr GuideMark folds_10[] = {vertical(10), vertical(29), vertical(42)};
static constexpr GuideMark folds_8[] = {vertical(8), vertical(23), vertical(35)};
static constexpr GuideMark old_folds_9[] = {vertical(old_mm(9)), vertical(old_mm(17))};
static constexpr GuideMark old_folds_26[] = {vertical(old_mm(26)), vertical(old_mm(40)), vertical(old_mm(107))};
static constexpr GuideMark old_borders_7[] = {horizontal(old_mm(7)), horizontal(end(old_mm(7)))};
static constexpr GuideMark old_borders_6[] = {horizontal(old_mm(6)), horizontal(end(old_mm(6), -4))};

// ---- Corners, pockets and panels

static constexpr GuideMark diagonal[] = {line({last_edge, first_edge}, {first_edge, last_edge})};
static constexpr GuideMark cut_corner[] = {line({at(63), first_edge}, {last_edge, at(14)})};
static constexpr GuideMark pocket[] = {vertical(at(14), at(11), at(75)), vertical(at(75), at(11), at(75)),
                                       horizontal(at(75), at(14), last_edge)};
static constexpr GuideMark inlay_above_booklet[] = {horizontal(117), vertical(at(6.5), first_edge, at(117)),
                                                    vertical(end(6.5), first_edge, at(117)), horizontal(137),
                                                    vertical(at(30), at(137), last_edge)};
static constexpr GuideMark inlay_above_booklet_right[] = {horizontal(117), vertical(at(6.5), first_edge, at(117)),
                                                          vertical(end(6.5), first_edge, at(117)), horizontal(137),
                                                          vertical(end(30), at(137), last_edge)};
static constexpr GuideMark inlay_above_two_folds[] = {
    horizontal(118), vertical(at(6), first_edge, at(118)),    vertical(end(6), first_edge, at(118)),
    horizontal(136), vertical(end(15.5), at(136), last_edge), vertical(end(135.5), at(136), last_edge)};
static constexpr GuideMark booklet_above_inlay[] = {horizontal(120), vertical(at(30), first_edge, at(120)),
                                                    horizontal(130), vertical(at(6.5), at(130), last_edge),
                                                    vertical(end(6.5), at(130), last_edge)};
static constexpr GuideMark booklet_right_above_inlay[] = {horizontal(120), vertical(end(30), first_edge, at(120)),
                                                          horizontal(130), vertical(at(6.5), at(130), last_edge),
                                                          vertical(end(6.5), at(130), last_edge)};
static constexpr GuideMark shape_23[] = {vertical(at(old_mm(6.5)), at(131), last_edge),
                                         vertical(end(old_mm(6.5), -4), at(131), last_edge), solid_horizontal(at(131)),
                                         solid_horizontal(at(121)), solid_vertical(at(30), first_edge, at(121))};
static constexpr GuideMark inlay_below_121[] = {vertical(at(old_mm(6.5)), at(121), last_edge),
                                                vertical(end(old_mm(6.5), -4), at(121), last_edge),
                                                vertical(at(30), first_edge, at(121)), solid_horizontal(at(121))};
static constexpr GuideMark inlay_below_120[] = {
    vertical(at(old_mm(6.5)), at(120), last_edge), vertical(end(old_mm(6.5), -4), at(120), last_edge),
    solid_horizontal(at(120)), solid_vertical(at(120), first_edge, at(120))};
static constexpr GuideMark inlay_with_window[] = {vertical(at(old_mm(6.5)), at(152), at(270)),
                                                  vertical(end(old_mm(6.5), -4), at(152), at(270)),
                                                  horizontal(at(152), first_edge, last_edge, GuidePen::dotted),
                                                  horizontal(at(270), first_edge, last_edge, GuidePen::dotted),
                                                  horizontal(at(20), at(15), end(15), GuidePen::dotted),
                                                  horizontal(at(141), at(15), end(15), GuidePen::dotted),
                                                  vertical(at(15), first_edge, at(141), GuidePen::dotted),
                                                  vertical(end(15), first_edge, at(141), GuidePen::dotted)};
static constexpr GuideMark shape_26[] = {horizontal(5.5),
                                         horizontal(100),
                                         horizontal(105.5),
                                         horizontal(199),
                                         horizontal(at(166), at(23), at(93)),
                                         box(GuideMark::frame, 90, 11, 109, 34, GuidePen::solid)};
static constexpr GuideMark shape_25[] = {horizontal(124), horizontal(at(214), at(27), at(96)),
                                         box(GuideMark::frame, 99, 6, 118, 29, GuidePen::solid)};
static constexpr GuideMark shape_20[] = {horizontal(85),
                                         horizontal(238),
                                         horizontal(249),
                                         solid_horizontal(at(240), first_edge, at(5)),
                                         solid_horizontal(at(247), first_edge, at(5)),
                                         solid_vertical(at(5), at(240), at(247)),
                                         box(GuideMark::frame, 34.2, 240, 41.2, 247, GuidePen::solid),
                                         box(GuideMark::frame, 93.2, 240, 100.2, 247, GuidePen::solid),
                                         solid_horizontal(at(240), end(7), last_edge),
                                         solid_horizontal(at(247), end(7), last_edge),
                                         solid_vertical(end(7), at(240), at(247))};

// ---- Outlines

static constexpr GuideOffset upper_arch[] = {{1, 9},    {13, 9},   {15, 6.5}, {22, 2.2}, {32, 0.3},
                                             {42, 2.2}, {48, 6.5}, {50, 9},   {63, 9}};
static constexpr GuideOffset lower_arch[] = {{1, 34},  {13, 34}, {15, 36}, {22, 40}, {32, 42.2},
                                             {42, 40}, {48, 36}, {50, 34}, {63, 34}};
static constexpr GuideOffset wave[] = {{1, 10},   {10, 4.5}, {20, 0.1}, {25, 4.3}, {30, 5.5},
                                       {35, 4.3}, {40, 0.1}, {51, 4.5}, {61, 10}};
static constexpr GuideOffset notch[] = {{1, 6},    {1.1, 4},    {2.5, 1},  {4.5, 0.1}, {21, 0.1},
                                        {23, 6},   {25, 8.5},   {30, 10},  {37, 8.5},  {38.5, 6},
                                        {40, 0.1}, {57.5, 0.1}, {59.5, 1}, {61.9, 4},  {62, 6}};

static constexpr GuideMark arches[] = {outline(0, 0, upper_arch), outline(0, 0, lower_arch)};
static constexpr GuideMark shape_21[] = {vertical(at(42.5), first_edge, at(25)),
                                         vertical(at(42.5), end(10), last_edge),
                                         line(42.5, 25, 34, 40),
                                         line(34, 40, 30, 52),
                                         line(30, 52, 30, 58),
                                         line({at(30), at(58)}, {at(34), end(25)}),
                                         line({at(34), end(25)}, {at(42.5), end(10)})};
static constexpr GuideMark shape_22[] = {
    vertical(at(40), first_edge, at(55)), vertical(at(40), end(25), last_edge),
    GuideMark{.shape = GuideMark::half_ring, .a = {at(30), at(55)}, .b = {at(50), end(25)}}};
static constexpr GuideMark disc_55[] = {
    GuideMark{.shape = GuideMark::centred_ellipse, .a = {}, .b = {}, .size = {55, 55}}};
static constexpr GuideMark two_holes[] = {hole(4, 49, 7, 52), hole(4, 61, 7, 64), horizontal(middle)};
static constexpr GuideMark flaps_with_waves[] = {outline(15, 1, wave),
                                                 outline(76, 1, wave),
                                                 vertical(at(15), at(11), at(83)),
                                                 vertical(at(76), at(11), at(83)),
                                                 horizontal(at(83), at(15), last_edge),
                                                 line(15, 11, 0.1, 17),
                                                 line(0.1, 17, 0.1, 67),
                                                 line(0.1, 67, 15, 83),
                                                 line(15, 83, 34, 96),
                                                 line(34, 96, 61, 96),
                                                 line(61, 96, 76, 83)};
static constexpr GuideMark flaps_with_notches[] = {outline(13, 0, notch),
                                                   outline(74, 0, notch),
                                                   vertical(at(14), at(6), at(75)),
                                                   vertical(at(75), at(6), at(75)),
                                                   horizontal(at(75), at(14), last_edge),
                                                   line(14, 6, 0.1, 21),
                                                   line(0.1, 21, 0.1, 61),
                                                   line(0.1, 61, 14, 75),
                                                   line(14, 75, 28, 89),
                                                   line(28, 89, 61, 89),
                                                   line(61, 89, 75, 75)};
static constexpr GuideMark photo_upright[] = {
    box(GuideMark::frame, old_mm(6), old_mm(6), old_mm(6) + 103, old_mm(6) + 151)};
static constexpr GuideMark photo_right[] = {
    GuideMark{.shape = GuideMark::frame, .a = {end(old_mm(6)), at(old_mm(6))}, .b = {}, .size = {-151, 103}}};
static constexpr GuideMark photo_upright_102[] = {
    box(GuideMark::frame, old_mm(6.1), old_mm(6.1), old_mm(6.1) + 102, old_mm(6.1) + 153)};
static constexpr GuideMark folds_hole_2[] = {horizontal(11), horizontal(29), horizontal(43), hole(2, 131, 32, 161)};
static constexpr GuideMark folds_hole_9[] = {horizontal(11), horizontal(29), horizontal(43), hole(9, 131, 39, 161)};
static constexpr GuideMark folds_hole_14[] = {horizontal(11), horizontal(29), horizontal(43), hole(14, 131, 44, 161)};
static constexpr GuideMark hole_4[] = {hole(4.5, 205, 33.5, 234)};
static constexpr GuideMark hole_16[] = {hole(16, 205, 45, 234)};

static constexpr COLORREF pink = RGB(241, 182, 218), grey = RGB(208, 208, 208), dark = RGB(64, 64, 64);
static constexpr GuideMark coloured_layout[] = {block(15, 10, 124, 12, pink), block(15, 22, 124, 172, grey),
                                                block(15, 10, 124, 0, dark), block(15, 22, 124, 0, dark)};

// ---- Cut contours and strips

static constexpr GuideMark contour = {.shape = GuideMark::round_frame,
                                      .a = {at(1.5), at(1.5)},
                                      .b = {end(1.5), end(1.5)},
                                      .corner_mm = 3.5,
                                      .pen = GuidePen::solid};
static constexpr GuideMark strip(double x) { return solid_vertical(at(x), at(3), end(3)); }
static constexpr GuideMark band(double y) { return solid_horizontal(at(y), at(3.5), end(3.5)); }
static constexpr GuideMark black_strip(double x, double inset)
{
    return vertical(at(x), at(inset), end(inset), GuidePen::black);
}
static constexpr GuideMark black_strip(double x) { return vertical(at(x), first_edge, last_edge, GuidePen::black); }

static constexpr GuideMark tag_with_cut_corners[] = {
    slot(15, 15, 59.1, 16.5, 16.5),
    {.shape = GuideMark::line, .a = {first_edge, at(6)}, .b = {at(6), first_edge}, .pen = GuidePen::solid},
    {.shape = GuideMark::line, .a = {last_edge, at(6)}, .b = {end(6), first_edge}, .pen = GuidePen::solid}};
static constexpr GuideMark tag[] = {slot(14, 15.5, 61, 16, 16.5)};
static constexpr GuideMark shape_53[] = {slot(15, 16, 61, 16, 15)};
static constexpr GuideMark contour_only[] = {contour};
static constexpr GuideMark shape_42[] = {contour, strip(9), strip(16.5), strip(24), strip(31.5), strip(39)};
static constexpr GuideMark shape_43[] = {contour, band(9), band(16), band(23)};
static constexpr GuideMark shape_40[] = {black_strip(10, 5),  black_strip(25, 5),    black_strip(32, 5),
                                         black_strip(64, 5),  black_strip(96, 5),    black_strip(128, 5),
                                         black_strip(160, 5), block(31, 22, 2.2, 16)};
static constexpr GuideMark shape_38[] = {black_strip(10, 5),  black_strip(41, 5),  black_strip(63, 5),
                                         black_strip(92, 5),  black_strip(121, 5), black_strip(151, 5),
                                         black_strip(180, 5), block(180, 26, 2, 2)};
static constexpr GuideMark shape_39[] = {black_strip(10, 3),  black_strip(25, 3),      black_strip(63, 3),
                                         black_strip(92, 3),  black_strip(121, 3),     black_strip(151, 3),
                                         black_strip(180, 3), block(180, 14, 1.5, 1.5)};
static constexpr GuideMark shape_41[] = {black_strip(16),  black_strip(25),  black_strip(71),
                                         black_strip(100), black_strip(129), black_strip(159),
                                         black_strip(29),  black_strip(31),  black_strip(33)};
static constexpr GuideMark two_ticks[] = {horizontal(at(15), at(2), at(4), GuidePen::black),
                                          horizontal(at(15), at(69), at(71), GuidePen::black)};

static constexpr GuideProduct products[] = {
    {{32, 33}, "", folds_14_vertical},
    {{36, 37}, "Q1 Q2 Q3 Q4 Q5 QE", folds_15_vertical},
    {{28}, "Q6 Q7 Q8 Q9 QA", folds_19_hole_16},
    {{29}, "QB", folds_19_hole_5},
    {{30}, "QC", folds_15_hole_16},
    {{31}, "", folds_15_hole_2},
    {{}, "QD", folds_14_hole_2},
    {{1}, "ID a1 a2 t2 T8 T3 T9 TA TC TG C4 C5 C8 CR CQ", halved},
    {{}, "TD TE", below_middle},
    {{3}, "", left_of_middle},
    {{}, "a3 a4 a6 a7 a8 a9", halved_upright},
    {{}, "le a5 +& +.", in_thirds},
    {{}, "IH", third_with_upper_tab},
    {{}, "Ih", third_with_lower_tab},
    {{7}, "", shape_7},
    {{8}, "", shape_8},
    {{9}, "", shape_9},
    {{10}, "", shape_10},
    {{11}, "", shape_11},
    {{12}, "", shape_12},
    {{13}, "", shape_13},
    {{14}, "", shape_14},
    {{15}, "", shape_15},
    {{16}, "", shape_16},
    {{17}, "", shape_17},
    {{18}, "", shape_18},
    {{19}, "", shape_19},
    {{59}, "", shape_59},
    {{60}, "C2 C3 C7 (1 CH uT CP $.", spines_6_5},
    {{}, "NÖ NÜ", folds_129},
    {{}, "(/", folds_7},
    {{}, "$H $J", folds_11},
    {{}, "(c", folds_10},
    {{}, "(d", folds_8},
    {{}, "$2", old_folds_9},
    {{}, "$6", old_folds_26},
    {{}, "C9", old_borders_7},
    {{}, "$O )q", old_borders_6},
    {{49}, "", diagonal},
    {{51}, "", cut_corner},
    {{}, "%)", pocket},
    {{44}, "", inlay_above_booklet},
    {{48}, "", inlay_above_booklet_right},
    {{}, "*_", inlay_above_two_folds},
    {{57}, "", booklet_above_inlay},
    {{58}, "", booklet_right_above_inlay},
    {{23, 24, 34}, "'- *z *I", shape_23},
    {{}, "CZ", inlay_below_121},
    {{}, "$E", inlay_below_120},
    {{}, "*4", inlay_with_window},
    {{26}, "", shape_26},
    {{25}, "", shape_25},
    {{20}, "", shape_20},
    {{}, "'&", arches},
    {{21}, "", shape_21},
    {{22}, "", shape_22},
    {{}, "*Q", disc_55},
    {{}, "*] *c", two_holes},
    {{shape_with_coloured_layout}, "", coloured_layout},
    {{}, "%6 $W", flaps_with_waves},
    {{}, "%7", flaps_with_notches},
    {{}, "$T", photo_upright},
    {{}, "(2", photo_right},
    {{}, "%*", photo_upright_102},
    {{}, "(b", folds_hole_2},
    {{}, "(_", folds_hole_9},
    {{}, "(a", folds_hole_14},
    {{}, "$G", hole_4},
    {{}, "$F", hole_16},
    {{}, "MJ", tag_with_cut_corners},
    {{}, "AF", tag},
    {{53}, "", shape_53},
    {{46, 47}, "", contour_only},
    {{42}, "", shape_42},
    {{43}, "", shape_43},
    {{40}, "", shape_40},
    {{38}, "", shape_38},
    {{39}, "", shape_39},
    {{41}, "", shape_41},
    {{45}, "bX", two_ticks},
};

std::span<const GuideProduct> guide_products() { return products; }
