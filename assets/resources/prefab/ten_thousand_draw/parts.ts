import { label, type NodeOptions, nineSlice, node, sprite } from "#kit/build";

/** Size of each page of the window. */
export const PAGE_SIZE = { width: 664, height: 760 };

/** A remaining time, with a text before it. */
export const remainingTimeLabel = (options: NodeOptions) =>
  nineSlice("time", "images/kit/pill", { ...options, width: 400, height: 46 }, [
    sprite("clock", "images/icon/clock", { left: -2, width: 46, height: 46 }),
    label("tip:lab", "", "brightSmall", { left: 52, width: 196, height: 36 }),
    label("time:lab", "", "brightSmall", { right: 16, width: 130, height: 36, align: "right" }),
  ]);

/** A page with its title, which leaves space for `remainingTimeLabel` beside it. */
export const page = (name: string, title: string, children: ReturnType<typeof node>[]) =>
  node(name, PAGE_SIZE, [
    label("title:lab", title, "heading", { left: 8, top: 4, width: 244, height: 46 }),
    ...children,
  ]);
