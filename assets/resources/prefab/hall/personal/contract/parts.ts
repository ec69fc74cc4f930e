import { node, part, sprite } from "#kit/build";

const MARK_SIZE = 28;
const MAX_MARKS = 3;

/** Thumbs up, which show how strongly an attribute is recommended. */
export const thumbs = (place: { left?: number; right?: number; x?: number; y?: number }) =>
  node(
    "recommend",
    {
      ...place,
      width: MAX_MARKS * MARK_SIZE,
      height: MARK_SIZE,
      components: [part("Layout", { type: "row", alignX: "right" })],
    },
    Array.from({ length: MAX_MARKS }, (_, index) =>
      sprite(`mark${index + 1}`, "images/icon/like", { width: MARK_SIZE, height: MARK_SIZE }),
    ),
  );

/** Grade of an attribute, such as "SSS". */
export const gradeBadge = (place: { left?: number; x?: number }) =>
  sprite("quality:spr", "images/item/quality_E", { ...place, width: 74, height: 44 });
