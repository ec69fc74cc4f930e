import { stars } from "#kit/bars";
import { label, node, sprite } from "#kit/build";
import { button, pressable, rowLayout } from "#kit/buttons";
import { palette } from "#kit/palette";
import { inner } from "#kit/panels";
import { scrollingRichText } from "#kit/scrolling_text";
import { flat } from "#kit/text";
import { popUp } from "#kit/windows";

const WIDTH = 656;
const ROW_SIZE = { width: WIDTH - 56, height: 64 };
const SKILL_SIZE = { width: ROW_SIZE.width, height: 128 };

/** A property with its old and its new value. */
export const changeRow = (name: string, text: string, tone: "peach" | "sky", options: object) =>
  inner(name, { ...ROW_SIZE, tone, ...options }, [
    label("text:lab", text, "text", { left: 20, width: 230 }),
    label("1", "", "strong", { x: 60, width: 130 }),
    sprite("arrow", "images/icon/arrow_right", { x: 146, width: 36, height: 36 }),
    label("2", "", "gain", { x: 226, width: 130 }),
  ]);

/** A new or improved skill. Its text scrolls if it is too long. */
export const skillRow = (name: string, options: object) =>
  inner(name, { ...SKILL_SIZE, tone: "sand", ...options }, [
    sprite("frame:spr", "images/item/skill_level_1", { left: 12, width: 104, height: 104 }),
    sprite("icon:spr", "images/skill/913001001", { left: 33, width: 62, height: 62 }),
    label("name:lab", "", "strong", { left: 130, top: 10, width: 250 }),
    label("kind:lab", "", "gain", { right: 18, top: 12, width: 190, align: "right" }),
    scrollingRichText(
      "des:scroll",
      { style: flat(21, palette.text), lineHeight: 26 },
      { left: 130, bottom: 8, width: SKILL_SIZE.width - 148, height: 78 },
    ),
  ]);

const costTile = (name: string) =>
  sprite(name, "images/item/quality_1", { width: 96, height: 96, components: [pressable()] }, [
    sprite("icon:spr", "images/item/item_11012002", { width: 68, height: 68, y: 6 }),
    label("num:lab", "", "brightSmall", { y: -34, width: 120, height: 28 }),
  ]);

export default () =>
  popUp("personal_role_promote_window", "i18n_54", { width: WIDTH, height: 850, ribbon: "orange" }, [
    node("stars", { top: 64, width: ROW_SIZE.width, height: 60 }, [
      stars("star1", 3, { x: -150, size: 54 }),
      sprite("arrow", "images/icon/arrow_right", { width: 52, height: 52 }),
      stars("star2", 3, { x: 150, size: 54 }),
    ]),
    changeRow("levels", "i18n_56", "sky", { top: 144 }),
    changeRow("attack", "i18n_58", "peach", { top: 218 }),
    label("skills:lab", "i18n_59", "heading", { left: 32, top: 298, width: 400 }),
    inner("none", { ...SKILL_SIZE, height: 2 * SKILL_SIZE.height + 10, tone: "sand", top: 344 }, [
      label("text:lab", "i18n_498", "quiet", { width: 400 }),
    ]),
    skillRow("skill1", { top: 344 }),
    skillRow("skill2", { top: 482 }),
    node("costs", { bottom: 138, width: ROW_SIZE.width, height: 96, components: [rowLayout(24)] }, [
      costTile("cost1"),
      costTile("cost2"),
    ]),
    button("break:but", "orange", "i18n_54", { bottom: 26, width: 400, height: 100 }),
  ]);
