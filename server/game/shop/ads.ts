import { clock } from "#engine/clock";
import type { GamePlayer } from "#scripts/entity/game_player";
import { encodeSnapshot } from "#scripts/entity/snapshot_codec";
import { parseItems } from "#scripts/game_data/tables/items";
import type { ClientProtocols } from "#scripts/protocol/client_protocols";
import type { ResponseInput } from "#scripts/protocol/message_fields";
import { give } from "../bag";
import { AD_PLACEMENTS, drawForAd } from "../draws/draws";
import { FARM_SHARE_AD_ID } from "../farm/farm_wheel";
import { TICKET_ADS } from "../fights/dungeon_tickets";
import { FLY_BOX_ADS, openFlyBox } from "../fights/fly_boxes";
import { payExtraReward } from "../fights/idle_rewards";
import { shortenByAd } from "../growth/research";
import type { Handlers } from "../handler";
import { EXPERIENCE_CRYSTAL_ID } from "../items";
import { claimMail } from "../mail";
import { giveToolsForAd, MINE_ADS } from "../mine/mine";
import type { Player } from "../player";
import { advanceQuests } from "../quest_progress";
import { claimQuest } from "../quests";
import { Code, RequestError, requireInteger } from "../request_error";
import { getSetting, tables } from "../tables";
import { BLESSING_ADS, countAdForVipLevel, getExpiredBlessingAds, renewBlessing } from "./blessings";

type AdRewards = ResponseInput<typeof ClientProtocols.ADSGetReward>["Rewards"];

/**
 * Gives the reward for an ad or a share. Returns `Rewards` in the form that the placement's windows expect.
 */
type RewardFunction = (record: GamePlayer, argument: number, placement: number) => AdRewards;

const VIDEO_MAIL_AD = 171;
const SHARE_MAIL_AD = 172;
/** `ADSModel` of placements that play a video. All others share the game. */
const VIDEO_MODEL = 1;
const rewardMineShare: RewardFunction = (record, _argument, placement) =>
  give(record, parseItems(tables.ShareConfigData.getField(placement, "Reward") ?? ""));
const claimMailByAd: RewardFunction = (record, mailId, placement) => claimMail(record, mailId, placement);

/**
 * Claims a quest whose reward requires an ad. Refuses all others, because players claim them without an ad,
 * and none must count as watched.
 */
const claimQuestByAd: RewardFunction = (record, id) => {
  if (!tables.TaskConfigData.getField(id, "advertising")) throw new RequestError(Code.IllegalParameter);
  return claimQuest(record, id);
};

/** Functions that give the rewards, by ad placement. */
const rewardByPlacement: Record<number, RewardFunction> = {
  11: payExtraReward,
  18: (record) => give(record, [{ itemId: EXPERIENCE_CRYSTAL_ID, count: getSetting(301) }]),
  20: claimQuestByAd,
  107: shortenByAd,
  175: rewardMineShare,
  ...Object.fromEntries(MINE_ADS.map((placement): [number, RewardFunction] => [placement, giveToolsForAd])),
  // Sharing the farm brings no reward. It only allows more spins of the wheel.
  [FARM_SHARE_AD_ID]: () => ({}),
  [VIDEO_MAIL_AD]: claimMailByAd,
  [SHARE_MAIL_AD]: claimMailByAd,
  ...Object.fromEntries(
    TICKET_ADS.map(({ placement, itemId }): [number, RewardFunction] => [
      placement,
      (record) => give(record, [{ itemId, count: 1 }]),
    ]),
  ),
  ...Object.fromEntries(
    Object.entries(AD_PLACEMENTS).map(([pool, placement]): [number, RewardFunction] => [
      placement,
      (record) => drawForAd(record, Number(pool)),
    ]),
  ),
  ...Object.fromEntries(FLY_BOX_ADS.map((placement): [number, RewardFunction] => [placement, openFlyBox])),
  ...Object.fromEntries(
    BLESSING_ADS.map((placement): [number, RewardFunction] => [placement, renewBlessing]),
  ),
};

/** Returns why the placement can't pay now, or undefined if it can. */
function findRefusalCode(record: GamePlayer, placement: number): Code | undefined {
  const row = tables.ADSConfigData.getOne(placement);
  if (!row || !rewardByPlacement[placement]) return Code.IllegalParameter;
  const info = record.ADSManager.ADSInfos.get(placement);
  if (!info) return undefined;
  if (row.times && info.DayTimes >= row.times) return Code.AdLimit;
  return clock.now() < info.LastTime + row.coolTime * 1000 ? Code.Wait : undefined;
}

/** Returns the number of times that the placement still pays today. Only for placements with a limit. */
export function countAdsLeft(record: GamePlayer, placement: number) {
  const { times = 0 } = tables.ADSConfigData.getOne(placement) ?? {};
  return Math.max(0, times - (record.ADSManager.ADSInfos.get(placement)?.DayTimes ?? 0));
}

/** Counts a share, or an ad that the player has watched or was allowed to skip. */
export function countAd(record: GamePlayer, placement: number) {
  const info = record.ADSManager.ADSInfos.getOrCreate(placement, { ADSType: placement });
  info.Times++;
  info.DayTimes++;
  info.LastTime = clock.now();
  record.ADSManager.LastADSTime = info.LastTime;
  if (tables.ADSConfigData.getField(placement, "ADSModel") === VIDEO_MODEL) countAdForVipLevel(record);
  advanceQuests(record, "watch_ad_count");
  return info;
}

export const handlers: Handlers = {
  ADSCheck({ record }, fields) {
    const ADSType = requireInteger(fields.ADSType);
    return { ADSType, result: findRefusalCode(record, ADSType) === undefined };
  },

  ADSGetReward({ record }, { ADSType, argument_1 }) {
    const placement = requireInteger(ADSType);
    const code = findRefusalCode(record, placement);
    if (code !== undefined) throw new RequestError(code);
    const argument = requireInteger(argument_1 ?? 0);
    // Pay first: if this throws, the ad doesn't count as watched.
    const Rewards = rewardByPlacement[placement](record, argument, placement);
    const info = countAd(record, placement);
    return { Rewards, ADSInfo: encodeSnapshot(info.MsgWriteAll()), argument_1: argument };
  },
};

/**
 * Renews the blessings of players with "Auto Blessing", as if they had watched the ads: the blessings keep
 * growing, and count for quests.
 */
export function settle({ record }: Player) {
  for (const placement of getExpiredBlessingAds(record)) {
    renewBlessing(record, 0, placement);
    countAd(record, placement);
  }
}

export function onNewDay({ record }: Player) {
  for (const info of record.ADSManager.ADSInfos.values()) info.DayTimes = 0;
}
