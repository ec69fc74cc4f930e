import { ServerTime } from "#scripts/client_core/time/server_time";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { findCardTheme, MIN_COPIES_TO_GIVE } from "#scripts/game_data/rules/crossover_rules";
import { ConfigArrayData } from "#scripts/game_data/tables/config_data";
import type { LoadedTables, TableRow } from "#scripts/game_data/tables/table_rows";

// Values of the cards without a suit.
export const CARD_JOKER_1 = 14;
export const CARD_JOKER_2 = 15;
export const CARD_SPECAIL = 16;

export type CardRow = TableRow<"LinkageCardConfigData">;

/** A card to show. `Version` is the ID of the theme that decides its back and its emblem. */
export interface ShownCard extends CardRow {
  Version: number;
}

/** `type` of a drawn card. */
export enum CardForm {
  Plain = 1,
  Starred = 2,
}

const FIRST_THEME_ID = 1;

/** Names of the cards that don't show a number. */
const CARD_LETTERS: Record<number, string | undefined> = {
  1: "A",
  11: "J",
  12: "Q",
  13: "K",
  [CARD_JOKER_1]: "joker",
  [CARD_JOKER_2]: "joker",
};

/** Data about the cards, from the tables and from the player's record. */
// biome-ignore lint/complexity/noStaticOnlyClass: other features get the class from `getFeature`
export class CardTables {
  static LinkageCardConfigData = new ConfigArrayData<CardRow>();
  static LinkageCardVersionConfigData = new ConfigArrayData<TableRow<"LinkageCardVersionConfigData">>();
  /** Whether all cards are face up, for testers. */
  static debug = false;
  /** Number of copies needed to give one away, because one stays with the player. */
  static readonly MinGiveAwayCardCnt = MIN_COPIES_TO_GIVE;

  protected static onTablesLoaded(tables: LoadedTables) {
    CardTables.LinkageCardConfigData = new ConfigArrayData(tables.LinkageCardConfigData);
    CardTables.LinkageCardVersionConfigData = new ConfigArrayData(tables.LinkageCardVersionConfigData);
  }

  // The theme of the cards

  static getVersion() {
    const parseDate = (date: string) => ServerTime.getTimeStampByDate(date);
    const themes = CardTables.LinkageCardVersionConfigData.getArray();
    return findCardTheme(themes, parseDate, ServerTime.getServerTime())?.ID ?? 0;
  }

  static getCardVerCfg(version: number) {
    return CardTables.LinkageCardVersionConfigData.getOne(version);
  }

  static getVTheme() {
    return CardTables.getCardVerCfg(CardTables.getVersion())?.CardThemeId ?? 0;
  }

  static getCDKPrefix() {
    return CardTables.getCardVerCfg(CardTables.getVersion())?.CDKPrefix ?? "";
  }

  /** Item ID of the coupon that pays for a draw. */
  static getExchangeId() {
    return CardTables.getCardVerCfg(CardTables.getVersion())?.DrawConsumeItemId ?? 0;
  }

  // Cards

  static getCardConfigById(id: number) {
    return CardTables.LinkageCardConfigData.getOne(id);
  }

  static getCardName(value: number) {
    return CARD_LETTERS[value] ?? `${value}`;
  }

  static item2Card(itemId: number) {
    return CardTables.LinkageCardConfigData.getArray().find(
      ({ NormalItemId, StarItemId }) => StarItemId === itemId || NormalItemId === itemId,
    );
  }

  static getShownCard(card: CardRow): ShownCard {
    const themes = CardTables.LinkageCardVersionConfigData.getArray();
    return { ...card, Version: themes.find(({ CardThemeId }) => CardThemeId === card.Themed)?.ID ?? 0 };
  }

  /** Returns the deck of the current theme. The special card is left out until the player has it. */
  static getCardsTableViewList(): ShownCard[] {
    const theme = CardTables.getVTheme();
    return CardTables.getListedCards()
      .filter(({ Themed }) => Themed === theme)
      .map(CardTables.getShownCard);
  }

  /**
   * Returns the cards of all themes, in the design of the first one. Special cards are left out until the
   * player has them.
   */
  static getCollectCardsTableViewList(): ShownCard[] {
    const firstTheme = CardTables.getCardVerCfg(FIRST_THEME_ID);
    return firstTheme ? CardTables.getListedCards().map((card) => ({ ...card, Version: firstTheme.ID })) : [];
  }

  private static getListedCards() {
    const isListed = ({ ID, Value }: CardRow) =>
      Value !== CARD_SPECAIL || CardTables.debug || CardTables.isHeld(ID);
    return CardTables.LinkageCardConfigData.getArray().filter(isListed);
  }

  // The player's cards

  static getCardDataById(id: number) {
    return GameDataPlayer.getGamePlayer().LinkageCardMgr?.BagManager.get(id);
  }

  static isHeld(id: number) {
    return (CardTables.getCardDataById(id)?.Count ?? 0) >= 1;
  }

  /** Whether the player can give a card away. A card that already has a code can always be sent. */
  static isCanGiveAway(id: number) {
    const ownedCard = CardTables.getCardDataById(id);
    return (
      ownedCard !== undefined && (ownedCard.Count >= CardTables.MinGiveAwayCardCnt || Boolean(ownedCard.CDK))
    );
  }
}
