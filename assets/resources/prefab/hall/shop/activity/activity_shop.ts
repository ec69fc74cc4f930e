import { label, nineSlice, sprite } from "#kit/build";
import { goButton } from "#kit/buttons";
import { row } from "#kit/panels";
import { popUp, table } from "#kit/windows";
import { productCard } from "../cards";

const WIDTH = 690;
const HEIGHT = 940;
const ROW_SIZE = { width: WIDTH - 52, height: 190 };

const cell = productCard("activity_shop_item", { ...ROW_SIZE, indent: 16, isNarrow: false });

export default () =>
  popUp(
    "activity_shop",
    "i18n_269",
    { width: WIDTH, height: HEIGHT, ribbon: "orange", panelName: "winNode", closeName: "btn_close" },
    [
      nineSlice("purse", "images/kit/pill", { top: 62, width: 330, height: 54 }),
      label("owned", "i18n_270", "brightSmall", { top: 70, x: -92, width: 110, height: 38 }),
      sprite("icon:spr", "", { top: 54, x: 0, width: 74, height: 74, scale: 90 / 110 }),
      label("count:lab", "", "bright", { top: 70, x: 92, width: 110, height: 38 }),
      table("table", cell, {
        top: 130,
        width: ROW_SIZE.width,
        height: HEIGHT - 130 - 150,
        values: { spacing: 30, PaddingUp: 34, PaddingDown: 8 },
      }),
      row("daily", { bottom: 34, width: ROW_SIZE.width, height: 108 }, [
        sprite("icon", "images/icon/daily", { left: 20, width: 74, height: 74 }),
        label("title", "i18n_189", "strong", { left: 110, top: 18, width: 300, height: 36 }),
        label("text", "i18n_271", "text", { left: 110, bottom: 16, width: 330, height: 36 }),
      ]),
      goButton("jump_btn", { right: 42, bottom: 48, width: 160, height: 78 }),
    ],
  );
