import { rowButton } from "#kit/buttons";
import { popUp } from "#kit/windows";

export default () =>
  popUp("native_select_pay", "i18n_128", { width: 560, height: 350, hideClose: true, ribbon: "orange" }, [
    rowButton("wechat:but", "i18n_129", { top: 72, color: "green", letter: "W" }),
    rowButton("alipay:but", "i18n_130", { bottom: 34, color: "blue", letter: "A" }),
  ]);
