import { getFeature } from "#scripts/client_core/modules/business";
import { ServerTime } from "#scripts/client_core/time/server_time";
import type { GameGVGPlayer } from "#scripts/entity/guild_war_records";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GVGParamEnum, getArmyState } from "#scripts/game_data/rules/guild_war_rules";
import { getWarNumber } from "./gvg_settings";

/** The war's data manager, looked up on each call because it loads after the classes in this folder. */
export const getWar = () => getFeature("GameDataGVG");

export const getOwnId = () => GameDataPlayer.getGamePlayer().PlayerUid;

/** A player's current state on the map. */
export const getCurrentState = (army: GameGVGPlayer | undefined) =>
  getArmyState(army, ServerTime.getServerTimeMS(), getWarNumber(GVGParamEnum.REVIVE_CD));

/** View of a player, city or guild on the map, based on the battle server's record. */
export abstract class gvg_data_prop<Data> {
  /** The battle server's record; undefined if there is none, and while the player isn't on the map. */
  abstract getData(): Data | undefined;
}

/** Views by ID, each created when it is first needed. */
export class ViewMap<View> extends Map<number, View> {
  constructor(private readonly createView: (id: number) => View) {
    super();
  }

  getOrCreate(id: number): View {
    const existing = this.get(id);
    if (existing) return existing;
    const view = this.createView(id);
    this.set(id, view);
    return view;
  }

  createMissingEntries(ids: readonly string[] = []) {
    for (const id of ids) this.getOrCreate(Number(id));
  }
}
