import { randomInt } from "node:crypto";
import { clock } from "#engine/clock";
import type { GamePlayer } from "#scripts/entity/game_player";
import {
  CardMove,
  CODE_LENGTH,
  CrossoverPart,
  findCardTheme,
  formatRecordVersion,
  MIN_COPIES_TO_GIVE,
} from "#scripts/game_data/rules/crossover_rules";
import { ConfigArrayData } from "#scripts/game_data/tables/config_data";
import { countItem, getOrCreateStack, pay } from "../bag";
import { getNowInSeconds, parseDateSeconds } from "../days";
import type { Handlers } from "../handler";
import type { Player } from "../player";
import { pickByWeight, pickIndexByWeight } from "../random";
import { Code, RequestError, requireInteger, requireText } from "../request_error";
import { loadedTables } from "../tables";
import { isPartOpen } from "./crossover";

/** A card that goes to the first player who sends its code. */
interface Gift {
  from: number;
  cardId: number;
  isStarred: boolean;
}

declare module "../shared_store" {
  interface SharedValues {
    cardGifts: Record<string, Gift>;
  }
}

const cards = new ConfigArrayData(loadedTables.LinkageCardConfigData);

/** Weights for getting one, two, three or four cards for a coupon. */
const CARD_COUNT_WEIGHTS = [60, 25, 10, 5];
/** Percentage of drawn cards with a star. Cards without a `NormalItemId` always have one. */
const STAR_PERCENT = 12;
/**
 * The special card's `Value` in the table, and its share of all drawn cards, no matter how many others exist.
 */
const SPECIAL_CARD = { value: 16, share: 0.01 };

/** Characters that can't be mistaken for one another. */
const CODE_CHARACTERS = "ABCDEFGHJKLMNPQRSTUVWXYZ23456789";
/**
 * Maximum number of entries in a player's list of sent and received cards. New entries replace the oldest.
 */
const MAX_RECORDS = 100;

const versions = loadedTables.LinkageCardVersionConfigData ?? [];
const findCurrentVersion = () => findCardTheme(versions, parseDateSeconds, getNowInSeconds());

/**
 * Turns the coupons of other themes into those of the current one. Quests and packs always bring the same
 * coupons, and players may have some left when the theme changes.
 */
export function settle({ record }: Player) {
  const owned = versions.filter(({ DrawConsumeItemId }) => countItem(record, DrawConsumeItemId) > 0);
  const currentId = owned.length > 0 ? findCurrentVersion()?.DrawConsumeItemId : undefined;
  if (!currentId) return;
  for (const { DrawConsumeItemId } of owned) {
    if (DrawConsumeItemId === currentId) continue;
    const stack = getOrCreateStack(record, DrawConsumeItemId);
    getOrCreateStack(record, currentId).Count += stack.Count;
    stack.Count = 0;
  }
}

function requireVersion(record: GamePlayer) {
  const version = findCurrentVersion();
  if (!version || !isPartOpen(record, CrossoverPart.Cards)) throw new RequestError(Code.JustEnded);
  return version;
}

export const handlers: Handlers = {
  LinkageCardDraw({ record }, { Version }) {
    const { ID, CardThemeId, DrawConsumeItemId } = requireVersion(record);
    if (requireInteger(Version) !== ID) throw new RequestError(Code.JustEnded);
    pay(record, [{ itemId: DrawConsumeItemId, count: 1 }]);
    const count = 1 + pickIndexByWeight(CARD_COUNT_WEIGHTS);
    return { Rewards: Array.from({ length: count }, () => [addRandomCard(record, CardThemeId), 1]) };
  },

  /** Returns nothing, because the record already has everything that the client needs. */
  LinkageCardRefresh() {},

  /** Returns the code for giving a card away. If the card already has one, returns that. */
  LinkageCardGetCDK({ id, record, players }, { CardId }) {
    const { CDKPrefix } = requireVersion(record);
    const cardId = requireInteger(CardId);
    const ownedCard = record.LinkageCardMgr.BagManager.get(cardId);
    if (ownedCard?.CDK) return { CardCDK: ownedCard.CDK };
    if (!ownedCard || ownedCard.Count < MIN_COPIES_TO_GIVE) throw new RequestError(Code.TooFewItems);
    const gifts = players.shared.edit("cardGifts", () => ({}));
    const code = createCode(CDKPrefix);
    // Cards with a star are given away last.
    const isStarred = ownedCard.Normal === 0;
    gifts[code] = { from: id, cardId, isStarred };
    ownedCard.Count--;
    if (isStarred) ownedCard.Star--;
    else ownedCard.Normal--;
    ownedCard.CDK = code;
    return { CardCDK: code };
  },

  LinkageCardUseCDK(player, { CardCDK }) {
    const { record, players } = player;
    requireVersion(record);
    const code = requireText(CardCDK);
    const gifts = players.shared.read("cardGifts") ?? {};
    const gift = Object.hasOwn(gifts, code) ? gifts[code] : undefined;
    // Another player may have used the code first. The window has its own text for this refusal.
    if (!gift) throw new RequestError(Code.NotServed);
    delete players.shared.edit("cardGifts", () => ({}))[code];
    const giver = players.get(gift.from);
    const giversCard = giver?.record.LinkageCardMgr.BagManager.get(gift.cardId);
    if (giversCard) giversCard.CDK = "";
    addCard(record, gift.cardId, gift.isStarred);
    // Don't list the gift if players take back their own card.
    if (giver && giver !== player) {
      addCardRecord(giver, player, gift.cardId, CardMove.Sent);
      addCardRecord(player, giver, gift.cardId, CardMove.Received);
    }
    return { CardId: gift.cardId };
  },
};

/** Adds a random card, and returns the item that stands for it. */
function addRandomCard(record: GamePlayer, theme: number) {
  const deck = cards.getArray().filter(({ Themed }) => Themed === theme);
  const otherCount = deck.length - 1;
  const specialWeight = (otherCount * SPECIAL_CARD.share) / (1 - SPECIAL_CARD.share);
  const card = pickByWeight(deck, ({ Value }) => (Value === SPECIAL_CARD.value ? specialWeight : 1));
  const isStarred = !card.NormalItemId || pickIndexByWeight([100 - STAR_PERCENT, STAR_PERCENT]) === 1;
  addCard(record, card.ID, isStarred);
  return isStarred ? card.StarItemId : card.NormalItemId;
}

function addCard({ LinkageCardMgr: { BagManager } }: GamePlayer, cardId: number, isStarred: boolean) {
  const ownedCard = BagManager.getOrCreate(cardId);
  ownedCard.Count++;
  if (isStarred) ownedCard.Star++;
  else ownedCard.Normal++;
}

function createCode(prefix: string) {
  const characters = Array.from(
    { length: CODE_LENGTH.max - prefix.length },
    () => CODE_CHARACTERS[randomInt(CODE_CHARACTERS.length)],
  );
  return prefix + characters.join("");
}

function addCardRecord({ record }: Player, otherPlayer: Player, CardId: number, RecordType: CardMove) {
  const { Records } = record.LinkageCardMgr;
  const ids = Records.keys()
    .map(Number)
    .sort((a, b) => a - b);
  for (const old of ids.slice(0, Math.max(0, ids.length + 1 - MAX_RECORDS))) Records.remove(old);
  Records.getOrCreate((ids.at(-1) ?? 0) + 1, {
    CardId,
    RecordType,
    TargetPlayerId: otherPlayer.id,
    TargetPlayerName: otherPlayer.record.StringPropMgr.nick,
    TargetServerId: otherPlayer.record.ServerId,
    RecordTime: clock.now(),
    Ver: formatRecordVersion(findCurrentVersion()?.ID ?? 0),
  });
}
