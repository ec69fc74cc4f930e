import { FUNCID } from "#scripts/global/definitions/game_enums";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";

export const DrawConst = {
  /** Numbers of the pools in the player's record and in requests. */
  DrawType: { Equip: "1", Skill: "2", Partner: "3" },
  /** Names of the pools in the tables. */
  DrawStringType: { Equip: "equip", Skill: "skill", Partner: "partner" },
  DrawTypeId2String: { "1": "equip", "2": "skill", "3": "partner" } as Readonly<Record<string, PoolName>>,
  /** Ad placements that pay for a draw. */
  DrawTypeFuncId: {
    equip: FUNCID.SUMMON_EQUIP,
    skill: FUNCID.SUMMON_SKILL,
    partner: FUNCID.SUMMON_PARTNER,
  },
  DrawTypeSystemTargetType: {
    equip: SystemTargetType.DRAW_EQUIP,
    skill: SystemTargetType.DRAW_SKILL,
    partner: SystemTargetType.DRAW_PARTNER,
  },
  DrawMode: {
    Min: "min_draw",
    Max: "max_draw",
    Pro: "pro_draw",
    Ad: "ad_draw",
    Privilege: "privilege_draw",
  },
  /**
   * Pool levels at which the meaning of "rare" changes: first purple or better, later only orange or better.
   */
  DrawRareLevel: { Purple: 1, Orange: 6 },
} as const;

export type PoolName = "equip" | "skill" | "partner";
export type DrawMode = (typeof DrawConst.DrawMode)[keyof typeof DrawConst.DrawMode];

/** The pools, in the order of their tabs. */
export const POOLS: readonly { drawType: string; drawStringType: PoolName; title: string }[] = [
  { drawType: "1", drawStringType: "equip", title: "i18n_63" },
  { drawType: "2", drawStringType: "skill", title: "i18n_29" },
  { drawType: "3", drawStringType: "partner", title: "i18n_351" },
];
