import { bigint, double, int, mapOf, number, plainMap, record, string, uint } from "./record";

export class GameGVGCity extends record("GameGVGCity", {
  CityId: int,
  GuildId: uint,
  CityHP: int,
  StayPlayerIDs: plainMap,
  CityType: int,
  HPReduceTime: bigint,
  KillCityPlyer: bigint,
}) {}

export class GameGVGGuild extends record("GameGVGGuild", {
  GuildID: uint,
  ServerId: int,
  GuildName: string,
  GuildIcon: uint,
  GuildScore: int,
  /** City in which the guild's players start. */
  HomeId: int,
  /** Despite the name, not 0 once the guild is defeated. It then ranks after all undefeated guilds. */
  Alive: int,
  SignupTime: number,
  GuildLevel: uint,
  ScoreUpdateTime: number,
}) {}

export class GameGVGManager extends record("GameGVGManager", {
  GVGBattleArray: mapOf("GloopWithHp"),
  /** Percent. */
  Energy: int,
  GetAwardStage: number,
  PlayerGVGSignUpTime: number,
}) {}

export class GameGVGPlayer extends record("GameGVGPlayer", {
  PlayerId: bigint,
  ServerId: int,
  GuildId: uint,
  image_url: string,
  Name: string,
  /** A `GVGState`, as last set by the server. It may have expired since. */
  State: int,
  /** Unix time in milliseconds. */
  StateEndTime: bigint,
  /** ID of the city or player in the player's current or last fight. */
  FightId: bigint,
  /** City in which the player is, or to which they are marching. */
  StayCityId: int,
  FromCityId: int,
  /** Percent. */
  EnergyNum: int,
  RevivalPillNum: int,
  Lineup: mapOf("GVGGloop"),
  PlayerScore: int,
  PlayerFp: double,
  /** Number of free revivals left. */
  RevivalTimes: int,
  SpeedUpTime: bigint,
  PVPSide: int,
  /** Result of the last fight against another player, see `GVGPVPRet`. */
  PVPRet: int,
  KillPlayerNum: int,
  KillCityNum: int,
  WinningStreak: int,
  /** Times at which the current march was sped up, in milliseconds, numbered from 1. */
  SpeedUpTimeList: plainMap,
  gloop_image: string,
  ScoreUpdateTime: number,
}) {}

export class GloopWithHp extends record("GloopWithHp", {
  ID: number,
  /** Percentage of the maximum health. */
  Hp: double,
}) {}

export class GVGGloop extends record("GVGGloop", {
  ID: int,
  Level: int,
  Star: int,
  ArtifactId: int,
  HP: double,
  /** 0 for a fighter, 1 for a helper. */
  PosType: int,
  AwakenArtifact: int,
  FashionId: int,
}) {}

/** The map of a guild war. */
export class GVGMain extends record("GVGMain", {
  GVGId: int,
  /** By city ID. */
  GVGCity: mapOf("GameGVGCity"),
  /** By player ID. */
  GVGPlayer: mapOf("GameGVGPlayer"),
  /** By guild ID. */
  GVGGuild: mapOf("GameGVGGuild"),
  WarID: number,
}) {}
