import { bigint, double, int, mapOf, number, record, string } from "./record";

/** A line in the property list on another player's card. */
export class GamePlayerPropItem extends record("GamePlayerPropItem", {
  /** Field name of a property, such as "AttackProp". */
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
  /** By gloop ID. */
  GloopInfo: mapOf("GameGloop"),
  /** By line-up type. */
  LineupInfo: mapOf("LineupManager"),
  /** Takes precedence over `ImageUrl`. */
  GloopImage: string,
  UsingAvatar: number,
  UsingTitle: number,
  MountId: number,
  MountStar: number,
  Vip: number,
}) {}
