import type { NodeData } from "#engine/prefab";
import { label } from "#kit/build";
import { roundButton } from "#kit/buttons";
import { row } from "#kit/panels";
import { popUp } from "#kit/windows";
import { guildIcon } from "./parts";

const ROW_SIZE = { width: 600, height: 122 };

const line = (name: string, caption: string, index: number, value: NodeData) =>
  row(name, { ...ROW_SIZE, top: 66 + index * (ROW_SIZE.height + 14) }, [
    label("caption", caption, "quiet", { left: 26, y: 32, width: 400, height: 32 }),
    value,
    roundButton("edit", "blue", { x: 240, width: 76, icon: "images/icon/edit" }),
  ]);

const value = (lines = 1) =>
  label("value:lab", "", "strong", {
    left: 26,
    y: lines > 1 ? -18 : -14,
    width: 460,
    height: lines > 1 ? 64 : 44,
    lineHeight: 30,
  });

export default () =>
  popUp("guild_setting_window", "i18n_634", { width: 660, height: 660, ribbon: "blue" }, [
    line("name", "i18n_31710025", 0, value()),
    line("notice", "i18n_31710026", 1, value(2)),
    line("icon", "i18n_31710023", 2, guildIcon("picture:spr", { x: 120, width: 96 })),
    line("joining", "i18n_31710024", 3, value()),
  ]);
