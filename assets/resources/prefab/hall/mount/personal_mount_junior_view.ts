import { bar } from "#kit/bars";
import { label, type NodeOptions, nineSlice, node, sprite } from "#kit/build";
import { badgedButton, button, roundButton } from "#kit/buttons";
import { inner, plate } from "#kit/panels";
import { outlined } from "#kit/text";
import { figureStage, nameBoard, PAGE_SIZE } from "./stages";

const STAGE_SIZE = { width: PAGE_SIZE.width, height: 440 };
const LEVEL_COUNT = 10;
const STAR_WIDTH = 54;
const BLOCK_AREA = { width: 288, height: 158, top: 582 };

/** The bonuses of a level: the current one, or the next. */
const bonusBlock = (name: string, tone: "sand" | "leaf", options: NodeOptions) =>
  inner(name, { ...BLOCK_AREA, tone, ...options }, [
    label("level:lab", "", "heading", { top: 12, width: BLOCK_AREA.width - 40 }),
    ...[1, 2].flatMap((line) => {
      const top = 22 + line * 40;
      return [
        label(`name${line}:lab`, "", "text", { left: 24, top, width: 110 }),
        label(`value${line}:lab`, "", name === "next" ? "gain" : "strong", {
          right: 24,
          top,
          width: 124,
          height: 34,
          align: "right",
        }),
      ];
    }),
  ]);

export default () =>
  node("personal_mount_junior_view", PAGE_SIZE, [
    figureStage("mountView", { top: 4, ...STAGE_SIZE }, [
      nameBoard("namebg", "mount_name:lab", { y: STAGE_SIZE.height / 2 - 38, width: 400 }),
      plate("tierPlate", { left: 18, top: 16, width: 94, height: 72 }),
      label("title:lab", "i18n_11768", outlined(20), {
        left: 24,
        top: 22,
        width: 82,
        height: 28,
        align: "center",
      }),
      label("tier:lab", "", outlined(22), { left: 24, top: 49, width: 82, height: 34, align: "center" }),
      plate("bonusPlate", { y: STAGE_SIZE.height / 2 - 98, width: 380, height: 42 }),
      label("bonus:lab", "", outlined(22), { y: STAGE_SIZE.height / 2 - 98, width: 360, height: 34 }),
      sprite("locked", "images/icon/lock", { y: -40, width: 96, height: 96 }),
      button("onMount", "green", "i18n_11771", { right: 20, bottom: 20, width: 190, height: 76, size: 27 }),
    ]),
    roundButton("btn_help", "info", { right: 18, top: 20, width: 56 }),
    button("btn_senior", "purple", "i18n_11848", { left: 20, top: 348, width: 190, height: 76, size: 25 }),
    node(
      "stars",
      { top: 456, width: LEVEL_COUNT * STAR_WIDTH, height: STAR_WIDTH },
      Array.from({ length: LEVEL_COUNT }, (_, index) =>
        sprite(`level_star_${index + 1}:spr`, "images/star/star_0", {
          x: (index - (LEVEL_COUNT - 1) / 2) * STAR_WIDTH,
          width: STAR_WIDTH,
          height: STAR_WIDTH,
        }),
      ),
    ),
    bar("progress", { top: 520, width: PAGE_SIZE.width - 16, height: 46, color: "green", text: "" }),
    bonusBlock("cur", "sand", { left: 8 }),
    sprite("arrow", "images/icon/arrow_right", { top: 640, width: 44, height: 44 }),
    bonusBlock("next", "leaf", { right: 8 }),
    nineSlice("break", "images/kit/fill_orange", { top: 590, width: 178, height: 42 }, [
      label("text", "i18n_54", outlined(21), { width: 160, height: 30 }),
    ]),
    badgedButton("btn_upgrade_once", "green", "i18n_10420", {
      bottom: 20,
      width: 340,
      height: 116,
      size: 36,
      cost: { icon: "", text: "x1" },
    }),
    label("max", "i18n_67", "heading", { bottom: 60, width: 400 }),
  ]);
