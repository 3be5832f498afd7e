/*
 * Turns the land polygons of a TopoJSON file into a picture of signed shore distances and a packed
 * grid of land and water. Both jobs read the coasts in the same way: shared arcs are decoded to
 * texel coordinates and joined into closed rings, and rings with no point in the picture are
 * dropped. ShoreDistances must be given every edge before it draws, while LandGrid takes the rings
 * whole. Both tell land from water by counting the shores crossed before a point on its row, where
 * an odd count means land.
 */
#include "Coasts.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <fstream>
#include <nlohmann/json.hpp>

#include "../../src/world/chart/ChartProjection.h"
#include "Bakery.h"
#include "Picture.h"

namespace {

using ChartProjection::Point;
/// A closed coastline, in texels from the bottom left.
using Ring = std::vector<Point>;

constexpr int kSize = 4096;
// In texels.
constexpr float kWideReach = 32;
constexpr float kFineReach = 8;
constexpr float kShortestEdge = 0.6f;
/// Keeps cays and sand bars, which are thinner than a texel, above water.
constexpr float kLandGrowth = 0.35f;

/// TopoJSON stores each stretch of coast once, as steps on a grid of whole numbers.
std::vector<Ring> ReadArcs(const nlohmann::json& topology) {
  const std::array<double, 2> scale = topology.at("transform").at("scale");
  const std::array<double, 2> origin = topology.at("transform").at("translate");
  std::vector<Ring> arcs;
  for (const auto& steps : topology.at("arcs")) {
    Ring& arc = arcs.emplace_back();
    double x = 0, y = 0;
    for (const auto& step : steps) {
      // Each step is relative to the point before, so the sums run in whole grid units and are
      // scaled afterwards: steps of 5 and -2 put the second point at 3.
      x += step[0].get<double>();
      y += step[1].get<double>();
      const Point uv = ChartProjection::ToTexture({float(x * scale[0] + origin[0]), float(y * scale[1] + origin[1])});
      arc.push_back({uv.x * kSize, uv.y * kSize});
    }
  }
  return arcs;
}

// Chains arcs into one ring and skips points closer than kShortestEdge to the last one kept, which
// also drops the end point that neighbouring arcs share. It needs at least one point, because the
// first is used again to close the ring.
Ring Join(const nlohmann::json& indices, const std::vector<Ring>& arcs) {
  Ring ring;
  const auto add = [&](Point point) {
    if (ring.empty() || std::hypot(point.x - ring.back().x, point.y - ring.back().y) >= kShortestEdge)
      ring.push_back(point);
  };
  // The complement of a negative index is the arc's number: -1 is arc 0 and -3 is arc 2.
  for (const int index : indices) {
    // A negative index names an arc to be walked backwards.
    const Ring& arc = arcs.at(size_t(index < 0 ? ~index : index));
    index < 0 ? std::for_each(arc.rbegin(), arc.rend(), add) : std::for_each(arc.begin(), arc.end(), add);
  }
  // Callers walk the pairs i - 1 and i, so without this repeated point the last edge would be
  // missing and the crossing counts would be wrong.
  ring.push_back(Point(ring.front()));
  return ring;
}

std::vector<Ring> ReadCoasts(const std::string& json) {
  const auto topology = nlohmann::json::parse(json);
  const std::vector<Ring> arcs = ReadArcs(topology);
  const auto isInView = [](Point point) { return point.x >= 0 && point.x < kSize && point.y >= 0 && point.y < kSize; };
  std::vector<Ring> coasts;
  for (const auto& polygon : topology.at("objects").at("land").at("geometries").at(0).at("arcs")) {
    for (const auto& indices : polygon) {
      // A ring partly in view is kept whole, since cutting it would upset the odd and even counts
      // along a row.
      if (Ring ring = Join(indices, arcs); std::ranges::any_of(ring, isInView)) coasts.push_back(std::move(ring));
    }
  }
  return coasts;
}

/// The first texel whose centre is not before a coordinate.
int TexelFrom(float coordinate) { return std::clamp(int(std::ceil(coordinate - 0.5f)), 0, kSize); }

/// How far each texel is from the shore, and on which side.
class ShoreDistances {
public:
  void AddEdge(Point from, Point to) {
    MeasureAround(from, to);
    // Takes the rows whose centre lies from the lower end up to, but not including, the upper one.
    // An edge from 1.2 to 3.7 crosses rows 1, 2 and 3. A corner shared by two edges is thus not
    // counted twice, and a level edge gives no rows and no division by zero.
    for (int y = TexelFrom(std::min(from.y, to.y)); y < TexelFrom(std::max(from.y, to.y)); ++y) {
      crossings[size_t(y)].push_back(std::lerp(from.x, to.x, (float(y) + 0.5f - from.y) / (to.y - from.y)));
    }
  }

  Picture Draw() {
    Picture picture(kSize, kSize);
    for (int y = 0; y < kSize; ++y) {
      std::vector<float>& shores = crossings[size_t(y)];
      std::ranges::sort(shores);
      // Both the shores and the texels run left to right, so this count only grows and one pass
      // serves the row.
      size_t passed = 0;
      for (int x = 0; x < kSize; ++x) {
        while (passed < shores.size() && shores[passed] < float(x) + 0.5f) ++passed;
        // Four texels inland gives 4.35 after the growth, which is stored as 145 in red and 197 in
        // green.
        const float inland = std::sqrt(squares[size_t(y * kSize + x)]) * (passed % 2 == 1 ? 1.0f : -1.0f) + kLandGrowth;
        // Rows are counted from the bottom here but from the top in a Picture.
        picture.At(x, kSize - 1 - y) = {Encode(inland / kWideReach), Encode(inland / kFineReach), 0, 255};
      }
    }
    return picture;
  }

private:
  static std::uint8_t Encode(float share) {
    return std::uint8_t(std::lround(127.5f + 127.5f * std::clamp(share, -1.0f, 1.0f)));
  }

  // Lowers the stored squared distance of each texel in the edge's bounding box, widened by
  // kSearch, to the nearest point of the edge. Squares are enough for comparing, so the root is
  // left to Draw.
  void MeasureAround(Point from, Point to) {
    const Point along{to.x - from.x, to.y - from.y};
    // The floor guards against an edge of no length, as when a ring already ended on its first
    // point before it was closed.
    const float perSquaredLength = 1 / std::max(along.x * along.x + along.y * along.y, 1e-6f);
    const int left = TexelFrom(std::min(from.x, to.x) - kSearch), right = TexelFrom(std::max(from.x, to.x) + kSearch);
    const int bottom = TexelFrom(std::min(from.y, to.y) - kSearch), top = TexelFrom(std::max(from.y, to.y) + kSearch);
    for (int y = bottom; y < top; ++y) {
      for (int x = left; x < right; ++x) {
        const Point offset{float(x) + 0.5f - from.x, float(y) + 0.5f - from.y};
        const float share = std::clamp((offset.x * along.x + offset.y * along.y) * perSquaredLength, 0.0f, 1.0f);
        const Point gap{offset.x - share * along.x, offset.y - share * along.y};
        float& square = squares[size_t(y * kSize + x)];
        square = std::min(square, gap.x * gap.x + gap.y * gap.y);
      }
    }
  }

  // The extra texel outweighs kLandGrowth: open water that no edge reached keeps 33, becomes
  // -32.65 and still encodes as 0.
  static constexpr float kSearch = kWideReach + 1;

  std::vector<float> squares = std::vector<float>(size_t(kSize) * kSize, kSearch* kSearch);
  /// For each row, where the coasts cross it.
  std::vector<std::vector<float>> crossings = std::vector<std::vector<float>>(kSize);
};

/// The globe as tenths of a degree, east from Greenwich and south from the pole: 255 on the charted lands, else 0.
class LandGrid {
public:
  explicit LandGrid(const std::vector<Ring>& coasts) {
    for (int row = 0; row < kRows; ++row) {
      // One list of crossings serves the whole row, as its y is taken from the latitude alone. Row
      // 0 is centred on 89.95 degrees.
      const float y = ChartProjection::ToTexture({0, 90 - (float(row) + 0.5f) / kCellsPerDegree}).y * kSize;
      const std::vector<float> shores = CrossingsAt(y, coasts);
      for (int column = 0; column < kColumns; ++column) {
        // Brings the eastward angle into -180 to 180, so column 1900, at 190.05, becomes -169.95.
        // The x may therefore jump back within a row, which is why the shores are searched afresh
        // for each cell.
        const float east = std::remainder((float(column) + 0.5f) / kCellsPerDegree, 360.0f);
        const auto passed =
            std::ranges::lower_bound(shores, ChartProjection::ToTexture({east, 0}).x * kSize) - shores.begin();
        cells += passed % 2 == 1 ? kLand : kWater;
      }
    }
  }

  /// Little-endian: eight numbers (columns, rows, the sides of a chunk and of a block, and four spare), then an entry
  /// for each chunk. An entry is -1 for all land, -2 for all water, or the offset of the chunk's entries for its
  /// blocks; those lead in the same way to a byte for each cell.
  std::string Pack() const {
    std::string bytes;
    for (const int field : {kColumns, kRows, kChunk, kBlock, 0, 0, 0, 0}) bytes += Number(field);
    PackTable(bytes, 0, 0, kColumns, kRows, kChunk);
    return bytes;
  }

private:
  static constexpr int kCellsPerDegree = 10, kColumns = 360 * kCellsPerDegree, kRows = 180 * kCellsPerDegree;
  static constexpr int kChunk = 100, kBlock = 10;
  static constexpr char kLand = char(255), kWater = 0;

  // Low byte first whatever the machine: 258 becomes 2, 1, 0, 0.
  static std::string Number(int value) { return {char(value), char(value >> 8), char(value >> 16), char(value >> 24)}; }

  static std::vector<float> CrossingsAt(float y, const std::vector<Ring>& coasts) {
    std::vector<float> shores;
    for (const Ring& coast : coasts) {
      for (size_t i = 1; i < coast.size(); ++i) {
        const Point from = coast[i - 1], to = coast[i];
        // Counting one end as below and the other as not below skips level edges and counts a
        // shared corner once.
        if ((from.y < y) != (to.y < y)) shores.push_back(std::lerp(from.x, to.x, (y - from.y) / (to.y - from.y)));
      }
    }
    std::ranges::sort(shores);
    return shores;
  }

  // Reserves the table first, because the data of its entries is appended behind it and their
  // offsets are known only then. Width and height must be multiples of side. The top table has 36
  // by 18 entries, or 2592 bytes, so after the 32 bytes of header the first mixed chunk starts at
  // 2624.
  void PackTable(std::string& bytes, int left, int top, int width, int height, int side) const {
    const int across = width / side, entries = across * (height / side);
    const size_t table = bytes.size();
    bytes.resize(table + 4 * size_t(entries));
    for (int entry = 0; entry < entries; ++entry) {
      // This call may grow and move the string, so the entry is written by position afterwards.
      const int value = PackSquare(bytes, left + entry % across * side, top + entry / across * side, side);
      bytes.replace(table + 4 * size_t(entry), 4, Number(value));
    }
  }

  int PackSquare(std::string& bytes, int left, int top, int side) const {
    std::string square;
    for (int row = top; row < top + side; ++row) square += cells.substr(size_t(row * kColumns + left), size_t(side));
    if (square.find(kWater) == square.npos) return -1;
    if (square.find(kLand) == square.npos) return -2;
    // Offsets count from the start of the file and are never negative, so they cannot be mistaken
    // for -1 or -2.
    const int offset = int(bytes.size());
    if (side == kBlock) {
      bytes += square;
    } else {
      PackTable(bytes, left, top, side, side, kBlock);
    }
    return offset;
  }

  std::string cells;
};

}  // namespace

void AddCoasts(Bakery& bakery) {
  const Bakery::Path source = bakery.Project() / "node_modules/world-atlas/land-10m.json";
  // Where the projection puts this one point stands for the projection in the recipe.
  const Point probe = ChartProjection::ToTexture({0, 0});
  const std::string recipe = fmt::format("{} {} {} {} {} {} {} {}", std::filesystem::file_size(source), probe.x,
                                         probe.y, kSize, kWideReach, kFineReach, kShortestEdge, kLandGrowth);
  bakery.Add("art/chart/coast.png", recipe, [source](const Bakery::Path& file) {
    ShoreDistances distances;
    for (const Ring& coast : ReadCoasts(Bakery::Read(source))) {
      for (size_t i = 1; i < coast.size(); ++i) distances.AddEdge(coast[i - 1], coast[i]);
    }
    distances.Draw().Save(file);
  });
  bakery.Add("Shoreline.bytes", recipe, [source](const Bakery::Path& file) {
    if (!(std::ofstream(file, std::ios::binary) << LandGrid(ReadCoasts(Bakery::Read(source))).Pack())) {
      throw std::runtime_error("cannot write " + file.string());
    }
  });
}
