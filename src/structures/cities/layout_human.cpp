// layout_human.cpp: lays out the settlements of humans. Roads divide the ground into blocks. Floors are
// stacked on the blocks and end in towers or gardens, and trains run above the roads.
//
// A map holds what stands in each cell of the grid, at each level. The functions below work on this map one
// after the other, and add the buildings.
#include <algorithm>

#include "structures/cities/city_local.h"

namespace {

constexpr int LEVELS = 10;     // level 0 is the ground; buildings stand on the levels 1 to 9
constexpr int LAST_FLOOR = 8;  // from this level on, no tower starts or grows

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
    ROW_ROAD,  // this and the values after it are roads. A row road runs along a row
    COLUMN_ROAD,
    CROSSING,
    ROW_END,  // the first and the last cell of a row road: a railway stop
    COLUMN_END,
};

bool is_terrace(Cell cell) {
    return cell >= CORNER_NW && cell <= EDGE_E;
}

// How a settlement is built. Each one gets a random style from the tables below.
struct Style {
    int track_levels;          // number of levels on which trains run
    int min_level, max_level;  // number of floors at the rim of the settlement, and greatest number inside
    int road_spacing;          // distance from one road to the next, in cells
    int garden_chance;         // one of this many terraces ends in a garden, the others in a tower
};
// clang-format off
constexpr Style CITY_STYLES[10] = {
    // Levels with trains, floors at the rim, most floors, cells from road to road. Last column: one of this many
    // terraces ends in a garden.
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

// A square of items, one for each cell of the grid. Rows and columns count from 0. A border of empty items
// around the grid saves checks at its edges.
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

// Calls `visit(row, column)` for each cell of the grid, row by row.
template <typename Visit>
void each_cell(const City_map& map, Visit visit) {
    for (int row = 0; row < map.layout.size; ++row)
        for (int column = 0; column < map.layout.size; ++column) visit(row, column);
}

// Returns the centre of a cell at this level, relative to the planet's centre. Level 0 is the ground.
MTT_vector det_point(const City_map& map, double level, int row, int column) {
    return mt_add_vector(frbd_det_grid_point(map.layout, row, column), map.layout.level_step, level);
}

// Adds a building of this type in a cell.
void add(const City_map& map, double level, int row, int column, int type, int32_t heading = 0,
         uint8_t facing = FRBD_FACES_ALL) {
    frbd_add_building(map.layout, det_point(map, level, row, column), heading, type, facing);
}

// ---- roads and blocks

constexpr int SHORTEST_ROAD = 8;                         // cells
constexpr int32_t ALONG_ROW = 90'000, ALONG_COLUMN = 0;  // headings of roads, tracks and trains

// Turns a row of the ground into a road, if it is long enough.
void mark_row_road(City_map& map, int row) {
    Cell* road[FRBD_MAX_GRID];
    int length = 0;
    for (int column = 0; column < map.layout.size; ++column)
        if (map.cells[0](row, column) != EMPTY) road[length++] = &map.cells[0](row, column);
    if (length < SHORTEST_ROAD) return;
    for (int i = 0; i < length; ++i) *road[i] = i == 0 || i == length - 1 ? ROW_END : ROW_ROAD;
}

// A settlement is laid out on a grid of cells. Turns a column of this grid into a road, unless the column is
// too short, or a road along a row ends in it.
void mark_column_road(City_map& map, int column) {
    // The cells for the road: those of the column that belong to the settlement, up to the first ROW_END.
    Cell* road[FRBD_MAX_GRID];
    int length = 0;
    bool blocked = false;
    for (int row = 0; row < map.layout.size && !blocked; ++row) {
        Cell& cell = map.cells[0](row, column);
        blocked = cell == ROW_END;  // the railway stop at the end of a road along a row
        if (cell != EMPTY && !blocked) road[length++] = &cell;
    }
    const bool built = !blocked && length >= SHORTEST_ROAD;
    // If no road is built, the first and the last of these cells still change: they become GROUND (of two
    // cells only the first). This can interrupt a road along a row, but players know cities that were laid
    // out so.
    for (int i = 0; i < length; ++i) {
        if (i == 0 || (i == length - 1 && length > 2))
            *road[i] = built ? COLUMN_END : GROUND;
        else if (built)
            *road[i] = *road[i] == ROW_ROAD ? CROSSING : COLUMN_ROAD;
    }
}

void frbdhm_mark_roads(City_map& map) {
    for (int row = 0; row < map.layout.size; row += map.style.road_spacing) mark_row_road(map, row);
    for (int column = 0; column < map.layout.size; column += map.style.road_spacing)
        mark_column_road(map, column);
}

// Decides what stands in each cell of a settlement's ground, by the sides on which the cell has a road: a
// terrace with one road (EDGE) or two roads that meet (CORNER), nothing between two parallel roads, and
// otherwise a plain block.
void classify_by_roads(City_map& map) {
    constexpr Cell BY_ROADS[16] = {
        // The index has a bit for each side with a road: 1 north, 2 south, 4 west, 8 east.
        BLOCK,  EDGE_N,    EDGE_S,    BETWEEN_ROADS, EDGE_W,        CORNER_NW, CORNER_SW, BLOCK,
        EDGE_E, CORNER_NE, CORNER_SE, BLOCK,         BETWEEN_ROADS, BLOCK,     BLOCK,     BLOCK,
    };
    Grid<Cell>& ground = map.cells[0];
    const auto is_road = [&ground](int row, int column) { return int(ground(row, column) >= ROW_ROAD); };
    each_cell(map, [&](int row, int column) {
        if (ground(row, column) != GROUND) return;
        ground(row, column) = BY_ROADS[is_road(row - 1, column) | is_road(row + 1, column) << 1 |
                                       is_road(row, column - 1) << 2 | is_road(row, column + 1) << 3];
    });
}

// Sets how many floors the building in each cell of a settlement gets: min_level at the rim of the
// settlement, and one more with each cell from the rim inwards, up to max_level.
void set_floor_numbers(City_map& map) {
    Grid<uint8_t>& floors = map.floors;
    each_cell(map, [&](int row, int column) {
        if (map.cells[0](row, column) != EMPTY) floors(row, column) = uint8_t(map.style.min_level);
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

// Adds the paved ground of a human settlement: roads, and podiums under buildings and crossings.
void frbdhm_add_ground(City_map& map) {
    each_cell(map, [&](int row, int column) {
        const Cell cell = map.cells[0](row, column);
        if (cell == ROW_ROAD || cell == ROW_END)
            add(map, 0, row, column, SDBD_ROAD, ALONG_ROW);  // 0: at the level of the ground
        else if (cell == COLUMN_ROAD || cell == COLUMN_END)
            add(map, 0, row, column, SDBD_ROAD, ALONG_COLUMN);
        else if (has_foundation(cell))
            add(map, 0, row, column, SDBD_PODIUM);
    });
}

// Foundations are blocks of stone below the streets and buildings of a settlement. At the rim, where the
// ground isn't levelled and may lie up to 900 world units lower than the streets, adds two more below each,
// so that none hangs in the air.
void add_footings(City_map& map) {
    const SDT_comp_bounds& podium = sdbd_build_db[SDBD_PODIUM].whole.bounds;
    const double podium_height = (podium.high.z - podium.low.z) / sdbd_unit_height;  // in storeys
    const auto is_built = [&map](int row, int column) { return has_foundation(map.cells[0](row, column)); };
    FRBDT_city& city = map.layout.city;
    const int other_buildings = city.building_count;
    each_cell(map, [&](int row, int column) {
        const bool inner = is_built(row - 1, column) && is_built(row + 1, column) &&
                           is_built(row, column - 1) && is_built(row, column + 1);
        if (!is_built(row, column) || inner) return;
        for (const int below : {1, 2}) add(map, -below * podium_height, row, column, SDBD_PODIUM);
    });
    city.footing_count = city.building_count - other_buildings;
}

// ---- the railway

// Adds a train that runs back and forth above a road of a city. `row` and `column` are one end of the road, a
// ROW_END or COLUMN_END. The far end is the only other cell of this kind in the row or column. The track has
// two tubes; the train runs in the right-hand one. Does nothing if the road has no far end, or if there are
// already FRBD_MAX_TRAINS.
void frbdhm_add_train(City_map& map, int level, int row, int column, int32_t heading) {
    if (frbd_train_count == FRBD_MAX_TRAINS) return;
    int end_row = -1, end_column = -1;
    for (int i = 0; i < map.layout.size; ++i) {
        const int r = heading == ALONG_ROW ? row : i, c = heading == ALONG_ROW ? i : column;
        if (map.cells[0](r, c) == map.cells[0](row, column) && (r != row || c != column))
            end_row = r, end_column = c;
    }
    if (end_row < 0) return;

    const FRBDT_city_layout& layout = map.layout;
    constexpr double TRACK = 0.6;  // the track lies this high in its level, which is one storey high
    const MTT_vector start = det_point(map, level + TRACK, row, column),
                     end = det_point(map, level + TRACK, end_row, end_column);
    FRBDT_train& train = frbd_trains[frbd_train_count++] = {};
    train.x_angle = layout.x_angle;
    train.y_angle = layout.y_angle;
    train.z_angle = heading;
    // In the city's axes z points down, but a train's z axis points ahead: lay the train flat.
    mt_combine_rotations(270'000, 0, 0, train.x_angle, train.y_angle, train.z_angle);
    train.run_ticks = 300 + mt_random() % 300;  // trains differ in speed
    train.velocity = end - start;
    mt_divide_vector(train.velocity, train.run_ticks);

    MTT_vector side;
    mt_cross_product(train.velocity, layout.level_step, side);
    // `side` points from the middle of the track to the right-hand tube, but has a wrong length. The factor
    // `aside` makes it sdbd_unit_width / 8 long, the distance of the tube from the middle.
    const double aside = sdbd_unit_width / 8 / mt_vector_length(side);
    train.start = layout.origin + mt_add_vector(start, side, aside);
}

// Adds a city's railway above its roads, on several levels, with a stop at each end of a road. On odd levels,
// trains run along the rows of the grid, on even levels along the columns. A stop is a tower with a storey on
// each level. On the levels where trains run along the stop's own road (`served`), the track runs into the
// storey; all other storeys are plain. Above the last track, the stop has a roof.
//
// Each piece of track stands on a pylon, which is one level high. On the level below, a track along a column
// stands on further pylons, but a track along a row only on the crossings.
void frbdhm_add_tracks(City_map& map) {
    for (int level = 1; level <= map.style.track_levels + 1; ++level)
        each_cell(map, [&](int row, int column) {
            const Cell cell = map.cells[0](row, column);
            const bool along_rows = level % 2, roof = level > map.style.track_levels;
            if (cell == ROW_END || cell == COLUMN_END) {
                const int32_t heading = cell == ROW_END ? ALONG_ROW : ALONG_COLUMN;
                const bool served = !roof && along_rows == (cell == ROW_END);
                add(map, level, row, column,
                    roof     ? SDBD_STOP_ROOF
                    : served ? SDBD_TRACK_STOP
                             : SDBD_STOP_STOREY,
                    heading);
                if (served) frbdhm_add_train(map, level, row, column, heading);
            } else if (roof) {
                return;
            } else if (cell == CROSSING || cell == (along_rows ? ROW_ROAD : COLUMN_ROAD)) {
                add(map, level, row, column, SDBD_TRACK, along_rows ? ALONG_ROW : ALONG_COLUMN);
            } else if (cell == COLUMN_ROAD) {
                add(map, level, row, column, SDBD_TRACK_PYLON);  // carries the track along this column above
            }
        });
}

// ---- floors

// Returns whether something stands in all eight cells around this cell and in the cell above it, so that
// nobody can see what it holds.
bool is_enclosed(City_map& map, int level, int row, int column) {
    for (int r = row - 1; r <= row + 1; ++r)
        for (int c = column - 1; c <= column + 1; ++c)
            if (map.cells[level](r, c) == EMPTY) return false;
    return map.cells[level + 1](row, column) != EMPTY;
}

// Stacks the floors of a settlement's buildings (blocks and terraces): as many as `floors` says for each
// cell. A storey that is surrounded on all sides can't be seen, and is left out.
void frbdhm_add_floors(City_map& map) {
    each_cell(map, [&](int row, int column) {
        for (int level = 1; level <= map.floors(row, column); ++level)
            map.cells[level](row, column) = map.cells[0](row, column);
    });
    for (int level = 1; level <= LAST_FLOOR; ++level)
        each_cell(map, [&](int row, int column) {
            Cell& cell = map.cells[level](row, column);
            if (cell == BLOCK && is_enclosed(map, level, row, column)) cell = HIDDEN;
            if (cell == BLOCK) add(map, level, row, column, SDBD_BLOCK_STOREY);
            if (!is_terrace(cell)) return;
            // The eight kinds of terrace, from CORNER_NW to EDGE_E, are turned so that their open sides face
            // the roads beside them.
            constexpr int32_t HEADINGS[] = {180'000, 90'000, 270'000, 0, 180'000, 0, 270'000, 90'000};
            const bool corner = cell <= CORNER_SE, top = map.cells[level + 1](row, column) == EMPTY;
            // The last argument says which sides can be seen: on the top floor all, on other floors only
            // those along roads.
            add(map, level, row, column, corner ? SDBD_CORNER_TERRACE : SDBD_EDGE_TERRACE,
                HEADINGS[cell - CORNER_NW],
                top      ? FRBD_FACES_ALL
                : corner ? FRBD_FACES_CORNER
                         : FRBD_FACES_EDGE);
        });
}

// ---- towers and gardens

constexpr int NOTHING = -1;
// The next storey of a tower, its top, or a garden.
struct Storey {
    // Is stored in the map of the settlement. The top of a tower is stored as EMPTY, so that nothing is built
    // on it.
    Cell cell;
    int type;  // building type to add; NOTHING (negative) for none
};

// Chooses what stands on top of `below`, the cell under this one. A house (a block or terrace) carries a
// garden or the lowest storey of a tower. If garden_chance is 5, one in five terraces gets a garden. A tower
// gets another storey or, by chance, its top. From the level LAST_FLOOR on, only gardens and tops are built.
// Returns what the cell holds from now on (EMPTY for a top, as nothing can stand on it), and which type of
// building to add.
Storey det_next_storey(Cell below, int level, int garden_chance) {
    const bool high = level >= LAST_FLOOR;
    constexpr int GARDEN_KINDS = 6;
    const auto garden = []() -> Storey { return {GARDEN, SDBD_ROOF_GARDEN + mt_random() % GARDEN_KINDS}; };
    const auto grows = [high] { return !high && mt_random() % 3 != 0; };  // two towers in three grow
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
    // Towers with buttresses have up to five storeys, each slimmer than the storey below it.
    if (below >= BUTTRESSED_TOWER && below <= SLIMMEST_TOWER) {
        if (below == SLIMMEST_TOWER || !grows()) return {EMPTY, SDBD_BUTTRESSED_TOP};
        return {Cell(below + 1), SDBD_BUTTRESSED_STOREY + (below + 1 - BUTTRESSED_TOWER)};
    }
    return {below, NOTHING};  // nothing is built on roads and gardens
}

// Adds towers and gardens on top of the floors: goes through the levels from the ground upwards, and builds
// on each cell that has something below it and is still empty.
void frbdhm_add_roofs(City_map& map) {
    for (int level = 1; level < LEVELS; ++level)
        each_cell(map, [&](int row, int column) {
            const Cell below = map.cells[level - 1](row, column);
            Cell& cell = map.cells[level](row, column);
            if (below == EMPTY || cell != EMPTY) return;
            const Storey storey = det_next_storey(below, level, map.style.garden_chance);
            cell = storey.cell;
            if (storey.type >= 0) add(map, level, row, column, storey.type);  // NOTHING is negative
        });
}

}  // namespace

// Lays out a human city or town in a random style. A map of its ground holds what stands in each cell; the
// functions fill this map one after the other, and add the buildings.
void frbdhm_layout_city(const FRBDT_city_layout& layout, bool town) {
    City_map map = {layout, town ? TOWN_STYLES[mt_random() % 4] : CITY_STYLES[mt_random() % 10]};
    each_cell(map, [&](int row, int column) {
        if (frbd_is_ground(layout, row, column)) map.cells[0](row, column) = GROUND;
    });
    frbdhm_mark_roads(map);
    classify_by_roads(map);
    set_floor_numbers(map);
    frbdhm_add_ground(map);
    frbdhm_add_tracks(map);
    frbdhm_add_floors(map);
    frbdhm_add_roofs(map);
    add_footings(map);
}
