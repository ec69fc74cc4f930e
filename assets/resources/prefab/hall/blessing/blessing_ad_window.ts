import { label, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { popUp } from "#kit/windows";

export default () =>
  popUp("blessing_ad_window", "i18n_31010004", { width: 580, height: 540, ribbon: "blue" }, [
    sprite("rays", "images/kit/rays", { y: 104, width: 260, height: 260, opacity: 170 }),
    sprite("icon:spr", "", { y: 104, width: 140, height: 140 }),
    label("title:lab", "", "heading", { y: 0, width: 480, height: 44 }),
    label("text:lab", "", "text", { y: -68, width: 480, height: 80, lineHeight: 36 }),
    button("cancel:but", "red", "i18n_136", { x: -140, bottom: 36, width: 210, height: 90 }),
    button("ad:but", "orange", "i18n_134", {
      x: 122,
      bottom: 36,
      width: 268,
      height: 90,
      icon: "images/kit/badge_video",
    }),
  ]);
