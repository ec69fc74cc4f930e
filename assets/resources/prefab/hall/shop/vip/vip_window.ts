import { label, sprite } from "#kit/build";
import { inner } from "#kit/panels";
import { popUp } from "#kit/windows";

const WIDTH = 620;
const HEIGHT = 800;
const TEXT_WIDTH = WIDTH - 88;

export default () =>
  popUp("vip_window", "i18n_575", { width: WIDTH, height: HEIGHT }, [
    label("welcome", "i18n_593", "heading", { top: 66, width: TEXT_WIDTH, height: 86, lineHeight: 40 }),
    inner("frame", { top: 168, width: 304, height: 304 }, [
      sprite("icon", "images/icon/vip", { width: 170, height: 170 }),
    ]),
    sprite("picture", "", { top: 180, width: 280, height: 280, active: false }),
    label("how", "i18n_594", "text", { top: 494, width: TEXT_WIDTH, height: 170, lineHeight: 34 }),
    label("warning", "i18n_595", "quiet", { bottom: 40, width: TEXT_WIDTH, height: 70, lineHeight: 30 }),
  ]);
