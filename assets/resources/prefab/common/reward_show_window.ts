import { label, node, part, skeleton } from "#kit/build";
import { button } from "#kit/buttons";
import { inner } from "#kit/panels";
import { popUp, scrollArea } from "#kit/windows";

const WIDTH = 624;
/** Size of the list, high enough for one row of rewards. The window adds space for more. */
const LIST_SIZE = { width: WIDTH - 56, height: 140 };
const HEIGHT = LIST_SIZE.height + 94;

/** A cheerful gloop on top of the panel. */
const friend = (name: string, x: number) =>
  skeleton(name, `animation/gloop/${name}`, {
    x,
    y: HEIGHT / 2 - 8,
    scaleX: x > 0 ? -0.8 : 0.8,
    animation: "stand",
  });

const rewards = scrollArea("list:scroll", {
  ...LIST_SIZE,
  layout: part("Layout", { type: "grid", columns: 4, spacing: [24, 18], padding: 14, fits: true }),
});

export default () =>
  popUp("reward_show_window", "i18n_376", { width: WIDTH, height: HEIGHT, y: 40, hideClose: true }, [
    node("special", { y: HEIGHT / 2 + 150, width: 150, height: 150, active: false }),
    friend("dollop", -246),
    friend("quillo", 246),
    inner("board", { ...LIST_SIZE, bottom: 28 }, [rewards]),
    label("close:lab", "i18n_168", "bright", { y: -HEIGHT / 2 - 44 }),
    button("again:but", "orange", "i18n_310", {
      y: -HEIGHT / 2 - 138,
      width: 280,
      height: 108,
      size: 32,
      cost: { icon: "images/item/item_11014001", text: "x1" },
      active: false,
    }),
  ]);
