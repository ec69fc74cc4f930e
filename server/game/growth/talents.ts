import type { GamePlayer } from "#scripts/entity/game_player";
import { LAST_OLD_TALENTS_ROW } from "#scripts/game_data/rules/growth_rules";
import { AppConst } from "#scripts/protocol/app_const";
import type { Handlers } from "../handler";
import { BREAKTHROUGH_POINT_ID, TALENT_POINT_ID } from "../items";
import { getSetting, tables } from "../tables";
import { GrowthTrees } from "./growth_trees";

const { MasteryType } = AppConst;

/** Returns the version of the trees. Players of the first servers keep the first one. */
const getTreeVersion = ({ ServerId }: GamePlayer) => (ServerId <= getSetting(LAST_OLD_TALENTS_ROW) ? 1 : 2);

const talents = new GrowthTrees({
  table: tables.ProficiencyConfigData,
  getStages: (record) => record.MasteryManager.NodeStageMap,
  trees: {
    [MasteryType.Common]: { key: "Proficiency", point: TALENT_POINT_ID },
    [MasteryType.Break]: { key: "BreakProficiency", point: BREAKTHROUGH_POINT_ID },
  },
  resetPriceRow: 6001,
  isAvailable: (record, node) => node.serverType === getTreeVersion(record),
});

export const bonuses = (record: GamePlayer) => talents.getBonuses(record);

export const handlers: Handlers = {
  MasteryEnhance: ({ record }, { NodeId, Stage }) => talents.enhance(record, NodeId, Stage),
  MasteryReset: ({ record }, { MasteryType }) => talents.reset(record, MasteryType),
};
