import { label, skeleton } from "#kit/build";
import { button } from "#kit/buttons";
import { popUp } from "#kit/windows";

const WIDTH = 620;
const HEIGHT = 372;

const smith = skeleton("smith", "animation/gloop/clangus", {
  x: -190,
  y: HEIGHT / 2 - 12,
  scale: 1.15,
  animation: "stand",
});

export default () =>
  popUp(
    "native_repair_window",
    "i18n_3",
    { width: WIDTH, height: HEIGHT, hideClose: true, behind: [smith] },
    [
      label("text:lab", "i18n_8000282", "text", { top: 66, width: WIDTH - 100, height: 150, lineHeight: 38 }),
      button("left:but", "blue", "i18n_136", { x: -138, bottom: 32, width: 252, height: 92 }),
      button("right:but", "green", "i18n_27", { x: 138, bottom: 32, width: 252, height: 92 }),
    ],
  );
