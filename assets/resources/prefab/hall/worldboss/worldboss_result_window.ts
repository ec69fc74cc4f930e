import { label, nineSlice, node, skeleton, sprite } from "#kit/build";
import { button, rowLayout } from "#kit/buttons";
import { palette } from "#kit/palette";
import { inner } from "#kit/panels";
import { framedScenery } from "#kit/scenery";
import { outlined, textStyles } from "#kit/text";
import { popUp } from "#kit/windows";

const WIDTH = 656;
const HEIGHT = 760;
const STAGE_AREA = { width: 608, height: 300, top: 64 };

export default () =>
  popUp("worldboss_result_window", "i18n_11578", { width: WIDTH, height: HEIGHT, ribbon: "orange" }, [
    framedScenery(
      STAGE_AREA,
      [
        sprite("rays", "images/kit/rays", { width: 290, height: 290, opacity: 110 }),
        skeleton("boss", "", { y: -120, scale: 0.8 }),
        nineSlice("record", "images/kit/fill_red", { x: 190, y: 114, width: 200, height: 44 }, [
          label("text", "i18n_31520005", outlined(24), { y: 1, width: 166, height: 34 }),
        ]),
      ],
      "worldboss",
    ),
    inner("board", { top: 376, width: 608, height: 214, tone: "peach" }),
    label("title", "i18n_11739", textStyles.quiet, { top: 386, width: 400, height: 32 }),
    label("damage:lab", "", outlined(54, palette.brightYellow), { top: 414, width: 540, height: 70 }),
    node("best", { top: 486, width: 560, height: 36, components: [rowLayout(10)] }, [
      label("text", "i18n_851", textStyles.quiet),
      label("value:lab", "", textStyles.strong),
    ]),
    node("place", { top: 530, width: 560, height: 50, components: [rowLayout(14)] }, [
      sprite("cup", "images/icon/ranking", { width: 48, height: 48 }),
      label("before:lab", "", textStyles.quiet),
      sprite("arrow", "images/icon/arrow_right", { width: 30, height: 30 }),
      label("now:lab", "", textStyles.heading),
    ]),
    button("ranking:but", "blue", "i18n_11552", { x: -148, bottom: 40, width: 270, height: 96 }),
    button("sure:but", "green", "i18n_27", { x: 148, bottom: 40, width: 270, height: 96 }),
  ]);
