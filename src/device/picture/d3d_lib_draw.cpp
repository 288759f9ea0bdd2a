// d3d_lib_draw.cpp: vertex and index buffers, and drawing.
#include <algorithm>
#include <cstdlib>
#include <cstring>

#include "base/utility.h"
#include "device/picture/d3d_lib_local.h"

// For d3d_draw_primitive: one buffer that each call fills again, and a vertex array for each vertex format.
static GLuint stream;
static struct {
    uint32_t format;  // 0: the entry is free
    GLuint vertex_array;
} stream_formats[16];

static GLuint instance_stream;  // buffer for the instances of d3d_draw_instances, filled again by each call

// Numbers of vertex attributes, as in VERTEX_HEAD in d3d_lib_program.cpp. An instance has three attributes:
// 6, 7 and 8.
constexpr int UNREAD = -1;  // for fields that no shader reads
constexpr int POSITION = 0, NORMAL = 1, TEXTURE0 = 2, DIFFUSE = 3, TEXTURE1 = 4, WEIGHT = 5, SPECULAR = 9;
constexpr GLuint INSTANCE = 6;

namespace {
struct Field {
    int attribute;  // number of the vertex attribute, or UNREAD
    int words;      // size in units of four bytes; 0: the format doesn't have the field
};
}  // namespace
constexpr int FIELDS = 8;

// Lists the fields that a vertex can have, in the order in which they lie in memory.
static void list_fields(uint32_t format, Field fields[FIELDS]) {
    const uint32_t pairs = format >> 8 & 15;  // these four bits are the number of texture coordinates (u, v)
    const Field list[FIELDS] = {
        {POSITION, 3},
        // D3D_POSITION_WEIGHT has two bits. One of these bits is D3D_POSITION, which every format has. So
        // both bits must be compared.
        {WEIGHT, (format & D3D_POSITION_WEIGHT) == D3D_POSITION_WEIGHT ? 1 : 0},
        {NORMAL, format & D3D_NORMAL ? 3 : 0},
        {UNREAD, format & D3D_POINT_SIZE ? 1 : 0},
        {DIFFUSE, format & D3D_DIFFUSE ? 1 : 0},
        {SPECULAR, format & D3D_SPECULAR_COLOUR ? 1 : 0},
        {TEXTURE0, pairs > 0 ? 2 : 0},
        {TEXTURE1, pairs > 1 ? 2 : 0},
    };
    std::copy(list, list + FIELDS, fields);
}

int d3d_det_vertex_size(uint32_t format) {
    Field fields[FIELDS];
    list_fields(format, fields);
    int size = 0;
    for (const Field& f : fields) size += 4 * f.words;
    return size;
}

// Applies to the buffer and the vertex array that are bound now.
static void set_vertex_format(uint32_t format) {
    Field fields[FIELDS];
    list_fields(format, fields);
    const int size = d3d_det_vertex_size(format);
    uintptr_t at = 0;
    for (const Field& f : fields) {
        const void* offset = reinterpret_cast<const void*>(at);
        at += uintptr_t(4 * f.words);
        if (!f.words || f.attribute < 0) continue;  // the format lacks the field, or no shader reads it
        glEnableVertexAttribArray(GLuint(f.attribute));
        if (f.attribute == DIFFUSE || f.attribute == SPECULAR)  // colours: 4 bytes, not floats
            glVertexAttribPointer(GLuint(f.attribute), GL_BGRA, GL_UNSIGNED_BYTE, GL_TRUE, size, offset);
        else
            glVertexAttribPointer(GLuint(f.attribute), f.words, GL_FLOAT, GL_FALSE, size, offset);
    }
}

// A vertex array stores for OpenGL where the fields of a buffer's vertices lie.
static GLuint make_vertex_array(GLuint buffer, uint32_t format) {
    GLuint array;
    glGenVertexArrays(1, &array);
    d3d_gl_vertex_array(array);
    glBindBuffer(GL_ARRAY_BUFFER, buffer);
    set_vertex_format(format);
    return array;
}

static uint32_t last_format;  // of the last draw; 0 before the first draw into a new window

static void bind_vertices(GLuint array, uint32_t format) {
    d3d_gl_vertex_array(array);
    // Vertices without a colour are white. This has to be set again after a draw with coloured vertices.
    if (!(format & D3D_DIFFUSE) && (last_format == 0 || last_format & D3D_DIFFUSE))
        glVertexAttrib4f(DIFFUSE, 1, 1, 1, 1);
    last_format = format;
}

D3DT_buffer* d3d_create_vertex_buffer(uint32_t bytes, uint32_t format) {
    D3DT_buffer* buffer = new D3DT_buffer{.format = format, .bytes = bytes};
    ++d3d_counts.buffers;
    if (!d3d_drawing) return buffer;
    glGenBuffers(1, &buffer->name);
    buffer->vertex_array = make_vertex_array(buffer->name, format);
    return buffer;
}

D3DT_buffer* d3d_create_index_buffer(uint32_t bytes) {
    static uint32_t last_number;
    D3DT_buffer* buffer = new D3DT_buffer{.number = ++last_number, .bytes = bytes};
    ++d3d_counts.buffers;
    if (d3d_drawing) glGenBuffers(1, &buffer->name);
    return buffer;
}

void d3d_release_buffer(D3DT_buffer*& buffer) {
    if (!buffer) return;
    if (buffer->name) glDeleteBuffers(1, &buffer->name);
    if (buffer->vertex_array) {
        d3d_gl_forget_vertex_array(buffer->vertex_array);
        glDeleteVertexArrays(1, &buffer->vertex_array);
    }
    free(buffer->copy);
    delete buffer;
    --d3d_counts.buffers;
    buffer = nullptr;
}

// Creates new storage each time. That is faster than changing the old storage: OpenGL would have to wait for
// draws that still read it.
static void send(D3DT_buffer* buffer, const void* from, uint32_t bytes) {
    buffer->sent = bytes;
    if (!d3d_drawing) return;
    glBindBuffer(GL_ARRAY_BUFFER, buffer->name);  // works for index buffers too
    glBufferData(GL_ARRAY_BUFFER, bytes, from, GL_STATIC_DRAW);
}

void* d3d_lock_buffer(D3DT_buffer* buffer) {
    if (buffer->copy) return buffer->copy;
    // malloc, not calloc: most buffers are much larger than their contents, and memory that is never written
    // costs nothing.
    buffer->copy = static_cast<uint8_t*>(malloc(buffer->bytes));
    // d3d_copy_vert_to_vb and d3d_copy_index_to_ib may have filled the buffer before there was a copy.
    if (buffer->copy && buffer->sent && d3d_drawing) {
        glBindBuffer(GL_ARRAY_BUFFER, buffer->name);
        glGetBufferSubData(GL_ARRAY_BUFFER, 0, buffer->sent, buffer->copy);
    }
    return buffer->copy;
}

int d3d_unlock_buffer(D3DT_buffer* buffer, uint32_t bytes_used) {
    if (!buffer->copy || bytes_used > buffer->bytes) {
        UT_ERROR("Failed to unlock buffer : %u of %u bytes", bytes_used, buffer->bytes);
        return 1;
    }
    send(buffer, buffer->copy, bytes_used);
    return 0;
}

static bool fill_buffer(D3DT_buffer* buffer, const void* from, uint64_t bytes) {
    if (!buffer || bytes > buffer->bytes) return false;
    if (buffer->copy) memcpy(buffer->copy, from, bytes);
    send(buffer, from, uint32_t(bytes));
    return true;
}

int d3d_copy_vert_to_vb(D3DT_buffer* buffer, uint32_t count, const D3DT_vertex* vertices) {
    if (fill_buffer(buffer, vertices, uint64_t(count) * sizeof *vertices)) return 0;
    UT_ERROR("Failed to Lock VB : %u vertices, room for %u bytes", count, buffer ? buffer->bytes : 0);
    return 1;
}

int d3d_copy_index_to_ib(D3DT_buffer* buffer, uint32_t count, const uint16_t* indices) {
    if (fill_buffer(buffer, indices, uint64_t(count) * sizeof *indices)) return 0;
    UT_ERROR("Failed to Lock IB : %u indices, room for %u bytes", count, buffer ? buffer->bytes : 0);
    return 1;
}

static const GLenum gl_primitives[] = {  // by D3DT_primitive
    0, GL_POINTS, GL_LINES, GL_LINE_STRIP, GL_TRIANGLES, GL_TRIANGLE_STRIP, GL_TRIANGLE_FAN};

uint32_t d3d_count_draws(const D3DT_texture* texture) {
    return texture ? texture->draws : 0;
}

// Without a graphics card, OpenGL would start its work only when the frame is complete. Starting it earlier,
// in parallel with the game, saves a quarter of the time.
static void flush_sometimes() {
    constexpr uint32_t FLUSH_TRIANGLES = 10'000;
    static uint32_t flushed_at;  // d3d_counts.triangles at the last flush
    if (!d3d_drawing || d3d_counts.triangles - flushed_at < FLUSH_TRIANGLES) return;
    flushed_at = d3d_counts.triangles;
    glFlush();
}

// Returns false if nothing can be drawn: there is no window, or the current shaders don't fit together.
static bool start_draw(uint32_t format, D3DT_primitive type, int corners) {
    d3d_flush_2d();  // first, because this draw must cover the windows and texts written before
    flush_sometimes();
    ++d3d_counts.draws;
    if (D3DT_texture* texture = d3d_states().stages[0].texture) ++texture->draws;
    if (type >= D3D_TRIANGLES)
        d3d_counts.triangles += uint32_t(type == D3D_TRIANGLES ? corners / 3 : std::max(corners - 2, 0));
    return d3d_drawing && d3d_send_states(format);
}

int d3d_draw_primitive(D3DT_primitive type, uint32_t format, const void* vertices, int count) {
    if (count <= 0 || !start_draw(format, type, count)) return 0;
    if (!stream) glGenBuffers(1, &stream);
    // Find the vertex array for this format. If there is none yet, make one in the first free entry.
    for (auto& f : stream_formats) {
        if (f.format && f.format != format) continue;
        if (!f.format) f = {format, make_vertex_array(stream, format)};
        bind_vertices(f.vertex_array, format);
        glBindBuffer(GL_ARRAY_BUFFER, stream);
        glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(count) * d3d_det_vertex_size(format), vertices,
                     GL_STREAM_DRAW);
        glDrawArrays(gl_primitives[type], 0, count);
        return 0;
    }
    UT_ERROR("Failed to set Vertex Format - %x", format);
    return 1;
}

// Logs an error if the buffer is too small: reading beyond its end could crash the graphics driver.
static bool holds(const D3DT_buffer* buffer, int first, int count, int size) {
    if (buffer && first >= 0 && uint64_t(first + count) * uint64_t(size) <= buffer->sent) return true;
    UT_ERROR("Failed to draw : %d from %d, the buffer has %u bytes", count, first, buffer ? buffer->sent : 0);
    return false;
}

int d3d_draw_primitive_vb(D3DT_primitive type, D3DT_buffer* vertices, int first, int count) {
    if (count <= 0) return 0;
    if (!holds(vertices, first, count, vertices ? d3d_det_vertex_size(vertices->format) : 0)) return 1;
    if (!start_draw(vertices->format, type, count)) return 0;
    bind_vertices(vertices->vertex_array, vertices->format);
    glDrawArrays(gl_primitives[type], first, count);
    return 0;
}

// The vertex array remembers its index buffer, so a model that is drawn again with the same indices needs no
// call.
static void bind_indices(D3DT_buffer& vertices, const D3DT_buffer& indices) {
    if (vertices.indices == indices.number) return;
    vertices.indices = indices.number;
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices.name);
}

int d3d_draw_index_primitive_vb(D3DT_primitive type, D3DT_buffer* vertices, D3DT_buffer* indices,
                                int first_index, int index_count) {
    if (index_count <= 0) return 0;
    // How many vertices are needed depends on the indices, which aren't read here. So check only that the
    // buffer has at least one vertex.
    if (!holds(vertices, 0, 1, vertices ? d3d_det_vertex_size(vertices->format) : 0)) return 1;
    if (!holds(indices, first_index, index_count, sizeof(uint16_t))) return 1;
    if (!start_draw(vertices->format, type, index_count)) return 0;
    bind_vertices(vertices->vertex_array, vertices->format);
    bind_indices(*vertices, *indices);
    glDrawElements(gl_primitives[type], index_count, GL_UNSIGNED_SHORT,
                   reinterpret_cast<const void*>(uintptr_t(first_index) * sizeof(uint16_t)));
    return 0;
}

// Combines the instances with the model's vertices for the next draw. The model's vertex array must be bound.
static void bind_instances(D3DT_buffer& vertices, const D3DT_instance* instances, int count) {
    if (!instance_stream) glGenBuffers(1, &instance_stream);
    glBindBuffer(GL_ARRAY_BUFFER, instance_stream);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(size_t(count) * sizeof *instances), instances, GL_STREAM_DRAW);
    // The vertex array remembers from which buffer OpenGL reads the instances, so this is set only once.
    if (vertices.instance_name == instance_stream) return;
    vertices.instance_name = instance_stream;
    for (GLuint i = 0; i < 3; ++i) {  // an instance is a matrix of three columns
        glEnableVertexAttribArray(INSTANCE + i);
        glVertexAttribPointer(INSTANCE + i, 4, GL_FLOAT, GL_FALSE, sizeof *instances,
                              reinterpret_cast<const void*>(i * sizeof instances->columns[0]));
        glVertexAttribDivisor(INSTANCE + i, 1);  // reads one value for each instance, not for each vertex
    }
}

int d3d_draw_instances(D3DT_buffer* vertices, D3DT_buffer* indices, int corners,
                       const D3DT_instance* instances, int count) {
    if (corners <= 0 || count <= 0) return 0;
    // With indices, check only that the buffer has at least one vertex, as in d3d_draw_index_primitive_vb.
    if (!holds(vertices, 0, indices ? 1 : corners, vertices ? d3d_det_vertex_size(vertices->format) : 0))
        return 1;
    if (indices && !holds(indices, 0, corners, sizeof(uint16_t))) return 1;
    if (!start_draw(vertices->format, D3D_TRIANGLES, corners * count)) return 0;
    bind_vertices(vertices->vertex_array, vertices->format);
    bind_instances(*vertices, instances, count);
    if (indices) {
        bind_indices(*vertices, *indices);
        glDrawElementsInstanced(GL_TRIANGLES, corners, GL_UNSIGNED_SHORT, nullptr, count);
    } else {
        glDrawArraysInstanced(GL_TRIANGLES, 0, corners, count);
    }
    return 0;
}

void d3d_release_stream() {
    last_format = 0;
    glDeleteBuffers(1, &instance_stream);
    instance_stream = 0;
    glDeleteBuffers(1, &stream);
    stream = 0;
    for (auto& f : stream_formats) {
        if (f.format) glDeleteVertexArrays(1, &f.vertex_array);
        f = {};
    }
}
