import { type NodeOptions, node, sprite } from "#kit/build";

const MAX_STARS = 5;

/** The stars of a mount or a senior wing. Screens hide those that it doesn't have. */
export const starMarks = (
  name: string,
  { size, picture = "images/star/star_1", ...nodeOptions }: NodeOptions & { size: number; picture?: string },
) =>
  node(
    name,
    { width: MAX_STARS * size, height: size, ...nodeOptions },
    Array.from({ length: MAX_STARS }, (_, index) =>
      sprite(`star${index + 1}`, picture, {
        x: (index - (MAX_STARS - 1) / 2) * size,
        width: size + 2,
        height: size + 2,
      }),
    ),
  );

/** Like `starMarks`, with empty stars in place of the missing ones. */
export const starsOfFive = (name: string, options: NodeOptions & { size: number }) => [
  starMarks(`${name}_places`, { ...options, picture: "images/star/star_0" }),
  starMarks(name, options),
];
