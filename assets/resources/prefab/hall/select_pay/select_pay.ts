import { label } from "#kit/build";
import { button } from "#kit/buttons";
import { palette } from "#kit/palette";
import { outlined } from "#kit/text";
import { popUp } from "#kit/windows";

const WIDTH = 600;

export default () =>
  popUp("select_pay", "i18n_131", { width: WIDTH, height: 340, ribbon: "orange" }, [
    label("price:lab", "¥6.00", outlined(56, palette.brightYellow), {
      top: 84,
      width: WIDTH - 100,
      height: 80,
    }),
    button("friend:but", "blue", "i18n_132", { x: -134, bottom: 34, width: 246, height: 92 }),
    button("self:but", "orange", "i18n_133", { x: 134, bottom: 34, width: 246, height: 92 }),
  ]);
