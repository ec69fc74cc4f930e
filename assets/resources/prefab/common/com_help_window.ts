import { label, node, part } from "#kit/build";
import { popUp } from "#kit/windows";

const WIDTH = 620;
const HEIGHT = 280;

/** Somebody who knows it all. */
const teacher = node("teacher", {
  x: -190,
  y: HEIGHT / 2 - 16,
  components: [part("Skeleton", { path: "animation/gloop/quillo", animation: "stand" })],
});

export default () =>
  popUp("com_help_window", "i18n_3", { width: WIDTH, height: HEIGHT, ribbon: "blue", behind: [teacher] }, [
    node("content", { top: 66, width: WIDTH - 100, height: 170 }, [
      label("text:lab", "", "text", { width: WIDTH - 100, lineHeight: 38 }),
    ]),
  ]);
