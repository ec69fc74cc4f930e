import { AppConst } from "#scripts/protocol/app_const";

/** Kinds of fights, compared with one that may not be known yet. */
export type FightKinds = readonly (number | null | undefined)[];

/** The line-ups of two players fight each other, computed by the server. */
export const LINEUP_DUELS: FightKinds = [
  AppConst.ArenaPVPType,
  AppConst.DomainFight,
  AppConst.GuildGVGType,
  AppConst.FarmStealType,
];

/** All fights between two players. Our services name none of the last three: a barbecue is fought for like land. */
export const DUELS: FightKinds = [
  ...LINEUP_DUELS,
  AppConst.DomainBBQBig,
  AppConst.DomainBBQMiddle,
  AppConst.DomainBBQSmall,
];

/** Several fights in a row, each with a report of its own. */
export const JOURNEYS: FightKinds = [AppConst.WestJourney, AppConst.MountType];
