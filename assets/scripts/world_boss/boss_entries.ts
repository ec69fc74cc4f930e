/** A player in the ranking. */
export interface BossPlayer {
  Uid: number;
  UpdateTime: number;
  FightProp: number;
  ImageUrl: string;
  /** The player's name. Can be an i18n key, or empty. */
  Name: string;
  /**
   * ID of the gloop that the player shows. `WingGroupId` and `UsingFashion` are its wings and its costume.
   */
  BlopId: number;
  WingGroupId: number;
  /** Takes precedence over `ImageUrl`. */
  GloopImage: string;
  UsingAvatar: number;
  UsingTitle: number;
  BossDamage: number;
  UsingFashion: number;
  SeniorWingId?: number;
  Progress: number;
}

/** A guild in the ranking. */
export interface BossGuild {
  GuildId: number;
  GuildLevel: number;
  GuildName: string;
  GuildIcon: number;
  BossTotalDamage: number;
  PresidentBlopId: number;
  WingGroupId: number;
  UsingFashion: number;
  SeniorWingId?: number;
  GuildFp: number;
  PresidentUsingTitle: number;
}

/** Kinds of rankings, as sent in the `Type` field of `GetWorldBossRank`. */
export enum BossRanking {
  Players = 1,
  Guilds = 2,
}

export type BossEntry<Type extends BossRanking> = Type extends BossRanking.Players ? BossPlayer : BossGuild;

/** Fields in the order in which the server sends them. */
const PLAYER_FIELDS: readonly (keyof BossPlayer)[] = [
  ...(["Uid", "UpdateTime", "FightProp", "ImageUrl", "Name", "BlopId", "WingGroupId"] as const),
  ...(["GloopImage", "UsingAvatar", "UsingTitle", "BossDamage", "UsingFashion", "SeniorWingId"] as const),
];
const GUILD_FIELDS: readonly (keyof BossGuild)[] = [
  ...(["GuildId", "GuildLevel", "GuildName", "GuildIcon", "BossTotalDamage"] as const),
  ...(["PresidentBlopId", "WingGroupId", "UsingFashion", "SeniorWingId"] as const),
];

/** Converts an entry, which the server sends as a plain list of values. */
export function parseEntry<Type extends BossRanking>(type: Type, values: ArrayLike<unknown>) {
  const isPlayer = type === BossRanking.Players;
  const fields = Object.fromEntries(
    (isPlayer ? PLAYER_FIELDS : GUILD_FIELDS).map((field, index) => [field, values[index]]),
  );
  const defaults = isPlayer
    ? { Progress: 0 }
    : { GuildIcon: values[3] || 1, GuildFp: 0, PresidentUsingTitle: 0 };
  return { ...fields, ...defaults } as unknown as BossEntry<Type>;
}
