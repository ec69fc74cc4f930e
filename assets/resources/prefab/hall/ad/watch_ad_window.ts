import { DESIGN_SIZE, label, node, skeleton, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { panel, ribbon } from "#kit/panels";

const SIZE = { width: 600, height: 420 };

const viewer = skeleton("viewer", "animation/gloop/dollop", {
  x: -170,
  y: SIZE.height / 2 - 16,
  scale: 1.1,
  animation: "stand",
});

/** Offers an ad to watch, and below that the ad-free card. */
export default () =>
  node("task_daily_ad_window", DESIGN_SIZE, [
    node("win_node", { ...SIZE }, [
      viewer,
      panel("bg", { ...SIZE }, [
        sprite("screen", "images/icon/ads", { y: 66, width: 110, height: 110 }),
        label("text", "i18n_31100002", "text", { y: -34, width: 490, height: 70, lineHeight: 34 }),
        button("cancel:but", "red", "i18n_136", { x: -144, bottom: 34, width: 232 }),
        button("ad:but", "orange", "i18n_134", {
          x: 130,
          bottom: 34,
          width: 280,
          icon: "images/kit/badge_video",
        }),
        ribbon("ribbon", "i18n_134", { y: SIZE.height / 2, width: 380, color: "orange" }),
      ]),
    ]),
    node("jump", { y: -SIZE.height / 2 - 80, width: 520, height: 100 }),
  ]);
