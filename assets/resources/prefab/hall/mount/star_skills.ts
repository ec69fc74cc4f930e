import { Prefab } from "#engine/prefab";
import { label, nineSlice, node, part, richText, sprite } from "#kit/build";
import { outlined } from "#kit/text";
import { popUp, scrollArea } from "#kit/windows";
import { starMarks } from "./parts";

const WIDTH = 656;
const ROW_SIZE = { width: WIDTH - 64, height: 120 };
const STARS_WIDTH = 130;

/** The skill that a star unlocks. The blue row is dark until the player has the star. */
export const starSkillRow = (name: string) =>
  node(name, ROW_SIZE, [
    nineSlice("unlock_bg", "images/kit/fill_blue", ROW_SIZE),
    nineSlice("mask", "images/kit/dark", ROW_SIZE),
    starMarks("stars", { left: 16, size: 25 }),
    richText("des:ric", outlined(22), {
      left: 24 + STARS_WIDTH,
      maxWidth: ROW_SIZE.width - STARS_WIDTH - 48,
      lineHeight: 28,
    }),
  ]);

/** A window with the skills of a mount or a wing, with a row for each star. */
export const starSkillWindow = (name: string, rowName: string) => {
  const previewItemPfb = new Prefab(starSkillRow(rowName));
  const components = [
    part("ui_component", { dependsPfbsToThis: [{ key: "previewItemPfb", prefabItem: previewItemPfb }] }),
  ];
  return popUp(
    name,
    "i18n_91",
    { width: WIDTH, height: 860, ribbon: "blue", panelName: "windowNode", components },
    [
      node("skill", { left: 34, top: 58, width: 112, height: 112 }, [
        sprite("bg", "images/item/skill_level_1", { width: 112, height: 112 }),
        sprite("icon", "", { width: 68, height: 68 }),
      ]),
      label("skill_name:lab", "", "heading", { left: 170, top: 92, width: 440 }),
      scrollArea("scrollview", {
        bottom: 34,
        ...ROW_SIZE,
        height: 630,
        layout: part("Layout", { type: "column", spacing: 10, alignY: "top", fits: true }),
      }),
    ],
  );
};
