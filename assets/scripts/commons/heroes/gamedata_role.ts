import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import type { GameGloop } from "#scripts/entity/roster_records";
import { register_handler } from "#scripts/entity/watchers";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { AppConst } from "#scripts/protocol/app_const";
import { RosterAppearances } from "./roster_appearances";

const { MainFieldType } = AppConst;

/**
 * Data manager of the gloops. Only the server changes them, except for level and experience, which rise
 * locally while the player feeds a gloop.
 */
export class GameDataRoleClass extends RosterAppearances {
  init() {
    register_handler("GamePlayer", "GloopManager", (_player, id, before, now) => {
      // Ignore changes inside a gloop, because the gloop reports them itself.
      if (before === now) return;
      Notifier.trigger(GameEventType.HEAD_ITEM_CHANGE, Number(id));
      Notifier.trigger(GameEventType.SYSTEM_UNLOCK);
      Notifier.trigger(GameEventType.GAME_DATA_ROLE);
    });
    register_handler("GameGloop", "Level", this.notifyLevel);
    register_handler("GameGloop", "Exp", this.notifyLevel);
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

  /** First gloop of the main line's line-up; undefined if the player doesn't own it. */
  getBattleRole() {
    return this.getRoleOwnDataById(bus.gamedata_lineup.getLineByType(MainFieldType)[0]);
  }

  /** Makes the gloop fight alone in the main line. */
  emBattleRole(id: number) {
    return bus.gamedata_lineup.setHeroes([id], MainFieldType);
  }

  notifyLevel = (gloop: GameGloop) => {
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
