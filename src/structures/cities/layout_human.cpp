// layout_human.cpp: lays out the settlements of humans. Roads divide the ground into blocks. Floors are
// stacked on the blocks and end in towers or gardens, and trains run above the roads.
//
// A map holds what stands in each cell of the grid, at each level. The functions below work on this map one
// after the other, and add the buildings.
#include <algorithm>

#include "structures/cities/city_local.h"

namespace {

constexpr int LEVELS = 10;  // level 0 is the ground; buildings stand on the levels 1 to 9
// Blocks and terraces have floors up to this level. Towers get their tops at this level at the latest.
constexpr int LAST_FLOOR = 8;

// What a cell of the settlement's grid holds in one storey. North is the previous row, west the previous
// column.
enum Cell : uint8_t {
    EMPTY,
    GROUND,     // a cell of the settlement whose use isn't decided yet
    CORNER_NW,  // a terrace with a road on its north side and another on its west side
    CORNER_NE,
    CORNER_SW,
    CORNER_SE,
    EDGE_N,  // a terrace with a road only on its north side
    EDGE_S,
    EDGE_W,
    EDGE_E,
    BETWEEN_ROADS,  // roads on two opposite sides: nothing is built here
    BLOCK,          // a storey that fills its cell
    HIDDEN,         // a storey that is surrounded on all sides, so that it needn't be drawn
    SQUARE_TOWER,
    ROUND_TOWER,
    RING_TOWER,
    BUTTRESSED_TOWER,  // a storey with buttresses. The next four values are the slimmer storeys above it
    SLIMMEST_TOWER = BUTTRESSED_TOWER + 4,
    GARDEN,
    ROW_ROAD,  // this and the values after it are roads. ROW: the road runs along a row of the grid
    COLUMN_ROAD,
    CROSSING,
    ROW_END,  // a railway stop, at each end of a road along a row
    COLUMN_END,
};

bool is_terrace(Cell cell) {
    return cell >= CORNER_NW && cell <= EDGE_E;
}

// Each settlement gets a random style from the tables below.
struct Style {
    int track_levels;          // number of levels on which trains run
    int min_level, max_level;  // number of floors at the rim of the settlement, and greatest number inside
    int road_spacing;          // distance from one road to the next, in cells
    int garden_chance;         // n: one terrace in n gets a garden on top, the others a tower
};
// clang-format off
constexpr Style CITY_STYLES[10] = {
    // Levels with trains, floors at the rim and at most inside, cells from road to road, terraces per garden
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
constexpr Style TOWN_STYLES[4] = {
    {0, 4, 8, 1, 1'000},
    {0, 5, 8, 1, 1'000},
    {0, 6, 8, 1, 1'000},
    {0, 4, 8, 1, 1'000},
};
// clang-format on

// Holds an item for each cell of the grid. Rows and columns count from 0. A border of empty items around the
// grid saves checks at its edges.
template <typename T>
struct Grid {
    T items[FRBD_MAX_GRID + 2][FRBD_MAX_GRID + 2];
    T& operator()(int row, int column) { return items[row + 1][column + 1]; }
};

struct City_map {
    const FRBDT_city_layout& layout;
    const Style& style;
    Grid<Cell> cells[LEVELS] = {};
    // Number of floors in each cell. Roads have a number, too, but no floors are built on them.
    Grid<uint8_t> floors = {};
};

template <typename Visit>
void each_cell(const City_map& map, Visit visit) {
    for (int row = 0; row < map.layout.size; ++row)
        for (int column = 0; column < map.layout.size; ++column) visit(row, column);
}

Cell& ground_cell(City_map& map, int row, int column) {
    return map.cells[0](row, column);
}

MTT_vector det_point(const City_map& map, double level, int row, int column) {
    return mt_add_vector(frbd_det_grid_point(map.layout, row, column), map.layout.level_step, level);
}

void add(const City_map& map, double level, int row, int column, int type, int32_t heading = 0,
         uint8_t facing = FRBD_FACES_ALL) {
    frbd_add_building(map.layout, det_point(map, level, row, column), heading, type, facing);
}

// ---- roads and blocks

constexpr int SHORTEST_ROAD = 8;                         // cells; so small settlements have no roads
constexpr int32_t ALONG_ROW = 90'000, ALONG_COLUMN = 0;  // headings of roads, tracks and trains

void mark_row_road(City_map& map, int row) {
    Cell* road[FRBD_MAX_GRID];
    int length = 0;
    for (int column = 0; column < map.layout.size; ++column)
        if (ground_cell(map, row, column) != EMPTY) road[length++] = &ground_cell(map, row, column);
    if (length < SHORTEST_ROAD) return;
    for (int i = 0; i < length; ++i) *road[i] = i == 0 || i == length - 1 ? ROW_END : ROW_ROAD;
}

void mark_column_road(City_map& map, int column) {
    Cell* road[FRBD_MAX_GRID];
    int length = 0;
    bool blocked = false;
    for (int row = 0; row < map.layout.size && !blocked; ++row) {
        Cell& cell = ground_cell(map, row, column);
        blocked = cell == ROW_END;
        if (cell != EMPTY && !blocked) road[length++] = &cell;
    }
    if (blocked || length < SHORTEST_ROAD) {
        // This column gets no road. But the first and the last cell of `road` become plain ground, even if
        // this interrupts a road along a row. Don't correct this: players know these cities.
        if (length > 0) *road[0] = GROUND;
        if (length > 2) *road[length - 1] = GROUND;
        return;
    }
    for (int i = 1; i < length - 1; ++i) *road[i] = *road[i] == ROW_ROAD ? CROSSING : COLUMN_ROAD;
    *road[0] = *road[length - 1] = COLUMN_END;
}

void frbdhm_mark_roads(City_map& map) {
    for (int row = 0; row < map.layout.size; row += map.style.road_spacing) mark_row_road(map, row);
    for (int column = 0; column < map.layout.size; column += map.style.road_spacing)
        mark_column_road(map, column);
}

void choose_buildings(City_map& map) {
    constexpr Cell BY_ROADS[16] = {
        // The index is the sum of the cell's sides with a road: 1 north, 2 south, 4 west, 8 east.
        BLOCK,  EDGE_N,    EDGE_S,    BETWEEN_ROADS, EDGE_W,        CORNER_NW, CORNER_SW, BLOCK,
        EDGE_E, CORNER_NE, CORNER_SE, BLOCK,         BETWEEN_ROADS, BLOCK,     BLOCK,     BLOCK,
    };
    const auto is_road = [&map](int row, int column) {
        return int(ground_cell(map, row, column) >= ROW_ROAD);
    };
    each_cell(map, [&](int row, int column) {
        Cell& cell = ground_cell(map, row, column);
        if (cell != GROUND) return;
        cell = BY_ROADS[is_road(row - 1, column) | is_road(row + 1, column) << 1 |
                        is_road(row, column - 1) << 2 | is_road(row, column + 1) << 3];
    });
}

// The buildings get higher from the rim of the settlement inwards, by one floor with each cell.
void set_floor_numbers(City_map& map) {
    Grid<uint8_t>& floors = map.floors;
    each_cell(map, [&](int row, int column) {
        if (ground_cell(map, row, column) != EMPTY) floors(row, column) = uint8_t(map.style.min_level);
    });
    // Each round adds a floor to those cells that are as high as all four cells beside them.
    for (int level = map.style.min_level; level < map.style.max_level; ++level)
        each_cell(map, [&](int row, int column) {
            const int lowest =
                std::min({floors(row, column), floors(row - 1, column), floors(row + 1, column),
                          floors(row, column - 1), floors(row, column + 1)});
            if (lowest >= level) floors(row, column) = uint8_t(level + 1);
        });
}

bool has_foundation(Cell cell) {
    return cell != EMPTY && cell != BETWEEN_ROADS;
}

void frbdhm_add_ground(City_map& map) {
    each_cell(map, [&](int row, int column) {
        const Cell cell = ground_cell(map, row, column);
        if (cell == ROW_ROAD || cell == ROW_END)
            add(map, 0, row, column, SDBD_ROAD, ALONG_ROW);
        else if (cell == COLUMN_ROAD || cell == COLUMN_END)
            add(map, 0, row, column, SDBD_ROAD, ALONG_COLUMN);
        else if (has_foundation(cell))
            add(map, 0, row, column, SDBD_PODIUM);
    });
}

// At the rim of a settlement, the ground may lie lower than the podiums reach. So this function adds two more
// blocks of stone under each cell there.
void add_footings(City_map& map) {
    const SDT_comp_bounds& podium = sdbd_build_db[SDBD_PODIUM].whole.bounds;
    const double podium_height = (podium.high.z - podium.low.z) / sdbd_unit_height;  // in storeys
    const auto is_built = [&map](int row, int column) {
        return has_foundation(ground_cell(map, row, column));
    };
    const auto is_at_rim = [&is_built](int row, int column) {
        return !is_built(row - 1, column) || !is_built(row + 1, column) || !is_built(row, column - 1) ||
               !is_built(row, column + 1);
    };
    FRBDT_city& city = map.layout.city;
    const int count_before = city.building_count;
    each_cell(map, [&](int row, int column) {
        if (!is_built(row, column) || !is_at_rim(row, column)) return;
        add(map, -1 * podium_height, row, column, SDBD_PODIUM);
        add(map, -2 * podium_height, row, column, SDBD_PODIUM);
    });
    city.footing_count = city.building_count - count_before;
}

// ---- the railway

struct Position {
    int row, column;
};

// Returns {-1, -1} if the road has no other end.
Position find_far_end(City_map& map, Position end, int32_t heading) {
    Position far_end = {-1, -1};
    for (int i = 0; i < map.layout.size; ++i) {
        const Position position = heading == ALONG_ROW ? Position{end.row, i} : Position{i, end.column};
        const bool is_start = position.row == end.row && position.column == end.column;
        // A row or column has only one road, whose first and last cell hold the same value: ROW_END or
        // COLUMN_END.
        if (!is_start &&
            ground_cell(map, position.row, position.column) == ground_cell(map, end.row, end.column))
            far_end = position;
    }
    return far_end;
}

void turn_train(FRBDT_train& train, const FRBDT_city_layout& layout, int32_t heading) {
    train.x_angle = layout.x_angle;
    train.y_angle = layout.y_angle;
    train.z_angle = heading;
    // In the city's axes z points down, but a train's z axis points ahead: lay the train flat.
    mt_combine_rotations(270'000, 0, 0, train.x_angle, train.y_angle, train.z_angle);
}

// The train runs above a road. `row` and `column` are one end of this road.
void frbdhm_add_train(City_map& map, int level, int row, int column, int32_t heading) {
    if (frbd_train_count == FRBD_MAX_TRAINS) return;
    const Position far_end = find_far_end(map, {row, column}, heading);
    if (far_end.row < 0) return;

    constexpr double TRACK = 0.6;  // height of the track above the floor of its level, in storeys
    const MTT_vector start = det_point(map, level + TRACK, row, column),
                     end = det_point(map, level + TRACK, far_end.row, far_end.column);
    const FRBDT_city_layout& layout = map.layout;
    FRBDT_train& train = frbd_trains[frbd_train_count++] = {};
    turn_train(train, layout, heading);
    train.run_ticks = 300 + mt_random() % 300;  // trains differ in speed
    train.velocity = end - start;
    mt_divide_vector(train.velocity, train.run_ticks);

    // The track has two tubes. Move the train from the middle of the track into the right-hand tube. The
    // train that starts at the other end of the track then gets the other tube.
    constexpr float TUBE_DISTANCE = sdbd_unit_width / 8;
    MTT_vector to_the_right;
    mt_cross_product(train.velocity, layout.level_step, to_the_right);
    train.start =
        layout.origin + mt_add_vector(start, to_the_right, TUBE_DISTANCE / mt_vector_length(to_the_right));
}

// On each level, all trains run either along the rows of the grid or along its columns.
bool runs_along_rows(int level) {
    return level % 2 == 1;
}

// A railway stop is a tower at the end of a road, with a roof above the last track.
void add_stop_storey(City_map& map, int level, int row, int column) {
    const bool ends_row_road = ground_cell(map, row, column) == ROW_END;  // false: it ends a column's road
    const bool track_ends_here = ends_row_road == runs_along_rows(level);
    const int32_t heading = ends_row_road ? ALONG_ROW : ALONG_COLUMN;
    if (level > map.style.track_levels) {
        add(map, level, row, column, SDBD_STOP_ROOF, heading);
    } else if (track_ends_here) {
        add(map, level, row, column, SDBD_TRACK_STOP, heading);
        frbdhm_add_train(map, level, row, column, heading);
    } else {
        add(map, level, row, column, SDBD_STOP_STOREY, heading);
    }
}

// A road along a row gets no pylons, so its track on level 3 hangs in the air between the crossings. Don't
// correct this: players know these cities.
void add_track_piece(City_map& map, int level, int row, int column) {
    const Cell road = ground_cell(map, row, column);
    if (road == CROSSING || road == (runs_along_rows(level) ? ROW_ROAD : COLUMN_ROAD))
        add(map, level, row, column, SDBD_TRACK, runs_along_rows(level) ? ALONG_ROW : ALONG_COLUMN);
    else if (road == COLUMN_ROAD)
        add(map, level, row, column, SDBD_TRACK_PYLON);  // carries the track on the level above
}

void frbdhm_add_tracks(City_map& map) {
    const int roof_level = map.style.track_levels + 1;
    for (int level = 1; level <= roof_level; ++level)
        each_cell(map, [&](int row, int column) {
            const Cell cell = ground_cell(map, row, column);
            if (cell == ROW_END || cell == COLUMN_END)
                add_stop_storey(map, level, row, column);
            else if (level < roof_level)
                add_track_piece(map, level, row, column);
        });
}

// ---- floors

// Nobody can see what such a cell holds.
bool is_enclosed(City_map& map, int level, int row, int column) {
    for (int r = row - 1; r <= row + 1; ++r)
        for (int c = column - 1; c <= column + 1; ++c)
            if (map.cells[level](r, c) == EMPTY) return false;
    return map.cells[level + 1](row, column) != EMPTY;
}

void add_terrace_floor(City_map& map, int level, int row, int column) {
    // Angles of the eight kinds of terrace, from CORNER_NW to EDGE_E
    constexpr int32_t HEADINGS[] = {180'000, 90'000, 270'000, 0, 180'000, 0, 270'000, 90'000};
    const Cell terrace = map.cells[level](row, column);
    const bool corner = terrace <= CORNER_SE;
    const bool top_floor = map.cells[level + 1](row, column) == EMPTY;
    // Only the sides along roads are visible; on the top floor, all sides are.
    uint8_t visible_sides = corner ? FRBD_FACES_CORNER : FRBD_FACES_EDGE;
    if (top_floor) visible_sides = FRBD_FACES_ALL;
    add(map, level, row, column, corner ? SDBD_CORNER_TERRACE : SDBD_EDGE_TERRACE,
        HEADINGS[terrace - CORNER_NW], visible_sides);
}

void frbdhm_add_floors(City_map& map) {
    each_cell(map, [&](int row, int column) {
        for (int level = 1; level <= map.floors(row, column); ++level)
            map.cells[level](row, column) = ground_cell(map, row, column);
    });
    for (int level = 1; level <= LAST_FLOOR; ++level)
        each_cell(map, [&](int row, int column) {
            Cell& cell = map.cells[level](row, column);
            if (is_terrace(cell)) add_terrace_floor(map, level, row, column);
            if (cell != BLOCK) return;
            if (is_enclosed(map, level, row, column))
                cell = HIDDEN;
            else
                add(map, level, row, column, SDBD_BLOCK_STOREY);
        });
}

// ---- towers and gardens

constexpr int NO_BUILDING = -1;
// What is added on top of a building: a storey of a tower, the top of a tower, or a garden
struct Addition {
    Cell cell;  // the cell's new value. EMPTY for tops of towers, so that nothing is built above them
    int type;   // type of the building to add, or NO_BUILDING
};
constexpr Addition SQUARE = {SQUARE_TOWER, SDBD_SQUARE_STOREY}, ROUND = {ROUND_TOWER, SDBD_ROUND_STOREY},
                   RING = {RING_TOWER, SDBD_RING_STOREY},
                   BUTTRESSED = {BUTTRESSED_TOWER, SDBD_BUTTRESSED_STOREY};

Addition choose_garden() {
    constexpr int KINDS = 6;
    return {GARDEN, SDBD_ROOF_GARDEN + mt_random() % KINDS};
}

Addition choose_tower_storey(Cell below, bool may_grow) {
    const auto grows = [may_grow] { return may_grow && mt_random() % 3 != 0; };
    if (below == SQUARE_TOWER) return grows() ? SQUARE : Addition{EMPTY, SDBD_SQUARE_TOP};
    if (below == RING_TOWER) return grows() ? RING : Addition{EMPTY, SDBD_RING_TOP};
    if (below == ROUND_TOWER) {
        if (!grows()) return {EMPTY, SDBD_ROUND_TOP};
        return mt_random() % 4 == 0 ? RING : ROUND;
    }
    // Towers with buttresses have up to five storeys, each slimmer than the storey below it.
    if (below == SLIMMEST_TOWER || !grows()) return {EMPTY, SDBD_BUTTRESSED_TOP};
    const int slimmer = below + 1;
    return {Cell(slimmer), SDBD_BUTTRESSED_STOREY + (slimmer - BUTTRESSED_TOWER)};
}

Addition choose_addition(Cell below, int level, int garden_chance) {
    const bool may_grow = level < LAST_FLOOR;  // otherwise only gardens and the tops of towers are built
    if (is_terrace(below)) {
        if (!may_grow || mt_random() % garden_chance == 0) return choose_garden();
        return mt_random() % 2 == 0 ? ROUND : BUTTRESSED;
    }
    if (below == BLOCK) return may_grow ? SQUARE : choose_garden();
    if (below >= SQUARE_TOWER && below <= SLIMMEST_TOWER) return choose_tower_storey(below, may_grow);
    return {EMPTY, NO_BUILDING};  // nothing is built on roads and gardens
}

void frbdhm_add_roofs(City_map& map) {
    for (int level = 1; level < LEVELS; ++level)
        each_cell(map, [&](int row, int column) {
            const Cell below = map.cells[level - 1](row, column);
            Cell& cell = map.cells[level](row, column);
            if (below == EMPTY || cell != EMPTY) return;
            const Addition next = choose_addition(below, level, map.style.garden_chance);
            cell = next.cell;
            if (next.type != NO_BUILDING) add(map, level, row, column, next.type);
        });
}

}  // namespace

void frbdhm_layout_city(const FRBDT_city_layout& layout, bool town) {
    City_map map = {layout, town ? TOWN_STYLES[mt_random() % 4] : CITY_STYLES[mt_random() % 10]};
    each_cell(map, [&](int row, int column) {
        if (frbd_is_ground(layout, row, column)) ground_cell(map, row, column) = GROUND;
    });
    frbdhm_mark_roads(map);
    choose_buildings(map);
    set_floor_numbers(map);
    frbdhm_add_ground(map);
    frbdhm_add_tracks(map);
    frbdhm_add_floors(map);
    frbdhm_add_roofs(map);
    add_footings(map);  // must come last: see FRBDT_city::footing_count
}
