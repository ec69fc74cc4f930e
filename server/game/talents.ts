import type { GamePlayer } from "#scripts/entity/game_player";
import { AppConst } from "#scripts/protocol/app_const";
import { pay, stackOf } from "./bag";
import { type Bonus, parseBonuses } from "./bonus";
import type { Handlers } from "./handler";
import { BREAKTHROUGH_POINT, GEM, TALENT_POINT } from "./items";
import { Code, Refusal, whole } from "./refusal";
import { tables } from "./tables";
import { isUnlocked } from "./unlocks";

/** Rows of `GlobalConfigData`. */
const RESET_PRICE = 6001;
const LAST_OLD_SERVER = 8000009;

const { Common, Break } = AppConst.MasteryType;

/** What opens a tree, and what its stages are paid with. */
const trees: Record<number, { key: string; point: number } | undefined> = {
  [Common]: { key: "Proficiency", point: TALENT_POINT },
  [Break]: { key: "BreakProficiency", point: BREAKTHROUGH_POINT },
};

const stageOf = (record: GamePlayer, id: number) => Number(record.MasteryManager.NodeStageMap.get(id) ?? 0);

/** Players of the first servers keep the first form of the trees. */
const formOf = ({ ServerId }: GamePlayer) =>
  ServerId <= tables.GlobalConfigData.getInt(LAST_OLD_SERVER) ? 1 : 2;

/** The nodes of which something was bought. */
function bought(record: GamePlayer) {
  return record.MasteryManager.NodeStageMap.keys().flatMap((key) => {
    const row = tables.ProficiencyConfigData.getOne(Number(key));
    return row ? [{ row, stage: stageOf(record, row.ID) }] : [];
  });
}

export function bonuses(record: GamePlayer): Bonus[] {
  return bought(record).flatMap(({ row, stage }) => (stage > 0 ? valuesAt(row.AttrValues, stage) : []));
}

/** Property, growth with each stage, value of the first stage, area. */
function valuesAt(effects: string, stage: number) {
  return effects.split(",").flatMap((effect) => {
    const [prop, growth, first, area] = effect.split(":");
    return parseBonuses(`${prop}:${Number(first) + Number(growth) * (stage - 1)}:${area}`);
  });
}

/** Some parents need not be complete, only far enough. The parent of a root does not exist. */
function isOpen(record: GamePlayer, { ParentIds, ParentLv }: { ParentIds: number[]; ParentLv: number[] }) {
  return ParentIds.every((id, place) => {
    const parent = tables.ProficiencyConfigData.getOne(id);
    const needed = ParentLv[place] > 0 ? ParentLv[place] : parent?.StageCount;
    return !parent || stageOf(record, id) >= (needed ?? 0);
  });
}

export const handlers: Handlers = {
  MasteryEnhance({ record }, { NodeId, Stage }) {
    const row = tables.ProficiencyConfigData.getOne(whole(NodeId));
    const tree = row && trees[row.Type];
    if (!tree || row.serverType !== formOf(record)) throw new Refusal(Code.IllegalParameter);
    if (!isUnlocked(record, tree.key)) throw new Refusal(Code.Locked);
    const wanted = whole(Stage);
    const stage = stageOf(record, row.ID);
    // A held button asks faster than the new stage gets back to it: what is bought already is no mistake.
    if (wanted > 0 && wanted <= stage) return;
    if (wanted !== stage + 1) throw new Refusal(Code.IllegalParameter);
    if (stage >= row.StageCount) throw new Refusal(Code.HighestLevel);
    if (!isOpen(record, row)) throw new Refusal(Code.Locked);
    pay(record, [{ itemId: tree.point, count: row.Costs }]);
    record.MasteryManager.NodeStageMap.add(row.ID, wanted);
  },

  MasteryReset({ record }, { MasteryType: claimed }) {
    const type = whole(claimed);
    const tree = trees[type];
    const nodes = bought(record).filter(({ row }) => row.Type === type);
    const spent = nodes.reduce((sum, { row, stage }) => sum + row.Costs * stage, 0);
    if (!tree || spent === 0) throw new Refusal(Code.IllegalParameter);
    pay(record, [{ itemId: GEM, count: tables.GlobalConfigData.getInt(RESET_PRICE) }]);
    for (const { row } of nodes) record.MasteryManager.NodeStageMap.remove(row.ID);
    stackOf(record, tree.point).Count += spent;
  },
};
