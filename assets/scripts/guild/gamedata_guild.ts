import { providers } from "#scripts/global/definitions/providers";
import "./guild_settings";
import { getGuildBossHealth } from "#scripts/battle/definitions/guild_boss_facts";
import { bus } from "#scripts/client_core/modules/business";
import { getBossDamageShare } from "#scripts/game_data/rules/guild_rules";
import { GuildBadges } from "./guild_badges";

/** The guild boss being fought, with the guild's total damage to it when the fight began. */
interface BossFight {
  id: number;
  damage: number;
}

/** Data manager for the player's guild, used by all features. */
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

  /**
   * Returns the health that the boss has lost in a running fight. `damage` is the player's damage so far.
   * `elapsedShare` is the share of the fight's duration that has passed.
   */
  getBossLoss(damage: number, elapsedShare: number) {
    const powers = this.gameGuildInfo?.Members.values().map(({ Fp }) => Fp) ?? [];
    return (
      getGuildBossHealth(this.bossFight?.id ?? 0) *
      elapsedShare *
      getBossDamageShare(damage / elapsedShare, Math.max(...powers))
    );
  }
}

export const GuildManager = new GuildManagerClass();

providers.getGuildLevel = () => GuildManager.gameGuildInfo?.GuildLevel;

bus.setModule("GuildManager", GuildManager);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    GuildManager: GuildManagerClass;
  }
}
