// Takes the grain out of a picture that was rendered twice. Each pixel's light is fitted to the surfaces' colour and
// direction over those neighbours whose surroundings look alike. What looks alike is judged on the other half, so that
// grain can't vote for itself. grain.py compiles and calls this.
#include <algorithm>
#include <atomic>
#include <cmath>
#include <thread>
#include <vector>

namespace {

constexpr int PATCH = 3, TILE = 32;            // half a patch that is compared; side of a piece of work
constexpr int FEATURES = 7;                    // what is known of each pixel besides its light
constexpr int TERMS = 3 + FEATURES, ROW = 16;  // 1, x, y and the features; then three colours, filled up for the processor
constexpr float RIDGE = .004f;                 // keeps the fit from following the grain

// One value of each pixel, with its border repeated as far as anybody looks.
struct Plane {
  int w, h, edge, pitch;
  std::vector<float> values;
  Plane(int w, int h, int edge) : w(w), h(h), edge(edge), pitch(w + 2 * edge), values(size_t(pitch) * (h + 2 * edge)) {}
  float *at(int x, int y) { return &values[size_t(y + edge) * pitch + x + edge]; }
  const float *at(int x, int y) const { return &values[size_t(y + edge) * pitch + x + edge]; }
  void repeat_border() {
    for (int y = -edge; y < h + edge; y++)
      for (int x = -edge; x < w + edge; x++) *at(x, y) = *at(std::clamp(x, 0, w - 1), std::clamp(y, 0, h - 1));
  }
};

struct Picture {
  int w, h, reach;
  float strength;                              // how much of the grain may pass as a difference
  std::vector<Plane> half[2], grain, guide;
  float *out;
};

// No pixel may outshine the second brightest around it: sparks go, lines stay.
std::vector<Plane> without_sparks(const float *light, int w, int h, int edge) {
  std::vector<Plane> out(3, Plane(w, h, edge));
  auto bright = [&](int x, int y) {
    const float *p = light + 3 * (size_t(std::clamp(y, 0, h - 1)) * w + std::clamp(x, 0, w - 1));
    return std::max({p[0], p[1], p[2]});
  };
  for (int y = 0; y < h; y++)
    for (int x = 0; x < w; x++) {
      float first = 0, second = 0;
      for (int k = 0; k < 9; k++) {
        if (k == 4) continue;
        float b = bright(x + k % 3 - 1, y + k / 3 - 1);
        second = std::max(second, std::min(first, b)), first = std::max(first, b);
      }
      float limit = std::min(1.f, second / std::max(bright(x, y), 1e-6f));
      for (int c = 0; c < 3; c++) *out[c].at(x, y) = light[3 * (size_t(y) * w + x) + c] * limit;
    }
  for (Plane &p : out) p.repeat_border();
  return out;
}

// The grain's size, from how far the halves differ nearby.
Plane grain(const Plane &a, const Plane &b) {
  const int r = 2, n = 2 * r + 1;
  Plane out(a.w, a.h, a.edge);
  for (int y = 0; y < a.h; y++)
    for (int k = 0; k < n * n; k++) {
      const float *p = a.at(k % n - r, y + k / n - r), *q = b.at(k % n - r, y + k / n - r);
      float *o = out.at(0, y);
      for (int x = 0; x < a.w; x++) o[x] += (p[x] - q[x]) * (p[x] - q[x]) / (2 * n * n);
    }
  out.repeat_border();
  return out;
}

// For all pixels of a tile: how much the neighbour at (dx, dy) looks like them, beyond what grain explains.
void likeness(const Picture &p, const std::vector<Plane> &light, int x0, int y0, int dx, int dy, float *out) {
  constexpr int side = TILE + 2 * PATCH;
  float apart[side][side] = {}, row[side][TILE] = {};
  const float allowed = p.strength * p.strength;
  for (int c = 0; c < 3; c++)
    for (int j = 0; j < side; j++) {
      int x = x0 - PATCH, y = y0 - PATCH + j;
      const float *a = light[c].at(x, y), *b = light[c].at(x + dx, y + dy), *s = p.grain[c].at(x, y), *t = p.grain[c].at(x + dx, y + dy);
      for (int i = 0; i < side; i++) {
        float e = a[i] - b[i];
        apart[j][i] += (e * e - s[i] - std::min(s[i], t[i])) / (1e-5f + allowed * (s[i] + t[i]));
      }
    }
  constexpr int n = 2 * PATCH + 1;
  for (int j = 0; j < side; j++)
    for (int k = 0; k < n; k++)
      for (int i = 0; i < TILE; i++) row[j][i] += apart[j][i + k];
  for (int j = 0; j < TILE; j++) {
    float sum[TILE] = {};
    for (int k = 0; k < n; k++)
      for (int i = 0; i < TILE; i++) sum[i] += row[j + k][i];
    for (int i = 0; i < TILE; i++) out[j * TILE + i] = std::exp(-std::max(0.f, sum[i] / (3 * n * n)));
  }
}

// Solves for the first unknown, the light at the pixel itself, by Cholesky's method. The colours stand behind the terms.
void solve(const float (&m)[TERMS][ROW], float *light) {
  float l[TERMS][TERMS], t[TERMS][3];
  for (int a = 0; a < TERMS; a++) {
    for (int b = 0; b <= a; b++) {
      float s = m[a][b];
      for (int c = 0; c < b; c++) s -= l[a][c] * l[b][c];
      l[a][b] = a == b ? std::sqrt(std::max(s, 1e-9f)) : s / l[b][b];
    }
    for (int c = 0; c < 3; c++) {
      t[a][c] = m[a][TERMS + c];
      for (int b = 0; b < a; b++) t[a][c] -= l[a][b] * t[b][c];
      t[a][c] /= l[a][a];
    }
  }
  for (int c = 0; c < 3; c++) {
    for (int a = TERMS - 1; a >= 0; a--) {
      for (int b = a + 1; b < TERMS; b++) t[a][c] -= l[b][a] * t[b][c];
      t[a][c] /= l[a][a];
    }
    light[c] = std::max(0.f, t[0][c]);
  }
}

void tile(const Picture &p, int x0, int y0) {
  const int r = p.reach, across = 2 * r + 1, near = across * across;
  std::vector<float> weight(size_t(near) * TILE * TILE);
  for (int half = 0; half < 2; half++) {
    for (int k = 0; k < near; k++) likeness(p, p.half[1 - half], x0, y0, k % across - r, k / across - r, &weight[size_t(k) * TILE * TILE]);
    for (int y = y0; y < std::min(p.h, y0 + TILE); y++)
      for (int x = x0; x < std::min(p.w, x0 + TILE); x++) {
        float m[TERMS][ROW] = {}, row[ROW] = {1}, here[FEATURES];
        for (int a = 0; a < FEATURES; a++) here[a] = *p.guide[a].at(x, y);
        for (int k = 0; k < near; k++) {
          float q = weight[size_t(k) * TILE * TILE + (y - y0) * TILE + x - x0];
          if (q < 1e-3f) continue;
          int dx = k % across - r, dy = k / across - r;
          row[1] = dx / float(r), row[2] = dy / float(r);
          float far = 0;
          for (int a = 0; a < FEATURES; a++) row[3 + a] = *p.guide[a].at(x + dx, y + dy) - here[a], far += row[3 + a] * row[3 + a];
          for (int c = 0; c < 3; c++) row[TERMS + c] = *p.half[half][c].at(x + dx, y + dy);
          q *= std::exp(-far);
          for (int a = 0; a < TERMS; a++)
            for (int b = 0; b < ROW; b++) m[a][b] += q * row[a] * row[b];
        }
        for (int a = 1; a < TERMS; a++) m[a][a] += RIDGE * m[0][0] * (a < 3 ? 5 : 1) + 1e-6f;
        float light[3];
        solve(m, light);
        for (int c = 0; c < 3; c++) p.out[3 * (size_t(y) * p.w + x) + c] += light[c] / 2;
      }
  }
}

}  // namespace

// a, b: linear light, three values a pixel; guide: seven. out must be zero. What is empty stays empty.
extern "C" void clean(int w, int h, const float *a, const float *b, const float *guide, float strength, int reach, int threads, float *out) {
  const int edge = reach + PATCH + TILE;
  Picture p{w, h, reach, strength, {without_sparks(a, w, h, edge), without_sparks(b, w, h, edge)}, {}, {}, out};
  for (int c = 0; c < 3; c++) p.grain.push_back(grain(p.half[0][c], p.half[1][c]));
  for (int f = 0; f < FEATURES; f++) {
    Plane plane(w, h, edge);
    for (int y = 0; y < h; y++)
      for (int x = 0; x < w; x++) *plane.at(x, y) = guide[FEATURES * (size_t(y) * w + x) + f];
    plane.repeat_border();
    p.guide.push_back(std::move(plane));
  }
  const int across = (w + TILE - 1) / TILE, all = across * ((h + TILE - 1) / TILE);
  std::atomic<int> next{0};
  auto work = [&] {
    for (int n; (n = next++) < all;) {
      int x0 = n % across * TILE, y0 = n / across * TILE;
      bool empty = true;
      for (int y = y0; y < std::min(h, y0 + TILE) && empty; y++)
        for (int x = x0; x < std::min(w, x0 + TILE) && empty; x++) empty = guide[FEATURES * (size_t(y) * w + x) + FEATURES - 1] == 0;
      if (!empty) tile(p, x0, y0);
    }
  };
  std::vector<std::thread> crew;
  for (int t = 0; t < threads; t++) crew.emplace_back(work);
  for (auto &t : crew) t.join();
}
