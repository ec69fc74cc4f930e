import { createHash } from "node:crypto";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { AppConst } from "#scripts/protocol/app_const";
import { unpack } from "#scripts/protocol/message_pack";
import type { Handlers } from "./handler";
import { creditMainLine } from "./main_line";
import { type Player, resend } from "./player";
import { Code, Refusal, whole } from "./refusal";
import { stages } from "./tables";

declare module "./player" {
  interface Notes {
    /** Marks of the fights credited last, the newest first. */
    creditedFights?: string[];
  }
}

/** A fight that the client ran, as it tells of it. */
export interface FightCheck {
  stage: TableRow<"FieldStateConfigData">;
  won: boolean;
  kills: number;
  coins: number;
  damage: number;
}

/** By kind of fight. */
const credits: Record<number, (player: Player, check: FightCheck) => void> = {
  [AppConst.MainFieldType]: creditMainLine,
};

/** As many as a client holds back for a connection that it has lost. */
const REMEMBERED = 20;

export const handlers: Handlers = {
  /** Comes again after a lost connection, since nothing tells the client for sure that it has arrived. */
  FightDataCheck(player, _claims, [result, stageId, kills, coins, damage, report]) {
    const stage = stages.getOne(whole(stageId));
    const credit = stage && credits[stage.Type];
    if (!credit) throw new Refusal(Code.IllegalParameter);
    const mark = markOf(report);
    const known = player.notes.creditedFights ?? [];
    // The client waits for this field in any case.
    resend(player.record, "CurProgress");
    if (known.includes(mark)) return;
    player.notes.creditedFights = [mark, ...known].slice(0, REMEMBERED);
    const won = whole(result) === AppConst.EndReason.Win;
    credit(player, { stage, won, kills: whole(kills), coins: whole(coins), damage: Number(damage) || 0 });
  },
};

/** No two fights begin alike: the same seed at the same moment is the same fight. */
function markOf(report: unknown) {
  const begin = readBegin(report);
  if (!begin) throw new Refusal(Code.IllegalParameter);
  return createHash("sha1").update(begin).digest("base64");
}

function readBegin(report: unknown) {
  if (!(report instanceof Uint8Array)) return undefined;
  try {
    const begin = (unpack(report) as Record<string, unknown>)[0];
    return begin instanceof Uint8Array ? begin : undefined;
  } catch {
    return undefined;
  }
}
