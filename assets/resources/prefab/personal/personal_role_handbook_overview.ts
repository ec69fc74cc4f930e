import { label, node, part } from "#kit/build";
import { pressable } from "#kit/buttons";
import { badge, row } from "#kit/panels";
import { popUp, table } from "#kit/windows";

const WIDTH = 680;
const HEIGHT = 980;
const CELL_SIZE = { width: WIDTH - 52, height: 184 };

const cell = row("personal_role_handbook_overview_cell", { ...CELL_SIZE, components: [pressable(0.98)] }, [
  label("name:lab", "", "strong", { left: 20, top: 14, width: 250 }),
  label("level:lab", "", "quiet", { left: 280, top: 16, width: 130 }),
  label("bonus:lab", "", "gain", { right: 40, top: 16, width: 180, align: "right" }),
  node("content", {
    left: 20,
    bottom: 20,
    width: CELL_SIZE.width - 40,
    height: 104,
    components: [part("Layout", { type: "row", spacing: 12, alignX: "left" })],
  }),
  badge("redpoint", { right: -4, top: -6, width: 36, height: 36, active: false }),
]);

export default () =>
  popUp("personal_role_handbook_overview", "i18n_65", { width: WIDTH, height: HEIGHT, ribbon: "orange" }, [
    table("list", cell, {
      bottom: 28,
      width: CELL_SIZE.width + 14,
      height: HEIGHT - 96,
      values: { spacing: 12, PaddingUp: 4 },
    }),
  ]);
