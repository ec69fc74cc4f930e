import { storeView } from "./week_parts";

export default () =>
  storeView(
    "draw_hero_week_store_view",
    "draw_hero_week_store_item",
    "images/hall/activity/bannerlist/DrawHeroWeek",
  );
