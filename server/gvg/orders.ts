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
import { warSetting } from "./settings";
import type { War } from "./war";
import { guildEntry, playerEntry } from "./war_results";
import { troopsOf } from "./war_setup";

interface Scene {
  war: War;
  army: GameGVGPlayer;
  player: Player;
  now: number;
}

type Fields = Readonly<Record<string, unknown>>;
type Order<Name extends MessageName> = (
  scene: Scene,
  fields: Fields,
  // biome-ignore lint/suspicious/noConfusingVoidType: an order without an answer returns nothing
) => ResponseInput<(typeof ClientProtocols)[Name]> | void;
export type AnyOrder = (scene: Scene, fields: Fields) => object | undefined;

const REVIVAL_PILL = 11023001;
const MAX_GLOOPS = 6;
/** `RankType` of the player ranking. All others request the guild ranking. */
const PLAYER_RANKING = 2;

function startedWar({ war, now }: Scene) {
  if (now < war.begins) throw new RequestError(Code.Locked);
  return war;
}

/** Orders that players can give on the map. */
export const orders: { [Name in MessageName]?: Order<Name> } = {
  /** Starts a march. The server determines its duration. */
  GVGMarch(scene, { TargetId }) {
    startedWar(scene).march(scene.army, requireInteger(TargetId), scene.now);
  },

  GVGSpeedUpMarch({ war, army, player, now }) {
    const interval = 1000 * warSetting("MARCH_SPEED_UP_INTERVAL");
    // Refuse with `NotServed`, for which clients show no error: the team may have arrived in the meantime.
    if (!war.canSpeedUp(army, now)) throw new RequestError(Code.NotServed);
    if (army.SpeedUpTime + interval > now) throw new RequestError(Code.Wait);
    const cost = tables.GVGParamConfigData.getOne(GVGParamEnum.MARCH_SPEED_UP_COST)?.Parameter ?? "";
    pay(player.record, parseItems(cost));
    war.speedUp(army, now);
  },

  GVGFightCity(scene, { TargetId }) {
    startedWar(scene).attackCity(scene.army, requireInteger(TargetId), scene.now);
  },

  GVGFightPlayer(scene, { TargetId }) {
    return { ret: Number(startedWar(scene).attackArmy(scene.army, requireInteger(TargetId), scene.now)) };
  },

  GVGRelive({ war, army, player, now }) {
    if (!war.canRevive(army, now)) throw new RequestError(Code.NotServed);
    pay(player.record, [{ itemId: REVIVAL_PILL, count: warSetting("REVIVE_COST") }]);
    war.revive(army, now);
  },

  GVGReborn(scene) {
    startedWar(scene).rebirth(scene.army, scene.now);
  },

  GVGSetLineup({ war, army, player, now }, { BlopIds }) {
    const ids = requireIdList(BlopIds);
    const troops = troopsOf(player, ids);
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
      type === PLAYER_RANKING
        ? rankPlayers(GVGPlayer.values()).map(playerEntry)
        : rankGuilds(GVGGuild.values()).map(guildEntry);
    const rank = Object.assign(new GameEntity.GVGRank(), { GVGId, Type: type });
    for (const [index, entry] of entries.entries()) rank.GameGVGRank.add(index, entry);
    return { Data: encodeSnapshot(rank.MsgWriteAll()) };
  },
};
