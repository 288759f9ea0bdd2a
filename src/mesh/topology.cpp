#include "mesh/topology.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "base/utility.h"

// ---- removing vertices from the list

namespace {
// Remembers how the indices of vertices change while some are removed from the model's list: each removal
// moves the last vertex into the gap. update_faces corrects the faces at the end: doing it after each removal
// would be much slower. The old index of a vertex is its index before the first removal.
struct Renumbering {
    std::vector<int> old_index;    // old_index[i] belongs to the vertex that is now at the index i
    std::vector<int> new_index;    // new_index[v] belongs to the vertex whose old index is v
    std::vector<int> replaced_by;  // replaced_by[v]: old index of the vertex that replaces v, or v itself

    explicit Renumbering(int count) : old_index(count), new_index(count), replaced_by(count) {
        for (int i = 0; i < count; ++i) old_index[i] = new_index[i] = replaced_by[i] = i;
    }
    bool still_exists(int vertex) const { return replaced_by[vertex] == vertex; }
    void fill_gap(int gap, int last) {
        old_index[gap] = old_index[last];
        new_index[old_index[gap]] = gap;
    }
    void update_faces(SDT_work_poly& work) const {
        for (int i = 0; i < work.face_count; ++i)
            for (int k = 0; k < work.faces[i].vertex_count; ++k) {
                uint32_t& corner = work.faces[i].corners[k];
                corner = uint32_t(new_index[replaced_by[corner]]);
            }
    }
};
}  // namespace

static bool are_close(float a, float b) {
    constexpr double WELD_DISTANCE = 0.45;
    return fabs(double(a) - b) < WELD_DISTANCE;
}

namespace {
// The vertices of a model, sorted by x: only a few neighbours in this order can be close to a vertex.
struct Sorted_vertices {
    std::vector<MTT_vector> position;
    std::vector<int> by_x;
    std::vector<int> rank;  // rank[v]: index of the vertex v in by_x

    explicit Sorted_vertices(const SDT_work_poly& work)
        : position(work.vertices, work.vertices + work.vertex_count),
          by_x(work.vertex_count),
          rank(work.vertex_count) {
        for (int i = 0; i < work.vertex_count; ++i) by_x[i] = i;
        std::stable_sort(by_x.begin(), by_x.end(),
                         [&](int a, int b) { return position[a].x < position[b].x; });
        for (int i = 0; i < work.vertex_count; ++i) rank[by_x[i]] = i;
    }
};
}  // namespace

// Finds the vertices that are close to `vertex` and come after it in the model's list: those before it have
// had their turn, and stay. Stores the present indices of the vertices in `duplicates`, in ascending order.
// `vertex` is an old index, from before any vertex was removed.
static void find_close_vertices(const Sorted_vertices& sorted, const Renumbering& numbers, int vertex,
                                std::vector<int>& duplicates) {
    duplicates.clear();
    const MTT_vector& v = sorted.position[vertex];
    for (int step : {-1, 1})
        for (int r = sorted.rank[vertex] + step; r >= 0 && r < int(sorted.by_x.size()); r += step) {
            const int other = sorted.by_x[r];
            const MTT_vector& o = sorted.position[other];
            if (!are_close(v.x, o.x)) break;
            if (numbers.still_exists(other) && numbers.new_index[other] > numbers.new_index[vertex] &&
                are_close(v.y, o.y) && are_close(v.z, o.z))
                duplicates.push_back(numbers.new_index[other]);
        }
    std::sort(duplicates.begin(), duplicates.end());
}

// Removes the vertices `duplicates` (present indices, in ascending order) from the model, and notes in
// `numbers` that `vertex` (an index from before the first removal) replaces them.
static void merge_vertices(SDT_work_poly& work, Renumbering& numbers, int vertex,
                           const std::vector<int>& duplicates) {
    for (size_t first = 0, end = duplicates.size(); first < end;) {
        const int gap = duplicates[first], last = --work.vertex_count;
        numbers.replaced_by[numbers.old_index[gap]] = vertex;
        work.vertices[gap] = work.vertices[last];
        numbers.fill_gap(gap, last);
        // The vertex that now fills the gap can be a duplicate, too. Then `first` stays, so that the next
        // round removes this vertex. If the gap is the last vertex itself, nothing fills it, and the loop
        // ends.
        const bool filled_by_duplicate = duplicates[end - 1] == last;
        if (filled_by_duplicate)
            --end;
        else
            ++first;
    }
}

void sd_weld_vertices(SDT_work_poly& work) {
    ut_diag("\nPlanet CULL %d %d", work.vertex_count, work.face_count);
    const Sorted_vertices sorted(work);
    Renumbering numbers(work.vertex_count);
    std::vector<int> duplicates;
    for (int j = 0; j < work.vertex_count; ++j) {
        const int vertex = numbers.old_index[j];
        find_close_vertices(sorted, numbers, vertex, duplicates);
        merge_vertices(work, numbers, vertex, duplicates);
    }
    numbers.update_faces(work);
    ut_diag("-> %d %d", work.vertex_count, work.face_count);
}

void sd_delete_unused_vertices(SDT_work_poly& work) {
    std::vector<bool> used(work.vertex_count);
    for (int i = 0; i < work.face_count; ++i)
        for (int k = 0; k < work.faces[i].vertex_count; ++k) used[work.faces[i].corners[k]] = true;
    Renumbering numbers(work.vertex_count);
    for (int i = 0; i < work.vertex_count;) {
        if (used[numbers.old_index[i]]) {
            ++i;
            continue;
        }
        // The last vertex fills the gap. `i` stays, so that this vertex is tested next.
        const int last = --work.vertex_count;
        work.vertices[i] = work.vertices[last];
        work.normals[i] = work.normals[last];
        numbers.fill_gap(i, last);
    }
    numbers.update_faces(work);
}

// ---- frames around openings

// Returns the index of the opening's first corner.
static uint32_t add_opening_corners(SDT_work_poly& work, const SDT_face& face, float fraction) {
    const int n = face.vertex_count;
    double x = 0, y = 0, z = 0;  // the face's middle
    for (int k = 0; k < n; ++k) {
        const MTT_vector& v = work.vertices[face.corners[k]];
        x += v.x;
        y += v.y;
        z += v.z;
    }
    x /= n;
    y /= n;
    z /= n;
    const uint32_t first = uint32_t(work.vertex_count);
    for (int k = 0; k < n; ++k) {
        const MTT_vector v = work.vertices[face.corners[k]];
        work.vertices[work.vertex_count] = {float(v.x + fraction * (x - v.x)),
                                            float(v.y + fraction * (y - v.y)),
                                            float(v.z + fraction * (z - v.z))};
        work.normals[work.vertex_count++] = work.normals[face.corners[k]];
    }
    return first;
}

// Replaces face number i by a frame: a quad at each edge, around an opening. `inner` is the first corner of
// the opening. If `frame_texels` isn't null, a smaller face fills the opening, and the quads get these
// texture coordinates.
static void add_frame(SDT_work_poly& work, int i, uint32_t inner, uint8_t two_sided,
                      const SDT_texel* frame_texels) {
    const SDT_face face = work.faces[i];
    const int n = face.vertex_count;
    for (int k = 0; k < n; ++k) {
        const int next = (k + 1) % n;
        const bool replaces_face = k == 0 && !frame_texels;
        SDT_face& side = replaces_face ? work.faces[i] : work.faces[work.face_count++];
        side = face;
        side.vertex_count = 4;
        side.two_sided = two_sided;
        side.corners[0] = face.corners[k];
        side.corners[1] = face.corners[next];
        side.corners[2] = inner + uint32_t(next);
        side.corners[3] = inner + uint32_t(k);
        if (frame_texels) std::copy_n(frame_texels, 4, side.texels);
    }
    if (!frame_texels) return;
    // Shrink the face, so that it fills the opening between the quads.
    for (int k = 0; k < n; ++k) work.faces[i].corners[k] = inner + uint32_t(k);
    work.faces[i].two_sided = two_sided;
}

static int inset_faces(SDT_work_poly& work, float fraction, uint8_t two_sided,
                       const SDT_texel* frame_texels) {
    const bool closed = frame_texels;
    const int old_vertices = work.vertex_count, old_faces = work.face_count;
    int corners = 0;  // number of corners of all faces; each corner needs a new vertex and a quad
    for (int i = 0; i < old_faces; ++i) corners += work.faces[i].vertex_count;
    if (old_vertices + corners > SD_MAX_WORK_VERTICES ||
        corners + (closed ? old_faces : 0) > SD_MAX_WORK_FACES) {
        UT_ERROR("%s is too large to inset its faces (%d, %d)", work.name, old_vertices, old_faces);
        return 1;
    }
    for (int i = 0; i < old_faces; ++i) {
        const uint32_t first_corner = add_opening_corners(work, work.faces[i], fraction);
        add_frame(work, i, first_corner, two_sided, frame_texels);
    }
    // Each face is now a frame around an opening. Tilt the frames: move their outer corners towards the
    // origin if smaller faces fill the openings, otherwise away from it.
    const double scale = 1 + (closed ? -0.1 : 0.1) * fraction;
    for (int i = 0; i < old_vertices; ++i) {
        MTT_vector& v = work.vertices[i];
        v = {float(v.x * scale), float(v.y * scale), float(v.z * scale)};
    }
    for (int i = 0; i < work.face_count; ++i) sd_det_face_normal(work.vertices, work.faces[i]);
    work.size_count = sd_count_indices(work);
    return 0;
}

int sd_inset_faces(SDT_work_poly& work, float fraction, uint8_t two_sided) {
    return inset_faces(work, fraction, two_sided, nullptr);
}

int sd_inset_faces_closed(SDT_work_poly& work, float fraction, uint16_t ua, uint16_t va, uint16_t ub,
                          uint16_t vb) {
    const SDT_texel texels[4] = {{ua, va}, {ua, vb}, {ub, vb}, {ub, va}};
    return inset_faces(work, fraction, 0, texels);
}

// ---- neighbours

// Makes a face's list of neighbours. `met` is sorted, and has each neighbour once for each vertex that it
// shares with the face. Returns false if there are too many neighbours.
static bool list_neighbours(const std::vector<uint32_t>& met, SDT_face_neighbours& list) {
    for (size_t m = 0; m < met.size(); ++m) {
        if (m > 0 && met[m] == met[m - 1]) {
            ++list.shared[list.count - 1];
            continue;
        }
        if (list.count == SD_MAX_NEIGHBOURS) return false;
        list.faces[list.count] = met[m];
        list.shared[list.count++] = 1;
    }
    return true;
}

int sd_det_face_neighbours(const SDT_work_poly& work, SDT_face_neighbours* lists) {
    for (int i = 0; i < SD_MAX_WORK_FACES; ++i) lists[i].count = 0;
    std::vector<std::vector<uint32_t>> faces(work.vertex_count);  // the faces around each vertex
    for (int i = 0; i < work.face_count; ++i)
        for (int k = 0; k < work.faces[i].vertex_count; ++k)
            faces[work.faces[i].corners[k]].push_back(uint32_t(i));

    std::vector<uint32_t> met;
    for (int i = 0; i < work.face_count; ++i) {
        met.clear();
        for (int k = 0; k < work.faces[i].vertex_count; ++k)
            for (uint32_t face : faces[work.faces[i].corners[k]])
                if (face != uint32_t(i)) met.push_back(face);
        std::sort(met.begin(), met.end());
        if (list_neighbours(met, lists[i])) continue;
        UT_ERROR("Face %d of %s has more than %d neighbours", i, work.name, SD_MAX_NEIGHBOURS);
        for (int done = 0; done <= i; ++done) lists[done].count = 0;
        return 1;
    }
    return 0;
}

void sd_det_face_rings(int start, int band_count, SDT_face_bands& bands, const SDT_face_neighbours* lists) {
    std::ranges::fill(bands.first, -1);
    for (auto& face : bands.faces) face = {-1, -1};
    bands.first[0] = start;
    bands.faces[start].band = 0;
    for (int band = 1; band < std::min(band_count, SD_MAX_BANDS); ++band) {
        int32_t* end = &bands.first[band];  // where the index of the band's next face must be written
        for (int face = bands.first[band - 1]; face != -1; face = bands.faces[face].next)
            for (int i = 0; i < lists[face].count; ++i) {
                const uint32_t neighbour = lists[face].faces[i];
                if (bands.faces[neighbour].band != -1) continue;
                bands.faces[neighbour].band = band;
                *end = int32_t(neighbour);
                end = &bands.faces[neighbour].next;
            }
    }
}
