import type { Node } from "#engine/node";

export enum GuideStyle {
  Mask = 1,
  Dialog = 2,
  UpgradeProp = 3,
  MaskNoHand = 4,
  None = 5,
  /** A pointer inside the target's own screen, which moves with the target. */
  Embedded = 6,
  Blank = 7,
}

/** Swipe direction that brings an upgrade row into view. */
export enum GuideUpgradeProp {
  ScrollUp = 1,
  ScrollDown = 2,
}

export enum GuideFinishEvent {
  time_tick = "time_tick",
  click_guide = "click_guide",
  click_upgrade_prop = "click_upgrade_prop",
  click_main_task = "click_main_task",
}

/** Conditions that only an open screen can check. */
export enum GuideCondType {
  shop_tab_selected = "shop_tab_selected",
  personal_tab_selected = "personal_tab_selected",
}

/** Lists that a step can scroll. */
export enum GuideScrollName {
  draw_view = "draw_view",
  partner_view = "partner_view",
  personal_equip_window = "personal_equip_window",
  dungeon_view = "dungeon_view",
  banner_list_window = "banner_list_window",
}

export enum GuideScrollToType {
  draw_view = "draw_view",
}

/** Targets that a step can point at. Each is located by the screen that it is on. */
export const GuideTargetType = {
  main_task: "main_task",
  boss_call: "boss_call",
  idle_reward: "idle_reward",
  blessing: "blessing",
  upgrade_prop: "upgrade_prop",
  draw: "draw",
  shop_tab: "shop_tab",
  role_weapon: "role_weapon",
  role_armor: "role_armor",
  enhanceAll: "enhanceAll",
  closeEquipWind: "closeEquipWind",
  max_weapon: "max_weapon",
  max_armor: "max_armor",
  equip: "equip",
  personal_close: "personal_close",
  main_tab: "main_tab",
  personal_tab: "personal_tab",
  max_skill: "max_skill",
  item_detail_equip: "item_detail_equip",
  max_partner: "max_partner",
  skill_pos_2: "skill_pos_2",
  skill_enhanceAll: "skill_enhanceAll",
  skill_onekey: "skill_onekey",
  partner_onekey: "partner_onekey",
  dungeon: "dungeon",
  dungeon_detail: "dungeon_detail",
  mine: "mine",
  mine_block: "mine_block",
  research: "research",
  research_tech: "research_tech",
  research_strength: "research_strength",
  remain_find: "remain_find",
  remain_type: "remain_type",
  lineup_slot: "lineup_slot",
  banner_list: "banner_list",
  activity: "activity",
  pvp_troop: "pvp_troop",
  pvp_challenge: "pvp_challenge",
  pvp_troop_main: "pvp_troop_main",
  pvp_troop_aid: "pvp_troop_aid",
  territory: "territory",
  territory_bbq: "territory_bbq",
  territory_liege: "territory_liege",
  territory_neighbor: "territory_neighbor",
  tiangong_troop: "tiangong_troop",
  tiangong_first_hero: "tiangong_first_hero",
  tiangong_troop_main: "tiangong_troop_main",
  tiangong_troop_aid: "tiangong_troop_aid",
  tiangong_troop_three: "tiangong_troop_three",
  tiangong_troop_save: "tiangong_troop_save",
  plant: "plant",
  plant_grow: "plant_grow",
  mount_detail: "mount_detail",
  zhtw_shop_draw_tab: "zhtw_shop_draw_tab",
} as const;

/** A condition, with the values that it compares. */
export interface GuideCondition {
  type: string;
  name?: string;
  id?: number;
  state?: number;
  num?: number;
  targetType?: string;
  pos?: number;
  index?: number;
  x?: number;
  depth?: number;
  key?: string;
  value?: unknown;
  operator?: string;
}

export interface GuideTarget {
  type?: string;
  index?: number;
  id?: number;
  prop?: string;
  x?: number;
  depth?: number;
}

export interface GuideAction {
  type: string;
  name?: string;
  index?: number;
  id?: number;
  target?: string;
  time?: number;
}

export interface GuideFinish {
  type?: GuideFinishEvent;
  /** Number of times that the event has to occur. Defaults to 1. */
  count?: number;
}

/** One step of the tutorial, as in the table. */
export interface GuideRow {
  ID: number;
  server_guide_id: number;
  style: GuideStyle;
  force: number;
  target?: GuideTarget;
  /** All entries must hold. An inner list holds if one of its conditions does. */
  startConds: (GuideCondition | GuideCondition[])[];
  finishConds?: GuideFinish | GuideFinish[];
  autoFinishConds: GuideCondition[];
  startActions?: GuideAction[];
  finishActions?: GuideAction[];
  desc?: string;
  x?: number;
  y?: number;
  handOffsetY?: number;
  blockInputTime?: number;
}

/** Result of a search for a target: its node, or the direction in which the player has to swipe to see it. */
export type GuideTargetResult = Node | GuideUpgradeProp | undefined;
