/*
 * Packs many pictures into one image and describes where each lies, as XML or as a JSON entry.
 * Pictures are collected first, trimmed where allowed. Packing sorts them by name, reserves a box
 * with a gutter for each and one for a white square, and searches for the page width and height
 * that cost the least. Boxes keep the index of their picture throughout, which is how pixels and
 * frames find their places afterwards. Packing empties the collection when it succeeds.
 */
#include "content/tool/atlas.h"

#include <fmt/format.h>

#include <algorithm>
#include <climits>
#include <cstring>
#include <numeric>
#include <stdexcept>

#include "base/json.h"

namespace quennary {
namespace {

constexpr int kGutter = 1;  // on each side, so two pixels lie between neighbours
constexpr int kWhite = 4;
constexpr int kPageStep = 128;        // two strips of a texture file, or one where it has half the pixels
// That is 1572864 pixels, or 768 rows at a width of 2048.
constexpr int kPagePixels = 3 << 19;  // a larger texture would hold up a frame
constexpr int kWidest = 2048;         // what all graphics cards take
// As a share of all pixels: pictures on two pages are drawn in two goes.
constexpr float kPriceOfAPage = 0.005f;

// The size includes the gutter. The position is set when the box is placed.
struct Box {
  int width, height, x = 0, y = 0;
};

/// Places boxes one by one as low as possible on the outline of those before.
class Skyline {
 public:
  // Starts as one flat step over the whole width. y grows downwards from 0, and `limit` is the
  // number of rows.
  Skyline(int width, int limit) : limit_(limit), steps_{{0, 0, width}} {}

  // Takes the place where the box ends at the smallest y, and the leftmost of equal ones. If it
  // fits nowhere, it returns false and leaves box and outline as they were.
  bool place(Box& box) {
    size_t best = steps_.size();
    int lowest = INT_MAX;
    for (size_t i = 0; i < steps_.size(); ++i) {
      const int y = restingHeight(i, box.width);
      if (y >= 0 && y + box.height < lowest) {
        lowest = y + box.height;
        best = i;
      }
    }
    if (best == steps_.size() || lowest > limit_) return false;
    box.x = steps_[best].x;
    box.y = lowest - box.height;
    // The new step goes in front of those it covers, which the loop then removes or shortens. A
    // box of width 6 at x = 0 over steps 4 and 5 wide erases the first and leaves the second at x
    // = 6 with width 3. Without this, steps would overlap and later boxes would land on this one.
    steps_.insert(steps_.begin() + ptrdiff_t(best), {box.x, lowest, box.width});
    for (size_t i = best + 1; i < steps_.size();) {
      const int covered = box.x + box.width - steps_[i].x;
      if (covered <= 0) break;
      if (covered >= steps_[i].width) {
        // The next step moves to index i, so i doesn't advance.
        steps_.erase(steps_.begin() + ptrdiff_t(i));
      } else {
        steps_[i].x += covered;
        steps_[i].width -= covered;
        break;
      }
    }
    used_ = std::max(used_, lowest);
    return true;
  }
  int used() const { return used_; }

 private:
  struct Step {
    int x, y, width;
  };
  // The box rests on the largest y of the steps it spans, and any room above lower ones is lost.
  // Gives -1 if it would stick out on the right.
  int restingHeight(size_t from, int width) const {
    int y = 0;
    for (size_t i = from; i < steps_.size() && width > 0; ++i) {
      y = std::max(y, steps_[i].y);
      width -= steps_[i].width;
    }
    return width > 0 ? -1 : y;
  }

  int limit_, used_ = 0;
  // From left to right without gaps or overlaps, so the widths add up to that of the page.
  std::vector<Step> steps_;
};

/// Boxes on pages one below the other, each on the first where it fits.
struct Arrangement {
  Arrangement() = default;
  Arrangement(std::vector<Box> unplaced, const std::vector<size_t>& order, int width, int pageRows)
      : width(width), pageRows(pageRows), boxes(std::move(unplaced)) {
    std::vector<Skyline> pages;
    for (const size_t i : order) {
      size_t page = 0;
      while (page < pages.size() && !pages[page].place(boxes[i])) ++page;
      // The result isn't checked: a box must fit an empty page. arrange() sees to that by starting
      // from the widest and the highest box.
      if (page == pages.size()) pages.emplace_back(width, pageRows).place(boxes[i]);
      // From the page's rows to those of the whole image: y = 10 on the third page of 256 rows
      // becomes 522.
      boxes[i].y += int(page) * pageRows;
      // Ends at the lowest box, rounded up to a multiple of 4, so 133 becomes 136 and the last
      // page may be shorter than the others.
      height = std::max(height, (boxes[i].y + boxes[i].height + 3) / 4 * 4);
    }
  }

  // A width of 0 means that no arrangement was found, which pack() checks.
  int width = 0, height = 0, pageRows = 0;
  std::vector<Box> boxes;
};

/// Tries several widths and pages, and keeps what takes the least room.
Arrangement arrange(const std::vector<Box>& boxes, int largestSide) {
  std::vector<size_t> order(boxes.size());
  std::iota(order.begin(), order.end(), size_t(0));
  // Tallest first, then widest. Only the indices are sorted, so the boxes themselves stay in the
  // order of their pictures.
  std::stable_sort(order.begin(), order.end(), [&](size_t a, size_t b) {
    return boxes[a].height != boxes[b].height ? boxes[a].height > boxes[b].height
                                              : boxes[a].width > boxes[b].width;
  });
  const auto roundedUp = [](int value, int step) { return (value + step - 1) / step * step; };
  int widest = 0, highest = 0;
  for (const Box& box : boxes) {
    widest = std::max(widest, box.width);
    highest = std::max(highest, box.height);
  }
  Arrangement best;
  float least = 0;
  // Widths grow by about a sixteenth and stay multiples of 4: 100 goes to 104, 1000 to 1060. For
  // each one, the smallest page that holds the highest box is tried even if it exceeds
  // kPagePixels, or a very tall picture could never be placed.
  for (int width = roundedUp(widest, 4); width <= std::min(largestSide, kWidest);
       width += std::max(4, width / 16 / 4 * 4))
    for (int rows = roundedUp(highest, kPageStep), first = rows;
         rows == first || (rows * width <= kPagePixels && rows < largestSide + kPageStep);
         rows += kPageStep) {
      Arrangement attempt(boxes, order, width, rows);
      if (attempt.height > largestSide) continue;
      // The area, plus half a percent for each page begun: 1024 by 1024 with pages of 512 rows
      // costs 1048576 * 1.01.
      const float cost =
          float(width * attempt.height) * (1 + kPriceOfAPage * float((attempt.height + rows - 1) / rows));
      // On equal cost the earlier attempt stays, which has the smaller width or page. `least` is 0
      // until something fits.
      if (least > 0 && cost >= least) continue;
      least = cost;
      best = std::move(attempt);
    }
  return best;
}

// Colour counts even where alpha is 0, as it can still show when it is added to what lies below. A
// value of 1 passes for nothing.
bool visible(const uint8_t* pixel) { return pixel[0] > 1 || pixel[1] > 1 || pixel[2] > 1 || pixel[3] > 1; }

// Cuts off the invisible border and notes in the frame where the rest lay. If there is nothing to
// cut, picture and frame stay untouched.
void trim(AtlasFrame& frame, Bitmap& picture) {
  int left = picture.width, right = 0, top = picture.height, bottom = 0;
  for (int y = 0; y < picture.height; ++y)
    for (int x = 0; x < picture.width; ++x)
      if (visible(picture.row(y) + x * 4)) {
        left = std::min(left, x);
        right = std::max(right, x + 1);
        top = std::min(top, y);
        bottom = y + 1;
      }
  // Nothing was visible, since the bounds start crossed over. One pixel stays, so that the picture
  // still has a size.
  if (left >= right) left = top = 0, right = bottom = 1;
  if (right - left == picture.width && bottom - top == picture.height) return;
  Bitmap part(right - left, bottom - top);
  for (int y = 0; y < part.height; ++y)
    std::memcpy(part.row(y), picture.row(top + y) + left * 4, size_t(part.width) * 4);
  // The offset is negative: if columns 10 to 59 of 100 are visible, the picture becomes 50 wide
  // with frameX = -10 and frameWidth = 100.
  frame.frameX = -left;
  frame.frameY = -top;
  frame.frameWidth = picture.width;
  frame.frameHeight = picture.height;
  picture = std::move(part);
}

/// Puts a picture into its box, inside the gutter. With its border repeated it fills the box.
void copy(const Bitmap& from, Bitmap& to, const Box& box, bool repeatBorder) {
  // A whole picture 5 wide gets a box of 8, so u runs from -1 to 6, and clamping repeats columns 0
  // and 4 in what is left over. Otherwise just the picture's own pixels are written.
  const int right = repeatBorder ? box.width - kGutter : from.width;
  const int bottom = repeatBorder ? box.height - kGutter : from.height;
  const int border = repeatBorder ? kGutter : 0;
  for (int v = -border; v < bottom; ++v)
    for (int u = -border; u < right; ++u)
      std::memcpy(to.row(box.y + kGutter + v) + (box.x + kGutter + u) * 4,
                  from.row(std::clamp(v, 0, from.height - 1)) + std::clamp(u, 0, from.width - 1) * 4, 4);
}

}  // namespace

void AtlasPacker::add(std::string name, Bitmap picture, Edges edges, int overhang) {
  Item item{{std::move(name)}, std::move(picture), edges};
  // The full size is needed here because `overhang` is subtracted from it below, and trim() leaves
  // it unset when it cuts nothing. Without overhang or trimming frameWidth stays 0, which the
  // writers take as having no frame.
  if (overhang > 0) {
    item.frame.frameWidth = item.picture.width;
    item.frame.frameHeight = item.picture.height;
  }
  if (edges == Edges::trimmed) trim(item.frame, item.picture);
  // After trim(), which overwrites these values. A picture 20 wide with 3 invisible columns on the
  // left and an overhang of 2 gets frameX = -3 + 2 = -1 and frameWidth = 20 - 4 = 16.
  item.frame.frameX += overhang;
  item.frame.frameY += overhang;
  item.frame.frameWidth -= 2 * overhang;
  item.frame.frameHeight -= 2 * overhang;
  item.frame.width = item.picture.width;
  item.frame.height = item.picture.height;
  items_.push_back(std::move(item));
}

Atlas AtlasPacker::pack(std::string name, int largestSide) {
  // By name, so the result doesn't depend on the order in which differently named pictures were
  // added, and equal names lie side by side for the check below.
  std::stable_sort(items_.begin(), items_.end(),
                   [](const Item& a, const Item& b) { return a.frame.name < b.frame.name; });
  const auto twice = std::adjacent_find(items_.begin(), items_.end(), [](const Item& a, const Item& b) {
    return a.frame.name == b.frame.name;
  });
  if (twice != items_.end())
    throw std::runtime_error(fmt::format("atlas {} has two pictures {}", name, twice->frame.name));

  // Small devices get a copy with half the pixels each way. There parts that join others need whole pixels,
  // or their neighbours would shine through at the edges.
  const int step = std::ranges::count(items_, Edges::whole, &Item::edges) > 0 ? 2 : 1;
  // Adds both gutters and rounds up to the step: 5 becomes 7 with step 1 and 8 with step 2. With
  // even boxes each one also starts on an even pixel.
  const auto room = [step](int side) { return (side + 2 * kGutter + step - 1) / step * step; };
  std::vector<Box> boxes;
  for (const Item& item : items_) boxes.push_back({room(item.picture.width), room(item.picture.height)});
  // Comes last, so that the indices before it match items_ and back() finds it again.
  boxes.push_back({room(kWhite), room(kWhite)});
  Arrangement arranged = arrange(boxes, largestSide);
  if (!arranged.width)
    throw std::runtime_error(
        fmt::format("atlas {} does not fit into {} by {}", name, largestSide, largestSide));

  boxes = std::move(arranged.boxes);
  Atlas atlas{std::move(name), Bitmap(arranged.width, arranged.height), {}, 0, 0, arranged.pageRows};
  for (size_t i = 0; i < items_.size(); ++i) {
    Item& item = items_[i];
    // The frame points at the picture itself, past the gutter.
    item.frame.x = boxes[i].x + kGutter;
    item.frame.y = boxes[i].y + kGutter;
    copy(item.picture, atlas.image, boxes[i], item.edges == Edges::whole);
    atlas.frames.push_back(std::move(item.frame));
  }
  Bitmap white(kWhite, kWhite);
  std::fill(white.bytes.begin(), white.bytes.end(), uint8_t(255));
  copy(white, atlas.image, boxes.back(), true);
  // The middle of the square: for a box at x = 10 this is 13, with white on all sides, so
  // smoothing between pixels can't bring in other colours.
  atlas.whiteX = boxes.back().x + kGutter + kWhite / 2;
  atlas.whiteY = boxes.back().y + kGutter + kWhite / 2;
  items_.clear();
  return atlas;
}

std::string atlasXml(const Atlas& atlas, const std::string& image) {
  std::string xml = fmt::format(
      "<?xml version=\"1.0\" encoding=\"UTF-8\"?>\n"
      "<TextureAtlas imagePath=\"{}\" width=\"{}\" height=\"{}\" whiteX=\"{}\" whiteY=\"{}\">\n",
      image, atlas.image.width, atlas.image.height, atlas.whiteX, atlas.whiteY);
  for (const AtlasFrame& frame : atlas.frames) {
    xml += fmt::format("<SubTexture name=\"{}\" x=\"{}\" y=\"{}\" width=\"{}\" height=\"{}\"", frame.name,
                       frame.x, frame.y, frame.width, frame.height);
    if (frame.frameWidth)
      xml += fmt::format(" frameX=\"{}\" frameY=\"{}\" frameWidth=\"{}\" frameHeight=\"{}\"", frame.frameX,
                         frame.frameY, frame.frameWidth, frame.frameHeight);
    xml += "/>\n";
  }
  return xml + "</TextureAtlas>\n";
}

std::string atlasEntry(const Atlas& atlas, const std::vector<std::string>& use) {
  Value when = Value::list();
  for (const std::string& word : use) when.push(word);
  Value frames = Value::list();
  for (const AtlasFrame& frame : atlas.frames) {
    Value row = Value::list({frame.name, frame.x, frame.y, frame.width, frame.height});
    // A row has five values, or nine with a frame, so a reader can tell by its length.
    if (frame.frameWidth)
      for (const int value : {frame.frameX, frame.frameY, frame.frameWidth, frame.frameHeight})
        row.push(value);
    frames.push(std::move(row));
  }
  return writeJson(Value::object({{"name", atlas.name},
                                  {"use", std::move(when)},
                                  {"width", atlas.image.width},
                                  {"height", atlas.image.height},
                                  {"white", Value::list({atlas.whiteX, atlas.whiteY})},
                                  {"frames", std::move(frames)}}));
}

}  // namespace quennary
