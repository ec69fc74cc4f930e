import { label, node, SCREEN, skeleton, sprite } from "#kit/build";
import { button, inLine, pressable, roundButton } from "#kit/buttons";
import { plate, sheet } from "#kit/panels";
import { fill, table } from "#kit/windows";
import { progress } from "./progress";

const SHEET = 400;
const SKILL = 120;
/** As many as fit; a shorter list shrinks. */
const SKILLS = { width: 650, height: SKILL };
const BUTTON = { bottom: 30, width: 340, height: 96, size: 36 };
const SUMMONING = "animation/ui_yinglingdian_zhaohuan";

const skill = () =>
  node("role_temple_skill", { width: SKILL, height: SKILL }, [
    sprite("frame:spr", "images/item/skill_level_1", { width: 112, height: 112 }),
    sprite("icon:spr", "", { width: 68, height: 68, y: 1 }),
    node("preview:but", { width: SKILL, height: SKILL, components: [pressable()] }),
  ]);

export default () =>
  node("role_temple_view", { ...SCREEN, components: [fill()] }, [
    node("stage", SCREEN, [
      skeleton("background:ske", `${SUMMONING}/ui_yinglingdian_bj_ani`, { animation: "animation" }),
      skeleton("role:ske", "", { y: -146, scale: 1.5 }),
    ]),
    plate("plate", { y: 392, width: 330, height: 58, components: [inLine(12)] }, [
      sprite("quality:spr", "images/item/quality_SSS", { width: 76, height: 45 }),
      label("name:lab", "", "bright"),
    ]),
    sheet("windowNode", { left: 0, right: 0, height: SHEET }, [
      label("title:lab", "i18n_15392", "heading", { top: 26, width: 520, height: 40 }),
      roundButton("help:but", "info", { right: 24, top: 18, width: 56 }),
      table("skills", skill, { top: 66, ...SKILLS, horizontal: true }),
      progress({ top: 202, width: 560 }),
      button("fragment:but", "green", "i18n_15435", { ...BUTTON, icon: "images/icon/fragment" }),
      button("summon:but", "orange", "i18n_272", { ...BUTTON, active: false }),
    ]),
    skeleton("summon:ske", `${SUMMONING}/ui_shendian_zhaohuan`, { ...SCREEN, active: false }),
  ]);
