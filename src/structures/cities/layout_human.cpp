// layout_human.cpp: roads cut the ground into blocks, floors are stacked on the blocks and end in towers or
// gardens, and trains run above the roads. The passes read and write one code for each cell and level.
#include <algorithm>

#include "structures/cities/city_local.h"

namespace {

constexpr int LEVELS = 10;     // the ground, and those above it
constexpr int LAST_FLOOR = 8;  // nothing grows on from here

enum Code : uint8_t {
    EMPTY,
    GROUND,     // on which nothing is decided yet
    CORNER_NW,  // by the sides that have a road; north is the row before, west the column before
    CORNER_NE,
    CORNER_SW,
    CORNER_SE,
    EDGE_N,
    EDGE_S,
    EDGE_W,
    EDGE_E,
    BETWEEN_ROADS,  // on two opposite sides: a gap
    BLOCK,          // a full floor
    HIDDEN,         // one that nobody sees
    SQUARE_TOWER,
    ROUND_TOWER,
    RING_TOWER,
    BUTTRESSED_TOWER,  // and its four slimmer storeys
    SLIMMEST_TOWER = BUTTRESSED_TOWER + 4,
    GARDEN,
    ROW_ROAD,
    COLUMN_ROAD,
    CROSSING,
    ROW_END,
    COLUMN_END,
};

bool is_terrace(Code code) {
    return code >= CORNER_NW && code <= EDGE_E;
}

struct Plan {
    int track_levels, min_level, max_level;
    int road_spacing;
    int garden_chance;  // one in so many terraces ends in a garden
};
// clang-format off
constexpr Plan CITY_PLANS[10] = {
    {2, 2, 2, 4, 2},
    {2, 1, 8, 4, 1},
    {2, 1, 8, 4, 5},
    {2, 3, 8, 4, 5},
    {2, 1, 1, 4, 3},
    {2, 3, 3, 4, 2},
    {4, 1, 8, 5, 1},
    {2, 2, 2, 4, 2},
    {3, 1, 8, 4, 3},
    {4, 1, 8, 4, 3},
};
constexpr Plan TOWN_PLANS[4] = {
    {0, 4, 8, 1, 1'000},
    {0, 5, 8, 1, 1'000},
    {0, 6, 8, 1, 1'000},
    {0, 4, 8, 1, 1'000},
};
// clang-format on

// Rows and columns count from 0; all around them lies a border that stays empty.
template <typename T>
struct Grid {
    T cells[FRBD_MAX_GRID + 2][FRBD_MAX_GRID + 2];
    T& operator()(int row, int column) { return cells[row + 1][column + 1]; }
};

struct Site {
    const FRBDT_city_layout& layout;
    const Plan& plan;
    Grid<Code> codes[LEVELS] = {};
    Grid<uint8_t> heights = {};  // in floors
};

template <typename Visit>
void each_cell(const Site& site, Visit visit) {
    for (int row = 0; row < site.layout.size; ++row)
        for (int column = 0; column < site.layout.size; ++column) visit(row, column);
}

MTT_vector det_point(const Site& site, double level, int row, int column) {
    return mt_add_vector(frbd_det_grid_point(site.layout, row, column), site.layout.level_step, level);
}

void add(const Site& site, double level, int row, int column, int type, int32_t heading = 0,
         uint8_t facing = FRBD_FACES_ALL) {
    frbd_add_building(site.layout, det_point(site, level, row, column), heading, type, facing);
}

// ---- the plan of the ground

constexpr int SHORTEST_ROAD = 8;
constexpr int32_t ALONG_ROW = 90'000, ALONG_COLUMN = 0;  // headings

void mark_row_road(Site& site, int row) {
    Code* road[FRBD_MAX_GRID];
    int length = 0;
    for (int column = 0; column < site.layout.size; ++column)
        if (site.codes[0](row, column) != EMPTY) road[length++] = &site.codes[0](row, column);
    if (length < SHORTEST_ROAD) return;
    for (int i = 0; i < length; ++i) *road[i] = i == 0 || i == length - 1 ? ROW_END : ROW_ROAD;
}

// One that runs into the end of a row's road is given up, too. Its own ends are then ground again, whatever
// they were before.
void mark_column_road(Site& site, int column) {
    Code* road[FRBD_MAX_GRID];
    int length = 0;
    bool blocked = false;
    for (int row = 0; row < site.layout.size && !blocked; ++row) {
        Code& code = site.codes[0](row, column);
        blocked = code == ROW_END;
        if (code != EMPTY && !blocked) road[length++] = &code;
    }
    const bool stays = !blocked && length >= SHORTEST_ROAD;
    for (int i = 0; i < length; ++i) {
        if (i == 0 || (i == length - 1 && length > 2))
            *road[i] = stays ? COLUMN_END : GROUND;
        else if (stays)
            *road[i] = *road[i] == ROW_ROAD ? CROSSING : COLUMN_ROAD;
    }
}

void frbdhm_mark_roads(Site& site) {
    for (int row = 0; row < site.layout.size; row += site.plan.road_spacing) mark_row_road(site, row);
    for (int column = 0; column < site.layout.size; column += site.plan.road_spacing)
        mark_column_road(site, column);
}

void classify_by_roads(Site& site) {
    constexpr Code BY_ROADS[16] = {
        // the bits: north, south, west, east
        BLOCK,  EDGE_N,    EDGE_S,    BETWEEN_ROADS, EDGE_W,        CORNER_NW, CORNER_SW, BLOCK,
        EDGE_E, CORNER_NE, CORNER_SE, BLOCK,         BETWEEN_ROADS, BLOCK,     BLOCK,     BLOCK,
    };
    Grid<Code>& ground = site.codes[0];
    const auto road = [&ground](int row, int column) { return int(ground(row, column) >= ROW_ROAD); };
    each_cell(site, [&](int row, int column) {
        if (ground(row, column) != GROUND) return;
        ground(row, column) = BY_ROADS[road(row - 1, column) | road(row + 1, column) << 1 |
                                       road(row, column - 1) << 2 | road(row, column + 1) << 3];
    });
}

// A floor more with each cell from the rim.
void raise_heights(Site& site) {
    Grid<uint8_t>& h = site.heights;
    each_cell(site, [&](int row, int column) {
        if (site.codes[0](row, column) != EMPTY) h(row, column) = uint8_t(site.plan.min_level);
    });
    for (int level = site.plan.min_level; level < site.plan.max_level; ++level)
        each_cell(site, [&](int row, int column) {
            const int lowest = std::min({h(row, column), h(row - 1, column), h(row + 1, column),
                                         h(row, column - 1), h(row, column + 1)});
            if (lowest >= level) h(row, column) = uint8_t(level + 1);
        });
}

bool has_foundation(Code code) {
    return code != EMPTY && code != BETWEEN_ROADS;
}

void frbdhm_add_ground(Site& site) {
    each_cell(site, [&](int row, int column) {
        const Code code = site.codes[0](row, column);
        if (code == ROW_ROAD || code == ROW_END)
            add(site, 0, row, column, SDBD_ROAD, ALONG_ROW);
        else if (code == COLUMN_ROAD || code == COLUMN_END)
            add(site, 0, row, column, SDBD_ROAD, ALONG_COLUMN);
        else if (has_foundation(code))
            add(site, 0, row, column, SDBD_PODIUM);
    });
}

// Only the middle of a site is levelled. Under the rim the ground may lie 900 below the foundations, so there
// two more of them stand beneath.
void add_footings(Site& site) {
    const SDT_comp_bounds& podium = sdbd_build_db[SDBD_PODIUM].whole.bounds;
    const double levels = (podium.high.z - podium.low.z) / sdbd_unit_height;
    const auto built = [&site](int row, int column) { return has_foundation(site.codes[0](row, column)); };
    FRBDT_city& city = site.layout.city;
    const int before = city.building_count;
    each_cell(site, [&](int row, int column) {
        const bool inner = built(row - 1, column) && built(row + 1, column) && built(row, column - 1) &&
                           built(row, column + 1);
        if (!built(row, column) || inner) return;
        for (const int depth : {1, 2}) add(site, -depth * levels, row, column, SDBD_PODIUM);
    });
    city.footing_count = city.building_count - before;
}

// ---- the railway

// From this end of a road to its other one, in the right-hand one of the track's two tubes.
void frbdhm_add_train(Site& site, int level, int row, int column, int32_t heading) {
    if (frbd_train_count == FRBD_MAX_TRAINS) return;
    int end_row = -1, end_column = -1;
    for (int i = 0; i < site.layout.size; ++i) {
        const int r = heading == ALONG_ROW ? row : i, c = heading == ALONG_ROW ? i : column;
        if (site.codes[0](r, c) == site.codes[0](row, column) && (r != row || c != column))
            end_row = r, end_column = c;
    }
    if (end_row < 0) return;

    const FRBDT_city_layout& layout = site.layout;
    const MTT_vector start = det_point(site, level + 0.6, row, column),
                     end = det_point(site, level + 0.6, end_row, end_column);
    FRBDT_train& train = frbd_trains[frbd_train_count++] = {};
    train.x_angle = layout.x_angle;
    train.y_angle = layout.y_angle;
    train.z_angle = heading;
    mt_combine_rotations(270'000, 0, 0, train.x_angle, train.y_angle, train.z_angle);
    train.run_ticks = 300 + mt_random() % 300;
    train.velocity = end - start;
    mt_divide_vector(train.velocity, train.run_ticks);

    MTT_vector side;
    mt_cross_product(train.velocity, layout.level_step, side);
    const double aside = sdbd_unit_width / 8 / mt_vector_length(side);
    train.start = layout.origin + mt_add_vector(start, side, aside);
}

// Odd levels have the tracks of the rows, even ones those of the columns.
void frbdhm_add_tracks(Site& site) {
    for (int level = 1; level <= site.plan.track_levels + 1; ++level)
        each_cell(site, [&](int row, int column) {
            const Code code = site.codes[0](row, column);
            const bool rows = level % 2, roof = level > site.plan.track_levels;
            if (code == ROW_END || code == COLUMN_END) {
                const int32_t heading = code == ROW_END ? ALONG_ROW : ALONG_COLUMN;
                const bool served = !roof && rows == (code == ROW_END);
                add(site, level, row, column,
                    roof     ? SDBD_STOP_ROOF
                    : served ? SDBD_TRACK_STOP
                             : SDBD_STOP_STOREY,
                    heading);
                if (served) frbdhm_add_train(site, level, row, column, heading);
            } else if (roof) {
                return;
            } else if (code == CROSSING || code == (rows ? ROW_ROAD : COLUMN_ROAD)) {
                add(site, level, row, column, SDBD_TRACK, rows ? ALONG_ROW : ALONG_COLUMN);
            } else if (code == COLUMN_ROAD) {
                add(site, level, row, column, SDBD_TRACK_PYLON);
            }
        });
}

// ---- floors

bool is_enclosed(Site& site, int level, int row, int column) {
    for (int r = row - 1; r <= row + 1; ++r)
        for (int c = column - 1; c <= column + 1; ++c)
            if (site.codes[level](r, c) == EMPTY) return false;
    return site.codes[level + 1](row, column) != EMPTY;
}

void frbdhm_add_floors(Site& site) {
    each_cell(site, [&](int row, int column) {
        for (int level = 1; level <= site.heights(row, column); ++level)
            site.codes[level](row, column) = site.codes[0](row, column);
    });
    for (int level = 1; level <= LAST_FLOOR; ++level)
        each_cell(site, [&](int row, int column) {
            Code& code = site.codes[level](row, column);
            if (code == BLOCK && is_enclosed(site, level, row, column)) code = HIDDEN;
            if (code == BLOCK) add(site, level, row, column, SDBD_BLOCK_STOREY);
            if (!is_terrace(code)) return;
            constexpr int32_t HEADINGS[] = {180'000, 90'000, 270'000, 0, 180'000, 0, 270'000, 90'000};
            const bool corner = code <= CORNER_SE, top = site.codes[level + 1](row, column) == EMPTY;
            add(site, level, row, column, corner ? SDBD_CORNER_TERRACE : SDBD_EDGE_TERRACE,
                HEADINGS[code - CORNER_NW],
                top      ? FRBD_FACES_ALL
                : corner ? FRBD_FACES_CORNER
                         : FRBD_FACES_EDGE);
        });
}

// ---- towers and gardens

struct Storey {
    Code code;  // EMPTY: it is the last
    int type;   // -1: nothing is built
};

// What comes on top of a cell of that code.
Storey det_next_storey(Code below, int level, int garden_chance) {
    const bool high = level >= LAST_FLOOR;
    const auto garden = []() -> Storey { return {GARDEN, SDBD_ROOF_GARDEN + mt_random() % 6}; };
    const auto grows = [high] { return !high && mt_random() % 3 != 0; };
    constexpr Storey SQUARE = {SQUARE_TOWER, SDBD_SQUARE_STOREY}, ROUND = {ROUND_TOWER, SDBD_ROUND_STOREY},
                     RING = {RING_TOWER, SDBD_RING_STOREY};
    if (is_terrace(below)) {
        if (high || mt_random() % garden_chance == 0) return garden();
        return mt_random() % 2 == 0 ? ROUND : Storey{BUTTRESSED_TOWER, SDBD_BUTTRESSED_STOREY};
    }
    if (below == BLOCK) return high ? garden() : SQUARE;
    if (below == SQUARE_TOWER) return grows() ? SQUARE : Storey{EMPTY, SDBD_SQUARE_TOP};
    if (below == ROUND_TOWER) {
        if (!grows()) return {EMPTY, SDBD_ROUND_TOP};
        return mt_random() % 4 == 0 ? RING : ROUND;
    }
    if (below == RING_TOWER) return grows() ? RING : Storey{EMPTY, SDBD_RING_TOP};
    if (below >= BUTTRESSED_TOWER && below <= SLIMMEST_TOWER) {
        if (below == SLIMMEST_TOWER || !grows()) return {EMPTY, SDBD_BUTTRESSED_TOP};
        return {Code(below + 1), SDBD_BUTTRESSED_STOREY + (below + 1 - BUTTRESSED_TOWER)};
    }
    return {below, -1};
}

void frbdhm_add_roofs(Site& site) {
    for (int level = 1; level < LEVELS; ++level)
        each_cell(site, [&](int row, int column) {
            const Code below = site.codes[level - 1](row, column);
            Code& code = site.codes[level](row, column);
            if (below == EMPTY || code != EMPTY) return;
            const Storey storey = det_next_storey(below, level, site.plan.garden_chance);
            code = storey.code;
            if (storey.type >= 0) add(site, level, row, column, storey.type);
        });
}

}  // namespace

void frbdhm_layout_city(const FRBDT_city_layout& layout, bool town) {
    Site site = {layout, town ? TOWN_PLANS[mt_random() % 4] : CITY_PLANS[mt_random() % 10]};
    each_cell(site, [&](int row, int column) {
        if (frbd_is_ground(layout, row, column)) site.codes[0](row, column) = GROUND;
    });
    frbdhm_mark_roads(site);
    classify_by_roads(site);
    raise_heights(site);
    frbdhm_add_ground(site);
    frbdhm_add_tracks(site);
    frbdhm_add_floors(site);
    frbdhm_add_roofs(site);
    add_footings(site);
}
