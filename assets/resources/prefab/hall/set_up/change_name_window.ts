import { field } from "#kit/bars";
import { label, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { outlined } from "#kit/text";
import { popUp } from "#kit/windows";

const WIDTH = 600;
const HEIGHT = 420;

export default () =>
  popUp("change_name_window", "i18n_562", { width: WIDTH, height: HEIGHT, ribbon: "blue" }, [
    label("hint:lab", "i18n_563", "text", { top: 76, width: WIDTH - 100, height: 40 }),
    field("name", "i18n_565(12)", { top: 134, width: WIDTH - 120, height: 76 }),
    button("change:but", "green", "", {
      pays: true,
      bottom: 34,
      width: 320,
      height: 108,
      extra: [
        label("label:lab", "i18n_564", outlined(36), { y: 20, width: 280, height: 46 }),
        sprite("gem", "images/item/item_11011001", { x: -44, y: -16, width: 40, height: 40 }),
        label("cost:lab", "5000", outlined(26), { x: 10, y: -16 }),
      ],
    }),
  ]);
