import { stars } from "#kit/bars";
import { label, node, richText, sprite } from "#kit/build";
import { palette } from "#kit/palette";
import { inner, row } from "#kit/panels";
import { flat } from "#kit/text";
import { popUp, table } from "#kit/windows";

const WIDTH = 656;
const ROW_SIZE = { width: WIDTH - 48, height: 156 };
const CONDITION_WIDTH = 150;

const item = () =>
  node("promote_skill_preview_item", ROW_SIZE, [
    inner("locked", ROW_SIZE),
    row("unlocked", ROW_SIZE),
    label("level:lab", "", "heading", { left: 14, top: 26, width: CONDITION_WIDTH }),
    stars("star", 3, { left: 32, bottom: 34, size: 38 }),
    label("cond:lab", "", "quiet", { left: 14, bottom: 28, width: CONDITION_WIDTH, height: 50 }),
    richText("des:ric", flat(21, palette.text), {
      left: CONDITION_WIDTH + 34,
      y: 2,
      maxWidth: ROW_SIZE.width - CONDITION_WIDTH - 54,
      lineHeight: 26,
    }),
    inner("mask", { ...ROW_SIZE, opacity: 80 }),
  ]);

export default () =>
  popUp(
    "promote_skill_preview_window",
    "i18n_91",
    { width: WIDTH, height: 780, ribbon: "blue", panelName: "windowNode" },
    [
      sprite("frame:spr", "images/item/skill_level_1", { left: 34, top: 56, width: 112, height: 112 }),
      sprite("icon:spr", "", { left: 56, top: 77, width: 68, height: 68 }),
      sprite("skill_detail_lock", "images/icon/lock", { left: 114, top: 126, width: 46, height: 46 }),
      label("skill_name:lab", "", "heading", { left: 172, top: 70, width: 420 }),
      label("active:lab", "i18n_92", "quiet", { left: 172, top: 116, width: 420 }),
      label("cond:lab", "i18n_90", "strong", { left: 34, top: 186, width: CONDITION_WIDTH + 10 }),
      label("desc:lab", "i18n_91", "strong", { left: CONDITION_WIDTH + 58, top: 186, width: 400 }),
      table("list", item, { top: 228, ...ROW_SIZE, height: 510, values: { spacing: 10 } }),
    ],
  );
