// IDs of items that several tests need. More are in `server/game/items.ts`.

export const PACT_SCROLL_ID = 11011003;
export const CROWN_ID = 11012002;
export const RELIC_DUST_ID = 11013001;
export const HERO_TICKET_ID = 11014001;
export const MAGIC_FEATHER_ID = 11014002;
export const MOUNT_FEED_ID = 11016001;
export const JOURNEY_TICKET_ID = 11021007;
export const TRIAL_TICKET_ID = 11021009;
export const COOKIE_ID = 11021011;
export const SHOVEL_ID = 11021028;
export const GUILD_COIN_ID = 11022004;
export const GUILD_BOSS_TICKET_ID = 11022005;
export const GUILD_MEDAL_ID = 11022006;
export const RING_DUST_ID = 11022009;
export const CREAM_ID = 11022045;
export const BINGO_CHIP_ID = 11022046;
export const SKY_TICKET_ID = 11022049;
export const ORE_ID = 11070004;
/** Item that brings experience for the battle pass. Quests give this one in every season. */
export const PASS_EXPERIENCE_ID = 11110020;
export const VIP_EXPERIENCE_ID = 11190101;
export const CARROT_SEED_ID = 11210001;
