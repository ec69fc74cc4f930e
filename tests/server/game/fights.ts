import { FieldBeginInfo } from "#scripts/entity/fight_records";
import { encodeSnapshot } from "#scripts/entity/snapshot_codec";
import { pack } from "#scripts/protocol/message_pack";

let lastStartTime = 0;

/** Returns the six values with which a client reports a fight. Each call is a new fight. */
export function createFightCheck(stage: number, won = true, { kills = 1, coins = 0 } = {}) {
  const begin = new FieldBeginInfo();
  begin.FightId = 1;
  begin.FightLevel = 1;
  begin.RandomSeed = 42;
  begin.StartTime = ++lastStartTime;
  const report = pack({ 0: encodeSnapshot(begin.MsgWriteAll()) });
  return [won ? 1 : 2, stage, kills, coins, 0, report];
}
