import { node, part, sprite } from "#kit/build";

const MARK_WIDTH = 28;
const MAX_THUMBS = 3;

/** Thumbs up, which show how strongly an attribute is recommended. */
export const thumbs = (options: { left?: number; right?: number; x?: number; y?: number }) =>
  node(
    "recommend",
    {
      ...options,
      width: MAX_THUMBS * MARK_WIDTH,
      height: MARK_WIDTH,
      components: [part("Layout", { type: "row", alignX: "right" })],
    },
    Array.from({ length: MAX_THUMBS }, (_, index) =>
      sprite(`mark${index + 1}`, "images/icon/like", { width: MARK_WIDTH, height: MARK_WIDTH }),
    ),
  );

/** Grade of an attribute, such as "SSS". */
export const gradeIcon = (options: { left?: number; x?: number }) =>
  sprite("quality:spr", "images/item/quality_E", { ...options, width: 74, height: 44 });
