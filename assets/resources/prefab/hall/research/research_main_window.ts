import type { ComponentName } from "#engine/component";
import { Prefab } from "#engine/prefab";
import { counter } from "#kit/bars";
import { label, nineSlice, node, part, richText, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { inner, row } from "#kit/panels";
import { outlined } from "#kit/text";
import { popUp, scrollArea } from "#kit/windows";
import circle, { techCircle } from "./research_tech_circle";

const WIDTH = 700;
const HEIGHT = 1160;
const INNER_WIDTH = WIDTH - 52;
const TREE_AREA = { top: 104, width: INNER_WIDTH, height: 590 };
const DETAIL_AREA = { top: 706, width: INNER_WIDTH, height: 262 };
const PROGRESS_AREA = { top: 978, width: INNER_WIDTH, height: 146 };
const BUTTON_OPTIONS = { x: 188, y: -70, width: 240, height: 96, size: 32 };

const layer = (name: string, type?: ComponentName) =>
  node(name, {
    width: INNER_WIDTH,
    height: TREE_AREA.height,
    anchorY: 1,
    components: type ? [part(type)] : [],
  });

const effect = (name: string, y: number) =>
  richText(name, "brightSmall", { y, width: 450, height: 34, maxWidth: 450, lineHeight: 30 });

/** A notice in place of the button, for research that is complete or locked. */
const notice = (name: string, color: string, text: string, width: number) =>
  nineSlice(
    name,
    `images/kit/button_${color}`,
    { x: 80, y: BUTTON_OPTIONS.y, width, height: BUTTON_OPTIONS.height },
    [label("label:lab", text, outlined(BUTTON_OPTIONS.size), { y: 4, width: width - 44, height: 44 })],
  );

const detail = row("detail", DETAIL_AREA, [
  techCircle("circle", { x: -232, y: 24 }),
  label("name:lab", "", "heading", { x: 80, y: 94, width: 450, height: 40 }),
  label("effect:lab", "", "text", { x: 80, y: 34, width: 450, height: 60 }),
  node("effects", { x: 80, y: 30, width: 450, height: 76 }, [
    // Put dark backgrounds behind the effects, whose texts are white and bright green.
    ...[20, -20].map((y) => nineSlice("ground", "images/kit/pill", { y, width: 450, height: 38 })),
    effect("now", 20),
    effect("next", -20),
  ]),
  notice("btn_max", "yellow", "i18n_20", BUTTON_OPTIONS.width),
  button("btn_strengthen", "green", "i18n_21", {
    ...BUTTON_OPTIONS,
    x: 80,
    cost: { icon: "images/item/item_11070004", text: "" },
  }),
  notice("btn_unlock", "grey", "i18n_22", 300),
]);

const progress = row("progress", PROGRESS_AREA, [
  sprite("clock", "images/icon/clock", { x: -274, y: 8, width: 64, height: 64 }),
  label("caption:lab", "i18n_23", "quiet", { left: 89, y: 42, width: 170 }),
  label("name:lab", "", "strong", { left: 89, y: 9, width: 170, height: 46, lineHeight: 28 }),
  label("time:lab", "", "text", { left: 89, y: -26, width: 170, components: [part("common_countdown")] }),
  button("btn_finish", "orange", "i18n_24", {
    x: 32,
    width: 176,
    height: 96,
    size: 28,
    cost: { icon: "images/item/item_11011001", text: "" },
  }),
  button("btn_ad", "blue", "", {
    x: 218,
    width: 184,
    height: 96,
    pays: true,
    extra: [
      label("skip:lab", "i18n_25", outlined(26), { y: 16, width: 156, height: 34 }),
      sprite("video", "images/kit/badge_video", { x: 78, y: 40, width: 44, height: 44 }),
      label("count:lab", "", outlined(22), { y: -22, width: 150, height: 30 }),
    ],
  }),
]);

const components = [part("research_main_window", { circlePrefab: new Prefab(circle()) })];

export default () =>
  popUp("research_main_window", "i18n_19", { width: WIDTH, height: HEIGHT, ribbon: "purple", components }, [
    counter("item_bar", { right: 36, top: 50, width: 190 }),
    inner("field", { ...TREE_AREA, tone: "violet" }),
    scrollArea("tree", TREE_AREA, [
      layer("lines", "Graphics"),
      layer("nodes"),
      layer("icons"),
      layer("labels"),
    ]),
    detail,
    inner("idle", PROGRESS_AREA, [label("text:lab", "i18n_31200001", "quiet", { width: INNER_WIDTH - 60 })]),
    progress,
  ]);
