import { node, part, sprite } from "#kit/build";

const MARK = 28;
const MOST_MARKS = 3;

/** Thumbs up, which show how strongly an attribute is recommended. */
export const thumbs = (place: { left?: number; right?: number; x?: number; y?: number }) =>
  node(
    "recommend",
    {
      ...place,
      width: MOST_MARKS * MARK,
      height: MARK,
      components: [part("Layout", { type: "row", alignX: "right" })],
    },
    Array.from({ length: MOST_MARKS }, (_, index) =>
      sprite(`mark${index + 1}`, "images/icon/like", { width: MARK, height: MARK }),
    ),
  );

/** Grade of an attribute, such as "SSS". */
export const gradeBadge = (place: { left?: number; x?: number }) =>
  sprite("quality:spr", "images/item/quality_E", { ...place, width: 74, height: 44 });
