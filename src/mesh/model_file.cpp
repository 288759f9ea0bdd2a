#include "mesh/model_file.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdarg>
#include <cstdio>
#include <cstring>
#include <string>

#include "base/system.h"
#include "base/utility.h"
#include "device/picture/bmp.h"
#include "device/picture/painted_slots.h"
#include "mesh/convert.h"

namespace {
struct Model_file {
    const char* path;
    FILE* file;
    char line[200];
    const char* next;  // the first character of the line that hasn't been read

    void read_line();
    std::string word();
    template <typename Number>
    Number number();
    int index(int count);  // reads an index of a list with this many entries
    [[noreturn, gnu::format(printf, 2, 3)]] void refuse(const char* format, ...);
};
}  // namespace

void Model_file::refuse(const char* format, ...) {
    char message[400];
    va_list values;
    va_start(values, format);
    vsnprintf(message, sizeof message, format, values);
    va_end(values);
    // in_read_line skips empty lines and comments, so the number of the line isn't known yet: count the
    // lines.
    const long end = ftell(file);
    rewind(file);
    int lines = 0;
    for (long i = 0; i < end; ++i) lines += fgetc(file) == '\n';
    line[strcspn(line, "\r\n")] = 0;
    ut_log_fatal(__FILE__, __LINE__, "in_read_polygon_file", "%s\nLine %d : %s", message, lines, line);
}

void Model_file::read_line() {
    if (!in_read_line(file, line)) refuse("File %s is too short", path);
    next = line;
}

std::string Model_file::word() {
    next += strspn(next, " \t\r\n");
    const size_t length = strcspn(next, " \t\r\n");
    if (length == 0) refuse("Field missing in File %s", path);
    next += length;
    return std::string(next - length, length);
}

template <typename Number>
Number Model_file::number() {
    const std::string text = word();
    Number value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc() || end != text.data() + text.size())
        refuse("No number in File %s : %s", path, text.c_str());
    return value;
}

int Model_file::index(int count) {
    const int i = number<int>();
    if (i < 0 || i >= count) refuse("No Vertex %d in File %s", i, path);
    return i;
}

uint16_t in_load_poly_texture(const char* name) {
    constexpr int FIRST_SLOT = BM_PAINTED.last + 1;  // the slots before have a fixed use
    char path[200];
    snprintf(path, sizeof path, "textures/%s", name);
    const int loaded = bm_find_texture(path);
    if (loaded >= 0) return uint16_t(loaded);
    const int slot = std::max(int(bm_texture_count), FIRST_SLOT);
    if (slot >= BM_MAX_TEXTURES) UT_FATAL("No slot is left for texture %s", path);
    bm_read_bmp_file(path, BM_NO_PIXELS, BM_MAKE_TEXTURE, bm_textures[slot]);  // also raises bm_texture_count
    return uint16_t(slot);
}

static uint16_t read_texture(Model_file& f) {
    const std::string name = f.word(), path = "textures/" + name;
    if (bm_find_texture(path.c_str()) < 0 && !sy_file_exists(path.c_str()))
        f.refuse("Failed to read %s", path.c_str());
    return in_load_poly_texture(name.c_str());
}

static void read_corners(Model_file& f, const SDT_work_poly& work, int face_no, bool textured,
                         SDT_face& face) {
    const int vertices = f.number<int>();
    if (vertices != 3 && vertices != 4)
        f.refuse("Unrecognised no.of Vertices-%d in Face %d of File:%s", vertices, face_no, f.path);
    face.vertex_count = uint8_t(vertices);
    if (face.kind == 1 && vertices == 4) {  // two more fields that the game doesn't use
        f.word();
        f.word();
    }
    for (int k = 0; k < vertices; ++k) face.corners[k] = uint32_t(f.index(work.vertex_count));
    if (!textured) return;
    for (int k = 0; k < vertices; ++k) {
        face.texels[k].u = uint16_t(f.number<int>());
        face.texels[k].v = uint16_t(f.number<int>());
    }
}

static void read_face(Model_file& f, SDT_work_poly& work, int face_no, int32_t& index_count) {
    enum { TEXTURED, PLAIN, PLAIN_KIND_1 };  // the last two have no texture
    f.read_line();
    const std::string type_text = f.word();
    // A hexadecimal number: the lowest 4 bits are the face's type, and 0x80 marks a face that doesn't
    // influence the shading of its vertices.
    const int type = int(strtol(type_text.c_str(), nullptr, 16));
    const int two_sided = f.number<int>();  // 0 or 1 in the game's own files
    SDT_face face = {};
    face.type = type & 15;
    face.flat = type & 0x80 ? 1 : 0;
    face.two_sided = two_sided & 15;
    if (face.type > PLAIN_KIND_1)
        f.refuse("Unrecognised Face Type in File: %s -> Face No %d Type %d ", f.path, face_no, type & 255);
    face.kind = face.type == PLAIN_KIND_1;
    for (int i = 0; i < 6; ++i) f.word();  // six fields that the game doesn't use
    if (face.type == TEXTURED) {
        face.texture_a = read_texture(f);
        face.texture_b = read_texture(f);
        work.texture = face.texture_a;
    }
    read_corners(f, work, face_no, face.type == TEXTURED, face);
    sd_det_face_normal(work.vertices, face);
    work.faces[face_no] = face;
    index_count += (face.vertex_count == 4 ? 6 : 3) * (two_sided & 255 ? 2 : 1);
}

// Returns the factor by which all positions must be multiplied.
static double read_header(Model_file& f, SDT_work_poly& work) {
    f.read_line();
    f.line[strcspn(f.line, "\r\n")] = 0;
    ut_copy_text(work.name, sizeof work.name, f.line);
    f.read_line();
    work.type = 0;
    work.vertex_count = f.number<int>();
    work.face_count = f.number<int>();
    work.sphere_count = f.number<int>();
    const double scale = f.number<double>();
    if (work.vertex_count < 0 || work.vertex_count > SD_MAX_WORK_VERTICES || work.face_count < 0 ||
        work.face_count > SD_MAX_WORK_FACES || work.sphere_count < 0 || work.sphere_count > INT_MAX_SPHERES)
        f.refuse("File %s is too large", f.path);
    return scale;
}

void in_read_polygon_file(const char* path, SDT_work_poly& work, int32_t& index_count) {
    UT_TRACE("Reading Poly File %s", path);
    Model_file f = {path, fopen(path, "r"), "", nullptr};
    if (!f.file) UT_FATAL("Unable to open File %s", path);

    const double scale = read_header(f, work);
    for (int i = 0; i < work.vertex_count; ++i) {
        f.read_line();
        const double x = f.number<double>(), y = f.number<double>(), z = f.number<double>();
        work.vertices[i] = {float(x * scale), float(y * scale), float(z * scale)};
    }
    work.radius = sd_det_radius(work.vertex_count, work.vertices);
    index_count = 0;
    for (int i = 0; i < work.face_count; ++i) read_face(f, work, i, index_count);
    for (int i = 0; i < work.sphere_count; ++i) {
        f.read_line();
        const int vertex = f.index(work.vertex_count);
        work.spheres[i] = {uint32_t(vertex), float(f.number<double>() * scale)};
    }
    sd_det_vertex_normals(work);
    fclose(f.file);
    UT_TRACE("Poly File %s Read D3D Vertices %d ( %d %d)", path, index_count, work.vertex_count,
             work.face_count);
}

void sd_read_part_file(const char* path, int32_t type, SDT_poly_def& part) {
    int32_t index_count;
    in_read_polygon_file(path, sd_work_poly, index_count);
    const SDT_work_poly& work = sd_work_poly;
    if (work.vertex_count > SD_MAX_PART || work.face_count > SD_MAX_PART)
        UT_FATAL("File %s is too large for a part : %d vertices, %d faces", path, work.vertex_count,
                 work.face_count);
    if (work.face_count == 0) UT_FATAL("File %s has no faces", path);
    part.type = type;
    part.vertex_count = work.vertex_count;
    part.face_count = work.face_count;
    part.radius = work.radius;
    part.texture = work.texture;
    std::copy_n(work.vertices, part.vertex_count, part.vertices);
    std::copy_n(work.faces, part.face_count, part.faces);
}

void in_create_d3d_polygon_file(const char* path, uint16_t row) {
    int32_t index_count;
    in_read_polygon_file(path, sd_work_poly, index_count);
    uint16_t old_model = row;  // sp_release_model changes its argument
    sp_release_model(old_model);
    INT_d3d_poly_def* poly_def;
    uint8_t size_class;
    // The model becomes a plain list of triangles, so it needs a vertex for each index.
    if (sp_find_free_poly_def(uint32_t(index_count), poly_def, size_class) ||
        in_convert_d3d_poly_def(sd_work_poly, *poly_def))
        UT_FATAL("Unable to find Free Poly Def");
    in_poly_table[row] = {size_class, poly_def};
    // Logs where the new record lies, and where the pools of three size classes begin.
    const auto address = [](const INT_d3d_poly_def* record) { return unsigned(uintptr_t(record)); };
    constexpr int SMALL = 3, MEDIUM = 5, LARGE = 7;
    UT_TRACE("Poly Def %x %x %x %x", address(poly_def), address(in_poly_defs[SMALL]),
             address(in_poly_defs[MEDIUM]), address(in_poly_defs[LARGE]));
}
