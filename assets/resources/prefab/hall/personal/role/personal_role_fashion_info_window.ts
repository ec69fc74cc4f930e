import { label, skeleton, sprite } from "#kit/build";
import { inner } from "#kit/panels";
import { popUp } from "#kit/windows";

const WIDTH = 560;
const INNER_WIDTH = WIDTH - 64;

export default () =>
  popUp("personal_role_fashion_info_window", "", { width: WIDTH, height: 660, titleName: "title:lab" }, [
    inner("field", { top: 66, width: INNER_WIDTH, height: 290, tone: "violet" }, [
      sprite("light", "images/kit/rays", { width: 260, height: 260 }),
    ]),
    skeleton("role:ske", "", { y: 6, scale: 1.3 }),
    label("hero:lab", "", "heading", { top: 370, width: INNER_WIDTH }),
    label("des:lab", "", "text", { top: 414, width: INNER_WIDTH, height: 100 }),
    inner("bonus", { bottom: 36, width: INNER_WIDTH, height: 92, tone: "leaf" }, [
      label("text:lab", "i18n_80", "quiet", { top: 10, width: INNER_WIDTH - 40 }),
      label("value:lab", "", "gain", { bottom: 12, width: INNER_WIDTH - 40 }),
    ]),
  ]);
