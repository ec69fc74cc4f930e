import { hpBar } from "./fight_hpbar";

/** Health bar above a boss's head, for fights that have none at the top. */
export default () => hpBar("fight_bossBar", "fight_boss_hpbar_comp", { width: 190, height: 24, rim: 5 });
