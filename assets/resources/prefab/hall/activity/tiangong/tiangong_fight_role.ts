import { bar, stars } from "#kit/bars";
import { KIT_FOLDER, label, nineSlice, node, part, sprite } from "#kit/build";
import { row } from "#kit/panels";
import { outlined, textStyles } from "#kit/text";

export const CARD_SIZE = { width: 222, height: 140 };
const TILE_WIDTH = 84;

/** A gloop beside a fight in rounds. The bar is its health or, if it only supports, its contribution. */
export default (color: "green" | "yellow" = "green") =>
  node("tiangong_fight_role", { ...CARD_SIZE, components: [part("TianGongFightRole")] }, [
    row("board", CARD_SIZE),
    node("item1", { x: -60, y: 16, width: TILE_WIDTH, height: TILE_WIDTH }, [
      nineSlice("tile", `${KIT_FOLDER}slot`, { width: TILE_WIDTH, height: TILE_WIDTH }),
      sprite("icon:spr", "", { y: 4, width: 68, height: 68 }),
      sprite("quality:spr", "", { x: -20, y: 34, width: 50, height: 30 }),
      stars("personal_role_star", 3, { y: -34, size: 24 }),
    ]),
    node("skill_count_down", { x: -60, y: 16, width: TILE_WIDTH, height: TILE_WIDTH, active: false }, [
      node("mask:spr", {
        width: TILE_WIDTH,
        height: TILE_WIDTH,
        components: [
          part("Sprite", {
            frame: "images/fight/hud/cooldown",
            mode: "filled",
            fillKind: "radial",
            fillStart: 0.25,
          }),
        ],
      }),
      label("count:lab", "", outlined(26), { width: 80, height: 34 }),
    ]),
    node("layout", { x: 44, width: 108, height: CARD_SIZE.height }, [
      label("name:lab", "", textStyles.strong, { y: 42, width: 108, height: 32 }),
      label("level:lab", "", textStyles.label, { y: 16, width: 108, height: 26 }),
    ]),
    label("power:lab", "", outlined(24), { x: 46, y: -12, width: 112, height: 32 }),
    bar("bar:pro", { y: -48, width: 200, height: 28, color, progress: 1 }),
    nineSlice("dead", `${KIT_FOLDER}dark`, { ...CARD_SIZE, active: false }, [
      sprite("icon", "images/icon/loss", { width: 76, height: 76 }),
    ]),
    nineSlice("chosen", `${KIT_FOLDER}chosen`, {
      width: CARD_SIZE.width + 8,
      height: CARD_SIZE.height + 8,
      active: false,
    }),
  ]);
