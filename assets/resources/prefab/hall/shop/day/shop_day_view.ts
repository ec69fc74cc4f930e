import { label } from "#kit/build";
import { banner, cellPage } from "../page";
import { timedSectionTitle } from "../titles";
import shopDayItem4 from "./shop_day_item4";
import shopDayItem5 from "./shop_day_item5";

/** The page's title. It has no ribbon, because the headings of the sections have ribbons. */
const title = label("title", "i18n_320", "bright", { width: 480, height: 40 });

export default () =>
  cellPage("shop_day_view", banner("", [title], { height: 40 }), [
    timedSectionTitle("shop_day_title", "i18n_324", "blue"),
    timedSectionTitle("shop_week_title", "i18n_322", "purple"),
    shopDayItem4(),
    shopDayItem5(),
  ]);
