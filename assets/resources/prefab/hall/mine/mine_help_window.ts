import { label, node, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { row } from "#kit/panels";
import { popUp } from "#kit/windows";

const WIDTH = 640;
const HEIGHT = 760;

const line = (name: string, top: number, imageName: string, text: string) =>
  row(name, { top, width: WIDTH - 76, height: 150 }, [
    sprite("picture", `images/${imageName}`, { left: 22, width: 104, height: 104 }),
    label("text:lab", text, "text", {
      left: 150,
      width: WIDTH - 252,
      height: 124,
      overflow: "shrink",
      lineHeight: 32,
    }),
  ]);

const page = (name: string, lines: [picture: string, text: string][]) =>
  node(
    name,
    { width: WIDTH, height: HEIGHT },
    lines.map(([picture, text], i) => line(`line${i + 1}`, 76 + i * 166, picture, text)),
  );

export default () =>
  popUp("mine_help_window", "i18n_154", { width: WIDTH, height: HEIGHT, ribbon: "orange" }, [
    page("page1", [
      ["hall/mine/ore_11080021", "i18n_473"],
      ["hall/mine/pickaxe", "i18n_475"],
      ["hall/mine/ore_11080020", "i18n_478"],
    ]),
    page("page2", [
      ["hall/mine/drill", "i18n_476"],
      ["hall/mine/dynamite", "i18n_477"],
      ["icon/research", "i18n_479"],
    ]),
    button("next:but", "green", "i18n_474", { bottom: 36, width: 260, height: 88 }),
  ]);
