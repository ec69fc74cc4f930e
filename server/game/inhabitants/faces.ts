import type { GamePlayer } from "#scripts/entity/game_player";
import { fightingPower } from "#scripts/game_data/rules/fighting_power";
import { AppConst } from "#scripts/protocol/app_const";
import { lineupOf } from "../fights/lineups";
import { follow } from "../following";
import { wingsOf } from "../growth/wings";
import { isUnlocked } from "../unlocks";

/** A gloop as it stands on a podium; 0 for what it does not wear. */
export interface Figure {
  gloop: number;
  fashion: number;
  wing: number;
  seniorWing: number;
}

/**
 * What lists show of somebody. To read a whole record takes some milliseconds, so players have a face beside it: a
 * ranking of hundreds is there at once, and nobody has to be loaded for it.
 */
export interface Face {
  name: string;
  /** Not rounded. */
  power: number;
  account: number;
  server: number;
  /** 0 for none. */
  guildId: number;
  /** The furthest of the main line. */
  stage: number;
  /** When his client was heard of last, in seconds. */
  lastSeen: number;
  picture: string;
  gloopPicture: string;
  frame: number;
  title: number;
  bubble: number;
  mount: number;
  /** Barbecues wait on his land. */
  hasGrill: boolean;
  /** Who leads on the main line, and against the world boss. */
  leader: Figure;
  bossLeader: Figure;
  /** Whom he has chosen for the podium of a contest, by its part of the record. */
  chosen: Partial<Record<Podium, Figure>>;
}

const PODIUMS = ["ChampionMgr", "MineChampionMgr", "ProgressChampionMgr"] as const;
export type Podium = (typeof PODIUMS)[number];

/** The same one until something in it changes. */
export const faceOf = (record: GamePlayer): Face => followFace(record, isUnlocked(record, "LandMeat"));

const followFace = follow((record, hasGrill: boolean): Face => {
  const { StringPropMgr, DecorateManager, timeManger } = record;
  const first = (type: number) => lineupOf(record, type).find(Boolean) ?? 0;
  const chosen = PODIUMS.filter((podium) => record[podium].BlopId > 0);
  return {
    name: StringPropMgr.nick,
    power: fightingPower(record),
    account: record.AccountUid,
    server: record.ServerId,
    guildId: record.GuildManager.GuildId,
    stage: record.MaxProgress,
    lastSeen: Math.max(timeManger.LastOfflineTime, timeManger.LastLoginTime),
    picture: StringPropMgr.image_url,
    gloopPicture: StringPropMgr.gloop_image,
    frame: DecorateManager.UsingAvatar,
    title: DecorateManager.UsingTitle,
    bubble: DecorateManager.UsingBubble,
    mount: record.MountMgr.BattleMountId,
    hasGrill,
    leader: figureOf(record, first(AppConst.MainFieldType)),
    bossLeader: figureOf(record, first(AppConst.WorldBossType)),
    chosen: Object.fromEntries(chosen.map((podium) => [podium, figureOf(record, record[podium].BlopId)])),
  };
});

function figureOf(record: GamePlayer, gloop: number): Figure {
  const { WingGroupId, SeniorWingId } = wingsOf(record, gloop);
  const fashion = record.GloopManager.get(gloop)?.FashionId ?? 0;
  return { gloop, fashion, wing: WingGroupId, seniorWing: SeniorWingId };
}

/** His head, as most records name its parts. */
export const headOf = ({ picture, gloopPicture, frame }: Face) => ({
  ImageUrl: picture,
  GloopImage: gloopPicture,
  UsingAvatar: frame,
});

/** Whom a contest shows of him. */
export const onPodium = ({ chosen, leader }: Face, podium: Podium) => chosen[podium] ?? leader;
