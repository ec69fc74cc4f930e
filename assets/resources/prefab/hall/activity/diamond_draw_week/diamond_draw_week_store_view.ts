import { storeView, summonWeek } from "../draw_hero_week/week_parts";

export default () => storeView("diamond_draw_week_store_view", "diamond_draw_week_store_item", summonWeek);
