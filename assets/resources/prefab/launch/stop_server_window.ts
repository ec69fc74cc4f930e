import { skeleton } from "#kit/build";
import { button } from "#kit/buttons";
import { scrollingText } from "#kit/scrolling_text";
import { popUp } from "#kit/windows";

const WIDTH = 656;
const HEIGHT = 660;

const smith = skeleton("smith", "animation/gloop/clangus", {
  x: -190,
  y: HEIGHT / 2 - 12,
  scale: 1.15,
  animation: "stand",
});

export default () =>
  popUp("stop_server_window", "i18n_12198", { width: WIDTH, height: HEIGHT, behind: [smith] }, [
    scrollingText("board", "", { y: 34, width: WIDTH - 56, height: HEIGHT - 214 }),
    button("confirm:but", "green", "i18n_27", { bottom: 30, width: 300, height: 92 }),
  ]);
