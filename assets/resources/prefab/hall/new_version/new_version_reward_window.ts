import { label, node, part, skeleton } from "#kit/build";
import { button, goButton } from "#kit/buttons";
import { scrollingText } from "#kit/scrolling_text";
import { popUp } from "#kit/windows";

const WIDTH = 640;
/** Height with the shortest possible text. The window adds space for more. */
const MIN_HEIGHT = 700;

const messengerGloop = skeleton("herald", "animation/gloop/captain_noodle", {
  x: -190,
  y: MIN_HEIGHT / 2 - 16,
  scale: 1.15,
  animation: "stand",
});

export default () =>
  popUp(
    "new_version_reward_window",
    "i18n_13555",
    { width: WIDTH, height: MIN_HEIGHT, behind: [messengerGloop] },
    [
      label("news:lab", "i18n_13559", "heading", { top: 76, width: WIDTH - 80, height: 44 }),
      scrollingText("board", "", { top: 132, width: WIDTH - 56, height: 144 }),
      label("gift:lab", "i18n_13557", "heading", { bottom: 340, width: WIDTH - 80, height: 44 }),
      node("reward", {
        bottom: 190,
        width: WIDTH - 80,
        height: 130,
        components: [part("Layout", { type: "row", spacing: 26 })],
      }),
      goButton("go:but", { bottom: 36, width: 340, height: 108 }),
      button("claim:but", "green", "i18n_267", { bottom: 36, width: 340, height: 108 }),
    ],
  );
