import type { Node } from "#engine/node";

/*
 * Features that are still to come, with all that others ask of them already. The manager of a new feature adds itself
 * to `BusinessModules` in its own file, as all do; the compiler then says where it doesn't answer what is asked here,
 * and its entry goes.
 */

/** A question of the badges. */
type Lit = () => unknown;

/** Runs while another world visits this one. */
interface Crossover {
  /** Hides one of the pictures on a screen that players look for during the event. */
  addLinkageIcon(icon: { index: number; view: Node; pos: object; scale?: object; rotate?: number }): void;
  isRed(key: number): unknown;
  isLinkageCommunityRed: Lit;
  isEasterRed: Lit;
}

interface Guild {
  isJoinGuild(): boolean;
  c2sGetMyGuildData(): void;
  /** The boss, and what the whole guild had done to it before this fight. */
  getBattleBossData(): { id: number; damage: number } | undefined;
  /** The record of the player's guild. */
  gameGuildInfo?: object;
  isBossRed: Lit;
  isSignRed: Lit;
  isScienceRed: Lit;
  isApplicationRed: Lit;
  isGvgRed: Lit;
}

interface Territory {
  bOpenFunc(): boolean;
  isPlanting(): boolean;
  gotoMineTerritory(): void;
  /** With the list of neighbours to go on through, or without it. */
  gotoOtherTerritory(playerId: number, showList?: boolean): void;
  isBBQRed: Lit;
  isServerRed: Lit;
  isReportRed: Lit;
  isTributeRed: Lit;
}

interface Farm {
  /** The seeds of a kind that the player holds. */
  getSeedList(kind: number): ArrayLike<unknown>;
  autoSelectSeed(): void;
  clearSelectSeed(): void;
}

/** One way to come by gloops, with a page in the hub of the draws. */
export interface GloopDraw {
  /** Its key among the things that unlock. */
  lock: string;
  isOpen(): boolean;
  /** The game has it switched on. */
  isgOpen(): boolean;
  isUnLock(): boolean;
  isRed?: Lit;
}

export interface PlannedFeatures {
  GuildManager: Guild;
  GameDataGVG: { isInGvgScene(): boolean };
  TerritoryManager: Territory;
  GameDataFarm: Farm;
  /** Asks for the pickaxes that have come meanwhile. */
  MineMessage: { reqCheckTiegao(): void };
  mine_utils: {
    getMineItemByPosition(x: number, depth: number): object | undefined;
    /** Dug out. */
    isBlankType(cell: object): boolean;
  };
  mining_rank_data: { isRed: Lit };
  MineRegionRankData: { isRed: Lit };

  SevenSinInData: { sevenSignInCheck(): void };
  sevenWelfare_data: { getAllRedKeys(): Record<string, string>; isRedById(edition: number): unknown };
  BingoData: { isRed: Lit };
  /** The answer is the part of the celebration that is running. */
  CeleTaskData: { getCurrConfigAct(): { ID: number } | undefined; isRed: Lit };
  CookieFactoryData: { isStoreRed: Lit };
  LuckyCardData: { isRed: Lit };
  PartyData: { isDailyRed: Lit; isLevelRed: Lit; isServerRed: Lit };
  Linkage86Manager: Crossover;
  gamedata_linkage_card: { tryShowCdKeyWindow(): void; isTaskRed: Lit };
}

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules extends PlannedFeatures {}
}
