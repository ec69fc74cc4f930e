import { heroWeek, storeView } from "./week_parts";

export default () => storeView("draw_hero_week_store_view", "draw_hero_week_store_item", heroWeek);
