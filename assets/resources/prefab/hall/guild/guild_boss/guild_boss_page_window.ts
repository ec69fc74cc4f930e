import { label, sprite } from "#kit/build";
import { pressable } from "#kit/buttons";
import { inner, row } from "#kit/panels";
import { outlined } from "#kit/text";
import { popUp, table } from "#kit/windows";

const LIST_BOX = { top: 68, width: 560, height: 690 };

const cell = row(
  "guild_boss_page_item",
  { width: LIST_BOX.width - 8, height: 104, components: [pressable(0.98)] },
  [
    sprite("number", "images/kit/round_purple", { x: -218, width: 78, height: 78 }, [
      label("bossId:lab", "", outlined(30), { y: 2, width: 64, height: 40 }),
    ]),
    label("name:lab", "", "strong", { left: 114, width: 280, height: 44 }),
    label("beaten", "i18n_31710039", "gain", { x: 192, width: 140, height: 36 }),
  ],
);

export default () =>
  popUp("guild_boss_page_window", "i18n_31710038", { width: 620, height: 800, ribbon: "purple" }, [
    inner("back", { top: 62, width: LIST_BOX.width + 12, height: LIST_BOX.height + 12 }),
    table("list", cell, LIST_BOX),
  ]);
