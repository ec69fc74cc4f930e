import { field } from "#kit/bars";
import { sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { popUp } from "#kit/windows";

const WIDTH = 600;
const HEIGHT = 430;

export default () =>
  popUp("cd_key_window", "i18n_578", { width: WIDTH, height: HEIGHT, ribbon: "orange" }, [
    sprite("ticket", "images/icon/gift_code", { top: 58, width: 110, height: 110 }),
    field("code", "i18n_606", { top: 180, width: WIDTH - 100, height: 76 }),
    button("confirm", "green", "i18n_176", { bottom: 36, width: 280, height: 96 }),
  ]);
