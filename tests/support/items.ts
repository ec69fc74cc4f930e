// IDs of items that several tests need. More are in `server/game/items.ts`.

export const PACT_SCROLL = 11011003;
export const CROWN = 11012002;
export const RELIC_DUST = 11013001;
export const HERO_TICKET = 11014001;
export const MAGIC_FEATHER = 11014002;
export const MOUNT_FEED = 11016001;
export const JOURNEY_TICKET = 11021007;
export const TRIAL_TICKET = 11021009;
export const COOKIE = 11021011;
export const SHOVEL = 11021028;
export const GUILD_COIN = 11022004;
export const GUILD_BOSS_TICKET = 11022005;
export const GUILD_MEDAL = 11022006;
export const RING_DUST = 11022009;
export const CREAM = 11022045;
export const BINGO_CHIP = 11022046;
export const SKY_TICKET = 11022049;
export const ORE = 11070004;
/** Item that brings experience for the battle pass. Quests give this one in every season. */
export const PASS_EXPERIENCE = 11110020;
export const VIP_EXPERIENCE = 11190101;
export const CARROT_SEED = 11210001;
