import { label, skeleton, sprite } from "#kit/build";
import { popUp } from "#kit/windows";

const HEIGHT = 520;

const host = skeleton("host", "animation/gloop/dollop", { y: HEIGHT / 2 - 14, scale: 1.2, animation: "win" });

export default () =>
  popUp("free_ad_week_window", "i18n_8001799", { width: 600, height: HEIGHT, behind: [host] }, [
    sprite("rays", "images/kit/rays", { y: 60, width: 300, height: 300, opacity: 170 }),
    sprite("ads", "images/icon/ads", { y: 60, width: 160, height: 160 }),
    sprite("free", "images/icon/ad_free", { x: 66, y: 4, width: 84, height: 84 }),
    label("text", "i18n_8001800", "strong", { y: -106, width: 500, height: 110, lineHeight: 36 }),
    label("hint", "i18n_168", "quiet", { bottom: 30, width: 500, height: 34 }),
  ]);
