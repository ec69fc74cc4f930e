import { label, node, part, skeleton, sprite } from "#kit/build";
import { button, goButton } from "#kit/buttons";
import { row } from "#kit/panels";
import { popUp } from "#kit/windows";

const WIDTH = 580;
const HEIGHT = 760;
const ROW_HEIGHT = 104;

const adviceRow = (index: number) =>
  row(`item${index + 1}`, { width: WIDTH, height: ROW_HEIGHT }, [
    sprite("icon", "", { left: 20, width: 72, height: 72 }),
    label("text:lab", "", "strong", { left: 112, width: 290, height: 76 }),
    goButton("go:but", { right: 18, width: 140, height: 74 }),
  ]);

/** A dizzy gloop that looks over the edge. */
const defeatedGloop = skeleton("loser", "animation/gloop/dollop", {
  y: HEIGHT / 2 - 14,
  scale: 1.1,
  animation: "dizzy",
});

export default () =>
  popUp(
    "fight_result_fail",
    "i18n_31340001",
    { height: HEIGHT, ribbon: "purple", closeName: "btn_close", behind: [defeatedGloop] },
    [
      label("text", "i18n_12386", "text", { y: 276, width: WIDTH, height: 60 }),
      node(
        "items",
        { y: 10, width: WIDTH, height: 460, components: [part("Layout", { type: "column", spacing: 12 })] },
        [0, 1, 2, 3].map(adviceRow),
      ),
      button("btn", "blue", "i18n_699", { y: -308, width: 260, height: 84 }),
    ],
  );
