import type { NodeData } from "#engine/prefab";
import { label, sprite } from "#kit/build";
import { button, goButton } from "#kit/buttons";
import { row } from "#kit/panels";
import { popUp } from "#kit/windows";

const WIDTH = 656;
const HEIGHT = 760;
const STEP_SIZE = { width: WIDTH - 64, height: 132 };

const step = (name: string, index: number, icon: string, text: string): NodeData =>
  row(name, { top: 158 + index * (STEP_SIZE.height + 10), ...STEP_SIZE }, [
    sprite("picture", `images/icon/${icon}`, { left: 22, width: 92, height: 92 }),
    label("text:lab", text, "text", { left: 136, width: STEP_SIZE.width - 160, height: 92 }),
  ]);

export default () =>
  popUp("ttsidebar_window", "i18n_574", { width: WIDTH, height: HEIGHT, ribbon: "blue" }, [
    label("text:lab", "i18n_12310", "strong", { top: 66, width: WIDTH - 90, height: 76 }),
    step("step1", 0, "menu", "i18n_12311"),
    step("step2", 1, "gloops", "i18n_12312"),
    step("step3", 2, "gift", "i18n_12314"),
    goButton("go", { bottom: 34, width: 300, height: 96 }),
    button("claim", "green", "i18n_267", { bottom: 34, width: 300, height: 96 }),
  ]);
