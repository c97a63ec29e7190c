// The floor of the first drawn frame in startup_bench.cpp: it opens a window like lumo's in SDL's default way, fills it
// with one quad, and waits to be ended.

#include <initializer_list>

#include <GLES3/gl3.h>
#include <SDL.h>

namespace {

// The attributes have to be set before the window is created, because SDL reads them when it makes
// the window and its context. Returns null on failure, which main checks.
SDL_Window* OpenWindow() {
  SDL_InitSubSystem(SDL_INIT_VIDEO);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
  for (SDL_GLattr channel : {SDL_GL_RED_SIZE, SDL_GL_GREEN_SIZE, SDL_GL_BLUE_SIZE, SDL_GL_STENCIL_SIZE}) {
    SDL_GL_SetAttribute(channel, 8);
  }
  SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
  return SDL_CreateWindow("floor", SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, 1280, 720,
                          SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
}

void Attach(GLuint program, GLenum kind, const char* source) {
  const GLuint shader = glCreateShader(kind);
  glShaderSource(shader, 1, &source, nullptr);
  glCompileShader(shader);
  glAttachShader(program, shader);
}

// Needs no vertex buffer, as the shader derives the corners from the vertex number: 0 to 3 become
// (-1, -1), (1, -1), (-1, 1) and (1, 1), a strip that covers the whole window.
void DrawQuad() {
  const GLuint program = glCreateProgram();
  Attach(program, GL_VERTEX_SHADER, R"(#version 300 es
    void main() { gl_Position = vec4(gl_VertexID % 2 * 2 - 1, gl_VertexID / 2 * 2 - 1, 0, 1); })");
  Attach(program, GL_FRAGMENT_SHADER, R"(#version 300 es
    precision highp float; out vec4 color;
    void main() { color = vec4(1); })");
  glLinkProgram(program);
  glUseProgram(program);
  glDrawArrays(GL_TRIANGLE_STRIP, 0, 4);
}

}  // namespace

int main() {
  SDL_Window* window = OpenWindow();
  // Creating the context also makes it current, which the GL calls in DrawQuad rely on.
  if (!window || !SDL_GL_CreateContext(window)) return 1;
  DrawQuad();
  SDL_GL_SwapWindow(window);
  // Sleeps between events and draws nothing more. It ends on a quit event, or when waiting itself
  // fails.
  for (SDL_Event event; SDL_WaitEvent(&event) && event.type != SDL_QUIT;) continue;
}
