import type { Color } from "../color";

/** A part of a text that can be tapped. */
export interface RichLink {
  /** Method of a component on the text's node. */
  handler: string;
  param: string;
}

/** Styles set by the tags around a piece. All others are those of the whole text. */
export interface RichLook {
  color?: Color;
  size?: number;
  outline?: Color;
  outlineWidth?: number;
  bold?: boolean;
  underline?: boolean;
  link?: RichLink;
}

export interface RichImage {
  path: string;
  width?: number;
  height?: number;
}

/** A text of one style, or an image. */
export interface RichPiece {
  /** May contain newlines. */
  text: string;
  look: RichLook;
  /** Image that is shown instead of a text. */
  image?: RichImage;
}

const colorNames: Record<string, Color> = {
  black: "#000000",
  white: "#ffffff",
  red: "#ff0000",
  green: "#00ff00",
  blue: "#0000ff",
  yellow: "#ffff00",
  orange: "#ffa500",
  gray: "#808080",
  grey: "#808080",
};

const TAG_PATTERN = /<(\/?)(color|size|outline|img|link|br|b|u)((?:[\s=][^<>]*?)?)\s*(\/?)>/y;
const VALUE_PATTERN = /(\w*)\s*=\s*(?:"([^"]*)"|'([^']*)'|([^\s"']+))/g;
const CHARACTERS_BY_ENTITY: Record<string, string> = { "&lt;": "<", "&gt;": ">", "&amp;": "&" };

/** Escapes a text that a player has typed, so that a rich text shows it as it was typed. */
export function escapeMarkup(text: string) {
  return text.replace(/&/g, "&amp;").replace(/</g, "&lt;").replace(/>/g, "&gt;");
}

/**
 * Splits a text into pieces of one style each. A tag without an end applies to the rest of the text. Anything
 * that isn't a valid tag is treated as text. Tags:
 * `<color=#rrggbb>`, `<size=28>`, `<outline color=black width=3>`, `<b>`, `<u>`, `<br/>`,
 * `<link handler=onClick param=1>`, `<img=path width=40 height=40/>`.
 */
export function parseMarkup(markup: string): RichPiece[] {
  const pieces: RichPiece[] = [];
  const openTags: { tag: string; look: RichLook }[] = [];
  let text = "";
  const endPiece = (image?: RichImage) => {
    const look: RichLook = Object.assign({}, ...openTags.map((each) => each.look));
    if (text)
      pieces.push({ text: text.replace(/&(?:lt|gt|amp);/g, (entity) => CHARACTERS_BY_ENTITY[entity]), look });
    if (image) pieces.push({ text: "", look, image });
    text = "";
  };
  const readTag = ([, closes, tag, attributeText, alone]: string[]): boolean => {
    if (closes) {
      const at = openTags.findLastIndex((each) => each.tag === tag);
      if (at < 0 || attributeText) return false;
      endPiece();
      openTags.splice(at, 1);
      return true;
    }
    const values = parseValues(attributeText);
    if (tag === "br") text += "\n";
    else if (tag === "img") {
      const image = parseImage(values);
      if (!image) return false;
      endPiece(image);
    } else {
      const look = alone ? undefined : parseLook(tag, values);
      if (!look) return false;
      endPiece();
      openTags.push({ tag, look });
    }
    return true;
  };

  for (let at = 0; at < markup.length; ) {
    TAG_PATTERN.lastIndex = at;
    const found = markup[at] === "<" ? TAG_PATTERN.exec(markup) : null;
    if (found && readTag(found)) at += found[0].length;
    else text += markup[at++];
  }
  endPiece();
  return pieces;
}

/** Returns a tag's values by name. The one that directly follows the tag's name is under "". */
function parseValues(text: string) {
  const values: Record<string, string | undefined> = {};
  for (const [, name, ...forms] of text.matchAll(VALUE_PATTERN))
    values[name] = forms.find((form) => form !== undefined);
  return values;
}

function parseColor(text = ""): Color | undefined {
  const color = text.toLowerCase();
  return /^#([\da-f]{6}|[\da-f]{8})$/.test(color) ? color : colorNames[color];
}

function parseLook(tag: string, values: Record<string, string | undefined>): RichLook | undefined {
  const { "": value, width = "2", handler, param = "" } = values;
  const color = parseColor(tag === "color" ? value : values.color);
  if (tag === "b") return { bold: true };
  if (tag === "u") return { underline: true };
  if (tag === "color") return color ? { color } : undefined;
  if (tag === "size") return Number(value) > 0 ? { size: Number(value) } : undefined;
  if (tag === "link") return handler ? { link: { handler, param } } : undefined;
  return color && Number(width) >= 0 ? { outline: color, outlineWidth: Number(width) } : undefined;
}

function parseImage({ "": path, src = path, width, height }: Record<string, string | undefined>) {
  return src
    ? { path: src, width: Number(width) || undefined, height: Number(height) || undefined }
    : undefined;
}
