import { DESIGN_SIZE, label, node, richText, skeleton, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { palette } from "#kit/palette";
import { ribbon } from "#kit/panels";

export default () =>
  node("personal_role_skill_unlock", DESIGN_SIZE, [
    node("windowNode", { width: 720, height: 1180 }, [
      sprite("unlock_light", "images/hall/role/light", {
        y: 200,
        width: 2000,
        height: 2000,
        opacity: 64,
        color: palette.yellow,
      }),
      skeleton("role", "", { y: 106, scale: 1.7 }),
      ribbon("ribbon", "i18n_85", { y: 510, width: 540, height: 92, color: "orange" }),
      label("level:lab", "", "button", { y: 56, width: 640 }),
      sprite("icon", "", { y: -70 }),
      label("unlock:lab", "", "title", { y: -196, width: 640 }),
      richText("des:ric", "bright", { y: -300, maxWidth: 600, lineHeight: 36, align: "center" }),
      button("ok_btn", "green", "i18n_27", { bottom: 40, width: 300, height: 100 }),
    ]),
  ]);
