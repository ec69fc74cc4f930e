import { label, node, sprite } from "#kit/build";
import { button, rowLayout } from "#kit/buttons";
import { popUp } from "#kit/windows";
import { coins, items } from "./reward_parts";

const WIDTH = 640;
const HEIGHT = 590;

export default () =>
  popUp(
    "idle_extra_reward_window",
    "i18n_195",
    { width: WIDTH, height: HEIGHT, ribbon: "orange", closeName: "btn_close" },
    [
      coins({ top: 80 }),
      ...items(156, 2),
      node("jump", { bottom: -110, width: WIDTH - 80, height: 100 }),
      button("btn_extra", "orange", "", {
        bottom: 34,
        width: 300,
        height: 108,
        extra: [
          node("line", { width: 270, height: 60, components: [rowLayout(12)] }, [
            sprite("video", "images/kit/badge_video", { width: 54, height: 54 }),
            label("title", "i18n_325", "bigButton"),
          ]),
        ],
      }),
    ],
  );
