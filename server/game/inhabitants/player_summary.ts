import type { GamePlayer } from "#scripts/entity/game_player";
import { getFightingPower } from "#scripts/game_data/rules/fighting_power";
import { AppConst } from "#scripts/protocol/app_const";
import { getLineup } from "../fights/lineups";
import { getShownWings } from "../growth/wings";
import { memoizeByRecord } from "../memoize_by_record";
import { isUnlocked } from "../unlocks";

/** A gloop as shown on a podium. 0 stands for items that it doesn't wear. */
export interface Figure {
  gloop: number;
  fashion: number;
  wing: number;
  seniorWing: number;
}

/**
 * A person as lists show them. Reading a whole record takes some milliseconds, so a player's summary is
 * stored separately. A ranking of hundreds is then ready immediately, without loading any players. Don't
 * rename the fields, because stored summaries have these names.
 */
export interface PlayerSummary {
  name: string;
  /** Fighting power, not rounded. */
  power: number;
  account: number;
  server: number;
  /** ID of the person's guild, or 0. */
  guildId: number;
  /** The farthest stage on the main line. */
  stage: number;
  /** When the player's client was last online, in seconds. */
  lastSeen: number;
  picture: string;
  gloopPicture: string;
  frame: number;
  title: number;
  bubble: number;
  mount: number;
  /** Whether there are barbecues in the person's camp. */
  hasGrill: boolean;
  /** The leading gloop on the main line. */
  leader: Figure;
  /** The leading gloop against the world boss. */
  bossLeader: Figure;
  /** Gloops that were chosen for a contest's podium, by the contest's field in the record. */
  chosen: Partial<Record<Podium, Figure>>;
}

const PODIUM_MANAGERS = ["ChampionMgr", "MineChampionMgr", "ProgressChampionMgr"] as const;
export type Podium = (typeof PODIUM_MANAGERS)[number];

/** Returns the player's summary: the same object until something in it changes. */
export const getSummary = (record: GamePlayer): PlayerSummary =>
  summarize(record, isUnlocked(record, "LandMeat"));

const summarize = memoizeByRecord((record, hasGrill: boolean): PlayerSummary => {
  const { StringPropMgr, DecorateManager, timeManger } = record;
  const getFirstGloop = (type: number) => getLineup(record, type).find(Boolean) ?? 0;
  const chosenPodiums = PODIUM_MANAGERS.filter((podium) => record[podium].BlopId > 0);
  return {
    name: StringPropMgr.nick,
    power: getFightingPower(record),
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
    leader: getFigure(record, getFirstGloop(AppConst.MainFieldType)),
    bossLeader: getFigure(record, getFirstGloop(AppConst.WorldBossType)),
    chosen: Object.fromEntries(
      chosenPodiums.map((podium) => [podium, getFigure(record, record[podium].BlopId)]),
    ),
  };
});

function getFigure(record: GamePlayer, gloop: number): Figure {
  const { WingGroupId, SeniorWingId } = getShownWings(record, gloop);
  const fashion = record.GloopManager.get(gloop)?.FashionId ?? 0;
  return { gloop, fashion, wing: WingGroupId, seniorWing: SeniorWingId };
}

/** Returns the person's picture and frame, with the field names that most messages have for them. */
export const getAvatarFields = ({ picture, gloopPicture, frame }: PlayerSummary) => ({
  ImageUrl: picture,
  GloopImage: gloopPicture,
  UsingAvatar: frame,
});

/** Returns the gloop that a contest shows for the person. */
export const getPodiumFigure = ({ chosen, leader }: PlayerSummary, podium: Podium) =>
  chosen[podium] ?? leader;
