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
  /** The city where its players start. */
  HomeId: int,
  /** Not 0 ranks the guild behind all others. */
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
  /** A `GVGState` as the server last set it; it may have run out since. */
  State: int,
  /** Milliseconds. */
  StateEndTime: bigint,
  /** The city under attack. */
  FightId: bigint,
  /** 0 for none. */
  StayCityId: int,
  FromCityId: int,
  /** Percent. */
  EnergyNum: int,
  RevivalPillNum: int,
  Lineup: mapOf("GVGGloop"),
  PlayerScore: int,
  PlayerFp: double,
  /** Revivals left that come by waiting. */
  RevivalTimes: int,
  SpeedUpTime: bigint,
  PVPSide: int,
  /** A `GVGPVPRet`. */
  PVPRet: int,
  KillPlayerNum: int,
  KillCityNum: int,
  WinningStreak: int,
  /** One key for each speed-up. */
  SpeedUpTimeList: plainMap,
  gloop_image: string,
  ScoreUpdateTime: number,
}) {}

export class GloopWithHp extends record("GloopWithHp", {
  ID: number,
  /** Percent of the full life. */
  Hp: double,
}) {}

export class GVGGloop extends record("GVGGloop", {
  ID: int,
  Level: int,
  Star: int,
  ArtifactId: int,
  HP: double,
  /** Its line, 0 or 1. */
  PosType: int,
  AwakenArtifact: int,
  FashionId: int,
}) {}

/** The map of a guild war. */
export class GVGMain extends record("GVGMain", {
  GVGId: int,
  /** By city id. */
  GVGCity: mapOf("GameGVGCity"),
  /** By player id. */
  GVGPlayer: mapOf("GameGVGPlayer"),
  /** By guild id. */
  GVGGuild: mapOf("GameGVGGuild"),
  WarID: number,
}) {}
