import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import type { GameGloop } from "#scripts/entity/roster_records";
import { register_handler } from "#scripts/entity/watchers";
import { GameEventType } from "#scripts/global/facts/game_event";
import { AppConst } from "#scripts/protocol/app_const";
import { RosterLooks } from "./roster_looks";

const { MainFieldType } = AppConst;

/**
 * Everything that screens and fights ask about gloops. The server changes them, and whoever shows one hears of it
 * here; only the levels of a gloop run ahead of the server while the player feeds it.
 */
export class GameDataRoleClass extends RosterLooks {
  init() {
    register_handler("GamePlayer", "GloopManager", (_player, id, before, now) => {
      // The gloop itself tells of what changed inside it.
      if (before === now) return;
      Notifier.trigger(GameEventType.HEAD_ITEM_CHANGE, Number(id));
      Notifier.trigger(GameEventType.SYSTEM_UNLOCK);
      Notifier.trigger(GameEventType.GAME_DATA_ROLE);
    });
    register_handler("GameGloop", "Level", this.tellOfLevel);
    register_handler("GameGloop", "Exp", this.tellOfLevel);
    register_handler("GameGloop", "Star", ({ ID: gloopId }, _slot, before, star) => {
      if (star > (before || 0)) Notifier.trigger(GameEventType.ROLE_STAR_UPDATE, { gloopId, star });
    });
    register_handler("GameGloop", "ArtifactId", ({ ID: gloopId }, _slot, _before, artifactId) => {
      Notifier.trigger(GameEventType.ROLE_ARTIFACT_UPDATE, { gloopId, artifactId });
    });
    register_handler("GameGloop", "FashionId", ({ ID: gloopId }, _slot, oldId, fashionId) => {
      Notifier.trigger(GameEventType.ROLE_FASHION_UPDATE, { gloopId, fashionId, oldId });
    });
  }

  /** The captain of the main line; nothing when the player does not own him. */
  getBattleRole() {
    return this.getRoleOwnDataById(bus.gamedata_lineup.getLineByType(MainFieldType)[0]);
  }

  /** Lets the gloop fight alone in the main line. */
  emBattleRole(id: number) {
    return bus.gamedata_lineup.setHeroes([id], MainFieldType);
  }

  tellOfLevel = (gloop: GameGloop) => {
    Notifier.trigger(GameEventType.GAME_DATA_ROLE, gloop);
  };
}

export const GameDataRole = new GameDataRoleClass();

bus.setModule("gamedata_role", GameDataRole);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    gamedata_role: GameDataRoleClass;
  }
}
