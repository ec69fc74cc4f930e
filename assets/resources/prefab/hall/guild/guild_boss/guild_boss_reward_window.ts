import { label, node, part } from "#kit/build";
import { inner, row } from "#kit/panels";
import { popUp, table } from "#kit/windows";

const LIST_BOX = { top: 68, width: 580, height: 750 };

const cell = row("guild_boss_reward_cell", { width: LIST_BOX.width - 8, height: 104 }, [
  label("title:lab", "", "strong", { left: 24, width: 330, height: 44 }),
  node("items", {
    x: 176,
    width: 180,
    height: 90,
    components: [part("Layout", { type: "row", spacing: 10, countsScale: true })],
  }),
]);

export default () =>
  popUp("guild_boss_reward_window", "i18n_676", { width: 640, height: 860, ribbon: "green" }, [
    inner("back", { top: 62, width: LIST_BOX.width + 12, height: LIST_BOX.height + 12 }),
    table("list", cell, LIST_BOX),
  ]);
