import { field } from "#kit/bars";
import { label } from "#kit/build";
import { button } from "#kit/buttons";
import { outlined } from "#kit/text";
import { popUp } from "#kit/windows";

const WIDTH = 640;
const ROW_WIDTH = WIDTH - 64;

export default () =>
  popUp("debug_account_window", "登录", { width: WIDTH, height: 430, hideClose: true, ribbon: "blue" }, [
    field("id:edi", "自定义id", { top: 66, width: ROW_WIDTH, maxLength: 100 }),
    field("server:edi", "自定义测试服,置空使用30域名", { left: 32, top: 150, width: 376, maxLength: 100 }),
    button("reset:but", "blue", "启用30域名", { right: 32, top: 148, width: 190, height: 72, size: 26 }),
    button("login:but", "green", "登 录", {
      bottom: 36,
      width: 360,
      height: 116,
      extra: [label("version:lab", "", outlined(20), { y: -36, width: 320 })],
    }),
  ]);
