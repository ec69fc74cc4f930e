import { DESIGN_SIZE, label, nineSlice, node, part, sprite } from "#kit/build";
import { roundButton } from "#kit/buttons";
import { dressedGloop } from "#kit/figures";
import { inner, panel } from "#kit/panels";
import { outlined, textStyles } from "#kit/text";
import { scrollArea } from "#kit/windows";

const PANEL_SIZE = { width: 640, height: 1000 };
const PREVIEW_AREA = { y: 120, width: PANEL_SIZE.width - 96, height: 540 };
const SKILL_SIZE = { width: PANEL_SIZE.width - 64, height: 236 };
/** Size of the skill's text, beside its image. */
const TEXT_SIZE = { width: SKILL_SIZE.width - 190, height: 140 };

const skill = inner("skillbg", { y: -330, ...SKILL_SIZE, tone: "sky" }, [
  node("content", SKILL_SIZE, [
    sprite("bg", "images/item/skill_level_1", { left: 26, width: 112, height: 112 }),
    sprite("icon", "", { left: 48, width: 68, height: 68 }),
    node("name", { x: 72, y: 72, width: TEXT_SIZE.width, height: 60 }, [
      label("name:lab", "", "heading", { left: 0, width: TEXT_SIZE.width - 76 }),
      roundButton("magnifier:but", "blue", { right: 0, width: 60, icon: "images/icon/search" }),
    ]),
    scrollArea(
      "ScrollView",
      { x: 72, y: -36, ...TEXT_SIZE, layout: part("Layout", { type: "column", alignY: "top", fits: true }) },
      [label("des:lab", "", textStyles.text, { width: TEXT_SIZE.width, align: "left", overflow: "grow" })],
    ),
  ]),
]);

export default () =>
  node("item_skin_mount_wing_window", DESIGN_SIZE, [
    panel("panel", { ...PANEL_SIZE, y: PANEL_SIZE.height / 2, anchorY: 1 }),
    nineSlice("frame", "images/kit/frame_yellow", {
      y: PREVIEW_AREA.y,
      width: PREVIEW_AREA.width + 36,
      height: PREVIEW_AREA.height + 36,
    }),
    node("stage", { ...PREVIEW_AREA, components: [part("Mask")] }, [
      sprite("curtains", "images/hall/role/stage", { y: -24, width: 820, height: 684 }),
    ]),
    node("root", { y: PREVIEW_AREA.y - 186 }, [dressedGloop("role_wing_mount_skin")]),
    node("ui", DESIGN_SIZE, [
      nineSlice("ribbon", "images/kit/ribbon_purple", {
        y: PANEL_SIZE.height / 2 + 2,
        width: 520,
        height: 80,
      }),
      label("name:lab", "", outlined(38), { y: PANEL_SIZE.height / 2 + 6, width: 390, height: 64 }),
      skill,
      roundButton("close:but", "close", { x: PANEL_SIZE.width / 2 - 22, y: PANEL_SIZE.height / 2 - 22 }),
    ]),
  ]);
