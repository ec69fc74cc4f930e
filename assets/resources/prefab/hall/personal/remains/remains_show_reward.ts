import { label, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { inner } from "#kit/panels";
import { popUp } from "#kit/windows";

export default () =>
  popUp("remains_show_reward", "i18n_123", { width: 560, height: 640, ribbon: "orange", hideClose: true }, [
    inner("back", { y: 130, width: 240, height: 240, tone: "sky" }),
    sprite("icon:spr", "", { y: 130, width: 190, height: 190 }),
    label("type:lab", "", "quiet", { y: -14, width: 480 }),
    label("name:lab", "", "heading", { y: -54, width: 480 }),
    label("effect:lab", "", "text", { y: -126, width: 480, height: 96 }),
    button("btn_ok", "green", "i18n_27", { y: -236, width: 270, height: 92 }),
  ]);
