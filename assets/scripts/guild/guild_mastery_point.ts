import { component } from "#engine/component";
import type { EventName } from "#scripts/client_core/events/event";
import type { MasteryModel } from "#scripts/commons/talents/mastery_model";
import { PersonalMasteryPoint } from "#scripts/commons/talents/personal_mastery_point";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { gamedata_guild_mastery } from "./gamedata_guild_mastery";

/** A node in a tree of Guild Tech. */
@component("guild_mastery_point")
export class GuildMasteryPoint extends PersonalMasteryPoint {
  protected override readonly model: MasteryModel = gamedata_guild_mastery;
  protected override readonly selectEvent: EventName<[pointId: number]> =
    GameEventType.GUILD_TECH_POINT_SELECT;
}
