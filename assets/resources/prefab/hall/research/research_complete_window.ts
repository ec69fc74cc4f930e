import { label, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { palette } from "#kit/palette";
import { popUp } from "#kit/windows";

const WIDTH = 600;
const HEIGHT = 560;

const firework = (name: string, x: number) =>
  sprite(name, "images/icon/party", { x, top: 130, width: 92, height: 92, scaleX: x < 0 ? 1 : -1 });

export default () =>
  popUp(
    "research_complete_window",
    "i18n_26",
    { width: WIDTH, height: HEIGHT, ribbon: "purple", hideClose: true },
    [
      sprite("light", "images/kit/rays", { top: 46, width: 260, height: 260, color: palette.yellow }),
      firework("firework1", -200),
      firework("firework2", 200),
      sprite("disc", "images/kit/round_purple", { top: 98, width: 156, height: 156 }),
      sprite("icon:spr", "", { top: 120, width: 106, height: 106 }),
      label("name:lab", "", "heading", { top: 308, width: WIDTH - 80 }),
      label("effect:lab", "", "gain", { top: 358, width: WIDTH - 80 }),
      button("ok:but", "green", "i18n_27", { bottom: 34, width: 260, height: 88 }),
    ],
  );
