import { hpBar } from "./fight_hpbar";

/** The health bar above a boss whose fight has none at the top of the strip. */
export default () => hpBar("fight_bossBar", "fight_boss_hpbar_comp", { width: 190, height: 24, rim: 5 });
