import { label, node, sprite } from "#kit/build";
import { button, pressable } from "#kit/buttons";
import { inner, row } from "#kit/panels";
import { popUp, table } from "#kit/windows";

const PANEL_SIZE = { width: 680, height: 900 };
const LIST_BOX = { top: 166, width: 620, height: 690 };
const ROW_SIZE = { width: LIST_BOX.width - 8, height: 108 };
const ROW_LEFT = -ROW_SIZE.width / 2;

const applicant = row("guild_application_item", ROW_SIZE, [
  node("icon:spr", { x: ROW_LEFT + 58, width: 80, height: 80 }),
  label("g_name:lab", "", "strong", { left: 114, y: 22, width: 190, height: 36 }),
  label("g_time:lab", "", "quiet", { left: 114, y: -22, width: 190, height: 32 }),
  button("igonr", "red", "i18n_669", { x: 92, width: 126, height: 68 }),
  button("agree", "green", "i18n_596", { x: 231, width: 126, height: 68 }),
]);

export default () =>
  popUp("guild_application_window", "i18n_31710010", { ...PANEL_SIZE, ribbon: "orange" }, [
    row("rules", { top: 60, width: 620, height: 92, components: [pressable(0.98)] }, [
      label("type:lab", "", "strong", { left: 28, y: 16, width: 460, height: 36 }),
      label("condition:lab", "", "quiet", { left: 28, y: -20, width: 460, height: 32 }),
      sprite("edit", "images/icon/edit", { x: 264, width: 54, height: 54 }),
    ]),
    inner("back", { top: 160, width: LIST_BOX.width + 12, height: LIST_BOX.height + 12 }),
    table("list", applicant, LIST_BOX),
    node("none", { y: -40, width: 520, height: 200 }, [
      sprite("picture", "images/icon/guild_members", { y: 40, width: 130, height: 130, opacity: 150 }),
      label("text", "i18n_31710028", "quiet", { y: -56, width: 520, height: 40 }),
    ]),
  ]);
