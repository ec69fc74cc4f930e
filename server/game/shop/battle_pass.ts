import { clock } from "#engine/clock";
import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import type { GamePlayer } from "#scripts/entity/game_player";
import { PASS_SEASON, passThemeAt } from "#scripts/game_data/rules/pass_themes";
import { type ItemCount, parseItems } from "#scripts/game_data/tables/items";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { AppConst } from "#scripts/protocol/app_const";
import { countOf, give } from "../bag";
import { withChosen } from "../boxes";
import { nextDay, nextWeek, seconds, secondsAt } from "../days";
import { sellAnew } from "../events/event_products";
import type { Handlers } from "../handler";
import { sendLeftovers } from "../leftovers";
import type { Player } from "../player";
import { openPool, type Quest } from "../quest_book";
import { Code, Refusal, whole } from "../refusal";
import { tables } from "../tables";
import type { PurchaseEffect } from "./purchase_effects";

type Theme = TableRow<"BattlePassBaseConfigData">;

const { DayTask, WeekTask } = AppConst.BPTaskPoolID;
const SEASON = 1000 * PASS_SEASON;
/** Players who come in with the first day of a season find something to take. */
const FIRST_LEVEL = 1;
/** The levels that the first pass of a season is worth. */
const PASS_LEVELS = 10;

const themes = Object.values(tables.BattlePassBaseConfigData.getAll()).sort((a, b) => a.ID - b.ID);

const rewardRows = Object.values(tables.BattlePassRewardConfigData.getAll());

/** The theme of now, if it has opened since the player's season began. */
function nextTheme({ BattlePassMgr }: GamePlayer) {
  const newest = passThemeAt(themes, secondsAt, seconds());
  return newest && 1000 * newest.start > BattlePassMgr.StartTime ? newest.row : undefined;
}

const themeOf = ({ BattlePassMgr }: GamePlayer) =>
  tables.BattlePassBaseConfigData.getOne(BattlePassMgr.BattlePassId);

/** What the player has gathered in the running season: his level, and the experience in it. */
const progressOf = ({ BattlePassMgr }: GamePlayer, { lockItem }: Theme) => BattlePassMgr.Exps.get(lockItem);

export function settle(player: Player) {
  const { record } = player;
  const pass = record.BattlePassMgr;
  if (clock.now() >= pass.EndTime) {
    const next = nextTheme(record);
    if (next) begin(player, next);
    // Until there is a new theme, the old season goes on.
    else while (pass.EndTime <= clock.now()) pass.EndTime += SEASON;
  }
  countExperience(record);
}

export function newDay({ record }: Player) {
  openPool(record, DayTask);
  record.timeManger.battlePassDayTaskTime = nextDay() / 1000;
}

export function newWeek({ record }: Player) {
  openPool(record, WeekTask);
  record.timeManger.battlePassWeekTaskTime = nextWeek() / 1000;
}

function begin(player: Player, theme: Theme) {
  const { ID, lockItem, advanceItem, SeniorItem } = theme;
  const { record } = player;
  sendLeftovers(player, unclaimed(record));
  // Themes come back, and their passes are for one season.
  for (const pass of [advanceItem, SeniorItem]) record.BagManager.remove(pass);
  sellAnew(record, passesOf(theme), seconds());
  const pass = record.BattlePassMgr;
  pass.BattlePassId = ID;
  pass.StartTime = nextDay() - TIME_ONE_DAY_MSEC;
  pass.EndTime = pass.StartTime + SEASON;
  pass.extraCount = 0;
  for (const map of [pass.BattlePassItems, pass.Exps]) map.clear();
  pass.Exps.open(lockItem, { ID: lockItem, Level: FIRST_LEVEL });
}

/** Experience comes as an item. The tables of tasks name that of one season, and it counts in every other. */
function countExperience(record: GamePlayer) {
  for (const { lockItem } of themes) {
    if (!record.BagManager.get(lockItem)) continue;
    gain(record, countOf(record, lockItem));
    record.BagManager.remove(lockItem);
  }
}

function gain(record: GamePlayer, experience: number) {
  const theme = themeOf(record);
  const progress = theme && progressOf(record, theme);
  if (!progress) return;
  progress.Count += experience;
  while (progress.Level < theme.levellimit && progress.Count >= theme.Exp) {
    progress.Count -= theme.Exp;
    progress.Level += 1;
  }
}

// Passes

const hasAdvanced = (record: GamePlayer, { advanceItem }: Theme) => countOf(record, advanceItem) > 0;
const hasSenior = (record: GamePlayer, { SeniorItem }: Theme) => countOf(record, SeniorItem) > 0;

const hasPass = (record: GamePlayer) => {
  const theme = themeOf(record);
  return theme !== undefined && (hasAdvanced(record, theme) || hasSenior(record, theme));
};

/** The tasks of the week are for those who have bought a pass. */
export const mayClaim = (record: GamePlayer, { poolId }: Quest) => poolId !== WeekTask || hasPass(record);

const passesOf = ({ productID, SeniorproductID }: Theme) => [productID, SeniorproductID];

/** The season may turn while somebody pays for a pass: he gets the same one of the season that runs now. */
export function passOfNow(record: GamePlayer, productId: string) {
  const paid = productId && themes.find((theme) => passesOf(theme).includes(productId));
  const theme = themeOf(record);
  return paid && theme ? passesOf(theme)[passesOf(paid).indexOf(productId)] : productId;
}

/** The first pass of a season raises the level, the second one does not do it again. */
export const raiseByPass: PurchaseEffect = ({ record }, { productId }) => {
  const theme = themeOf(record);
  if (!theme || !passesOf(theme).includes(productId)) return;
  if (!hasPass(record)) gain(record, PASS_LEVELS * theme.Exp);
};

// Rewards

/** The tracks by the numbers that clients give them. */
const tracks: Record<number, Track | undefined> = {
  1: { flag: "Normal", reward: "normalReward", isOpen: () => true },
  2: { flag: "Advanced", reward: "advancedReward", isOpen: hasAdvanced },
  3: { flag: "Superior", reward: "SeniorReward", isOpen: hasSenior },
};

interface Track {
  flag: "Normal" | "Advanced" | "Superior";
  reward: "normalReward" | "advancedReward" | "SeniorReward";
  isOpen(record: GamePlayer, theme: Theme): boolean;
}

/** What the season that ends still owes the player. */
function unclaimed(record: GamePlayer): ItemCount[] {
  const theme = themeOf(record);
  const progress = theme && progressOf(record, theme);
  if (!progress) return [];
  const open = Object.values(tracks).filter((track) => track?.isOpen(record, theme));
  const levels = rewardRows.filter(({ bp, Level }) => bp === theme.ID && Level <= progress.Level);
  const ofLevels = levels.flatMap((row) => {
    const claims = record.BattlePassMgr.BattlePassItems.get(row.ID);
    return open.flatMap((track) => (track && !claims?.[track.flag] ? parseItems(row[track.reward]) : []));
  });
  const extras = progress.Level < theme.levellimit ? 0 : Math.floor(progress.Count / theme.ExtraExp);
  const left = Math.min(extras, theme.advancedCount - record.BattlePassMgr.extraCount);
  return [
    ...ofLevels,
    ...parseItems(theme.advancedReward).map((item) => ({ ...item, count: item.count * left })),
  ];
}

export const handlers: Handlers = {
  Get_Battle_pass_Rewards({ record }, { ID, Type, ItemId }) {
    const theme = themeOf(record);
    const row = tables.BattlePassRewardConfigData.getOne(whole(ID));
    const track = tracks[whole(Type)];
    if (!row || !track || !row[track.reward]) throw new Refusal(Code.IllegalParameter);
    if (row.bp !== theme?.ID) throw new Refusal(Code.JustEnded);
    const level = progressOf(record, theme)?.Level ?? 0;
    if (level < row.Level || !track.isOpen(record, theme)) throw new Refusal(Code.Locked);
    if (record.BattlePassMgr.BattlePassItems.get(row.ID)?.[track.flag]) {
      throw new Refusal(Code.AlreadyClaimed);
    }
    const reward = row[track.reward];
    const chosen = whole(ItemId ?? 0);
    // A box with a choice stays closed, unless the player has chosen already.
    const items = chosen ? withChosen(record, reward, chosen) : parseItems(reward);
    record.BattlePassMgr.BattlePassItems.open(row.ID)[track.flag] = 1;
    return { Rewards: give(record, items) };
  },

  Get_Battle_pass_Extra_Rewards({ record }) {
    const theme = themeOf(record);
    const progress = theme && progressOf(record, theme);
    const pass = record.BattlePassMgr;
    if (!progress || progress.Level < theme.levellimit || progress.Count < theme.ExtraExp) {
      throw new Refusal(Code.NotServed);
    }
    if (pass.extraCount >= theme.advancedCount) throw new Refusal(Code.AlreadyClaimed);
    progress.Count -= theme.ExtraExp;
    pass.extraCount += 1;
    return { Rewards: give(record, parseItems(theme.advancedReward)) };
  },

  /** Whoever is through with a season need not wait for its end. */
  Refresh_Battle_Pass(player) {
    const { record } = player;
    const theme = themeOf(record);
    const next = nextTheme(record);
    const level = (theme && progressOf(record, theme)?.Level) ?? 0;
    // His season has ended by itself while he was asked whether he wants to leave it.
    if (!theme || !next || level < theme.levellimit) throw new Refusal(Code.NotServed);
    begin(player, next);
  },
};
