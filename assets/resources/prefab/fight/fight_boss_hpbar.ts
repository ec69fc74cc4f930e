import { hpBar } from "./fight_hpbar";

/** Health bar above a boss's head, for fights without a health bar at the top of the screen. */
export default () => hpBar("fight_bossBar", "fight_boss_hpbar_comp", { width: 190, height: 24, rim: 5 });
