import type { GamePlayer } from "#scripts/entity/game_player";
import { countItem } from "../bag";
import { type Bonus, parseBonuses } from "../bonus";
import { getNowInSeconds } from "../days";
import { advanceQuests } from "../quest_progress";
import { Code, RequestError } from "../request_error";
import { tables } from "../tables";

/** Ad placements that grant blessings 1, 2 and 3. */
export const BLESSING_ADS = [151, 152, 153];

const AUTO_BLESSING_ID = 11090002;

const getRow = ({ ID, Level }: { ID: number; Level: number }) =>
  tables.BlessingConfigData.getOne(100 * ID + Level);

/** Renews an expired blessing. After a number of renewals, it becomes stronger. */
export function renewBlessing(record: GamePlayer, _argument: number, placement: number) {
  const blessing = record.BlessMgr.CurrBless.get(BLESSING_ADS.indexOf(placement) + 1);
  const row = blessing && getRow(blessing);
  if (!row) throw new RequestError(Code.IllegalParameter);
  if (blessing.ExpireTime > getNowInSeconds()) throw new RequestError(Code.Wait);
  blessing.GetTime = getNowInSeconds();
  blessing.ExpireTime = getNowInSeconds() + row.Duration * 60;
  blessing.Exp++;
  if (blessing.Exp >= row.Count && tables.BlessingConfigData.getOne(row.ID + 1)) {
    blessing.Exp = 0;
    blessing.Level++;
  }
  advanceQuests(record, "receive_blessings");
  return {};
}

const hasAutoBlessing = (record: GamePlayer) => countItem(record, AUTO_BLESSING_ID) > 0;

/**
 * Returns the ad placements of expired blessings if the player has "Auto Blessing", because the client
 * doesn't let such a player renew them.
 */
export function getExpiredBlessingAds(record: GamePlayer) {
  if (!hasAutoBlessing(record)) return [];
  return BLESSING_ADS.filter((_, index) => {
    const blessing = record.BlessMgr.CurrBless.get(index + 1);
    return blessing && blessing.ExpireTime <= getNowInSeconds();
  });
}

/** Counts a watched ad towards a permanent bonus. At the highest level, the progress bar stays full. */
export function countAdForVipLevel({ BlessMgr: { Vip } }: GamePlayer) {
  const neededCount = tables.VIPConfigData.getField(Vip.Level, "Count") ?? 0;
  Vip.Count++;
  if (Vip.Count < neededCount) return;
  if (tables.VIPConfigData.getOne(Vip.Level + 1)) Object.assign(Vip, { Level: Vip.Level + 1, Count: 0 });
  else Vip.Count = neededCount;
}

export function temporaryBonuses(record: GamePlayer): Bonus[] {
  const { CurrBless, Vip } = record.BlessMgr;
  const isAuto = hasAutoBlessing(record);
  const active = CurrBless.values().filter((blessing) => isAuto || blessing.ExpireTime > getNowInSeconds());
  const favorRow = tables.VIPConfigData.getOne(Vip.Level);
  const texts = [
    ...active.map((blessing) => getRow(blessing)?.Attribute),
    favorRow?.Attribute1,
    favorRow?.Attribute2,
  ];
  return texts.flatMap((text) => parseBonuses(text ?? ""));
}
