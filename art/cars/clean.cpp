// Takes the grain out of a picture that was rendered twice. Each pixel's light is fitted to the surfaces' colour and
// direction over those neighbours whose surroundings look alike. What looks alike is judged on the other half, so that
// grain can't vote for itself. grain.py compiles and calls this.
#include <algorithm>
#include <atomic>
#include <cmath>
#include <thread>
#include <vector>

namespace {

using Floats = std::vector<float>;

constexpr int PATCH = 3, TILE = 32;      // half a patch that is compared; side of a piece of work
constexpr float RIDGE = .004f;           // keeps the fit from following the grain

struct Picture {
  int w, h, features;                    // features: values of each pixel that change at edges
  Floats half[2], variance;
  const float *guide;
  float strength;                        // how much of the grain may pass as a difference
  int reach;
  float *out;
  size_t at(int x, int y) const { return size_t(std::clamp(y, 0, h - 1)) * w + std::clamp(x, 0, w - 1); }
};

// No pixel may outshine the second brightest around it: sparks go, lines stay.
Floats without_sparks(const Picture &p, const float *light) {
  auto bright = [&](size_t i) { return std::max({light[3 * i], light[3 * i + 1], light[3 * i + 2]}); };
  Floats out(3 * size_t(p.w) * p.h);
  for (int y = 0; y < p.h; y++)
    for (int x = 0; x < p.w; x++) {
      float first = 0, second = 0;
      for (int k = 0; k < 9; k++) {
        if (k == 4) continue;
        float b = bright(p.at(x + k % 3 - 1, y + k / 3 - 1));
        second = std::max(second, std::min(first, b)), first = std::max(first, b);
      }
      size_t i = p.at(x, y);
      float limit = std::min(1.f, second / std::max(bright(i), 1e-6f));
      for (int c = 0; c < 3; c++) out[3 * i + c] = light[3 * i + c] * limit;
    }
  return out;
}

// The grain's size, from how far the halves differ nearby.
Floats grain(const Picture &p) {
  const int r = 2, n = 2 * r + 1;
  Floats out(3 * size_t(p.w) * p.h);
  for (int y = 0; y < p.h; y++)
    for (int x = 0; x < p.w; x++)
      for (int k = 0; k < n * n; k++) {
        size_t i = 3 * p.at(x, y), j = 3 * p.at(x + k % n - r, y + k / n - r);
        for (int c = 0; c < 3; c++) {
          float d = p.half[0][j + c] - p.half[1][j + c];
          out[i + c] += d * d / (2 * n * n);
        }
      }
  return out;
}

// For all pixels of a tile: how much the neighbour at (dx, dy) looks like them, beyond what grain explains.
void likeness(const Picture &p, const Floats &light, int x0, int y0, int dx, int dy, float *out) {
  constexpr int side = TILE + 2 * PATCH, n = 2 * PATCH + 1;
  float apart[side * side], row[side * TILE];
  for (int j = 0; j < side; j++)
    for (int i = 0; i < side; i++) {
      int x = x0 + i - PATCH, y = y0 + j - PATCH;
      size_t a = 3 * p.at(x, y), b = 3 * p.at(x + dx, y + dy);
      float sum = 0;
      for (int c = 0; c < 3; c++) {
        float e = light[a + c] - light[b + c], s = p.variance[a + c], t = p.variance[b + c];
        sum += (e * e - s - std::min(s, t)) / (1e-5f + p.strength * p.strength * (s + t));
      }
      apart[j * side + i] = sum / 3;
    }
  for (int j = 0; j < side; j++)
    for (int i = 0; i < TILE; i++) {
      float sum = 0;
      for (int k = 0; k < n; k++) sum += apart[j * side + i + k];
      row[j * TILE + i] = sum;
    }
  for (int j = 0; j < TILE; j++)
    for (int i = 0; i < TILE; i++) {
      float sum = 0;
      for (int k = 0; k < n; k++) sum += row[(j + k) * TILE + i];
      out[j * TILE + i] = std::exp(-std::max(0.f, sum / (n * n)));
    }
}

// Solves m x = rhs for three colours by Cholesky's method; returns the first unknown, the light at the pixel itself.
void solve(Floats &m, const Floats &rhs, int n, float *light) {
  for (int a = 0; a < n; a++)
    for (int b = 0; b <= a; b++) {
      float s = m[a * n + b];
      for (int c = 0; c < b; c++) s -= m[a * n + c] * m[b * n + c];
      m[a * n + b] = a == b ? std::sqrt(std::max(s, 1e-9f)) : s / m[b * n + b];
    }
  Floats t(n);
  for (int c = 0; c < 3; c++) {
    for (int a = 0; a < n; a++) {
      float s = rhs[a * 3 + c];
      for (int b = 0; b < a; b++) s -= m[a * n + b] * t[b];
      t[a] = s / m[a * n + a];
    }
    for (int a = n - 1; a >= 0; a--) {
      for (int b = a + 1; b < n; b++) t[a] -= m[b * n + a] * t[b];
      t[a] /= m[a * n + a];
    }
    light[c] = std::max(0.f, t[0]);
  }
}

void tile(const Picture &p, int x0, int y0) {
  const int r = p.reach, across = 2 * r + 1, f = p.features, n = f + 3;
  Floats weight(size_t(across) * across * TILE * TILE), m(n * n), rhs(n * 3), row(n);
  for (int half = 0; half < 2; half++) {
    for (int k = 0; k < across * across; k++)
      likeness(p, p.half[1 - half], x0, y0, k % across - r, k / across - r, &weight[size_t(k) * TILE * TILE]);
    for (int y = y0; y < std::min(p.h, y0 + TILE); y++)
      for (int x = x0; x < std::min(p.w, x0 + TILE); x++) {
        const float *here = p.guide + f * p.at(x, y);
        std::fill(m.begin(), m.end(), 0.f), std::fill(rhs.begin(), rhs.end(), 0.f);
        for (int k = 0; k < across * across; k++) {
          int dx = k % across - r, dy = k / across - r;
          float q = weight[size_t(k) * TILE * TILE + (y - y0) * TILE + x - x0];
          if (q < 1e-3f || x + dx < 0 || y + dy < 0 || x + dx >= p.w || y + dy >= p.h) continue;
          size_t there = p.at(x + dx, y + dy);
          float far = 0;
          for (int a = 0; a < f; a++) row[a + 3] = p.guide[f * there + a] - here[a], far += row[a + 3] * row[a + 3];
          row[0] = 1, row[1] = dx / float(r), row[2] = dy / float(r);
          q *= std::exp(-far);
          for (int a = 0; a < n; a++) {
            for (int b = 0; b <= a; b++) m[a * n + b] += q * row[a] * row[b];
            for (int c = 0; c < 3; c++) rhs[a * 3 + c] += q * row[a] * p.half[half][3 * there + c];
          }
        }
        float light[3], total = m[0];
        for (int a = 1; a < n; a++) m[a * n + a] += RIDGE * total * (a < 3 ? 5 : 1) + 1e-6f;
        solve(m, rhs, n, light);
        for (int c = 0; c < 3; c++) p.out[3 * p.at(x, y) + c] += light[c] / 2;
      }
  }
}

}  // namespace

// halves: linear light, three values a pixel; out must be zero. Empty tiles stay empty.
extern "C" void clean(int w, int h, int features, const float *a, const float *b, const float *guide, float strength, int reach, int threads, float *out) {
  Picture p{w, h, features, {}, {}, guide, strength, reach, out};
  p.half[0] = without_sparks(p, a), p.half[1] = without_sparks(p, b);
  p.variance = grain(p);
  const int across = (w + TILE - 1) / TILE, all = across * ((h + TILE - 1) / TILE);
  std::atomic<int> next{0};
  auto work = [&] {
    for (int n; (n = next++) < all;) {
      int x0 = n % across * TILE, y0 = n / across * TILE;
      bool empty = true;
      for (int y = y0; y < std::min(h, y0 + TILE) && empty; y++)
        for (int i = 3 * p.at(x0, y), end = 3 * p.at(x0 + TILE - 1, y) + 3; i < end && empty; i++) empty = a[i] == 0 && b[i] == 0;
      if (!empty) tile(p, x0, y0);
    }
  };
  std::vector<std::thread> crew;
  for (int t = 0; t < threads; t++) crew.emplace_back(work);
  for (auto &t : crew) t.join();
}
