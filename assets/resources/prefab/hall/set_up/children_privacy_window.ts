import { part, skeleton } from "#kit/build";
import { button } from "#kit/buttons";
import { scrollingText } from "#kit/scrolling_text";
import { popUp } from "#kit/windows";

const WIDTH = 656;
const HEIGHT = 700;

const host = skeleton("host", "animation/gloop/quillo", {
  x: 190,
  y: HEIGHT / 2 - 22,
  scale: 1.1,
  scaleX: -1.1,
  animation: "stand",
});

export default () =>
  popUp(
    "children_privacy_window",
    "i18n_558",
    { width: WIDTH, height: HEIGHT, hideClose: true, behind: [host] },
    [
      scrollingText("board", "i18n_31040010", {
        y: 36,
        width: WIDTH - 56,
        height: HEIGHT - 220,
        links: [part("privacy_label")],
      }),
      button("refuse:but", "blue", "i18n_597", { left: 28, bottom: 30, width: 230, height: 92 }),
      button("agree:but", "green", "i18n_596", { right: 28, bottom: 30, width: 350, height: 92, size: 42 }),
    ],
  );
