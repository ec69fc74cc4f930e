import { DESIGN_SIZE, label, nineSlice, node, sprite } from "#kit/build";

const BUBBLE_SIZE = { width: 384, height: 150 };

const limitLine = (name: string, text: string, y: number) =>
  node(name, { y, width: BUBBLE_SIZE.width - 44, height: 40 }, [
    sprite("icon", "images/item/item_11021011", { left: 0, width: 34, height: 34 }),
    label("title", text, "text", { left: 42, width: 196, height: 34 }),
    label("count:lab", "", "strong", { right: 0, width: 100, height: 34, align: "right" }),
  ]);

/** The daily limits for free cookies, in a bubble below the button that opens it. */
export default () =>
  node("cookie_factory_limit_window", DESIGN_SIZE, [
    node("window", {}, [
      nineSlice("bubble", "images/kit/bubble", { x: 106, y: -112, ...BUBBLE_SIZE }),
      sprite("arrow", "images/kit/tip_arrow", { y: -30, width: 46, height: 32, scale: 1, angle: 180 }),
      { ...limitLine("idle", "i18n_218", -90), x: 106 },
      { ...limitLine("mine", "i18n_154", -134), x: 106 },
    ]),
  ]);
