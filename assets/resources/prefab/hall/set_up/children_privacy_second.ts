import { DESIGN_SIZE, part, skeleton, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { scrollingText } from "#kit/scrolling_text";
import { popUp } from "#kit/windows";

const WIDTH = 656;
const HEIGHT = 560;

const behind = [
  sprite("background", "images/login/login_bg", {
    ...DESIGN_SIZE,
    components: [part("Align", { cover: true, screen: true })],
  }),
  skeleton("sad", "animation/gloop/drizzle", { x: 0, y: HEIGHT / 2 - 18, scale: 1.2, animation: "stand" }),
];

export default () =>
  popUp("children_privacy_second", "i18n_558", { width: WIDTH, height: HEIGHT, hideClose: true, behind }, [
    scrollingText("board", "i18n_31040011", {
      y: 36,
      width: WIDTH - 56,
      height: HEIGHT - 220,
      links: [part("privacy_label")],
    }),
    button("exit:but", "blue", "i18n_561", { x: -156, bottom: 30, width: 280, height: 92, size: 30 }),
    button("agree:but", "green", "i18n_560", { x: 146, bottom: 30, width: 300, height: 92, size: 30 }),
  ]);
