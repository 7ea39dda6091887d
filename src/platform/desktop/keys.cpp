/*
 * Turns an SDL key into the game's number by trying rules in order, where the first match decides:
 * letters and digits by layout, digits by place, ranges of keypad and function keys, the table,
 * and last of all letters by place. The order matters, since one key can fit several rules.
 */
#include "platform/desktop/keys.h"

#include <utility>

namespace quennary {
namespace {

// Keys that no range in keyNumber() covers. Left and right versions share a number, and so do
// pairs such as minus and underscore.
constexpr std::pair<SDL_Keycode, int> kKeys[] = {
    {SDLK_BACKSPACE, 8},      {SDLK_TAB, 9},           {SDLK_CLEAR, 12},
    {SDLK_RETURN, 13},        {SDLK_LSHIFT, 16},       {SDLK_RSHIFT, 16},
    {SDLK_LCTRL, 17},         {SDLK_RCTRL, 17},        {SDLK_LALT, 18},
    {SDLK_RALT, 18},          {SDLK_MODE, 18},         {SDLK_CAPSLOCK, 20},
    {SDLK_ESCAPE, 27},        {SDLK_SPACE, 32},        {SDLK_PAGEUP, 33},
    {SDLK_PAGEDOWN, 34},      {SDLK_END, 35},          {SDLK_HOME, 36},
    {SDLK_LEFT, 37},          {SDLK_UP, 38},           {SDLK_RIGHT, 39},
    {SDLK_DOWN, 40},          {SDLK_INSERT, 45},       {SDLK_DELETE, 46},
    {SDLK_HELP, 47},          {SDLK_KP_0, 96},         {SDLK_KP_MULTIPLY, 106},
    {SDLK_KP_PLUS, 107},      {SDLK_KP_ENTER, 108},    {SDLK_KP_MINUS, 109},
    {SDLK_KP_PERIOD, 110},    {SDLK_KP_DIVIDE, 111},   {SDLK_NUMLOCKCLEAR, 144},
    {SDLK_SEMICOLON, 186},    {SDLK_COLON, 186},       {SDLK_EQUALS, 187},
    {SDLK_COMMA, 188},        {SDLK_MINUS, 189},       {SDLK_UNDERSCORE, 189},
    {SDLK_PERIOD, 190},       {SDLK_SLASH, 191},       {SDLK_QUESTION, 191},
    {SDLK_BACKQUOTE, 192},    {SDLK_LEFTBRACKET, 219}, {SDLK_BACKSLASH, 220},
    {SDLK_RIGHTBRACKET, 221}, {SDLK_QUOTE, 222},       {SDLK_AC_BACK, int(Key::back)},
};

}  // namespace

Key keyNumber(const SDL_Keysym& symbol) {
  const SDL_Keycode code = symbol.sym;
  const auto place = symbol.scancode;
  if (code >= 'a' && code <= 'z') return Key(code - 'a' + 'A');
  if (code >= '0' && code <= '9') return Key(code);
  // A French keyboard writes digits only with shift; the row is meant all the same.
  if (place >= SDL_SCANCODE_1 && place <= SDL_SCANCODE_9) return Key(place - SDL_SCANCODE_1 + '1');
  // SDL counts the place of 0 after that of 9, so the range above can't take it in.
  if (place == SDL_SCANCODE_0) return Key('0');
  if (code >= SDLK_KP_1 && code <= SDLK_KP_9) return Key(code - SDLK_KP_1 + 97);
  if (code >= SDLK_F1 && code <= SDLK_F12) return Key(code - SDLK_F1 + int(Key::f1));
  // SDL's codes for F13 to F15 don't follow that of F12, though the numbers here do.
  if (code >= SDLK_F13 && code <= SDLK_F15) return Key(code - SDLK_F13 + int(Key::f12) + 1);
  for (const auto& [known, number] : kKeys)
    if (known == code) return Key(number);
  // Comes after the table, so a comma lying in the place of M stays a comma, while a Cyrillic
  // letter there becomes M.
  if (place >= SDL_SCANCODE_A && place <= SDL_SCANCODE_Z) return Key(place - SDL_SCANCODE_A + 'A');
  return Key::none;
}

}  // namespace quennary
