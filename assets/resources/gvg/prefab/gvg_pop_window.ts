import { DESIGN_SIZE, label, node, part, sprite } from "#kit/build";
import { goButton, roundButton } from "#kit/buttons";
import { inner, panel, plate, ribbon } from "#kit/panels";
import { outlined } from "#kit/text";

const WIDTH = 640;
const HEIGHT = 760;
const SCENE_SIZE = { width: WIDTH - 56, height: 330 };
const MAP_FOLDER = "gvg/images/map/";

/** The two strongholds, and the field between them. */
const scene = node("scene", { ...SCENE_SIZE, y: 158 }, [
  node("view", { ...SCENE_SIZE, components: [part("Mask", { shape: "rounded", radius: 22 })] }, [
    sprite("ground", "images/fighting_bg/grass/bg0", { y: 20, width: 700, height: 420 }),
    sprite("field", "images/fighting_bg/grass/bg3", { y: 20, width: 1000, height: 420 }),
    sprite("ours", `${MAP_FOLDER}build_4`, { x: -186, y: 6, width: 210, height: 200 }),
    sprite("theirs", `${MAP_FOLDER}build_4`, { x: 186, y: 6, width: 210, height: 200, scaleX: -1 }),
    sprite("our_team", `${MAP_FOLDER}troop`, { x: -116, y: -104, width: 176, height: 104 }),
    sprite("their_team", `${MAP_FOLDER}troop`, { x: 116, y: -104, width: 176, height: 104, scaleX: -1 }),
    sprite("swords", `${MAP_FOLDER}crossed_swords`, { y: -26, width: 124, height: 112 }),
  ]),
]);

export default () =>
  node("gvg_pop_window", DESIGN_SIZE, [
    panel("back", { width: WIDTH, height: HEIGHT }),
    scene,
    ribbon("ribbon", "i18n_29500012", { y: HEIGHT / 2 + 2, width: 460, color: "purple" }),
    plate("timer", { y: -46, width: SCENE_SIZE.width, height: 54 }, [
      node("Layout", { width: SCENE_SIZE.width - 24, height: 44 }, [
        label("time", "", outlined(26), { width: SCENE_SIZE.width - 24, height: 40 }),
      ]),
    ]),
    inner("bg_1", { y: -158, width: SCENE_SIZE.width, height: 140, tone: "violet" }, [
      node("Layout", {
        width: SCENE_SIZE.width - 20,
        height: 120,
        components: [part("Layout", { type: "row" })],
      }),
    ]),
    goButton("btn_goto", { y: 76 - HEIGHT / 2, width: 280, height: 92 }),
    roundButton("btn_close", "close", { x: WIDTH / 2 - 22, y: HEIGHT / 2 - 22 }),
  ]);
