import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { GEM_ID } from "#server/game/items";
import { loadedTables, tables } from "#server/game/tables";
import { createLanguageTables } from "../resources/texts";
import { getDiaryPath, joiners, worldAgeAtJoin } from "./folders";
import { growthLimits, growths } from "./growth";

type DiaryPage = Record<string, number> & {
  day: number;
  duels: { fought: number; won: number };
  gains: Record<string, Record<string, number>>;
  left: Record<string, number>;
  places: Record<string, number>;
  /** Progress of each quest in the evening. */
  quests: Record<string, number>;
  reports: Record<string, number>;
};
type Diary = readonly DiaryPage[];

/** Items that only count something, and can't be spent. */
const COUNTER_ITEM_IDS = ["11022036", "11190101", "11190112", "11190113"];
/** Growths that the main table leaves out, because they have a table of their own or none. */
const GROWTHS_WITH_OWN_TABLE = ["main quest", "hero pools", "power"];
/** Days that the first player's tables show. */
const SHOWN_DAYS = [1, 3, 7, 14, 30, 60, 90, 120, 180, 270, 365];
/** Days that the other players' tables show. */
const SHOWN_DAYS_OF_OTHERS = [14, 60, 120, 365];
const QUEST_DAYS = [1, 2, 3, 4, 5, 7, 10, 14, 21, 28, 60, 90];
/** Growths that the table of join days shows. */
const JOINER_GROWTHS = ["main line", "hero levels"];
/** Days after joining that the table of join days shows. */
const FIRST_WEEKS = [7, 14, 30];
/** A player counts as new until this day. */
const SETTLED_DAY = 30;
/** An item counts as piled up if the player has more of it than they get in this many days. */
const PILE_DAYS = 20;
/** An item only counts as piled up if the player has more than this many. */
const MIN_PILE_COUNT = 10;

const sum = (numbers: readonly number[]) => numbers.reduce((total, each) => total + each, 0);
const formatCount = (count = 0) => (count >= 1e7 ? count.toExponential(1) : count || "");

/** Returns a Markdown table whose columns are as wide as their content. */
function formatTable(rows: readonly (readonly unknown[])[]) {
  const [head, ...body] = rows.map((row) => row.map(String));
  const widths = head.map((_, column) => Math.max(3, ...[head, ...body].map((row) => row[column].length)));
  const line = (cells: readonly string[]) =>
    `| ${cells.map((cell, column) => cell.padEnd(widths[column])).join(" | ")} |`;
  return [line(head), line(widths.map((width) => "-".repeat(width))), ...body.map(line)].join("\n");
}

/** Returns the page `docs/growth.md`, with the results of these players. */
export function formatReport(names: readonly string[]) {
  const allDiaries = names.map((name) => [name, readDiary(getDiaryPath(name))] as const);
  // Joiners only appear in the table that compares them with `keen`, unless `keen` is missing.
  const diaries = allDiaries.filter(([name]) => !names.includes("keen") || !joiners.includes(name));
  return [
    "# Growth",
    "How far simulated players get, and how many days they wait at most for the next step. The main line counts levels, the handbook those of all entries in the Blueprint, and land experience belongs to the Camp. [The tables](world.md#check-the-balance) say who they are. To renew this page, run `npx tsx tools/simulate.ts 120 > docs/growth.md`.",
    ...diaries.flatMap(([name, diary], index) => [
      `## What ${name} reaches`,
      formatGrowthTable(name, diary, index === 0 ? SHOWN_DAYS : SHOWN_DAYS_OF_OTHERS),
      formatCompletions(name, diary),
    ]),
    "## The first weeks by join day",
    "How far players like `keen` are after 7, 14 and 30 days, by the day of the world on which they join. Most events run every week, but Dig for Home only in one week of four.",
    formatJoinTable(allDiaries),
    "## Gems and ranks",
    "Gems are an average, ranks the middle one.",
    formatRankTable(diaries),
    "## Main quests",
    "The last three digits of the quest that is open.",
    formatQuestTable(diaries),
    formatUndoneQuests(diaries),
    ...diaries.flatMap(([name, diary]) => [
      `## Gems and leftovers of ${name}`,
      formatGemTable(name, diary),
      formatPileTable(name, diary),
      formatReportSizes(name, diary),
    ]),
  ].join("\n\n");
}

const readDiary = (file: string): Diary =>
  readFileSync(file, "utf8")
    .trim()
    .split("\n")
    .map((text) => JSON.parse(text));

function formatGrowthTable(name: string, diary: Diary, days: readonly number[]) {
  const pages = diary.filter(({ day }) => days.includes(day) || day === diary.length);
  const shownGrowths = Object.keys(growths).filter((growth) => !GROWTHS_WITH_OWN_TABLE.includes(growth));
  return formatTable([
    [name, ...pages.map(({ day }) => `day ${day}`), "longest wait"],
    ...shownGrowths.map((growth) => [
      growth,
      ...pages.map((page) => formatCount(page[growth])),
      getLongestWait(diary, growth),
    ]),
  ]);
}

const findCompletionDay = (diary: Diary, name: string) =>
  diary.find((page) => page[name] >= growthLimits[name])?.day;

/** Returns the maximum number of days without progress, between the start and the completion of a growth. */
function getLongestWait(diary: Diary, name: string) {
  const steps = diary.filter((page, index) => index > 0 && page[name] > diary[index - 1][name]);
  const days = [...steps.map(({ day }) => day), ...(findCompletionDay(diary, name) ? [] : [diary.length])];
  return steps.length > 0 ? Math.max(...days.slice(1).map((day, index) => day - days[index]), 0) : "";
}

function formatCompletions(name: string, diary: Diary) {
  const ended = Object.keys(growthLimits)
    .map((growth) => ({ growth, day: findCompletionDay(diary, growth) ?? 0 }))
    .filter(({ day }) => day > 0)
    .sort((a, b) => a.day - b.day);
  return `Completed by ${name}: ${ended.map(({ growth, day }) => `${growth} on day ${day}`).join(", ") || "none"}.`;
}

/** Returns a table that compares the first weeks of `keen` and of players with the same habits. */
function formatJoinTable(diaries: readonly (readonly [string, Diary])[]) {
  const getJoinDay = (name: string) => 1 + (worldAgeAtJoin[name] ?? 0);
  const rows = diaries
    .filter(([name]) => ["keen", ...joiners, "latecomer"].includes(name))
    .sort(([a], [b]) => getJoinDay(a) - getJoinDay(b))
    .map(([name, diary]) => [
      `day ${getJoinDay(name)}`,
      ...JOINER_GROWTHS.flatMap((growth) => FIRST_WEEKS.map((day) => diary[day - 1]?.[growth] ?? "")),
    ]);
  const heads = JOINER_GROWTHS.flatMap((growth) => FIRST_WEEKS.map((day) => `${growth}, day ${day}`));
  return formatTable([["joins on", ...heads], ...rows]);
}

const getGemIncome = ({ gains }: DiaryPage) =>
  sum(Object.values(gains[GEM_ID] ?? {}).filter((gained) => gained > 0));
const getAverage = (numbers: readonly number[]) => Math.round(sum(numbers) / numbers.length);

function formatRankTable(diaries: readonly (readonly [string, Diary])[]) {
  const rows = diaries.map(([name, diary]) => {
    const laterPages = diary.length > SETTLED_DAY ? diary.slice(SETTLED_DAY - 1) : diary;
    const first = laterPages[0].duels;
    const last = laterPages[laterPages.length - 1].duels;
    const getMedianRank = (contest: string) => {
      const sorted = laterPages.map(({ places }) => places[contest]).filter(Boolean);
      return sorted.sort((a, b) => a - b)[sorted.length >> 1] ?? "";
    };
    const duels = `${last.won - first.won} of ${last.fought - first.fought}`;
    return [
      name,
      getAverage(laterPages.map(getGemIncome)),
      duels,
      ...Object.keys(diary[0].places).map(getMedianRank),
    ];
  });
  const contests = Object.keys(diaries[0][1][0].places).map((contest) => `place in ${contest}`);
  return formatTable([[`from day ${SETTLED_DAY} on`, "gems a day", "duels won", ...contests], ...rows]);
}

function formatQuestTable(diaries: readonly (readonly [string, Diary])[]) {
  const rows = diaries.map(([name, diary]) => [
    name,
    ...QUEST_DAYS.map((day) => diary[day - 1]?.["main quest"] ?? ""),
  ]);
  return formatTable([["day", ...QUEST_DAYS], ...rows]);
}

/** Quests that need friends or a war, which the simulation doesn't have. */
const UNTRIED_QUEST_TYPES = ["share_game", "invite_friend", "gvg_score"];

/**
 * Lists side quests that no player has completed on the last 30 days on which they had them. They may be
 * impossible.
 */
function formatUndoneQuests(diaries: readonly (readonly [string, Diary])[]) {
  const undone = (loadedTables.TaskConfigData ?? []).filter(({ ID, typeId, count }) => {
    if (UNTRIED_QUEST_TYPES.includes(typeId) || tables.TaskConfigData.isMainTask(ID)) return false;
    const days = diaries.flatMap(([, diary]) => diary.flatMap(({ quests }) => quests[ID] ?? []).slice(-30));
    return days.length > 0 && days.every((reached) => reached < count);
  });
  const names = undone.map(({ ID, desc, count }) => `${textByKey.get(desc)} ${count} (${ID})`);
  return `Quests that no player completed: ${names.join(", ") || "none"}.`;
}

/** Returns a table of what brings a player gems, and what costs them. */
function formatGemTable(name: string, diary: Diary) {
  const spans = [
    ["days 1 to 7", diary.slice(0, 7)],
    ["8 to 30", diary.slice(7, 30)],
    ["31 to 60", diary.slice(30, 60)],
    ["from 61 on", diary.slice(60)],
  ] as const;
  const shownSpans = spans.filter(([, days]) => days.length > 0);
  const sources = [...new Set(diary.flatMap(({ gains }) => Object.keys(gains[GEM_ID] ?? {})))];
  const rows = sources
    .map((source) => ({
      source,
      counts: shownSpans.map(([, days]) => getAverage(days.map(({ gains }) => gains[GEM_ID]?.[source] ?? 0))),
    }))
    .filter(({ counts }) => counts.some((count) => Math.abs(count) >= 50))
    .sort((a, b) => b.counts[0] - a.counts[0]);
  return formatTable([
    [`gems a day, ${name}`, ...shownSpans.map(([head]) => head)],
    ...rows.map(({ source, counts }) => [source, ...counts]),
  ]);
}

/**
 * Returns a table of items that pile up, because players have no use for them or the simulation doesn't use
 * them.
 */
function formatPileTable(name: string, diary: Diary) {
  const last = diary[diary.length - 1];
  const days = diary.filter(({ day }) => [30, 60, 120, diary.length].includes(day));
  const items = Object.keys(last.left).filter((item) => !COUNTER_ITEM_IDS.includes(item));
  const kinds = [...new Set(items.map(getItemKind))].map((kind) => {
    const itemsOfKind = items.filter((item) => getItemKind(item) === kind);
    const gained = itemsOfKind.flatMap((item) =>
      diary.flatMap(({ gains }) => Object.values(gains[item] ?? {})),
    );
    return {
      kind,
      left: days.map((page) => sum(itemsOfKind.map((item) => page.left[item] ?? 0))),
      perDay: sum(gained.filter((count) => count > 0)) / diary.length,
    };
  });
  const piles = kinds.filter(
    ({ left, perDay }) => left[left.length - 1] > Math.max(MIN_PILE_COUNT, PILE_DAYS * perDay),
  );
  return formatTable([
    [`unused items of ${name}`, ...days.map(({ day }) => `day ${day}`), "gained a day"],
    ...piles.map(({ kind, left, perDay }) => [
      kind,
      ...left.map(formatCount),
      formatCount(Math.round(perDay)),
    ]),
  ]);
}

const formatReportSizes = (name: string, diary: Diary) =>
  `Longest fight reports of ${name}, in bytes: ${Object.entries(diary[diary.length - 1].reports)
    .map(([kind, bytes]) => `${kind} ${bytes}`)
    .join(", ")}.`;

const tablesFolder = join(import.meta.dirname, "../../assets/resources/ClientConfig");
const textByKey = new Map(
  createLanguageTables(
    readdirSync(tablesFolder)
      .filter((file) => file.startsWith("texts"))
      .map((file) => readFileSync(join(tablesFolder, file), "utf8")),
  )
    .i18enConfigData.slice(1)
    .map((row) => [row[1], row[2]]),
);

const heroFragments = new Set(loadedTables.GloopHandBookData?.map(({ fragmentID }) => String(fragmentID)));
const wingFragments = new Set(loadedTables.WingsAttributeConfigData?.map(({ DebrisID }) => String(DebrisID)));

/** Returns an item's name. Fragments are combined, because there are many similar ones. */
function getItemKind(item: string) {
  if (heroFragments.has(item)) return "hero fragments";
  if (wingFragments.has(item)) return "wing fragments";
  const row = loadedTables.ItemConfigData?.find(({ ID }) => ID === Number(item));
  return (row && textByKey.get(row.name)) ?? item;
}
