import type { GamePlayer } from "#scripts/entity/game_player";
import { GUILD_COIN_ID, GuildSetting } from "#scripts/game_data/rules/guild_rules";
import { AppConst } from "#scripts/protocol/app_const";
import { GrowthTrees } from "../growth/growth_trees";
import type { Handlers } from "../handler";
import { tables } from "../tables";

const { MasteryType } = AppConst;

const science = new GrowthTrees({
  table: tables.GuildScieneConfigData,
  getStages: (record) => record.GuildTechManager.NodeStageMap,
  trees: {
    [MasteryType.Common]: { key: "GuildSciene", point: GUILD_COIN_ID },
    [MasteryType.Break]: { key: "GuildSciene2", point: GUILD_COIN_ID },
  },
  resetPriceRow: GuildSetting.ScienceResetPrice,
});

/** Returns the bonuses from Guild Tech. Players keep them even without a guild. */
export const bonuses = (record: GamePlayer) => science.getBonuses(record);

export const handlers: Handlers = {
  GuildTechEnchance: ({ record }, { NodeId, Stage }) => science.enhance(record, NodeId, Stage),
  GuildTechReset: ({ record }, { TechType }) => science.reset(record, TechType),
};
