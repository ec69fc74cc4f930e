import { type NodeOptions, node, skeleton, sprite } from "#kit/build";

export const FARM_FOLDER = "images/farm/";

/** A bubble above a plot of the farm. It shows one of the icons in `icons`. */
export const prompt = (name: string, icons: Record<string, string>, options: NodeOptions) =>
  node(name, options, [
    sprite("bubble", `${FARM_FOLDER}bubble`, { width: 72, height: 72, active: false }, [
      ...Object.entries(icons).map(([iconName, path]) =>
        sprite(iconName, path, { y: 6, width: 42, height: 42, active: false }),
      ),
    ]),
  ]);

/** A hidden figure, positioned by the point from which it grows. */
export const figure = (name: string, options: NodeOptions & { path?: string } = {}) => {
  const { path = "", ...nodeOptions } = options;
  return skeleton(name, path, { active: false, ...nodeOptions });
};
