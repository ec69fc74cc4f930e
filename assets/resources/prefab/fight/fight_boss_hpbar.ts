import { hpBar } from "./fight_hpbar";

/** Shown above a boss whose fight has no health bar at the top of the strip. */
export default () => hpBar("fight_bossBar", "fight_boss_hpbar_comp", { width: 190, height: 24, rim: 5 });
