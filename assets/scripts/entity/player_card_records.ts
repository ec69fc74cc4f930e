import { bigint, double, int, mapOf, number, record, string } from "./record";

/** One line of the property list on another player's card. */
export class GamePlayerPropItem extends record("GamePlayerPropItem", {
  /** A property's field name, such as "AttackProp". */
  Name: string,
  Value: double,
}) {}

/** Another player's card. */
export class DisplayCardInfo extends record("DisplayCardInfo", {
  PlayerUid: bigint,
  Name: string,
  ImageUrl: string,
  RegionId: int,
  ServerId: int,
  Fp: double,
  MineDepth: int,
  GuildId: number,
  GuildName: string,
  GuildIcon: number,
  PropInfo: mapOf("GamePlayerPropItem"),
  EquipInfo: mapOf("GameGoods"),
  PartnerInfo: mapOf("GameGoods"),
  SkillInfo: mapOf("GameGoods"),
  /** By gloop id. */
  GloopInfo: mapOf("GameGloop"),
  /** By line-up type. */
  LineupInfo: mapOf("LineupManager"),
  /** Goes before `ImageUrl`. */
  GloopImage: string,
  UsingAvatar: number,
  UsingTitle: number,
  MountId: number,
  MountStar: number,
  Vip: number,
}) {}
