import { createHash } from "node:crypto";
import type { Image } from "#scripts/entity/container";
import { GameEntity } from "#scripts/entity/game_entity";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { AppConst } from "#scripts/protocol/app_const";
import { unpackClaim } from "#scripts/protocol/message_pack";
import { allowance } from "../allowance";
import { creditGuildBoss, repeatBossNotice } from "../guild/guild_boss";
import type { Handlers } from "../handler";
import { type Player, resend } from "../player";
import { Code, Refusal, whole } from "../refusal";
import { noteDefeat } from "../shop/limited_gifts";
import { stages } from "../tables";
import { creditDungeon, repeatDungeonCheck } from "./dungeons";
import { creditMainLine } from "./main_line";

declare module "../player" {
  interface Notes {
    /** Hashes of the fights that were credited last, the newest first. */
    creditedFights?: string[];
  }
}

/** A fight that the client ran, as it reports it. */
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
const credits: Record<number, (player: Player, check: FightCheck) => void> = {
  [AppConst.MainFieldType]: creditMainLine,
  [AppConst.DungeonTypeBossRush]: creditDungeon,
  [AppConst.DungeonTypeCoin]: creditDungeon,
  [AppConst.DungeonTypeRemains]: creditDungeon,
  [AppConst.DungeonTypeLamp]: creditDungeon,
  [AppConst.GuildBossType]: creditGuildBoss,
};

/** Functions that send a fight's result again, which may have been lost. The main line needs none. */
const repeats: Record<number, ((player: Player) => void) | undefined> = {
  [AppConst.MainFieldType]: () => {},
  [AppConst.GuildBossType]: repeatBossNotice,
};

/** Number of fights that a client holds back while its connection is lost. */
const REMEMBERED = 20;

/** Minimum length of a fight in milliseconds: even the strongest player has to walk up to the enemies. */
const SHORTEST_FIGHT = 500;

export const handlers: Handlers = {
  /** Sent again after a lost connection, because the client can't be sure that it has arrived. */
  FightDataCheck(player, _claims, [result, stageId, kills, coins, damage, report]) {
    const stage = stages.getOne(whole(stageId));
    const credit = stage && credits[stage.Type];
    if (!credit) throw new Refusal(Code.IllegalParameter);
    const begin = readBegin(report);
    if (!begin) throw new Refusal(Code.IllegalParameter);
    const check: FightCheck = {
      stage,
      won: whole(result) === AppConst.EndReason.Win,
      kills: whole(kills),
      coins: whole(coins),
      damage: Number(damage) || 0,
      level: begin.level,
    };
    const mark = createHash("sha1").update(begin.image).digest("base64");
    const known = player.notes.creditedFights ?? [];
    // The client waits for this field, changed or not.
    resend(player.record, "CurProgress");
    if (known.includes(mark)) {
      (repeats[stage.Type] ?? repeatDungeonCheck)(player);
      return;
    }
    const time = allowance(player, "fights", REMEMBERED * SHORTEST_FIGHT);
    if (time.left < SHORTEST_FIGHT) throw new Refusal(Code.Wait);
    time.use(SHORTEST_FIGHT);
    credit(player, check);
    if (!check.won) noteDefeat(player, stage.Type);
    player.notes.creditedFights = [mark, ...known].slice(0, REMEMBERED);
  },
};

/** Reads a fight's beginning, which identifies it: same seed and same moment mean the same fight. */
function readBegin(report: unknown) {
  if (!(report instanceof Uint8Array)) return undefined;
  try {
    const image = (unpackClaim(report) as Record<string, unknown>)[0];
    if (!(image instanceof Uint8Array)) return undefined;
    const info = new GameEntity.FieldBeginInfo();
    info.MsgReadFromBuffer(unpackClaim(image) as Image);
    return { image, level: whole(info.FightLevel) };
  } catch {
    return undefined;
  }
}
