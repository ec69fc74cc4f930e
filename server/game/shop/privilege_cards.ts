import { TIME_ONE_DAY_SEC } from "#scripts/client_core/time/time_const";
import { GameEntity } from "#scripts/entity/game_entity";
import type { GamePlayer } from "#scripts/entity/game_player";
import { NEVER_EXPIRES } from "#scripts/game_data/rules/shop_rules";
import { parseItems } from "#scripts/game_data/tables/items";
import { give } from "../bag";
import { type Bonus, parseBonuses } from "../bonus";
import { getDayEnd, getDayStart, getNowInSeconds } from "../days";
import type { Handlers } from "../handler";
import { Code, RequestError, requireInteger } from "../request_error";
import { tables } from "../tables";

type OwnedCard = InstanceType<typeof GameEntity.PrivilegeItem>;

/** Number of days for which a card is valid, by type. All other cards are permanent. */
const DAYS_BY_CARD_TYPE: Record<number, number | undefined> = { 2: 7, 3: 30 };
/** Type of the card that pays a fixed number of times, which its row specifies. */
const GLOOP_CARD_TYPE = 100;

const cards = Object.values(tables.PrivilegeConfigData.getAll());

const isExpired = ({ ExpirtionTime }: OwnedCard) =>
  ExpirtionTime !== NEVER_EXPIRES && ExpirtionTime < getNowInSeconds();

/** Starts a card if the purchased product is one. Extends a card that is still running. */
export function startCard(record: GamePlayer, productId: string) {
  const card = cards.find((row) => row.productId === productId);
  if (!card) return;
  const days = DAYS_BY_CARD_TYPE[card.type];
  const existingCard = record.PrivilegeMgr.get(card.type);
  const newCard = new GameEntity.PrivilegeItem();
  const isRunning = existingCard !== undefined && !isExpired(existingCard);
  // Count the day of the purchase as the first one.
  const start = isRunning ? existingCard.ExpirtionTime : getDayStart();
  newCard.ExpirtionTime = days ? start + days * TIME_ONE_DAY_SEC : NEVER_EXPIRES;
  // Keep this time when a card is extended, so that it doesn't pay twice on one day.
  newCard.NextGetRewardTime = isRunning ? existingCard.NextGetRewardTime : 0;
  newCard.LeftRewardCnt = card.count;
  record.PrivilegeMgr.add(card.type, newCard);
}

export function temporaryBonuses(record: GamePlayer): Bonus[] {
  const runningCards = cards.filter(({ type }) => {
    const ownedCard = record.PrivilegeMgr.get(type);
    return ownedCard !== undefined && !isExpired(ownedCard);
  });
  return runningCards.flatMap(({ privilege }) => parseBonuses(privilege));
}

export const handlers: Handlers = {
  Get_Privilege_Rewards({ record }, { typeId }) {
    const type = requireInteger(typeId);
    const ownedCard = record.PrivilegeMgr.get(type);
    const card = cards.find((row) => row.type === type);
    if (!card) throw new RequestError(Code.IllegalParameter);
    if (!ownedCard || isExpired(ownedCard)) throw new RequestError(Code.NotServed);
    const isPaidOut = type === GLOOP_CARD_TYPE && ownedCard.LeftRewardCnt <= 0;
    if (isPaidOut || getNowInSeconds() < ownedCard.NextGetRewardTime)
      throw new RequestError(Code.AlreadyClaimed);
    ownedCard.NextGetRewardTime = getDayEnd() / 1000;
    if (type === GLOOP_CARD_TYPE) ownedCard.LeftRewardCnt -= 1;
    return { Rewards: give(record, parseItems(card.content)) };
  },
};
