import { type NodeData, Prefab } from "#engine/prefab";
import { bar } from "#kit/bars";
import { label, node, part, sprite } from "#kit/build";
import { button, roundButton } from "#kit/buttons";
import { inner, plate } from "#kit/panels";
import { outlined } from "#kit/text";
import { tickBox } from "#kit/toggles";
import { popUp, table } from "#kit/windows";
import { fightCell, playerCell } from "./gvg_city_cells";

const MAP_FOLDER = "gvg/images/map/";
const WIDTH = 656;
const HEIGHT = 1010;
const INNER_WIDTH = WIDTH - 52;
const SECTION_SIZE = { width: INNER_WIDTH, height: 182 };
const SCENE_HEIGHT = 206;

/** The city in its scenery, with its owner beside it. */
const city = inner("city", { top: 62, width: INNER_WIDTH, height: SCENE_HEIGHT, tone: "leaf" }, [
  sprite("building:spr", `${MAP_FOLDER}build_3`, { x: -176, y: -62, anchorY: 0.12 }),
  sprite("banner:spr", `${MAP_FOLDER}banner_blue`, { x: -14, y: 26, width: 66, height: 91 }),
  label("owner:lab", "", "heading", { left: 328, y: 44, width: 260, height: 40 }),
  label("income:lab", "", "quiet", { left: 328, y: 8, width: 260, height: 32 }),
  bar("hp", { x: 130, y: -46, width: 300, height: 42, color: "green", text: "", progress: 1 }),
]);

const section = (type: number): NodeData =>
  node(
    `march${type}`,
    {
      ...SECTION_SIZE,
      top: 62 + SCENE_HEIGHT + 12 + type * (SECTION_SIZE.height + 8),
      components: [
        part("gvg_city_details_march_item", {
          playerCell: new Prefab(playerCell()),
          fightCell: new Prefab(fightCell()),
        }),
      ],
    },
    [
      inner("back", SECTION_SIZE),
      plate("attr_bg_1", { top: 4, width: INNER_WIDTH - 10, height: 46 }, [
        label("title", "", outlined(26), { left: 18, width: 320, height: 38 }),
        roundButton("btn_fight", "next", { right: 4, width: 46 }),
      ]),
      table("list", playerCell(), {
        bottom: 4,
        width: INNER_WIDTH - 20,
        height: 126,
        horizontal: true,
        values: { spacing: 6 },
      }),
      label("none", "i18n_31610035", "quiet", { y: -24, width: INNER_WIDTH - 60, height: 34 }),
    ],
  );

export default () =>
  popUp("gvg_city_details_window", "", { width: WIDTH, height: HEIGHT, titleName: "title:lab" }, [
    city,
    ...[0, 1, 2].map(section),
    label("state:lab", "", "strong", { x: -150, bottom: 42, width: 290, height: 40 }),
    node("auto", { x: -160, bottom: 32, width: 290, height: 60 }, [
      tickBox("tick:tog", { left: 0, width: 52 }),
      label("text", "i18n_31610034", "quiet", { left: 62, width: 226, height: 54 }),
    ]),
    button("btn_march", "green", "i18n_31610032", { x: 150, bottom: 22, width: 290, height: 84 }),
    button("btn_attack", "red", "i18n_31610033", { x: 150, bottom: 22, width: 290, height: 84, size: 29 }),
  ]);
