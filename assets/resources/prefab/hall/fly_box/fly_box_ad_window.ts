import { label, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { inner } from "#kit/panels";
import { outlined } from "#kit/text";
import { popUp } from "#kit/windows";

const WIDTH = 600;
const HEIGHT = 560;
const openButton = button("ad:but", "orange", "", {
  x: 136,
  bottom: 36,
  width: 262,
  height: 92,
  extra: [
    sprite("video", "images/kit/badge_video", { x: -84, y: 4, width: 50, height: 50 }),
    label("watch", "i18n_134", outlined(28), { x: 28, y: 4, width: 160, height: 60 }),
    label("claim", "i18n_201", outlined(36), { y: 4, width: 220, height: 60 }),
  ],
});

export default () =>
  popUp("fly_box_ad_window", "i18n_302", { width: WIDTH, height: HEIGHT, ribbon: "orange" }, [
    sprite("rays", "images/kit/rays", { x: -130, y: 84, width: 280, height: 280, opacity: 170 }),
    sprite("chest:spr", "images/event/chest_4_closed", { x: -130, y: 90, width: 196, height: 166 }),
    inner("item", { x: 146, y: 96, width: 200, height: 190, tone: "peach" }, [
      sprite("icon:spr", "", { y: 22, width: 112, height: 112 }),
      label("value:lab", "", "bright", { x: 40, y: 66, width: 100, height: 36 }),
      label("count:lab", "", "bright", { y: -66, width: 180, height: 42 }),
    ]),
    label("desc:lab", "", "text", { y: -66, width: 520, height: 80 }),
    label("buff_desc:lab", "", "text", { y: -66, width: 520, height: 80, lineHeight: 36 }),
    button("cancel:but", "red", "i18n_136", { x: -146, bottom: 36, width: 220, height: 92 }),
    openButton,
  ]);
