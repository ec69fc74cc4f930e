import { field } from "#kit/bars";
import { label, node, sprite } from "#kit/build";
import { pressable } from "#kit/buttons";
import { row } from "#kit/panels";
import { popUp } from "#kit/windows";

const WIDTH = 620;
const HEIGHT = 440;
const PAGE_SIZE = { width: WIDTH - 40, height: HEIGHT - 60 };

const star = (number: number) =>
  sprite(`star${number}`, "images/icon/star_empty", {
    x: (number - 3) * 100,
    width: 92,
    height: 92,
    components: [pressable()],
  });

/**
 * A button below the rating or the feedback. Its text has no outline, because the window changes the color of
 * some texts.
 */
const choice = (name: string, text: string, x: number) =>
  row(name, { x, bottom: 12, width: 264, height: 88, components: [pressable()] }, [
    label("name:lab", text, "strong", { width: 232, height: 60 }),
  ]);

export default () =>
  popUp("native_mark_window", "", { width: WIDTH, height: HEIGHT }, [
    node("rating", PAGE_SIZE, [
      label("title:lab", "i18n_1209", "heading", { top: 26, width: PAGE_SIZE.width - 60, height: 70 }),
      node("stars", { y: 14, width: 500, height: 92 }, [1, 2, 3, 4, 5].map(star)),
      choice("later", "i18n_1210", -142),
      choice("post", "i18n_1211", 142),
    ]),
    node("feedback", { ...PAGE_SIZE, active: false }, [
      label("title:lab", "i18n_1212", "strong", { top: 16, width: PAGE_SIZE.width - 100, height: 70 }),
      field("words", "i18n_139", { y: -4, width: PAGE_SIZE.width - 40, height: 130, maxLength: 500 }),
      choice("again", "i18n_1213", -142),
      choice("send", "i18n_1214", 142),
    ]),
  ]);
