import { neighbour } from "#scripts/client_core/modules/business";
import { ServerTime } from "#scripts/client_core/time/server_time";
import type { GameGVGPlayer } from "#scripts/entity/guild_war_records";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GVGParamEnum, stateAt } from "#scripts/game_data/rules/guild_war_rules";
import { warNumber } from "./gvg_settings";

/** The war's data manager, which loads after the views that it makes. */
export const war = () => neighbour("GameDataGVG");

export const ownId = () => GameDataPlayer.getGamePlayer().PlayerUid;

/** What a player on the map is doing at this moment. */
export const stateNow = (army: GameGVGPlayer | undefined) =>
  stateAt(army, ServerTime.getServerTimeMS(), warNumber(GVGParamEnum.REVIVE_CD));

/** What the screens know of something on the map, over the record that the battle server keeps. */
export abstract class gvg_data_prop<Data> {
  /** Nothing once the player has left the map. */
  abstract getData(): Data | undefined;
}

/** Views by id, each made when it is first needed. */
export class ViewMap<View> extends Map<number, View> {
  constructor(private readonly make: (id: number) => View) {
    super();
  }

  meet(id: number): View {
    const known = this.get(id);
    if (known) return known;
    const view = this.make(id);
    this.set(id, view);
    return view;
  }

  meetAll(ids: readonly string[] = []) {
    for (const id of ids) this.meet(Number(id));
  }
}
