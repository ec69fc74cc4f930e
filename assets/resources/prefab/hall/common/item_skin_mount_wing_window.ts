import { DESIGN_SIZE, label, nineSlice, node, part, sprite } from "#kit/build";
import { roundButton } from "#kit/buttons";
import { dressedGloop } from "#kit/figures";
import { inner, panel } from "#kit/panels";
import { outlined, texts } from "#kit/text";
import { scrollArea } from "#kit/windows";

const PANEL = { width: 640, height: 1000 };
const STAGE = { y: 120, width: PANEL.width - 96, height: 540 };
const SKILL = { width: PANEL.width - 64, height: 236 };
/** Size of the skill's text, beside its image. */
const TEXT_BOX = { width: SKILL.width - 190, height: 140 };

const skill = inner("skillbg", { y: -330, ...SKILL, tone: "sky" }, [
  node("content", SKILL, [
    sprite("bg", "images/item/skill_level_1", { left: 26, width: 112, height: 112 }),
    sprite("icon", "", { left: 48, width: 68, height: 68 }),
    node("name", { x: 72, y: 72, width: TEXT_BOX.width, height: 60 }, [
      label("name:lab", "", "heading", { left: 0, width: TEXT_BOX.width - 76 }),
      roundButton("magnifier:but", "blue", { right: 0, width: 60, icon: "images/icon/search" }),
    ]),
    scrollArea(
      "ScrollView",
      { x: 72, y: -36, ...TEXT_BOX, layout: part("Layout", { type: "column", alignY: "top", fits: true }) },
      [label("des:lab", "", texts.text, { width: TEXT_BOX.width, align: "left", overflow: "grow" })],
    ),
  ]),
]);

export default () =>
  node("item_skin_mount_wing_window", DESIGN_SIZE, [
    panel("panel", { ...PANEL, y: PANEL.height / 2, anchorY: 1 }),
    nineSlice("frame", "images/kit/frame_yellow", {
      y: STAGE.y,
      width: STAGE.width + 36,
      height: STAGE.height + 36,
    }),
    node("stage", { ...STAGE, components: [part("Mask")] }, [
      sprite("curtains", "images/hall/role/stage", { y: -24, width: 820, height: 684 }),
    ]),
    node("root", { y: STAGE.y - 186 }, [dressedGloop("role_wing_mount_skin")]),
    node("ui", DESIGN_SIZE, [
      nineSlice("ribbon", "images/kit/ribbon_purple", { y: PANEL.height / 2 + 2, width: 520, height: 80 }),
      label("name:lab", "", outlined(38), { y: PANEL.height / 2 + 6, width: 390, height: 64 }),
      skill,
      roundButton("close:but", "close", { x: PANEL.width / 2 - 22, y: PANEL.height / 2 - 22 }),
    ]),
  ]);
