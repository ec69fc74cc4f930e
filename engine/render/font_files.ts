interface FontFile {
  /** First and last code point of each range. */
  ranges: number[][];
  file: string;
}

let fontFiles: FontFile[] | undefined;

/** Returns the file of the page's font that contains a character. */
export function findFontFile(character: string) {
  const code = character.codePointAt(0) ?? 0;
  return getFontFiles().findLast(({ ranges }) =>
    ranges.some(([first, last = first]) => first <= code && code <= last),
  )?.file;
}

/**
 * Returns the font files with the Chinese characters of a language's texts. "marks" stands for the
 * punctuation, which has a file of its own.
 */
export function getChineseFontFiles(language: string) {
  const pattern = new RegExp(`/signs_${language}_\\d`);
  return new Set(getFontFiles().flatMap(({ file }) => (pattern.test(file) ? file : [])));
}

function getFontFiles() {
  fontFiles ??= [...document.styleSheets].flatMap(getFontRules).flatMap(parseFontRule);
  return fontFiles;
}

function getFontRules(sheet: CSSStyleSheet) {
  try {
    return [...sheet.cssRules].filter((rule) => rule instanceof CSSFontFaceRule);
  } catch {
    // Skip style sheets of browser extensions, which can't be read.
    return [];
  }
}

function parseFontRule({ style, parentStyleSheet }: CSSFontFaceRule): FontFile[] {
  const [, address] = /url\("?([^")]+)/.exec(style.getPropertyValue("src")) ?? [];
  if (!address) return [];
  const file = new URL(address, parentStyleSheet?.href ?? location.href).href;
  const parts = style.getPropertyValue("unicode-range").split(",");
  const ranges = parts.map((part) =>
    part
      .replace(/\s*U\+/i, "")
      .split("-")
      .map(parseHex),
  );
  return [{ ranges, file }];
}

const parseHex = (digits: string) => Number.parseInt(digits, 16);
