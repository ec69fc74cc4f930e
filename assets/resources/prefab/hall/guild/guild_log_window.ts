import { Prefab } from "#engine/prefab";
import { label, node, part, sprite } from "#kit/build";
import { inner } from "#kit/panels";
import { popUp, scrollArea } from "#kit/windows";

const PANEL_SIZE = { width: 660, height: 900 };
const LIST_BOX = { top: 66, width: 600, height: 790 };
const DAY_WIDTH = LIST_BOX.width - 12;

const column = (values: object) => part("Layout", { type: "column", fits: true, ...values });

const day = node("guild_log_item", { width: DAY_WIDTH, height: 120, components: [column({ spacing: 8 })] }, [
  label("time:lab", "", "strong", { width: DAY_WIDTH, height: 36 }),
  inner("con", { width: DAY_WIDTH, height: 70, components: [column({ padding: [20, 16, 20, 16] })] }, [
    label("log:lab", "", "text", {
      width: DAY_WIDTH - 40,
      height: 34,
      align: "left",
      overflow: "grow",
      lineHeight: 36,
    }),
  ]),
]);

const components = [part("guild_log_window", { dayPrefab: new Prefab(day) })];

export default () =>
  popUp("guild_log_window", "i18n_31710011", { ...PANEL_SIZE, ribbon: "purple", components }, [
    node("none", { width: 400, height: 200, active: false }, [
      sprite("picture", "images/icon/guild_log", { y: 40, width: 130, height: 130, opacity: 150 }),
      label("text", "i18n_421", "quiet", { y: -56, width: 400, height: 40 }),
    ]),
    scrollArea("list", { ...LIST_BOX, layout: column({ spacing: 16, alignY: "top" }) }),
  ]);
