import type { TableRows } from "./table_columns";

/** Types of columns that don't show in their values: those with objects, and lists that are always empty. */
export interface SpecialColumns {
  ArenaCommonData: { AllowServer: number[] };
  DecorationConfigData: { skill: number[] };
  GuideConfigData: GuideStep;
  GuildScieneConfigData: { ParentLv: number[] };
  RoleSkinData: { wingOffset: string | Point };
  RoleSpineData: { hitPos: Point; attackFirePos: Point };
  SkillSkinData: { skills: { skill: string }[] };
  SpecialStoreConfigData: { condition: string[] };
}

/** Coordinates as strings. */
interface Point {
  x: string;
  y: string;
}

/** A condition, an action or a target of a tutorial step. Its other fields depend on the type. */
export interface GuideEntry {
  type: string;
  [field: string]: unknown;
}

export interface GuideStep {
  ID: number;
  server_guide_id: number;
  style: number;
  force: number;
  /** Empty if the step doesn't point at anything. */
  target: GuideEntry | Record<string, never>;
  /** Conditions for the start of the step. All must be met, but only one of a nested list. */
  startConds: (GuideEntry | GuideEntry[])[];
  finishConds?: GuideEntry | GuideEntry[] | Record<string, never>;
  /** The step is skipped, or ends, once one of these conditions is met. */
  autoFinishConds: GuideEntry[];
  startActions?: GuideEntry[];
  finishActions?: GuideEntry[];
  desc?: string;
  x?: number;
  y?: number;
  handOffsetY?: number;
  blockInputTime?: number;
  unlock_type?: string;
}

export type TableName = keyof TableRows;

/**
 * Row of a table, as in its file in "ClientConfig". Battle tables are converted when the fight loads them; see
 * their accessors.
 */
export type TableRow<Name extends TableName> = TableRows[Name];

/** All loaded tables, by name. Tables that failed to load are missing. */
export type LoadedTables = { [Name in TableName]?: TableRow<Name>[] };
