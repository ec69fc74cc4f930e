interface Piece {
  /** The first and the last sign of each. */
  ranges: number[][];
  file: string;
}

let pieces: Piece[] | undefined;

/** The file of the page's font that holds a sign. */
export function fontFileOf(sign: string) {
  const code = sign.codePointAt(0) ?? 0;
  return readPieces().findLast(({ ranges }) =>
    ranges.some(([first, last = first]) => first <= code && code <= last),
  )?.file;
}

/** Chinese signs come in files that are named after the language whose texts need them, or "marks" for all. */
export function signFilesOf(language: string) {
  const own = new RegExp(`/signs_${language}_\\d`);
  return new Set(readPieces().flatMap(({ file }) => (own.test(file) ? file : [])));
}

function readPieces() {
  pieces ??= [...document.styleSheets].flatMap(fontRulesOf).flatMap(readPiece);
  return pieces;
}

function fontRulesOf(sheet: CSSStyleSheet) {
  try {
    return [...sheet.cssRules].filter((rule) => rule instanceof CSSFontFaceRule);
  } catch {
    // The browser's extensions bring sheets that no page may read.
    return [];
  }
}

function readPiece({ style, parentStyleSheet }: CSSFontFaceRule): Piece[] {
  const [, address] = /url\("?([^")]+)/.exec(style.getPropertyValue("src")) ?? [];
  if (!address) return [];
  const file = new URL(address, parentStyleSheet?.href ?? location.href).href;
  const parts = style.getPropertyValue("unicode-range").split(",");
  const ranges = parts.map((part) =>
    part
      .replace(/\s*U\+/i, "")
      .split("-")
      .map(fromHex),
  );
  return [{ ranges, file }];
}

const fromHex = (digits: string) => Number.parseInt(digits, 16);
