import { GameEntity } from "#scripts/entity/game_entity";
import { encodeImage } from "#scripts/entity/image_codec";
import { fightingPower } from "#scripts/game_data/rules/fighting_power";
import { AppConst } from "#scripts/protocol/app_const";
import { lineupOf } from "../fights/lineups";
import { wingsOf } from "../growth/wings";
import type { Handlers } from "../handler";
import { nameOfPlayer } from "../inhabitants/names";
import type { Player } from "../player";

/** Those behind them have no place. */
const LONGEST = 1000;

function entryOf(player: Player) {
  const { id, record } = player;
  const { StringPropMgr, DecorateManager, MaxProgress } = record;
  const [leader = 0] = lineupOf(record, AppConst.MainFieldType);
  const { WingGroupId, SeniorWingId } = wingsOf(record, leader);
  return Object.assign(new GameEntity.ProgressRankInfo(), {
    Uid: id,
    Progress: MaxProgress,
    FightProp: Math.round(fightingPower(record)),
    ImageUrl: StringPropMgr.image_url,
    Name: nameOfPlayer(player),
    BlopId: leader,
    GloopImage: StringPropMgr.gloop_image,
    UsingAvatar: DecorateManager.UsingAvatar,
    UsingTitle: DecorateManager.UsingTitle,
    UsingFashion: record.GloopManager.get(leader)?.FashionId ?? 0,
    UsingWing: WingGroupId,
    UsingSeniorWing: SeniorWingId,
    UsingMount: record.MountMgr.BattleMountId,
  });
}

export const handlers: Handlers = {
  Get_progress_rank({ id, record, players }) {
    const ranked = players
      .all()
      .filter((player) => player.record.ServerId === record.ServerId)
      .sort((a, b) => b.record.MaxProgress - a.record.MaxProgress)
      .slice(0, LONGEST);
    const rows = ranked.map((player, index) => [index + 1, entryOf(player).MsgWriteAll()]);
    const RankIndex = ranked.findIndex((player) => player.id === id) + 1;
    return { RankInfo: encodeImage(Object.fromEntries(rows)), RankIndex };
  },
};
