import { field } from "#kit/bars";
import { label, node } from "#kit/build";
import { button } from "#kit/buttons";
import { outlined } from "#kit/text";
import { choices } from "#kit/toggles";
import { popUp } from "#kit/windows";

const WIDTH = 690;
const ROW_WIDTH = WIDTH - 64;

const groupOptions = { width: ROW_WIDTH };

export default () =>
  popUp("debug_server_window", "登录", { width: WIDTH, height: 1130, hideClose: true, ribbon: "blue" }, [
    choices("modes", ["关", "开启超录", "账号直登"], { ...groupOptions, top: 66 }),
    choices("servers", ["", "", "", ""], { ...groupOptions, top: 146, columns: 1 }),
    choices("routes", ["默认(根据版本号)", "v.online", "v.test", "v.sim", "v.review"], {
      ...groupOptions,
      top: 442,
      columns: 3,
    }),
    node("usual", { ...groupOptions, height: 150, top: 600 }, [
      field("server:edi", "自定义测试服,置空使用30域名", { left: 0, top: 0, width: 424, maxLength: 100 }),
      button("reset:but", "blue", "启用30域名", { right: 0, top: -2, width: 190, height: 72, size: 26 }),
      field("id:edi", "自定义id", { left: 0, bottom: 0, width: ROW_WIDTH, maxLength: 100 }),
    ]),
    node("pass", { ...groupOptions, height: 150, top: 600, active: false }, [
      field("user:edi", "账号", { top: 0, width: ROW_WIDTH }),
      field("password:edi", "密码", { bottom: 0, width: ROW_WIDTH, values: { kind: "password" } }),
    ]),
    choices("codes", ["使用社交账号", "使用自定义ID"], { ...groupOptions, top: 766, columns: 2 }),
    choices("systems", ["And", "IOS"], { width: ROW_WIDTH / 2 - 5, left: 32, top: 766 }),
    choices("clients", ["1", "2"], { width: ROW_WIDTH / 2 - 5, right: 32, top: 766 }),
    button("login:but", "green", "登 录", {
      bottom: 40,
      width: 360,
      height: 116,
      extra: [label("version:lab", "", outlined(20), { y: -36, width: 320 })],
    }),
  ]);
