import { GameEntity } from "#scripts/entity/game_entity";
import type { GameGVGPlayer } from "#scripts/entity/guild_war_records";
import { encodeSnapshot } from "#scripts/entity/snapshot_codec";
import { GVGParamEnum, rankGuilds, rankPlayers } from "#scripts/game_data/rules/guild_war_rules";
import { parseItems } from "#scripts/game_data/tables/items";
import type { ClientProtocols, MessageName } from "#scripts/protocol/client_protocols";
import type { ResponseInput } from "#scripts/protocol/message_fields";
import { pay } from "#server/game/bag";
import type { Player } from "#server/game/player";
import { Code, RequestError, requireIdList, requireInteger } from "#server/game/request_error";
import { tables } from "#server/game/tables";
import { getWarSetting } from "./settings";
import type { War } from "./war";
import { createGuildEntry, createPlayerEntry } from "./war_results";
import { createTroops } from "./war_setup";

interface OrderContext {
  war: War;
  army: GameGVGPlayer;
  player: Player;
  now: number;
}

type Fields = Readonly<Record<string, unknown>>;
type Order<Name extends MessageName> = (
  context: OrderContext,
  fields: Fields,
  // biome-ignore lint/suspicious/noConfusingVoidType: orders without a response return nothing
) => ResponseInput<(typeof ClientProtocols)[Name]> | void;
export type AnyOrder = (context: OrderContext, fields: Fields) => object | undefined;

const REVIVAL_PILL_ID = 11023001;
const MAX_GLOOPS = 6;
/** `RankType` of the player ranking. All others request the guild ranking. */
const PLAYER_RANK_TYPE = 2;

function getStartedWar({ war, now }: OrderContext) {
  if (now < war.startTime) throw new RequestError(Code.Locked);
  return war;
}

/** Orders that players can give on the map. */
export const orders: { [Name in MessageName]?: Order<Name> } = {
  /** Starts a march. The server determines its duration. */
  GVGMarch(context, { TargetId }) {
    getStartedWar(context).march(context.army, requireInteger(TargetId), context.now);
  },

  GVGSpeedUpMarch({ war, army, player, now }) {
    const interval = 1000 * getWarSetting("MARCH_SPEED_UP_INTERVAL");
    // Refuse with `NotServed`, for which clients show no error: the team may have arrived in the meantime.
    if (!war.canSpeedUp(army, now)) throw new RequestError(Code.NotServed);
    if (army.SpeedUpTime + interval > now) throw new RequestError(Code.Wait);
    const cost = tables.GVGParamConfigData.getOne(GVGParamEnum.MARCH_SPEED_UP_COST)?.Parameter ?? "";
    pay(player.record, parseItems(cost));
    war.speedUp(army, now);
  },

  GVGFightCity(context, { TargetId }) {
    getStartedWar(context).attackCity(context.army, requireInteger(TargetId), context.now);
  },

  GVGFightPlayer(context, { TargetId }) {
    return {
      ret: Number(getStartedWar(context).attackArmy(context.army, requireInteger(TargetId), context.now)),
    };
  },

  GVGRelive({ war, army, player, now }) {
    if (!war.canRevive(army, now)) throw new RequestError(Code.NotServed);
    pay(player.record, [{ itemId: REVIVAL_PILL_ID, count: getWarSetting("REVIVE_COST") }]);
    war.revive(army, now);
  },

  GVGReborn(context) {
    getStartedWar(context).rebirth(context.army, context.now);
  },

  GVGSetLineup({ war, army, player, now }, { BlopIds }) {
    const ids = requireIdList(BlopIds);
    const troops = createTroops(player, ids);
    const gloops = ids.filter(Boolean);
    if (ids.length > MAX_GLOOPS || gloops.length === 0 || new Set(gloops).size < gloops.length)
      throw new RequestError(Code.IllegalParameter);
    if (troops.length < gloops.length) throw new RequestError(Code.GloopNotOwned);
    war.setLineup(army, troops, now);
  },

  GVGRank({ war }, { RankType }) {
    const type = requireInteger(RankType);
    const { GVGId, GVGGuild, GVGPlayer } = war.main;
    const entries =
      type === PLAYER_RANK_TYPE
        ? rankPlayers(GVGPlayer.values()).map(createPlayerEntry)
        : rankGuilds(GVGGuild.values()).map(createGuildEntry);
    const rank = Object.assign(new GameEntity.GVGRank(), { GVGId, Type: type });
    for (const [index, entry] of entries.entries()) rank.GameGVGRank.add(index, entry);
    return { Data: encodeSnapshot(rank.MsgWriteAll()) };
  },
};
