// d3d_lib_screen.cpp: opens the window, sets the picture's size and shows the picture in the window.
#include <SDL.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <set>

#include "base/utility.h"
#include "device/picture/d3d_lib_local.h"
#include "device/sound/ds_sound.h"

uint16_t d3d_screen_width, d3d_screen_height;
D3DT_counts d3d_counts;
GLuint d3d_picture_framebuffer;
bool d3d_drawing, d3d_no_window;
#ifdef NDEBUG
bool d3d_check_calls = false;
#else
bool d3d_check_calls = true;
#endif

static SDL_Window* window;
static SDL_GLContext context;
static GLuint colour, depth;  // the picture's texture and depth buffer
static bool full_screen;
static bool may_wait_for_screen;  // false if waiting for the screen's next refresh would slow the game down
static bool waits_for_screen;     // true: OpenGL shows each picture only at the screen's next refresh

// The error is printed, too, because there is no window that could show it.
static int fail(const char* reason) {
    UT_ERROR("%s", reason);
    fprintf(stderr, "%s\n", reason);
    return 1;
}

// The player can choose a video driver with SDL's environment variable.
static bool driver_is_chosen() {
    const char* const driver = SDL_GetHint(SDL_HINT_VIDEODRIVER);
    return driver && *driver;
}

// Returns null, or the reason why there is no display.
static const char* start_video() {
    if (SDL_WasInit(SDL_INIT_VIDEO)) return nullptr;
    // Under Wayland a program can't move the pointer. Without this hint, SDL would lock the pointer into the
    // window instead, permanently.
    SDL_SetHint("SDL_VIDEO_WAYLAND_EMULATE_MOUSE_WARP", "0");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) {
        static std::string reason;
        reason = std::string("No display found : ") + SDL_GetError();
        return reason.c_str();
    }
    // Without a display, SDL chooses the driver "offscreen", and the game would run invisibly. Accept this
    // driver only if the player has asked for it.
    if (strcmp(SDL_GetCurrentVideoDriver(), "offscreen") || driver_is_chosen()) return nullptr;
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    return "No display found";
}

// Returns how many pixels one unit of the desktop has. Windows and the pointer are measured in these units.
// Only under Wayland can a unit have more than one pixel. SDL knows the number only if there is a window, so
// this function may open a hidden window for a moment.
static double det_desktop_scale() {
    if (strcmp(SDL_GetCurrentVideoDriver(), "wayland")) return 1;
    SDL_Window* asked =
        window ? window : SDL_CreateWindow("", 0, 0, 400, 400, SDL_WINDOW_HIDDEN | SDL_WINDOW_ALLOW_HIGHDPI);
    if (!asked) return 1;
    int units = 0, pixels = 0;
    SDL_GetWindowSize(asked, &units, nullptr);
    SDL_GL_GetDrawableSize(asked, &pixels, nullptr);
    if (asked != window) SDL_DestroyWindow(asked);
    return units > 0 && pixels > 0 ? double(pixels) / units : 1;
}

static SDL_Point det_window_size(const D3DT_mode& mode) {
    const double scale = det_desktop_scale();
    return {int(std::ceil(mode.width / scale)), int(std::ceil(mode.height / scale))};
}

static SDL_Point det_desktop_pixels() {
    // Tests and tools run without a desktop. Offer them display modes up to 1920 x 1200.
    if (!strcmp(SDL_GetCurrentVideoDriver(), "offscreen")) return {1920, 1200};
    SDL_DisplayMode desktop = {};
    SDL_GetDesktopDisplayMode(0, &desktop);
    const double scale = det_desktop_scale();
    return {int(std::lround(desktop.w * scale)), int(std::lround(desktop.h * scale))};
}

std::vector<D3DT_mode> d3d_det_modes(int width, int height) {
    static const std::pair<int, int> usual[] = {
        {800, 600},   {1024, 768},  {1152, 864},  {1280, 720},  {1280, 800},  {1280, 960},  {1280, 1024},
        {1366, 768},  {1440, 900},  {1600, 900},  {1600, 1200}, {1680, 1050}, {1920, 1080}, {1920, 1200},
        {2560, 1080}, {2560, 1440}, {2560, 1600}, {3440, 1440}, {3840, 2160}};
    std::set<std::pair<int, int>> sizes = {{width, height}};
    if (width >= 2 * 800 && height >= 2 * 600)
        sizes.insert({width / 2, height / 2});  // enlarged to twice its size, this mode fills the screen
    for (const auto& size : usual)
        if (size.first <= width && size.second <= height) sizes.insert(size);
    std::vector<D3DT_mode> modes;
    for (const auto& [w, h] : sizes) modes.push_back({w, h, 32});
    return modes;
}

const std::vector<D3DT_mode>& d3d_list_modes() {
    static std::vector<D3DT_mode> modes;
    // Without a display, list the smallest size; d3d_open will report the error.
    const SDL_Point desktop = start_video() ? SDL_Point{800, 600} : det_desktop_pixels();
    modes = d3d_det_modes(desktop.x, desktop.y);
    return modes;
}

D3DT_driver d3d_det_driver() {
    const auto ask = [](GLenum name) {
        return d3d_drawing ? reinterpret_cast<const char*>(glGetString(name)) : "";
    };
    return {ask(GL_VENDOR), ask(GL_RENDERER), ask(GL_VERSION)};
}

static void APIENTRY gl_message(GLenum source, GLenum type, GLuint, GLenum, GLsizei, const GLchar* text,
                                const void*) {
    // Ignores the shader compiler's messages: d3d_compile_shader returns them.
    if (type != GL_DEBUG_TYPE_ERROR || source == GL_DEBUG_SOURCE_SHADER_COMPILER) return;
    UT_ERROR("OpenGL: %s", text);
    ++d3d_counts.gl_errors;
}

GLuint d3d_make_picture_texture() {
    GLuint texture;
    glGenTextures(1, &texture);
    d3d_gl_texture(D3D_UPLOAD_UNIT, texture);
    // Forbid mipmaps before glTexImage2D, or OpenGL reserves memory for them.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, 0);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, d3d_screen_width, d3d_screen_height, 0, GL_BGRA,
                 GL_UNSIGNED_INT_8_8_8_8_REV, nullptr);
    return texture;
}

static void make_framebuffer() {
    colour = d3d_make_picture_texture();
    glGenRenderbuffers(1, &depth);
    glBindRenderbuffer(GL_RENDERBUFFER, depth);
    glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH_COMPONENT32F, d3d_screen_width, d3d_screen_height);
    glGenFramebuffers(1, &d3d_picture_framebuffer);
    d3d_gl_framebuffer(d3d_picture_framebuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, colour, 0);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, depth);
    d3d_target_framebuffer = d3d_picture_framebuffer;
}

static void make_picture(const D3DT_mode& mode) {
    d3d_screen_width = uint16_t(mode.width);
    d3d_screen_height = uint16_t(mode.height);
    if (d3d_drawing) make_framebuffer();
    d3d_make_layer();
    d3d_reset_states();
    d3d_clear_picture(0);
}

static void release_picture() {
    if (!d3d_drawing) return;
    d3d_release_layer();
    d3d_gl_framebuffer(0);
    glDeleteFramebuffers(1, &d3d_picture_framebuffer);
    glDeleteRenderbuffers(1, &depth);
    d3d_gl_forget_texture(colour);
    glDeleteTextures(1, &colour);
}

// Waiting would slow the game down if OpenGL draws without a graphics card, or if the screen shows fewer
// pictures a second than the game draws (33).
static bool det_may_wait_for_screen() {
    const std::string renderer = d3d_det_driver().renderer;
    for (const char* software : {"llvmpipe", "softpipe", "swrast", "Software Rasterizer"})
        if (renderer.find(software) != std::string::npos) return false;
    SDL_DisplayMode screen = {};
    SDL_GetWindowDisplayMode(window, &screen);
    return screen.refresh_rate == 0 || screen.refresh_rate > 34;  // 0: SDL doesn't know the rate
}

int d3d_open(const D3DT_mode& mode, bool windowed) {
    if (d3d_no_window) {
        make_picture(mode);
        return 0;
    }
    if (const char* reason = start_video()) return fail(reason);
    full_screen = !windowed;
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_FLAGS, d3d_check_calls ? SDL_GL_CONTEXT_DEBUG_FLAG : 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);  // the game draws into a framebuffer of its own, with depths
    const int middle = SDL_WINDOWPOS_CENTERED;
    const uint32_t flags =
        SDL_WINDOW_OPENGL | SDL_WINDOW_ALLOW_HIGHDPI | (windowed ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
    // For full screen, create the window as large as the desktop: not every window manager resizes it later.
    const SDL_Point own = det_window_size(mode);
    SDL_DisplayMode size = {0, own.x, own.y, 0, nullptr};
    if (!windowed) SDL_GetDesktopDisplayMode(0, &size);
    window = SDL_CreateWindow("GAME", middle, middle, size.w, size.h, flags);
    if (window) context = SDL_GL_CreateContext(window);
    if (!context) {
        const int failed = fail(SDL_GetError());
        d3d_close();
        return failed;
    }
    // glClipControl, which is called below, is a part of OpenGL only since version 4.5.
    if (epoxy_gl_version() < 45 && !epoxy_has_gl_extension("GL_ARB_clip_control")) {
        d3d_close();
        return fail("The graphics driver has no GL_ARB_clip_control");
    }
    ut_diag("Graphics : %s, OpenGL %s\n", glGetString(GL_RENDERER), glGetString(GL_VERSION));
    SDL_ShowCursor(SDL_DISABLE);  // the game draws its own pointer
    if (d3d_check_calls && epoxy_has_gl_extension("GL_KHR_debug")) {
        glEnable(GL_DEBUG_OUTPUT_SYNCHRONOUS);
        glDebugMessageCallback(gl_message, nullptr);
    }
    d3d_drawing = true;
    may_wait_for_screen = det_may_wait_for_screen();
    waits_for_screen = false;
    SDL_GL_SetSwapInterval(0);
    d3d_gl_start();
    d3d_gl_enable(D3D_GL_SCISSOR, true);
    glEnable(GL_TEXTURE_CUBE_MAP_SEAMLESS);
    // Depths are 0.1 / distance (VERTEX_TAIL in d3d_lib_program.cpp), so a larger depth is nearer. Floats are
    // most exact near 0, which helps distant objects.
    glClipControl(GL_LOWER_LEFT, GL_ZERO_TO_ONE);
    glDepthFunc(GL_GEQUAL);
    glFrontFace(GL_CCW);
    d3d_make_programs();
    make_picture(mode);
    return 0;
}

// Keeps the window, because closing it would delete all textures and models.
int d3d_change_mode(const D3DT_mode& mode, bool windowed) {
    if (!d3d_drawing) return d3d_open(mode, windowed);
    release_picture();
    full_screen = !windowed;
    SDL_SetWindowFullscreen(window, windowed ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
    if (windowed) {
        const SDL_Point size = det_window_size(mode);
        SDL_SetWindowSize(window, size.x, size.y);
        SDL_SetWindowPosition(window, SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED);
    }
    make_picture(mode);
    return 0;
}

void d3d_close() {
    if (d3d_drawing) {
        release_picture();
        d3d_release_stream();
        d3d_release_samplers();
        d3d_release_programs();
    }
    d3d_drawing = false;
    if (context) SDL_GL_DeleteContext(context);
    if (window) SDL_DestroyWindow(window);
    context = nullptr;
    window = nullptr;
    if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

D3DT_rect d3d_fit_picture(int width, int height) {
    const double fit = std::min(double(width) / d3d_screen_width, double(height) / d3d_screen_height);
    const double steps = std::floor(fit);
    const double scale = steps >= 1 && steps * d3d_screen_height >= 0.8 * height ? steps : fit;
    const int w = int(std::lround(scale * d3d_screen_width)), h = int(std::lround(scale * d3d_screen_height));
    const int x = (width - w) / 2, y = (height - h) / 2;
    return {x, y, x + w, y + h};
}

D3DT_rect d3d_det_picture_area() {
    if (!window) return {0, 0, d3d_screen_width, d3d_screen_height};
    int units = 0, width = 0, height = 0;
    SDL_GetWindowSize(window, &units, nullptr);
    SDL_GL_GetDrawableSize(window, &width, &height);
    const D3DT_rect r = d3d_fit_picture(width, height);
    const auto scale = [&](int pixels) { return pixels * units / std::max(width, 1); };
    return {scale(r.left), scale(r.top), scale(r.right), scale(r.bottom)};
}

void d3d_window_to_picture(int window_x, int window_y, int& x, int& y) {
    const D3DT_rect r = d3d_det_picture_area();
    x = std::clamp((window_x - r.left) * d3d_screen_width / std::max(r.right - r.left, 1), 0,
                   d3d_screen_width - 1);
    y = std::clamp((window_y - r.top) * d3d_screen_height / std::max(r.bottom - r.top, 1), 0,
                   d3d_screen_height - 1);
}

bool d3d_is_in_background() {
    const uint32_t flags = window ? SDL_GetWindowFlags(window) : 0;
    // Without a window manager, the window never has the focus. So check whether it had the focus before.
    static bool had_focus;
    if (flags & SDL_WINDOW_INPUT_FOCUS) had_focus = true;
    const bool switched_away = had_focus && !(flags & SDL_WINDOW_INPUT_FOCUS);
    return full_screen && (switched_away || flags & SDL_WINDOW_MINIMIZED);
}

// Deletes all waiting mouse movements except the last one, which has the pointer's position. They would fill
// SDL's queue within a minute, and then the event that closes the game would be lost.
static void drop_movements() {
    SDL_Event movement;
    bool any = false;
    while (SDL_PeepEvents(&movement, 1, SDL_GETEVENT, SDL_MOUSEMOTION, SDL_MOUSEMOTION) > 0) any = true;
    if (any) SDL_PushEvent(&movement);
}

void d3d_wait_in_background() {
    if (!d3d_is_in_background()) return;
    ds_pause(true);
    // SDL_HasEvent leaves the events in the queue, for di_read_devices.
    while (d3d_is_in_background() && !SDL_HasEvent(SDL_QUIT)) {
        SDL_Delay(100);
        SDL_PumpEvents();
        drop_movements();
    }
    ds_pause(false);
}

void d3d_flip_back_buffer(bool wait_for_screen) {
    UT_PERF("d3d_flip_back_buffer");
    SDL_PumpEvents();  // also while the game loads, or the desktop would report that the game hangs
    d3d_flush_2d();
    if (!d3d_drawing) return;
    int width = 0, height = 0;
    SDL_GL_GetDrawableSize(window, &width, &height);
    const D3DT_rect r = d3d_fit_picture(width, height);
    const bool whole = (r.right - r.left) % d3d_screen_width == 0;  // enlarged by a whole number
    // The scissor limits drawing to an area of the picture. Switch it off, or only this area would be copied
    // to the window.
    d3d_gl_enable(D3D_GL_SCISSOR, false);
    d3d_gl_framebuffer(0);
    if (r.left > 0 || r.top > 0) {  // the picture doesn't fill the window: make the borders black
        glClearColor(0, 0, 0, 1);
        glClear(GL_COLOR_BUFFER_BIT);
    }
    // The picture begins with its top row, but the window with its bottom row: so the copy is flipped.
    glBindFramebuffer(GL_READ_FRAMEBUFFER, d3d_picture_framebuffer);
    glBlitFramebuffer(0, 0, d3d_screen_width, d3d_screen_height, r.left, height - r.top, r.right,
                      height - r.bottom, GL_COLOR_BUFFER_BIT, whole ? GL_NEAREST : GL_LINEAR);
    if (waits_for_screen != (wait_for_screen && may_wait_for_screen)) {
        waits_for_screen = !waits_for_screen;
        SDL_GL_SetSwapInterval(waits_for_screen);
    }
    SDL_GL_SwapWindow(window);
    d3d_gl_framebuffer(d3d_picture_framebuffer);
    d3d_gl_enable(D3D_GL_SCISSOR, true);
}

void d3d_read_picture(std::vector<uint32_t>& pixels) {
    d3d_flush_2d();
    const size_t count = size_t(d3d_screen_width) * d3d_screen_height;
    if (!d3d_drawing) return pixels.assign(count, 0);
    pixels.resize(count);
    d3d_gl_framebuffer(d3d_picture_framebuffer);
    glReadPixels(0, 0, d3d_screen_width, d3d_screen_height, GL_BGRA, GL_UNSIGNED_INT_8_8_8_8_REV,
                 pixels.data());
    for (uint32_t& p : pixels) p &= 0xffffff;
}
