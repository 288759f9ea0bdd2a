// d3d_lib_program.cpp: compiles shaders, and combines a vertex and a pixel shader to a program for OpenGL.
//
// The text of every shader is put between a head and a tail, which are the same for all. So every vertex
// shader can be combined with every pixel shader, but those for water work only with water_vs, and terrain_ps
// only with terrain_vs.
//
// The standard shaders do the lighting, texture stages and fog that d3d_lib_states.h describes. These
// shaders get the states as input (uniforms). So the game never has to compile another shader when a state
// changes.
#include <cstddef>
#include <cstring>

#include "base/utility.h"
#include "device/picture/d3d_lib_local.h"

// The text of a vertex shader stands between VERTEX_HEAD and VERTEX_TAIL. Its main() is renamed to
// file_main(), and VERTEX_TAIL calls it. "#line 1" makes the compiler's messages use the line numbers of the
// shader's file. data/shaders/README explains the names that VERTEX_HEAD and PIXEL_HEAD declare.
static const char* const VERTEX_HEAD = R"(#version 330 core
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
layout(location = 2) in vec2 texcoord0;
layout(location = 3) in vec4 colour0;
layout(location = 4) in vec2 texcoord1;
layout(location = 5) in float weight;
layout(location = 9) in vec4 colour1;
uniform vec4 vc[64];
out vec4 diffuse;
out vec3 specular;
out vec2 uv0, uv1;
out float fog;      // 1: no fog, 0: only fog; values beyond these count as 1 or 0
out vec3 mirrored;  // direction in which the surface reflects a ray from the camera
vec4 out_position;
#define main file_main
#line 1
)";

static const char* const VERTEX_TAIL = R"(
#undef main
void main() {
    diffuse = vec4(1.0); specular = vec3(0.0); uv0 = texcoord0; uv1 = texcoord1; fog = 1.0;
    mirrored = vec3(0.0);
    file_main();
    gl_Position = out_position;
    gl_Position.y = -gl_Position.y;  // the picture begins with its top row, but OpenGL with the bottom row
    // OpenGL divides z by the distance (w) to get the depth: 1 at the near plane, 0 infinitely far.
    gl_Position.z = 0.1;
}
)";

static const char* const PIXEL_HEAD = R"(#version 330 core
uniform sampler2D tex0, tex1, tex2, tex3;
uniform samplerCube surroundings;
uniform vec4 pc[32];
uniform vec4 fog_colour;
uniform float alpha_ref;  // pixels with less alpha aren't drawn
in vec4 diffuse;
in vec3 specular;
in vec2 uv0, uv1;
in float fog;
in vec3 mirrored;
layout(location = 0) out vec4 out_colour;
vec4 colour;
#define main file_main
#line 1
)";

static const char* const PIXEL_TAIL = R"(
#undef main
void main() {
    file_main();
    if (colour.a < alpha_ref) discard;
    out_colour = vec4(mix(fog_colour.rgb, colour.rgb, clamp(fog, 0.0, 1.0)), colour.a);
}
)";

// The standard vertex shader: moves the vertex to the picture, and computes its light and fog. D3DT_uniforms
// in d3d_lib_local.h describes its input. Positions and directions are as seen from the camera.
static const char* const FIXED_VERTEX_TEXT = R"(
uniform mat4 world_view0, world_view1, view, projection;
uniform bool blend_worlds, lighting, specular_on;
uniform vec4 material_diffuse, material_ambient, material_specular, material_emissive;
uniform float material_power;
uniform vec3 from_vertex;
uniform vec4 ambient;
uniform vec4 light_place, light_diffuse, light_specular, light_ambient, light_reach;
uniform vec2 fog_range;

float light_strength(float light_distance) {
    if (light_place.w == 0.0) return 1.0;  // like sunlight: it has a direction, but no position
    if (light_distance > light_reach.x) return 0.0;
    return 1.0 / (light_reach.y + light_distance * (light_reach.z + light_distance * light_reach.w));
}

void light_vertex(vec3 seen_position, vec3 surface_normal) {
    // Each part of from_vertex is 1 to take the colour of the vertex, or 0 to take that of the material.
    vec4 own_diffuse = mix(material_diffuse, colour0, from_vertex.x);
    vec4 own_ambient = mix(material_ambient, colour0, from_vertex.y);
    vec4 own_specular = mix(material_specular, colour0, from_vertex.z);

    vec3 to_light = light_place.xyz - seen_position * light_place.w;
    float light_distance = length(to_light);
    to_light /= max(light_distance, 1e-20);
    float strength = light_strength(light_distance);
    float facing = max(dot(surface_normal, to_light), 0.0);  // 1: the surface faces the light, 0: turned away
    vec3 sum = material_emissive.rgb + own_ambient.rgb * (ambient.rgb + strength * light_ambient.rgb) +
               own_diffuse.rgb * light_diffuse.rgb * (strength * facing);
    diffuse = vec4(min(sum, 1.0), own_diffuse.a);
    if (specular_on && facing > 0.0) {
        vec3 halfway = normalize(to_light - normalize(seen_position));  // between the light and the camera
        float shine = pow(max(dot(surface_normal, halfway), 0.0), material_power);
        specular = min(own_specular.rgb * light_specular.rgb * (strength * shine), 1.0);
    }
}

void main() {
    vec4 seen_position = world_view0 * vec4(position, 1.0);
    // The vertex can lie between the places that two world matrices give it.
    if (blend_worlds) seen_position = mix(world_view1 * vec4(position, 1.0), seen_position, weight);
    vec3 surface_normal = mat3(world_view0) * normal;
    surface_normal /= max(length(surface_normal), 1e-20);  // the length isn't 1 if the model is scaled
    if (lighting)
        light_vertex(seen_position.xyz, surface_normal);
    else
        diffuse = colour0;
    if (fog_range.x != fog_range.y) fog = (fog_range.y - seen_position.z) / (fog_range.y - fog_range.x);
    mirrored = transpose(mat3(view)) * reflect(seen_position.xyz, surface_normal);
    out_position = projection * seen_position;
}
)";

static const char* const FIXED_PIXEL_TEXT = R"(
uniform ivec4 stages[4];
uniform float reflection;

// Changes `colour` by a texture. The stage has three numbers: what to do with the colour and with alpha (0
// nothing, 1 take the texture's, 2 multiply with it), and which texture coordinates to use.
void apply_texture(ivec4 stage, sampler2D picture) {
    if (stage.x == 0) return;  // the stage is off or has no texture
    vec4 texel = texture(picture, stage.z == 0 ? uv0 : uv1);
    if (stage.x == 1) colour.rgb = texel.rgb;
    if (stage.x == 2) colour.rgb *= texel.rgb;
    if (stage.y == 1) colour.a = texel.a;
    if (stage.y == 2) colour.a *= texel.a;
}

// A shiny surface also shows the surroundings in the direction `mirrored`: `reflection` is their share of
// the colour, 0 to 1.
void main() {
    colour = diffuse;
    apply_texture(stages[0], tex0);
#ifdef FULL  // only for draws with several textures or a reflection
    apply_texture(stages[1], tex1);
    apply_texture(stages[2], tex2);
    apply_texture(stages[3], tex3);
    vec3 in_cube_map = vec3(mirrored.x, -mirrored.y, mirrored.z);  // the y axis of a cube map points up
    colour.rgb = mix(colour.rgb, texture(surroundings, in_cube_map).rgb, reflection);
#endif
    colour.rgb += specular;
}
)";

namespace {
enum Kind { MATRIX, INTEGER, FLOAT, FLOAT2, FLOAT3, FLOAT4, STAGES };
}  // namespace
// Where a field lies in D3DT_uniforms, and its size
#define AT(field) offsetof(D3DT_uniforms, field), sizeof(D3DT_uniforms::field)
// The input of the standard shaders: name in the shader's text, type, and field of D3DT_uniforms
static const struct {
    const char* name;
    Kind kind;
    size_t offset, size;
} UNIFORMS[] = {
    {"world_view0", MATRIX, AT(world_view0)},
    {"world_view1", MATRIX, AT(world_view1)},
    {"view", MATRIX, AT(view)},
    {"projection", MATRIX, AT(projection)},
    {"blend_worlds", INTEGER, AT(blend_worlds)},
    {"lighting", INTEGER, AT(lighting)},
    {"specular_on", INTEGER, AT(specular_on)},
    {"material_diffuse", FLOAT4, AT(material.diffuse)},
    {"material_ambient", FLOAT4, AT(material.ambient)},
    {"material_specular", FLOAT4, AT(material.specular)},
    {"material_emissive", FLOAT4, AT(material.emissive)},
    {"material_power", FLOAT, AT(material.power)},
    {"from_vertex", FLOAT3, AT(from_vertex)},
    {"ambient", FLOAT4, AT(ambient)},
    {"light_place", FLOAT4, AT(light_place)},
    {"light_diffuse", FLOAT4, AT(light_diffuse)},
    {"light_specular", FLOAT4, AT(light_specular)},
    {"light_ambient", FLOAT4, AT(light_ambient)},
    {"light_reach", FLOAT4, AT(light_reach)},
    {"fog_range", FLOAT2, AT(fog_range)},
    {"fog_colour", FLOAT4, AT(fog_colour)},
    {"alpha_ref", FLOAT, AT(alpha_ref)},
    {"reflection", FLOAT, AT(reflection)},
    {"stages", STAGES, AT(stages)},
};
constexpr int UNIFORM_COUNT = sizeof UNIFORMS / sizeof *UNIFORMS;

namespace {
// A vertex and a pixel shader that have been combined
struct Program {
    const D3DT_shader *vertex, *pixel;  // null: the standard shader
    GLuint name;  // OpenGL's number for the program; 0 if the shaders don't fit together
    // OpenGL's numbers for the shaders' uniforms (input such as matrices); -1 for uniforms that aren't used
    GLint places[UNIFORM_COUNT], vertex_constants_place, pixel_constants_place;
    bool fresh;  // no input has been sent yet
    // The input that was last sent to the two shaders
    D3DT_uniforms sent;
    float vertex_constants[D3D_VERTEX_CONSTANTS][4], pixel_constants[D3D_PIXEL_CONSTANTS][4];
};
}  // namespace
constexpr int MAX_PROGRAMS = 64;
static Program programs[MAX_PROGRAMS];
static int program_count;

// The standard shaders. fixed_pixel has only the first texture stage, which is enough for most draws;
// full_fixed_pixel has all stages and reflections. Without a graphics card, OpenGL reads every texture that
// a shader mentions, even if the texture is switched off. So the short shader saves a quarter of the work.
static D3DT_shader *fixed_vertex, *fixed_pixel, *full_fixed_pixel;

D3DT_shader* d3d_compile_shader(bool vertex, const char* text, std::string& log) {
    if (!d3d_drawing) return new D3DT_shader{vertex, 0};
    const char* const parts[3] = {vertex ? VERTEX_HEAD : PIXEL_HEAD, text, vertex ? VERTEX_TAIL : PIXEL_TAIL};
    const GLuint name = glCreateShader(vertex ? GL_VERTEX_SHADER : GL_FRAGMENT_SHADER);
    glShaderSource(name, 3, parts, nullptr);
    glCompileShader(name);
    GLint good = 0;
    glGetShaderiv(name, GL_COMPILE_STATUS, &good);
    if (good) return new D3DT_shader{vertex, name};
    char messages[2000] = "";
    glGetShaderInfoLog(name, sizeof messages, nullptr, messages);
    log = messages;
    glDeleteShader(name);
    return nullptr;
}

// All programs that the shader is part of are deleted, too.
void d3d_release_shader(D3DT_shader*& shader) {
    if (!shader) return;
    for (int i = program_count - 1; i >= 0; --i)
        if (programs[i].vertex == shader || programs[i].pixel == shader) {
            d3d_gl_program(0);  // selects no program: OpenGL wouldn't delete the selected one yet
            glDeleteProgram(programs[i].name);
            programs[i] = programs[--program_count];  // the last program moves to the free place
        }
    if (shader->name) glDeleteShader(shader->name);
    delete shader;
    shader = nullptr;
}

// Returns OpenGL's number for the program, or 0 if the shaders don't fit together.
static GLuint link(const D3DT_shader& vertex, const D3DT_shader& pixel) {
    const GLuint name = glCreateProgram();
    glAttachShader(name, vertex.name);
    glAttachShader(name, pixel.name);
    glLinkProgram(name);
    GLint good = 0;
    glGetProgramiv(name, GL_LINK_STATUS, &good);
    if (good) return name;
    char messages[2000] = "";
    glGetProgramInfoLog(name, sizeof messages, nullptr, messages);
    UT_ERROR("Failed to link shaders : %s", messages);
    glDeleteProgram(name);
    return 0;
}

static Program* find_program(const D3DT_shader* vertex, const D3DT_shader* pixel) {
    for (int i = 0; i < program_count; ++i)
        if (programs[i].vertex == vertex && programs[i].pixel == pixel) return &programs[i];
    if (program_count == MAX_PROGRAMS) {
        UT_ERROR("No room for another pair of shaders");
        return nullptr;
    }
    // The pair of shaders gets an entry even if the shaders don't fit together: then `name` is 0. So the
    // error is logged only once.
    Program& p = programs[program_count++];
    p = {};
    p.vertex = vertex;
    p.pixel = pixel;
    p.fresh = true;
    p.name = link(vertex ? *vertex : *fixed_vertex, pixel ? *pixel : *fixed_pixel);
    if (!p.name) return &p;
    for (int i = 0; i < UNIFORM_COUNT; ++i) p.places[i] = glGetUniformLocation(p.name, UNIFORMS[i].name);
    // vc and pc are the constants that the game's own shaders read.
    p.vertex_constants_place = glGetUniformLocation(p.name, "vc");
    p.pixel_constants_place = glGetUniformLocation(p.name, "pc");
    d3d_gl_program(p.name);
    const char* const samplers[D3D_STAGES] = {"tex0", "tex1", "tex2", "tex3"};
    for (int i = 0; i < D3D_STAGES; ++i) glUniform1i(glGetUniformLocation(p.name, samplers[i]), i);
    glUniform1i(glGetUniformLocation(p.name, "surroundings"), D3D_CUBE_UNIT);
    return &p;
}

static void send(const Program& p, int row, const uint8_t* value) {
    const GLint place = p.places[row];
    const GLfloat* floats = reinterpret_cast<const GLfloat*>(value);
    const GLint* integers = reinterpret_cast<const GLint*>(value);
    switch (UNIFORMS[row].kind) {
        case MATRIX: return glUniformMatrix4fv(place, 1, GL_FALSE, floats);  // rows become columns
        case INTEGER: return glUniform1iv(place, 1, integers);
        case FLOAT: return glUniform1fv(place, 1, floats);
        case FLOAT2: return glUniform2fv(place, 1, floats);
        case FLOAT3: return glUniform3fv(place, 1, floats);
        case FLOAT4: return glUniform4fv(place, 1, floats);
        case STAGES: return glUniform4iv(place, D3D_STAGES, integers);  // four numbers for each texture stage
    }
}

static void send_constants(GLint place, float (*sent)[4], const float* wanted, int count, bool fresh) {
    const size_t size = size_t(count) * 4 * sizeof(float);
    if (place < 0 || (!fresh && !memcmp(sent, wanted, size))) return;
    memcpy(sent, wanted, size);
    glUniform4fv(place, count, wanted);
    ++d3d_counts.state_changes;
}

static bool needs_full_pixel(const D3DT_uniforms& uniforms) {
    for (int i = 1; i < D3D_STAGES; ++i)
        if (uniforms.stages[i][D3D_COLOUR_OPERATION] != D3D_OP_DISABLE) return true;
    return uniforms.reflection > 0;
}

bool d3d_use_program(const D3DT_shader* vertex, const D3DT_shader* pixel, const D3DT_uniforms& uniforms,
                     const float* vertex_constants, const float* pixel_constants) {
    Program* p = find_program(vertex, !pixel && needs_full_pixel(uniforms) ? full_fixed_pixel : pixel);
    if (!p || !p->name) return false;
    d3d_gl_program(p->name);
    uint8_t* sent = reinterpret_cast<uint8_t*>(&p->sent);
    const uint8_t* wanted = reinterpret_cast<const uint8_t*>(&uniforms);
    for (int i = 0; i < UNIFORM_COUNT; ++i) {
        const size_t at = UNIFORMS[i].offset, size = UNIFORMS[i].size;
        if (p->places[i] < 0 || (!p->fresh && !memcmp(sent + at, wanted + at, size))) continue;
        memcpy(sent + at, wanted + at, size);
        send(*p, i, wanted + at);
        ++d3d_counts.state_changes;
    }
    send_constants(p->vertex_constants_place, p->vertex_constants, vertex_constants, D3D_VERTEX_CONSTANTS,
                   p->fresh);
    send_constants(p->pixel_constants_place, p->pixel_constants, pixel_constants, D3D_PIXEL_CONSTANTS,
                   p->fresh);
    p->fresh = false;
    return true;
}

void d3d_make_programs() {
    std::string log;
    fixed_vertex = d3d_compile_shader(true, FIXED_VERTEX_TEXT, log);
    fixed_pixel = d3d_compile_shader(false, FIXED_PIXEL_TEXT, log);
    const std::string full = std::string("#define FULL\n") + FIXED_PIXEL_TEXT;
    full_fixed_pixel = d3d_compile_shader(false, full.c_str(), log);
    if (!fixed_vertex || !fixed_pixel || !full_fixed_pixel)
        UT_FATAL("The graphics driver refuses the game's own shader: %s", log.c_str());
}

void d3d_release_programs() {
    d3d_gl_program(0);
    while (program_count > 0) glDeleteProgram(programs[--program_count].name);
    d3d_release_shader(fixed_vertex);
    d3d_release_shader(fixed_pixel);
    d3d_release_shader(full_fixed_pixel);
}
