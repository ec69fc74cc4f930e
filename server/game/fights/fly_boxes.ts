import { clock } from "#engine/clock";
import type { GamePlayer } from "#scripts/entity/game_player";
import { give } from "../bag";
import { type Bonus, parseBonuses } from "../bonus";
import { getNowInSeconds } from "../days";
import { COIN_ID, GEM_ID } from "../items";
import type { Player } from "../player";
import { getPropValue } from "../properties";
import { pickByWeight } from "../random";
import { Code, RequestError } from "../request_error";
import { stages, tables } from "../tables";
import { isUnlocked } from "../unlocks";

declare module "../player" {
  interface ServerState {
    /** When the next chest flies by, in seconds. */
    nextFlyBox?: number;
  }
}

export const FLY_BOX_ADS = [161, 162, 163];
const [COINS_AD, DIAMONDS_AD] = FLY_BOX_ADS;

/** Seconds from one chest to the next. */
const INTERVAL_SECONDS = 480;
/** Seconds for which a chest stays. */
const STAY_SECONDS = 90;
/**
 * Seconds for which a chest can still be claimed after it has left, because the client watches its ad first.
 */
const GRACE_SECONDS = 120;

const boxes = Object.values(tables.FlyBoxConfigData.getAll());

/** Sends each player a chest now and then, as long as they have ads left for today. */
export function settle({ record, serverState }: Player) {
  if (!isUnlocked(record, "FlyingBox")) return;
  const { FlyBoxMgr } = record;
  if (FlyBoxMgr.ID && clock.now() > FlyBoxMgr.BoxExpireTime + GRACE_SECONDS * 1000) removeBox(record);
  serverState.nextFlyBox ??= getNowInSeconds() + INTERVAL_SECONDS;
  if (FlyBoxMgr.ID || getNowInSeconds() < serverState.nextFlyBox) return;
  serverState.nextFlyBox = getNowInSeconds() + INTERVAL_SECONDS;
  const available = boxes.filter(({ typeId }) => isAvailable(record, typeId));
  if (available.length === 0) return;
  FlyBoxMgr.ID = pickByWeight(available, ({ weight }) => weight).ID;
  FlyBoxMgr.BoxExpireTime = clock.now() + STAY_SECONDS * 1000;
}

function isAvailable({ ADSManager }: GamePlayer, placement: number) {
  const { times = 0 } = tables.ADSConfigData.getOne(placement) ?? {};
  return !times || (ADSManager.ADSInfos.get(placement)?.DayTimes ?? 0) < times;
}

function removeBox({ FlyBoxMgr }: GamePlayer) {
  FlyBoxMgr.ID = 0;
  FlyBoxMgr.BoxExpireTime = 0;
}

/** Opens the chest after an ad. */
export function openFlyBox(record: GamePlayer, _argument: number, placement: number) {
  const { FlyBoxMgr } = record;
  const box = tables.FlyBoxConfigData.getOne(FlyBoxMgr.ID);
  if (box?.typeId !== placement) throw new RequestError(Code.NotServed);
  removeBox(record);
  if (placement === COINS_AD) {
    const income = stages.getField(record.MaxProgress, "CoinIncome") ?? 0;
    const count = Math.floor(box.Count * income * (1 + getPropValue(record, "CoinAdditionProp")));
    return give(record, [{ itemId: COIN_ID, count }]);
  }
  if (placement === DIAMONDS_AD) return give(record, [{ itemId: GEM_ID, count: box.Count }]);
  FlyBoxMgr.ExpireTime = getNowInSeconds() + box.Count * 60;
  return {};
}

/** The blessing from the only kind of chest that contains one. */
const blessing = boxes.find(({ typeId }) => typeId !== COINS_AD && typeId !== DIAMONDS_AD)?.Attribute ?? "";

export function temporaryBonuses({ FlyBoxMgr }: GamePlayer): Bonus[] {
  return FlyBoxMgr.ExpireTime > getNowInSeconds() ? parseBonuses(blessing) : [];
}
