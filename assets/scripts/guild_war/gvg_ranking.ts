import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import { Log } from "#scripts/client_core/reports/log";
import { GameEntity } from "#scripts/entity/game_entity";
import type { GameObjectMap } from "#scripts/entity/game_map";
import type { GameGVGGuild, GameGVGPlayer } from "#scripts/entity/guild_war_records";
import type { GVGRank, GvGRankUnit, GvGSettlement } from "#scripts/entity/guild_war_result_records";
import { rankGuilds, rankPlayers } from "#scripts/game_data/rules/guild_war_rules";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { sendRequest } from "#scripts/protocol/send_request";
import type { BattleConnection } from "./battle_connection";
import type { WarMapData } from "./gvg_map_data";

/** Which ranking a window shows. */
export enum GvgRankType {
  /** Rankings of the current war. */
  GvgBattleFieldRank = 0,
  /** Final rankings of the war that has just ended. */
  GvgSettlementRank = 1,
  /** Ranking of the players in the last war. Shown outside the map. */
  GvgHistoryPlayerRank = 2,
  /** Ranking of the guilds in the last war. Shown outside the map. */
  GvgHistoryGuildRank = 3,
}

/** Rankings of the current war and the last one. */
export class WarRanking {
  /** Results of the last war; requested from the server if undefined. */
  GvgSettlementData?: GvGSettlement;

  constructor(
    private readonly mapData: WarMapData,
    private readonly connection: BattleConnection,
  ) {}

  getGuildRank(): GameGVGGuild[] {
    return rankGuilds(this.mapData.gvgMain?.GVGGuild.values() ?? []);
  }

  /** Ranking of a guild's players, or of all players if `guildId` is undefined or 0. */
  getGuildPlayerRank(guildId?: number): GameGVGPlayer[] {
    const players = this.mapData.gvgMain?.GVGPlayer.values() ?? [];
    return rankPlayers(guildId ? players.filter(({ GuildId }) => GuildId === guildId) : players);
  }

  /** Loads the final results of a war that has ended while the connection was lost. */
  async loadMissedResults() {
    const results = await requestResults();
    const { gvgMain } = this.mapData;
    if (!results || results.WarID !== gvgMain?.WarID) return;
    this.GvgSettlementData = results;
    for (const { GuildId, Score, ScoreUpdateTime } of results.GuildGVGRank.values())
      Object.assign(gvgMain.GVGGuild.get(GuildId) ?? {}, { GuildScore: Score, ScoreUpdateTime });
    for (const { ID, Score, ScoreUpdateTime, KillPlayerNum, KillCityNum } of results.PlayerGVGRank.values()) {
      const stats = { PlayerScore: Score, ScoreUpdateTime, KillPlayerNum, KillCityNum };
      Object.assign(gvgMain.GVGPlayer.get(ID) ?? {}, stats);
    }
    Notifier.trigger(GameEventType.GVG_DATA_UPDATE);
  }

  async c2sGVGGetLastTimeRank(type: GvgRankType): Promise<GameObjectMap<GvGRankUnit> | undefined> {
    this.GvgSettlementData ??= await requestResults();
    const { PlayerGVGRank, GuildGVGRank } = this.GvgSettlementData ?? {};
    return type === GvgRankType.GvgHistoryPlayerRank ? PlayerGVGRank : GuildGVGRank;
  }

  /** Requests a ranking from the battle server. */
  async c2sGVGVGRank(type: number, callback: (rank?: GVGRank) => void) {
    const { Code, Data } = await this.connection.sendRequest("GVGRank", { RankType: type });
    if (Code !== 0) {
      Log.e("[GVG]", "战场内排行榜获取失败！", Code);
      return callback();
    }
    const rank = new GameEntity.GVGRank();
    rank.MsgReadFromBuffer(Data, true);
    callback(rank);
  }
}

async function requestResults() {
  const GuildId = getFeature("GuildManager").gameGuildInfo?.GuildId;
  if (!GuildId) return undefined;
  const { Code, Data } = await sendRequest("GVGGetLastTimeRank", { GuildId });
  if (Code !== 0 || !Data) return undefined;
  const results = new GameEntity.GvGSettlement();
  results.MsgReadFromBuffer(Data, true);
  return results;
}
