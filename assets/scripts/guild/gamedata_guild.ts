import "./guild_settings";
import { bus } from "#scripts/client_core/modules/business";
import { GuildBadges } from "./guild_badges";

/** A boss in battle, and what the whole guild had done to him when the fight began. */
interface BossFight {
  id: number;
  damage: number;
}

/** The player's guild, for everybody who asks. */
export class GuildManagerClass extends GuildBadges {
  private bossFight?: BossFight;

  getCurBossId() {
    return this.gameGuildInfo?.GuildExpeditionBossManager.CurBossId ?? 1;
  }

  setBattleBossData(fight: BossFight) {
    this.bossFight = fight;
  }

  getBattleBossData() {
    return this.bossFight;
  }
}

export const GuildManager = new GuildManagerClass();

bus.setModule("GuildManager", GuildManager);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    GuildManager: GuildManagerClass;
  }
}
