import { EFightInfo, EUnitResponsibility } from "#scripts/battle/definitions/fight_enum";
import type { AddUnitInfo, FieldLineupInfo } from "#scripts/battle/definitions/fight_info";
import { GameEntity } from "#scripts/entity/game_entity";
import type { FightReport } from "./fight_manager";

export interface DuelReport extends FightReport {
  PlayerInfo?: FieldLineupInfo;
  TargetInfo?: FieldLineupInfo;
}

export interface DuelGloop {
  id: number;
  info: readonly [gloopId: number, level?: number, stars?: number];
  /** Whether the gloop is a helper, which can't be hit. */
  isSupport: boolean;
}

export interface DuelSide {
  name: string;
  /** In order of entry, helpers last. */
  gloops: DuelGloop[];
  /** Gloop ID by the replay's unit ID. */
  gloopIdByUnitId: Map<number, number>;
  hp: number;
  maxHp: number;
}

/** Returns both sides of a duel, as far as the replay contains them. The attacker's side comes first. */
export function getDuelSides(report: DuelReport): DuelSide[] {
  const sides = [report.PlayerInfo, report.TargetInfo].map((lineup): DuelSide => {
    return { name: lineup?.NickName ?? "", gloops: [], gloopIdByUnitId: new Map(), hp: 0, maxHp: 0 };
  });
  for (const entry of report.FightInfo ?? [])
    if (entry._type === EFightInfo.EFightInfo_AddUnit) addUnit(entry, sides, report);
  // Also lists gloops that never get to fight, because the list must not reveal the winner.
  for (const [i, lineup] of [report.PlayerInfo, report.TargetInfo].entries())
    for (const id of lineup?.LineupGloopIds ?? []) addGloop(sides[i], id, lineup);
  for (const { gloops } of sides) gloops.sort((a, b) => Number(a.isSupport) - Number(b.isSupport));
  return sides;
}

/** Lists a unit if it is a player's gloop, not a pet or a spectator. */
function addUnit(entry: AddUnitInfo, sides: readonly DuelSide[], { PlayerInfo, TargetInfo }: DuelReport) {
  const props = new GameEntity.FightProps();
  props.MsgReadFromBuffer(entry.props);
  const side = sides[props.CorpId - 1];
  const isGloop = (props.PlayerUid > 0 || entry.RobotId) && entry.IsParnter !== 1;
  if (!side || !isGloop || entry.UnitRespossibility === EUnitResponsibility.EUnit_Act) return;
  const { UnitID, UnitSid: id } = entry;
  const isSupport = entry.UnitRespossibility === EUnitResponsibility.EUnit_Assist;
  side.gloopIdByUnitId.set(UnitID, id);
  if (!addGloop(side, id, props.CorpId === 1 ? PlayerInfo : TargetInfo, isSupport)) return;
  if (!isSupport && side.maxHp === 0) Object.assign(side, { hp: props.Hp, maxHp: props.HpProp });
}

/** Adds a gloop to a side. Returns false if it was already listed. */
function addGloop({ gloops }: DuelSide, id: number, lineup: FieldLineupInfo | undefined, isSupport = false) {
  if (gloops.some((gloop) => gloop.id === id)) return false;
  const info = lineup?.GloopInfos?.find(([gloopId]) => gloopId === id) ?? [id];
  gloops.push({ id, info, isSupport });
  return true;
}
