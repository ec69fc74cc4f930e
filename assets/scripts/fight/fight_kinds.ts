import { AppConst } from "#scripts/protocol/app_const";

/**
 * Kinds of fights. Includes null and undefined, because the current kind may not be known yet when it is
 * looked up.
 */
export type FightKinds = readonly (number | null | undefined)[];

/** Fights between the line-ups of two players, computed by the server. */
export const LINEUP_DUELS: FightKinds = [
  AppConst.ArenaPVPType,
  AppConst.DomainFight,
  AppConst.GuildGVGType,
  AppConst.FarmStealType,
];

/**
 * Fights between two players. The local server never uses the last three, because its fights for barbecues
 * are of type `DomainFight`.
 */
export const DUELS: FightKinds = [
  ...LINEUP_DUELS,
  AppConst.DomainBBQBig,
  AppConst.DomainBBQMiddle,
  AppConst.DomainBBQSmall,
];

/** Several fights in a row, each with its own replay. */
export const ROUND_FIGHTS: FightKinds = [AppConst.WestJourney, AppConst.MountType];
