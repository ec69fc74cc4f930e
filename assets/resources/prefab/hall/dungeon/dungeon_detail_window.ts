import type { ComponentName } from "#engine/component";
import type { NodeData } from "#engine/prefab";
import { DESIGN_SIZE, label, nineSlice, node, part, sprite } from "#kit/build";
import { button, pressable, roundButton, rowLayout } from "#kit/buttons";
import { inner, panel, ribbon } from "#kit/panels";
import { outlined, textStyles } from "#kit/text";

const WIDTH = 620;
const HEIGHT = 800;
export const WINDOW_SIZE = { width: WIDTH, height: HEIGHT };

const arrowButton = (name: string, image: string, x: number) =>
  sprite(name, `images/kit/${image}`, { x, width: 76, height: 76, components: [pressable(0.9)] });

/** Name and images of the dungeon. */
const titleContent = node("t_content", WINDOW_SIZE, [
  ribbon("ribbon", "", { y: HEIGHT / 2 + 2, width: 460, labelName: "shade" }),
  label("name:lab", "", "title", { y: HEIGHT / 2 + 6, width: 330, height: 60 }),
  sprite("cornerIcon1:spr", "", { x: -218, top: 48, width: 124, height: 142 }),
  sprite("cornerIcon2:spr", "", { top: 60, width: 210, height: 210 }),
  roundButton("btn_tip", "info", { x: 218, top: 66 }),
]);

export const levelSelector = node("lv_node", { y: 76, width: 460, height: 96 }, [
  nineSlice("state_bg:spr", "images/hall/dungeon/bg1", { width: 284, height: 84 }),
  label("des", "i18n_12", outlined(28), { x: -50, width: 130, height: 40 }),
  label("lv:lab", "1", outlined(40), { x: 62, width: 100, height: 56 }),
  arrowButton("btn_left:spr", "back", -192),
  arrowButton("btn_right:spr", "next", 192),
]);

export const ticketCount = nineSlice("progress", "images/kit/pill", { y: -190, width: 170, height: 50 }, [
  sprite("cost_icon:spr", "", { left: -4, width: 56, height: 56 }),
  label("count:lab", "0/2", "bright", { x: 20, width: 100, height: 38 }),
]);

const lampRecord = node("lamp", { y: 76, width: 520, height: 96 }, [
  label("record", "", "strong", { x: -74, width: 340, height: 40 }),
  label("des", "i18n_12", "quiet", { x: 170, y: 24, width: 120, height: 30 }),
  label("count", "1", outlined(36), { x: 170, y: -14, width: 120, height: 48 }),
]);

/** The levels, their rewards, and the tickets. */
const content = node("c_content", WINDOW_SIZE, [
  inner("lampBg", { y: 76, width: 520, height: 108, tone: "violet" }),
  levelSelector,
  lampRecord,
  inner("reward_bg", { y: -74, width: 520, height: 150 }),
  label("reward", "i18n_336", textStyles.quiet, { y: -24, width: 480, height: 32 }),
  node("type_layout", { y: -88, width: 480, height: 84, components: [rowLayout(14)] }, [
    sprite("icon:spr", "", { width: 80, height: 80 }),
    label("reward_count:lab", "", "heading", { align: "left", lineHeight: 36 }),
  ]),
  ticketCount,
]);

const BUTTON_OPTIONS = { width: 250, height: 100, size: 36 };
const AD_MARK_BOX = { x: 92, width: 38, height: 38 };

const buttons = node("b_content", WINDOW_SIZE, [
  node("Layout", { bottom: 42, width: 560, height: 110, components: [rowLayout(24)] }, [
    button("btn_sweep", "blue", "i18n_338", {
      ...BUTTON_OPTIONS,
      extra: [
        sprite("plain", "images/icon/skip", { ...AD_MARK_BOX, active: false }),
        sprite("video", "images/kit/badge_video", { ...AD_MARK_BOX, active: false }),
      ],
    }),
    button("btn_go", "green", "i18n_339", BUTTON_OPTIONS),
    button("btn_vedio", "orange", "i18n_339", {
      ...BUTTON_OPTIONS,
      extra: [sprite("icon", "images/kit/badge_video", AD_MARK_BOX)],
    }),
  ]),
  roundButton("btn_close", "close", { x: WIDTH / 2 - 22, y: HEIGHT / 2 - 22 }),
]);

/** The window in which a dungeon is entered. `middle` is between its image and the buttons. */
export const dungeonWindow = (name: ComponentName, middle: NodeData) =>
  node(name, { ...DESIGN_SIZE, components: [part(name)] }, [
    panel("windowNode", WINDOW_SIZE, [titleContent, middle, buttons]),
  ]);

export default () => dungeonWindow("dungeon_detail_window", content);
