import { label, nineSlice, node, skeleton, sprite } from "#kit/build";
import { button, rowLayout } from "#kit/buttons";
import { palette } from "#kit/palette";
import { inner } from "#kit/panels";
import { framedScenery } from "#kit/scenery";
import { outlined } from "#kit/text";
import { popUp } from "#kit/windows";

export default () =>
  popUp("guild_boss_win_window", "i18n_626", { width: 656, height: 740, ribbon: "orange" }, [
    framedScenery(
      { width: 608, height: 300, top: 64 },
      [
        sprite("rays", "images/kit/rays", { width: 290, height: 290, opacity: 110 }),
        skeleton("boss", "", { y: -120, scale: 0.76 }),
        nineSlice("last", "images/kit/fill_red", { x: 178, y: 114, width: 230, height: 48 }, [
          label("text", "i18n_31710036", outlined(26), { y: 1, width: 200, height: 36 }),
        ]),
      ],
      "worldboss",
    ),
    inner("board", { top: 376, width: 608, height: 200, tone: "peach" }),
    label("title", "i18n_11739", "quiet", { top: 388, width: 400, height: 32 }),
    label("damage:lab", "", outlined(54, palette.brightYellow), { top: 418, width: 540, height: 70 }),
    node("reward", { top: 500, width: 560, height: 60, components: [rowLayout(10)] }, [
      sprite("icon", "images/item/item_11022004", { width: 58, height: 58 }),
      label("count:lab", "", "heading"),
    ]),
    button("sure:but", "green", "i18n_27", { bottom: 38, width: 300, height: 96 }),
  ]);
