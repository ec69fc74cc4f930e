import { deflateSync } from "node:zlib";
import { pack } from "#scripts/protocol/message_pack";
import type { Duel } from "../fights/arranged_fights";
import type { Player } from "../player";
import type { Players } from "../players";

/** Maximum number of replays for all players together. The oldest are dropped. */
const MAX_REPLAYS = 1000;

/**
 * Replays for the players' reports, as clients read them. They are too large to be saved, so a restart loses
 * them.
 */
const replaysByServer = new WeakMap<Players, Map<string, string>>();

const getKey = ({ id }: Player, report: number) => `${id}:${report}`;

export function storeReplay(player: Player, report: number, fight: Duel) {
  const { FightResult, PlayerInfo, TargetInfo, FightInfo } = fight;
  const compressed = deflateSync(pack({ FightResult, PlayerInfo, TargetInfo, FightInfo }));
  const replays = replaysByServer.get(player.players) ?? new Map<string, string>();
  replaysByServer.set(player.players, replays);
  replays.set(getKey(player, report), compressed.toString("base64"));
  const [oldest] = replays.keys();
  if (replays.size > MAX_REPLAYS) replays.delete(oldest);
}

export const findReplay = (player: Player, report: number) =>
  replaysByServer.get(player.players)?.get(getKey(player, report));
