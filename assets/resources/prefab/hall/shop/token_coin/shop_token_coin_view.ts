import { bar } from "#kit/bars";
import { label, sprite } from "#kit/build";
import { roundButton } from "#kit/buttons";
import { badge, card } from "#kit/panels";
import { banner, cellPage } from "../page";
import { sectionTitle } from "../titles";
import shopDiamondCells from "./shop_diamond_cells";
import shopTokenCoinCells from "./shop_token_coin_cells";

const cornerBadge = badge("redpoint", { x: 24, y: 22, width: 30, height: 30, active: false });

const vip = card("vip", { width: 580, height: 96 }, [
  sprite("icon:spr", "", { left: 10, width: 84, height: 84 }),
  label("level:lab", "", "strong", { left: 106, top: 12, width: 170, height: 32 }),
  bar("exp", { left: 104, bottom: 14, width: 310, height: 36, text: "", progress: 0 }),
  label("left:lab", "", "label", { right: 150, top: 14, width: 120, height: 28 }),
  roundButton("daily:but", "green", { right: 82, width: 62, icon: "images/icon/gift" }, [
    cornerBadge,
    sprite("done", "images/kit/check", { width: 46, height: 46, active: false }),
  ]),
  roundButton("add:but", "blue", { right: 12, width: 62, icon: "images/icon/plus" }, [cornerBadge]),
]);

export default () =>
  cellPage("shop_token_coin_view", banner("", [vip], { height: 100 }), [
    sectionTitle("shop_token_coin_title", "i18n_31120004", "red"),
    shopTokenCoinCells(),
    sectionTitle("shop_diamond_title", "i18n_323", "blue"),
    shopDiamondCells(),
  ]);
