/*
 * Turns the bytes of a PNG, JPEG or WebP file into a Picture of four bytes per pixel, and a
 * Picture into a PNG file. The first bytes choose the reader. Each reader looks at the head, has
 * the size checked, and only then takes memory and decodes straight into it. A reader hands back
 * an empty string for success or else the reason, which ends up in the log. Colours leave the
 * decoder multiplied by their alpha, and the encoder divides them again.
 */
#include "display/picture_file.h"

// jpeglib.h needs these two before it.
#include <cstddef>
#include <cstdio>

#include <jerror.h>
#include <jpeglib.h>
#include <png.h>
#include <webp/decode.h>

#include "base/log.h"

namespace quennary {
namespace {

/// A broken file could make the decoder go over the whole picture thousands of times.
constexpr int kMostJpegScans = 100;

// An empty answer means that the size will do; sides of zero or less are refused too. The sides
// are tested before the product, and 8192 x 8192 gives 67108864, which is just the pixel limit and
// still passes.
std::string tooLarge(int64_t width, int64_t height) {
  if (width > 0 && height > 0 && width <= kLongestPictureSide && height <= kLongestPictureSide &&
      width * height <= kMostPicturePixels)
    return {};
  return fmt::format("{} x {} pixels are too many", width, height);
}

// Expects alpha in every fourth byte. Adding 127 rounds to the nearest value: 200 at alpha 128
// gives (25600 + 127) / 255 = 100.
void multiplyByAlpha(Picture& picture) {
  for (size_t i = 0; i < picture.pixels.size(); i += 4) {
    uint8_t* const pixel = &picture.pixels[i];
    const int alpha = pixel[3];
    if (alpha == 255) continue;
    for (int part = 0; part < 3; ++part) pixel[part] = uint8_t((pixel[part] * alpha + 127) / 255);
  }
}

/// Thrown out of the libraries, which may not go on after an error. The usual jump back (setjmp) does not
/// link in the browser build.
struct Unreadable {};

/// False when the file turned out to be broken on the way.
template <class Step>
bool readable(Step&& step) {
  // Only Unreadable is caught; std::bad_alloc, for example, goes on to the caller. After false a
  // reader is used for nothing but its message and its destructor.
  try {
    step();
    return true;
  } catch (const Unreadable&) {
    return false;
  }
}

// libpng keeps the address of this object for its callbacks, so it must not move once it is built.
// The bytes are only viewed and have to outlive it.
struct PngReader {
  png_structp file = nullptr;
  png_infop info = nullptr;
  std::string_view left;
  char message[200] = "not enough memory";

  explicit PngReader(std::string_view bytes) : left(bytes) {
    // libpng expects that its error function does not return, so the message is copied first and
    // then the exception leaves the library.
    const auto fail = [](png_structp file, png_const_charp why) {
      auto* reader = static_cast<PngReader*>(png_get_error_ptr(file));
      std::snprintf(reader->message, sizeof reader->message, "%s", why);
      throw Unreadable();
    };
    // The empty function swallows warnings, which libpng would otherwise print.
    file = png_create_read_struct(PNG_LIBPNG_VER_STRING, this, fail, [](png_structp, png_const_charp) {});
    // If either structure can't be made, info stays null; readHeader() then fails and the message
    // keeps its first text.
    info = file ? png_create_info_struct(file) : nullptr;
  }
  ~PngReader() { png_destroy_read_struct(&file, &info, nullptr); }

  bool readHeader() {
    return info && readable([this] {
             png_set_read_fn(file, this, [](png_structp from, png_bytep to, size_t size) {
               auto* reader = static_cast<PngReader*>(png_get_io_ptr(from));
               // png_error() throws, so the copy below runs only with enough bytes left.
               if (reader->left.size() < size) png_error(from, "it ends too early");
               std::copy_n(reader->left.data(), size, to);
               reader->left.remove_prefix(size);
             });
             png_read_info(file, info);
           });
  }

  // Needs a picture of the size in the head. Whatever the file holds, the settings make each row
  // four bytes per pixel, and they must all be made before png_read_update_info().
  bool readPixels(Picture& picture) {
    return readable([&] {
      // Palettes become colours, small grey values become whole bytes, and a transparent colour
      // becomes alpha.
      png_set_expand(file);
      png_set_scale_16(file);
      png_set_gray_to_rgb(file);
      png_set_add_alpha(file, 255, PNG_FILLER_AFTER);
      // An interlaced file takes seven passes over the same rows, others take one. Later passes
      // fill in between what earlier ones wrote, so the rows must be left alone until the last.
      const int passes = png_set_interlace_handling(file);
      png_read_update_info(file, info);
      for (int pass = 0; pass < passes; ++pass)
        for (int y = 0; y < picture.height; ++y) png_read_row(file, picture.at(0, y), nullptr);
    });
  }
};

// As with PngReader, the library holds pointers into this object, so it must stay where it is. The
// structure starts zeroed, which lets the destructor run even if nothing was created.
struct JpegReader {
  jpeg_decompress_struct file{};
  jpeg_error_mgr errors{};
  jpeg_progress_mgr progress{};
  char message[JMSG_LENGTH_MAX] = "";

  JpegReader() {
    // This fills in the usual handlers, so our own have to be set after it.
    file.err = jpeg_std_error(&errors);
    file.client_data = this;
    errors.error_exit = [](j_common_ptr common) {
      auto* reader = static_cast<JpegReader*>(common->client_data);
      common->err->format_message(common, reader->message);
      throw Unreadable();
    };
    // Other warnings are passed over, so a file with small damage still gives a picture.
    errors.emit_message = [](j_common_ptr common, int) {
      // A file that ends early would be filled up with grey.
      if (common->err->msg_code == JWRN_JPEG_EOF) common->err->error_exit(common);
    };
    // Scan 100 still passes; scan 101 ends the reading. The code is set first because error_exit
    // makes its message from it.
    progress.progress_monitor = [](j_common_ptr common) {
      if (reinterpret_cast<j_decompress_ptr>(common)->input_scan_number <= kMostJpegScans) return;
      common->err->msg_code = JERR_BAD_PROGRESSION;
      common->err->error_exit(common);
    };
  }
  ~JpegReader() { jpeg_destroy_decompress(&file); }

  bool readHeader(std::string_view bytes) {
    return readable([&] {
      jpeg_create_decompress(&file);
      // jpeg_create_decompress() clears the structure except for err and client_data, so this
      // can't be set in the constructor.
      file.progress = &progress;
      jpeg_mem_src(&file, reinterpret_cast<const uint8_t*>(bytes.data()),
                   static_cast<unsigned long>(bytes.size()));
      jpeg_read_header(&file, TRUE);
      // The library does not convert inks to RGBA. They are read as four ink bytes per pixel,
      // which fit the same rows, and readJpeg() turns them into colours.
      const bool inks = file.jpeg_color_space == JCS_CMYK || file.jpeg_color_space == JCS_YCCK;
      file.out_color_space = inks ? JCS_CMYK : JCS_EXT_RGBA;
    });
  }

  bool readPixels(Picture& picture) {
    return readable([&] {
      jpeg_start_decompress(&file);
      // jpeg_read_scanlines() moves output_scanline on, which ends the loop.
      while (file.output_scanline < file.output_height) {
        JSAMPROW row = picture.at(0, int(file.output_scanline));
        jpeg_read_scanlines(&file, &row, 1);
      }
      // This reads on to the end mark, so a file that lacks it fails here.
      jpeg_finish_decompress(&file);
    });
  }
};

// These return what is wrong with the file, or nothing.

std::string readPng(std::string_view bytes, Picture& picture) {
  // The messages are returned as copies, since the reader is gone when the function returns.
  const auto reader = std::make_unique<PngReader>(bytes);
  if (!reader->readHeader()) return reader->message;
  const int64_t width = png_get_image_width(reader->file, reader->info);
  const int64_t height = png_get_image_height(reader->file, reader->info);
  if (std::string reason = tooLarge(width, height); !reason.empty()) return reason;
  picture = Picture(int(width), int(height));
  if (!reader->readPixels(picture)) return reader->message;
  multiplyByAlpha(picture);
  return {};
}

std::string readJpeg(std::string_view bytes, Picture& picture) {
  const auto reader = std::make_unique<JpegReader>();
  if (!reader->readHeader(bytes)) return reader->message;
  const auto& file = reader->file;
  if (std::string reason = tooLarge(file.image_width, file.image_height); !reason.empty()) return reason;
  picture = Picture(int(file.image_width), int(file.image_height));
  if (!reader->readPixels(picture)) return reader->message;
  // JCS_EXT_RGBA has alpha 255 already, so there is nothing to multiply.
  if (file.out_color_space != JCS_CMYK) return {};
  // Print colours, stored the other way round by the one program that writes them.
  for (size_t i = 0; i < picture.pixels.size(); i += 4) {
    uint8_t* const pixel = &picture.pixels[i];
    // Here 255 means no ink, so each colour is simply dimmed by black: 200 with black 128 gives
    // 25600 / 255 = 100.
    for (int part = 0; part < 3; ++part) pixel[part] = uint8_t(pixel[part] * pixel[3] / 255);
    // Until now this byte held the black ink.
    pixel[3] = 255;
  }
  return {};
}

std::string readWebp(std::string_view bytes, Picture& picture) {
  const auto* const file = reinterpret_cast<const uint8_t*>(bytes.data());
  int width = 0, height = 0;
  if (!WebPGetInfo(file, bytes.size(), &width, &height)) return "its head is damaged";
  if (std::string reason = tooLarge(width, height); !reason.empty()) return reason;
  picture = Picture(width, height);
  // The last argument is the length of a row in bytes. The colours come out not yet multiplied by
  // alpha.
  if (!WebPDecodeRGBAInto(file, bytes.size(), picture.pixels.data(), picture.pixels.size(), width * 4))
    return "it is damaged or ends too early";
  multiplyByAlpha(picture);
  return {};
}

}  // namespace

std::optional<Picture> decodePicture(std::string_view bytes, std::string_view name) {
  Picture picture;
  // This reason stays when no signature below matches.
  std::string reason = bytes.empty() ? "the file is empty" : "neither a PNG nor a JPEG nor a WebP file";
  if (bytes.starts_with("\x89PNG"))
    reason = readPng(bytes, picture);
  else if (bytes.starts_with("\xFF\xD8"))
    reason = readJpeg(bytes, picture);
  else if (bytes.starts_with("RIFF"))
    reason = readWebp(bytes, picture);
  if (reason.empty()) return picture;
  logWarning("picture", "{} can't be shown: {}", name, reason);
  return std::nullopt;
}

// The picture passed in stays multiplied; only a copy is changed.
std::string encodePng(const Picture& picture) {
  if (picture.empty()) return {};
  Picture straight = picture;
  for (size_t i = 0; i < straight.pixels.size(); i += 4) {
    uint8_t* const pixel = &straight.pixels[i];
    const int alpha = pixel[3];
    // Zero can't be divided by, and 255 would change nothing.
    if (alpha == 0 || alpha == 255) continue;
    // 100 at alpha 128 gives (25500 + 64) / 128 = 199. Additive drawing can leave a colour above
    // its alpha, such as 200 at alpha 100, which would give 510 and is cut to 255.
    for (int part = 0; part < 3; ++part)
      pixel[part] = uint8_t(std::min(255, (pixel[part] * 255 + alpha / 2) / alpha));
  }
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  image.width = png_uint_32(picture.width);
  image.height = png_uint_32(picture.height);
  image.format = PNG_FORMAT_RGBA;
  // This is an upper bound. The writing call puts the true size in its place, and the string is
  // cut to it afterwards.
  png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
  std::string file(size, '\0');
  if (!png_image_write_to_memory(&image, file.data(), &size, 0, straight.pixels.data(), 0, nullptr)) {
    logError("picture", "A screenshot can't be written: {}", image.message);
    return {};
  }
  file.resize(size);
  return file;
}

}  // namespace quennary
