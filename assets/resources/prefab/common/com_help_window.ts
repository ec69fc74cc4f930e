import { label, node, skeleton } from "#kit/build";
import { popUp } from "#kit/windows";

const WIDTH = 620;
const HEIGHT = 280;

const teacher = skeleton("teacher", "animation/gloop/quillo", {
  x: -190,
  y: HEIGHT / 2 - 16,
  animation: "stand",
});

export default () =>
  popUp("com_help_window", "i18n_3", { width: WIDTH, height: HEIGHT, ribbon: "blue", behind: [teacher] }, [
    node("content", { top: 66, width: WIDTH - 100, height: 170 }, [
      label("text:lab", "", "text", { width: WIDTH - 100, lineHeight: 38 }),
    ]),
  ]);
