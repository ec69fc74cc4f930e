import { bar } from "#kit/bars";
import { label, sprite } from "#kit/build";
import { type InnerTone, inner } from "#kit/panels";
import { popUp } from "#kit/windows";

const WIDTH = 600;
const HEIGHT = 560;
const LINE_SIZE = { width: WIDTH - 80, height: 74 };

const bonus = (name: string, icon: string, text: string, tone: InnerTone, top: number) =>
  inner(name, { ...LINE_SIZE, top, tone }, [
    sprite("icon", `images/hall/upgrade/${icon}`, { left: 16, width: 50, height: 50 }),
    label("name", text, "strong", { left: 82, width: 240, height: 38 }),
    label("value:lab", "", "gain", { right: 24, width: 120, height: 36, align: "right" }),
  ]);

export default () =>
  popUp("video_vip_window", "i18n_257", { width: WIDTH, height: HEIGHT, ribbon: "purple" }, [
    label("about", "i18n_258", "quiet", { top: 66, width: LINE_SIZE.width, height: 62, lineHeight: 30 }),
    label("level:lab", "", "heading", { top: 140, width: LINE_SIZE.width, height: 42 }),
    bonus("attack", "attack", "i18n_17", "peach", 196),
    bonus("life", "hp", "i18n_120", "rose", 282),
    sprite("ads", "images/icon/ads", { left: 40, bottom: 78, width: 64, height: 64 }),
    bar("progress", {
      right: 40,
      bottom: 84,
      width: LINE_SIZE.width - 80,
      height: 50,
      text: "",
      labelName: "count:lab",
    }),
  ]);
