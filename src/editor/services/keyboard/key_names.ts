/**
 * The keys by the names that shortcuts are written with ("arrow left", "page down", "z"), each with a
 * number of its own. Characters come first; two planes above them hold the keys that have only a name, and
 * those that differ from device to device.
 */
const plane = 2 ** 32;
/**
 * Multipliers of `plane`, so that a key's number tells its group: Backspace is 1 * 2 ** 32 + 8 =
 * 0x100000008, Meta Right is 2 * 2 ** 32 + 0x107 = 0x200000107. Character codes end far below 2 **
 * 32 and can't run into either group. The sums must stay multiplications and additions, because
 * JavaScript's bit operators cut numbers to 32 bits and would lose the plane. `keysOf` also counts
 * on `plane` being a multiple of 0x100: it takes a named key's last byte with `% 0x100`, which is
 * 0x0d for Enter.
 */
const [named, device] = [1, 2];

/**
 * The label becomes a lookup key in two steps: `keyNameTable` puts it in lower case, and
 * key_press.ts then drops the blanks, so that Page Down is found as "page down" in a shortcut and
 * as "pagedown" for the browser's PageDown. A label must stay unique through both, since a Map
 * keeps just the last of two equal keys, without an error.
 */
type Entry = readonly [label: string, identifier: number];

/** Neighbours that are counted through from `first`. */
const inRow = (inPlane: number, first: number, labels: readonly string[]): Entry[] =>
  labels.map((label, index) => [label, inPlane * plane + first + index]);

/** Keys that type a character have the character's code. */
const typing = (base: number, characters: string, labels: readonly string[]): Entry[] =>
  labels.map((label, index) => [label, base + characters.charCodeAt(index)]);

/**
 * Counts from `first` to `last` with both included, so ('Digit', 0, 9) gives ten labels, Digit 0
 * to Digit 9, and a `last` below `first` gives none. A blank stands before the number. The
 * function keys take it out again, so that a shortcut is written f24 and not f 24; the other
 * callers keep it, as in game button 1.
 */
const numbered = (name: string, first: number, last: number): string[] =>
  Array.from({ length: last - first + 1 }, (_, index) => `${name} ${first + index}`);

/**
 * Splits at a comma with one blank after it, and leaves the blanks inside a label alone. The
 * separator has to be exact: in a row a label's place decides its number, so Copy and Cr Sel
 * joined by a bare comma would count as one label, and Cut would slip from 0x404 to 0x403, with
 * the rest of its row after it. Several calls spread into one array count on as if they were a
 * single text.
 */
const list = (labels: string): string[] => labels.split(', ');

/** The keys of a number pad have the codes of their characters from here on. */
export const numberPad = device * plane + 0x200;

/**
 * Built once when the module loads, so the helpers and `numberPad` have to stand above it. Place
 * decides the number: in `typing` each label pairs with the character at the same index, 69 of
 * them in the first call, where A pairs with a and gets 0x61. A label put into the middle of a row
 * renumbers those behind it, and one too many in `typing` gets NaN. The number pad repeats the
 * character codes from `numberPad` on: Numpad Add is 0x200000200 + 0x2b = 0x20000022b, which
 * `keysOf` works out for a plus typed there.
 */
const entries: readonly Entry[] = [
  ...typing(0, ' !"#$%&\'()*+,-./0123456789:;<=>?@[\\]^_`abcdefghijklmnopqrstuvwxyz{|}~', [
    ...list('Space, Exclamation, Quote, Number Sign, Dollar, Percent, Ampersand, Quote Single'),
    ...list('Parenthesis Left, Parenthesis Right, Asterisk, Add, Comma, Minus, Period, Slash'),
    ...numbered('Digit', 0, 9),
    ...list('Colon, Semicolon, Less, Equal, Greater, Question, At, Bracket Left, Backslash, Bracket Right'),
    ...list('Caret, Underscore, Backquote'),
    ...'ABCDEFGHIJKLMNOPQRSTUVWXYZ',
    ...list('Brace Left, Bar, Brace Right, Tilde'),
  ]),

  ...inRow(named, 0x001, ['Unidentified']),
  ...inRow(named, 0x008, ['Backspace', 'Tab']),
  ...inRow(named, 0x00d, ['Enter']),
  ...inRow(named, 0x01b, ['Escape']),
  ...inRow(named, 0x07f, ['Delete']),
  ...inRow(named, 0x101, [
    ...list('Accel, Alt Graph, Caps Lock, Fn, Fn Lock, Hyper, Num Lock, Scroll Lock, Super, Symbol'),
    ...list('Symbol Lock, Shift Level 5'),
  ]),
  ...inRow(named, 0x301, [
    ...list('Arrow Down, Arrow Left, Arrow Right, Arrow Up, End, Home, Page Down, Page Up'),
  ]),
  ...inRow(named, 0x401, list('Clear, Copy, Cr Sel, Cut, Erase Eof, Ex Sel, Insert, Paste, Redo, Undo')),
  ...inRow(named, 0x501, [
    ...list('Accept, Again, Attn, Cancel, Context Menu, Execute, Find, Help, Pause, Play, Props, Select'),
    ...list('Zoom In, Zoom Out'),
  ]),
  ...inRow(named, 0x601, [
    ...list('Brightness Down, Brightness Up, Camera, Eject, Log Off, Power, Power Off, Print Screen'),
    ...list('Hibernate, Standby, Wake Up'),
  ]),
  ...inRow(named, 0x701, [
    ...list(
      'All Candidates, Alphanumeric, Code Input, Compose, Convert, Final Mode, Group First, Group Last',
    ),
    ...list('Group Next, Group Previous, Mode Change, Next Candidate, Non Convert, Previous Candidate'),
    ...list('Process, Single Candidate, Hangul Mode, Hanja Mode, Junja Mode, Eisu, Hankaku, Hiragana'),
    ...list('Hiragana Katakana, Kana Mode, Kanji Mode, Katakana, Romaji, Zenkaku, Zenkaku Hankaku'),
  ]),
  ...inRow(
    named,
    0x801,
    numbered('F', 1, 24).map((name) => name.replace(' ', '')),
  ),
  ...inRow(named, 0x901, numbered('Soft', 1, 8)),
  ...inRow(named, 0xa01, [
    ...list('Close, Mail Forward, Mail Reply, Mail Send, Media Play Pause, Media Stop, Media Track Next'),
    ...list('Media Track Previous, New, Open, Print, Save, Spell Check, Audio Volume Down, Audio Volume Up'),
    'Audio Volume Mute',
  ]),
  ...inRow(named, 0xb01, [
    ...list('Launch Application 2, Launch Calendar, Launch Mail, Launch Media Player, Launch Music Player'),
    ...list('Launch Application 1, Launch Screen Saver, Launch Spreadsheet, Launch Web Browser'),
    ...list('Launch Web Cam, Launch Word Processor, Launch Contacts, Launch Phone, Launch Assistant'),
    'Launch Control Panel',
  ]),
  ...inRow(named, 0xc01, [
    ...list(
      'Browser Back, Browser Favorites, Browser Forward, Browser Home, Browser Refresh, Browser Search',
    ),
    'Browser Stop',
  ]),
  ...inRow(named, 0xd01, [
    ...list('Audio Balance Left, Audio Balance Right, Audio Bass Boost Down, Audio Bass Boost Up'),
    ...list('Audio Fader Front, Audio Fader Rear, Audio Surround Mode Next, AVR Input, AVR Power'),
    ...list('Channel Down, Channel Up, Color F0 Red, Color F1 Green, Color F2 Yellow, Color F3 Blue'),
    ...list('Color F4 Grey, Color F5 Brown, Closed Caption Toggle, Dimmer, Display Swap, Exit'),
    ...numbered('Favorite Clear', 0, 3),
    ...numbered('Favorite Recall', 0, 3),
    ...numbered('Favorite Store', 0, 3),
    ...list('Guide, Guide Next Day, Guide Previous Day, Info, Instant Replay, Link, List Program'),
    ...list('Live Content, Lock, Media Apps, Media Fast Forward, Media Last, Media Pause, Media Play'),
    ...list('Media Record, Media Rewind, Media Skip, Next Favorite Channel, Next User Profile, On Demand'),
    ...list('P In P Down, P In P Move, P In P Toggle, P In P Up, Play Speed Down, Play Speed Reset'),
    ...list('Play Speed Up, Random Toggle, Rc Low Battery, Record Speed Next, Rf Bypass'),
    ...list('Scan Channels Toggle, Screen Mode Next, Settings, Split Screen Toggle, STB Input, STB Power'),
    ...list('Subtitle, Teletext, TV, TV Input, TV Power, Video Mode Next, Wink, Zoom Toggle, DVR'),
    ...list('Media Audio Track, Media Skip Backward, Media Skip Forward, Media Step Backward'),
    ...list('Media Step Forward, Media Top Menu, Navigate In, Navigate Next, Navigate Out'),
    ...list('Navigate Previous, Pairing, Media Close'),
  ]),
  ...inRow(named, 0xe01, [
    ...list('Audio Bass Boost Toggle, Audio Treble Down, Audio Treble Up, Microphone Toggle'),
    ...list('Microphone Volume Down, Microphone Volume Up, Microphone Volume Mute'),
  ]),
  ...inRow(named, 0xf01, list('Speech Correction List, Speech Input Toggle')),
  ...inRow(named, 0x1001, [
    ...list('App Switch, Call, Camera Focus, End Call, Go Back, Go Home, Headset Hook, Last Number Redial'),
    ...list('Notification, Manner Mode, Voice Dial'),
  ]),
  ...inRow(named, 0x1101, [
    ...list('TV 3 D Mode, TV Antenna Cable, TV Audio Description, TV Audio Description Mix Dow'),
    ...list('TV Audio Description Mix Up, TV Contents Menu, TV Data Service, TV Input Component 1'),
    ...list('TV Input Component 2, TV Input Composite 1, TV Input Composite 2'),
    ...numbered('TV Input HDMI', 1, 4),
    ...list('TV Input VGA 1, TV Media Context, TV Network, TV Number Entry, TV Radio Service, TV Satellite'),
    ...list('TV Satellite BS, TV Satellite CS, TV Satellite Toggle, TV Terrestrial Analog'),
    ...list('TV Terrestrial Digital, TV Timer'),
  ]),
  ...inRow(named, 0x1201, numbered('Key', 11, 12)),

  ...inRow(device, 0x001, list('Suspend, Resume, Sleep, Abort')),
  ...inRow(device, 0x011, [...numbered('Lang', 1, 5), ...list('Intl Backslash, Intl Ro, Intl Yen')]),
  ...inRow(device, 0x100, [
    ...list(
      'Control Left, Control Right, Shift Left, Shift Right, Alt Left, Alt Right, Meta Left, Meta Right',
    ),
  ]),
  ...inRow(device, 0x1f0, ['Control']),
  ...inRow(device, 0x1f2, ['Shift']),
  ...inRow(device, 0x1f4, ['Alt']),
  ...inRow(device, 0x1f6, ['Meta']),
  ...typing(numberPad, '\r()*+,-./0123456789=', [
    ...list('Numpad Enter, Numpad Paren Left, Numpad Paren Right, Numpad Multiply, Numpad Add, Numpad Comma'),
    ...list('Numpad Subtract, Numpad Decimal, Numpad Divide'),
    ...numbered('Numpad', 0, 9),
    'Numpad Equal',
  ]),
  ...inRow(device, 0x301, [
    ...numbered('Game Button', 1, 16),
    ...list('Game Button A, Game Button B, Game Button C, Game Button Left 1, Game Button Left 2'),
    ...list('Game Button Mode, Game Button Right 1, Game Button Right 2, Game Button Select'),
    ...list('Game Button Start, Game Button Thumb Left, Game Button Thumb Right, Game Button X'),
    ...list('Game Button Y, Game Button Z'),
  ]),
];

/** From a key's name in lower case to its number. */
export const keyNameTable: ReadonlyMap<string, number> = new Map(
  entries.map(([label, identifier]) => [label.toLowerCase(), identifier]),
);
