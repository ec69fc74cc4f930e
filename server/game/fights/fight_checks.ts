import { createHash } from "node:crypto";
import { GameEntity } from "#scripts/entity/game_entity";
import type { Snapshot } from "#scripts/entity/tracked_object";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { AppConst, MAX_KEPT_FIGHTS } from "#scripts/protocol/app_const";
import { unpackUntrusted } from "#scripts/protocol/message_pack";
import { getAllowance } from "../allowance";
import { creditGuildBoss, sendBossNotice } from "../guild/guild_boss";
import type { Handlers } from "../handler";
import { type Player, resend } from "../player";
import { Code, RequestError, requireInteger } from "../request_error";
import { countDefeat } from "../shop/limited_gifts";
import { stages } from "../tables";
import { creditDungeon, resendDungeonCheck } from "./dungeons";
import { creditMainLine } from "./main_line";

declare module "../player" {
  interface ServerState {
    /** Hashes of the fights that were credited last, the newest first. */
    creditedFights?: string[];
  }
}

/** A fight that the client has simulated, with the result that it claims. */
export interface FightCheck {
  stage: TableRow<"FieldStateConfigData">;
  won: boolean;
  kills: number;
  coins: number;
  damage: number;
  /** Level of the dungeon. */
  level: number;
}

/** Functions that credit a fight, by kind of fight. */
const creditFightByType: Record<number, (player: Player, check: FightCheck) => void> = {
  [AppConst.MainFieldType]: creditMainLine,
  [AppConst.DungeonTypeBossRush]: creditDungeon,
  [AppConst.DungeonTypeCoin]: creditDungeon,
  [AppConst.DungeonTypeRemains]: creditDungeon,
  [AppConst.DungeonTypeLamp]: creditDungeon,
  [AppConst.GuildBossType]: creditGuildBoss,
};

/**
 * Functions that send a fight's result again, because the response may have been lost. Dungeons use
 * `resendDungeonCheck`, and the main line needs none.
 */
const resendResultByType: Record<number, ((player: Player) => void) | undefined> = {
  [AppConst.MainFieldType]: () => {},
  [AppConst.GuildBossType]: sendBossNotice,
};

/** Minimum length of a fight in milliseconds: even the strongest player has to walk up to the enemies. */
const MIN_FIGHT_MS = 500;

export const handlers: Handlers = {
  /**
   * Credits a fight. Clients send it again after a lost connection, because they can't be sure that it has
   * arrived.
   */
  FightDataCheck(player, _claims, [result, stageId, kills, coins, damage, report]) {
    const stage = stages.getOne(requireInteger(stageId));
    const credit = stage && creditFightByType[stage.Type];
    if (!credit) throw new RequestError(Code.IllegalParameter);
    const begin = parseBegin(report);
    if (!begin) throw new RequestError(Code.IllegalParameter);
    const check: FightCheck = {
      stage,
      won: requireInteger(result) === AppConst.EndReason.Win,
      kills: requireInteger(kills),
      coins: requireInteger(coins),
      damage: Number(damage) || 0,
      level: begin.level,
    };
    const fightHash = createHash("sha1").update(begin.packedInfo).digest("base64");
    const credited = player.serverState.creditedFights ?? [];
    // Send this field even if it hasn't changed, because the client waits for it.
    resend(player.record, "CurProgress");
    if (credited.includes(fightHash)) {
      (resendResultByType[stage.Type] ?? resendDungeonCheck)(player);
      return;
    }
    const time = getAllowance(player, "fights", MAX_KEPT_FIGHTS * MIN_FIGHT_MS);
    if (time.left < MIN_FIGHT_MS) throw new RequestError(Code.Wait);
    time.use(MIN_FIGHT_MS);
    credit(player, check);
    if (!check.won) countDefeat(player, stage.Type);
    player.serverState.creditedFights = [fightHash, ...credited].slice(0, MAX_KEPT_FIGHTS);
  },
};

/**
 * Reads the start of a replay, which identifies the fight: the same seed and the same time mean the same
 * fight.
 */
function parseBegin(report: unknown) {
  if (!(report instanceof Uint8Array)) return undefined;
  try {
    const packedInfo = (unpackUntrusted(report) as Record<string, unknown>)[0];
    if (!(packedInfo instanceof Uint8Array)) return undefined;
    const info = new GameEntity.FieldBeginInfo();
    info.MsgReadFromBuffer(unpackUntrusted(packedInfo) as Snapshot);
    return { packedInfo, level: requireInteger(info.FightLevel) };
  } catch {
    return undefined;
  }
}
