import { label, node, part, sprite } from "#kit/build";
import { goButton } from "#kit/buttons";
import { inner } from "#kit/panels";
import { popUp } from "#kit/windows";

const WIDTH = 620;
const HEIGHT = 560;

const row = part("Layout", { type: "row", spacing: 14 });

export default () =>
  popUp("questionnaire_tip_window", "i18n_8000303", { width: WIDTH, height: HEIGHT, ribbon: "green" }, [
    sprite("picture", "images/icon/survey", { top: 58, width: 110, height: 110 }),
    label("text:lab", "i18n_31080002", "text", { top: 172, width: WIDTH - 110, height: 76 }),
    inner("board", { top: 258, width: WIDTH - 60, height: 150 }),
    node("rewards", { top: 277, width: WIDTH - 90, height: 112, components: [row] }),
    goButton("go", { bottom: 34, width: 260, height: 92 }),
  ]);
