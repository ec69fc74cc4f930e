import { GameEntity } from "#scripts/entity/game_entity";
import { AppConst } from "#scripts/protocol/app_const";
import { ConfigLoad } from "./config_load";

/** What a list shows about a bot. `CardQuery` also uses these fields for players. */
export interface Robot {
  /**
   * For a bot, the ID of its row in `RobotInfoConfigData`, which is negative in some lists. Otherwise the
   * player's ID.
   */
  playerId: number;
  userName?: string;
  headUrl?: string;
  serverId?: number;
}

/** Parses strings such as "12:3" into lists of numbers. */
const parseNumbers = (texts: readonly string[]) => texts.map((text) => text.split(":").map(Number));

/**
 * Creates the profile card of a bot from its table row, because the server has none. Returns null if the bot
 * isn't in the table.
 */
export function createRobotCard({ playerId, userName = "", headUrl = "", serverId = 0 }: Robot) {
  const row = ConfigLoad.RobotInfoConfigData.getOne(Math.abs(playerId));
  if (!row) return null;
  const card = new GameEntity.DisplayCardInfo();
  const { RegionId, Fp, MineDepth } = row;
  const profile = { PlayerUid: playerId, Name: userName, ImageUrl: headUrl, ServerId: serverId };
  Object.assign(card, profile, { RegionId, Fp, MineDepth });

  for (const [index, text] of row.Props.entries()) {
    const [Name, value] = text.split(":");
    if (value === undefined) continue;
    card.PropInfo.add(
      index,
      Object.assign(new GameEntity.GamePlayerPropItem(), { Name, Value: Number(value) }),
    );
  }
  const gear = [
    [card.EquipInfo, row.Equips],
    [card.PartnerInfo, row.Partners],
    [card.SkillInfo, row.Skills],
  ] as const;
  for (const [goods, texts] of gear) {
    for (const [index, [ID, Level]] of parseNumbers(texts).entries()) {
      goods.add(index + 1, Object.assign(new GameEntity.GameGoods(), { ID, Level, Count: 1 }));
    }
  }
  for (const [ID, Level, Star, ArtifactId] of parseNumbers(row.Gloops)) {
    card.GloopInfo.add(ID, Object.assign(new GameEntity.GameGloop(), { ID, Level, Star, ArtifactId }));
  }
  const lineUp = new GameEntity.LineupManager();
  for (const [index, id] of row.ArenaGloops.entries()) lineUp.GloopIds.add(index, id);
  card.LineupInfo.add(AppConst.ArenaPVPType, lineUp);
  return card;
}
