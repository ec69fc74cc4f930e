import { ref } from "#engine/prefab";
import { bar } from "#kit/bars";
import { label, nineSlice, node, part, sprite } from "#kit/build";
import { row } from "#kit/panels";
import { outlined, textStyles } from "#kit/text";
import { PAGE_SIZE, pageList, passPage } from "./parts";

const ROW_SIZE = { width: PAGE_SIZE.width - 8, height: 136 };
const TEXT_OPTIONS = { left: 136 };
const STATUS_SIZE = { width: 150, height: 112 };

const claimButton = nineSlice("claim", "images/kit/button_green", { width: 146, height: 92 }, [
  node("glow", { x: -34, y: -12, width: 30, height: 30 }),
  label("text:lab", "i18n_201", outlined(28), { y: 20, width: 120, height: 36 }),
  node("reward", { y: -15, width: 130, height: 40 }, [
    sprite("item_icon", "", { x: -24, width: 42, height: 42 }),
    label("count:lab", "", outlined(24), { x: 24, width: 60, height: 32 }),
  ]),
]);

const lock = row("lock", { ...STATUS_SIZE, active: false }, [
  sprite("icon", "images/icon/lock", { top: 4, width: 46, height: 46 }),
  label("text:lab", "i18n_194", textStyles.label, { bottom: 8, width: STATUS_SIZE.width - 16, height: 52 }),
]);

const cell = row("battlepass_task_cell", { ...ROW_SIZE, components: [part("battlepass_task_cell")] }, [
  node("reward", { left: 14, width: 112, height: 112 }),
  nineSlice("tag", "images/kit/level_tag", { ...TEXT_OPTIONS, top: 12, width: 112, height: 32 }),
  label("title_name:lab", "", outlined(20), {
    ...TEXT_OPTIONS,
    top: 14,
    width: 112,
    height: 26,
    align: "center",
  }),
  sprite("clock", "images/icon/clock", { left: 256, top: 12, width: 30, height: 30 }),
  label("time:lab", "", textStyles.quiet, { left: 292, top: 13, width: 220, height: 30 }),
  label("task_name:lab", "", textStyles.strong, {
    ...TEXT_OPTIONS,
    top: 45,
    width: 380,
    height: 40,
    lineHeight: 25,
  }),
  node("pb_bg", { ...TEXT_OPTIONS, bottom: 13, width: 376, height: 34 }, [
    bar("pb_bar:pro", { width: 376, height: 34, color: "green", progress: 0 }),
  ]),
  label("task_pro:lab", "", outlined(20), { left: 146, bottom: 16, width: 356, height: 28, align: "center" }),
  node("status", { right: 10, ...STATUS_SIZE }, [
    node("finish", { ...STATUS_SIZE, active: false }, [
      claimButton,
      sprite("claimed", "images/icon/check", { width: 78, height: 78, active: false }),
    ]),
    lock,
  ]),
  node("click:but", {
    right: 10,
    ...STATUS_SIZE,
    components: [part("Button", { pressScale: 0.94, face: ref("^status") })],
  }),
]);

export default () => passPage("battlepass_task_page", [pageList(cell, 4, 8)]);
