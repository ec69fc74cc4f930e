/*
 * Holds the guards as a tree: the manager maps guards, each guard its rules, and each rule its
 * holes, which carry the bonuses.
 */
import { double, int, mapOf, nested, record, string } from "./record";

export class GameGuardManager extends record("GameGuardManager", {
  Guards: mapOf("GuardItem"),
}) {}

export class GuardAttr extends record("GuardAttr", {
  Quality: int,
  AttrId: string,
  AttrValue: double,
  AttrRate: double,
}) {}

/**
 * `Attr` and `NewAttr` are both created along with the hole, so neither is undefined while there
 * is no bonus. An unset one reads `AttrId` "" and `Quality` 0, so test its values.
 */
export class GuardHole extends record("GuardHole", {
  HoleId: int,
  State: int,
  Attr: nested("GuardAttr"),
  /** A new random bonus, with which the player can replace `Attr`. */
  NewAttr: nested("GuardAttr"),
}) {}

export class GuardItem extends record("GuardItem", {
  GuardId: int,
  /** Gloop that the guard is assigned to; 0: none. */
  GloopId: int,
  Rules: mapOf("GuardRule"),
}) {}

export class GuardRecord extends record("GuardRecord", {
  ComprehendCount: int,
  Attrs: mapOf("GuardAttr"),
  NewAttrs: mapOf("GuardAttr"),
}) {}

export class GuardRule extends record("GuardRule", {
  RuleId: int,
  ComprehendCount: int,
  Holes: mapOf("GuardHole"),
  GuardSetting: nested("GuardSetting"),
  Attrs: mapOf("GuardAttr"),
  CurRandomNum: int,
  CurNum: int,
}) {}

export class GuardSetting extends record("GuardSetting", {
  Quality: int,
  Attrs: mapOf("GuardAttr"),
}) {}
