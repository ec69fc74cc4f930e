import { DESIGN_SIZE, label, node, skeleton, sprite } from "#kit/build";
import { button, pressable, roundButton, rowLayout } from "#kit/buttons";
import { bottomSheet, plate } from "#kit/panels";
import { fill, table } from "#kit/windows";
import { templeProgress } from "./progress";

const SHEET_HEIGHT = 400;
const SKILL_WIDTH = 120;
/** Size of the list of skills. It shows as many as fit, and shrinks if there are fewer. */
const SKILL_LIST_SIZE = { width: 650, height: SKILL_WIDTH };
const BUTTON_OPTIONS = { bottom: 30, width: 340, height: 96, size: 36 };
const SUMMON_ANIMATION_FOLDER = "animation/ui_yinglingdian_zhaohuan";

const skill = () =>
  node("role_temple_skill", { width: SKILL_WIDTH, height: SKILL_WIDTH }, [
    sprite("frame:spr", "images/item/skill_level_1", { width: 112, height: 112 }),
    sprite("icon:spr", "", { width: 68, height: 68, y: 1 }),
    node("preview:but", { width: SKILL_WIDTH, height: SKILL_WIDTH, components: [pressable()] }),
  ]);

export default () =>
  node("role_temple_view", { ...DESIGN_SIZE, components: [fill()] }, [
    node("stage", DESIGN_SIZE, [
      skeleton("background:ske", `${SUMMON_ANIMATION_FOLDER}/ui_yinglingdian_bj_ani`, {
        animation: "animation",
      }),
      skeleton("role:ske", "", { y: -146, scale: 1.5 }),
    ]),
    plate("plate", { y: 392, width: 330, height: 58, components: [rowLayout(12)] }, [
      sprite("quality:spr", "images/item/quality_SSS", { width: 76, height: 45 }),
      label("name:lab", "", "bright"),
    ]),
    bottomSheet("windowNode", { left: 0, right: 0, height: SHEET_HEIGHT }, [
      label("title:lab", "i18n_15392", "heading", { top: 26, width: 520, height: 40 }),
      roundButton("help:but", "info", { right: 24, top: 18, width: 56 }),
      table("skills", skill, { top: 66, ...SKILL_LIST_SIZE, horizontal: true }),
      templeProgress({ top: 202, width: 560 }),
      button("fragment:but", "green", "i18n_15435", { ...BUTTON_OPTIONS, icon: "images/icon/fragment" }),
      button("summon:but", "orange", "i18n_272", { ...BUTTON_OPTIONS, active: false }),
    ]),
    skeleton("summon:ske", `${SUMMON_ANIMATION_FOLDER}/ui_shendian_zhaohuan`, {
      ...DESIGN_SIZE,
      active: false,
    }),
  ]);
