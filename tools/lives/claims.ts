import { loaded, tables } from "#server/game/tables";
import { openBoxes } from "./choices";
import type { Resident } from "./resident";

/** Ad placements that require no quest, mail or blessing. */
const ADS = [1, 2, 3, 11, 15, 16, 17, 18, 101, 102, 103, 104, 107, 108, 175, 177];
/** Ad placements that bring down the flying chest. */
const CHESTS = [161, 162, 163];
const BLESSINGS = [151, 152, 153];
/** State of a guide's step whose reward can be claimed. */
const READY = 2;
/** Chooses the first option of each gift. */
const FIRST_OF_EACH = [0, 0, 0, 0];

const idsOf = (rows: readonly { ID: number }[] = []) => rows.map(({ ID }) => ID);

export function watchAds(me: Resident) {
  for (const ADSType of [...ADS, ...BLESSINGS]) me.repeats("ADSGetReward", { ADSType, argument_1: 0 }, 5);
}

export function catchChest(me: Resident) {
  me.settle();
  CHESTS.some((ADSType) => me.does("ADSGetReward", { ADSType, argument_1: 0 }));
}

/** Claims every reward in the game that is ready. */
export function claim(me: Resident) {
  const { record } = me;
  // Recorded by kind of mail, because the rewards depend on that.
  for (const { MailID, ConfId, GetState, Model } of record.MailMgr.Mails.values()) {
    if (GetState) continue;
    me.during(`mail ${ConfId}`, () =>
      Model
        ? me.does("ADSGetReward", { ADSType: Model, argument_1: MailID })
        : me.does("Get_Mail_Rewards", { MailId: MailID }),
    );
  }
  me.during("daily quests", () => {
    const { TaskConfigData } = tables;
    const done = record.GameSimpleTaskManager.values().filter(
      ({ ID, count, getReward }) =>
        !getReward && !TaskConfigData.isMainTask(ID) && count >= (TaskConfigData.getField(ID, "count") ?? 0),
    );
    if (done.length > 0) me.does("TasksGetReward", { TaskIds: done.map(({ ID }) => ID).join() });
  });
  me.during("logins", () => {
    me.does("LoginRewardGet");
    me.does("LoginSignRewardGet");
    for (const ID of idsOf(loaded.SevenTaskConfigData)) me.does("Get_Seven_Task_Reward", { ID });
    me.does("NewVipGetExp");
    me.does("NewVipGetDailyReward", { Selects: FIRST_OF_EACH, SelectType: 2 });
    for (const { Level } of loaded.NewVIPData ?? [])
      me.repeats("NewVipGetReward", { Level, Selects: FIRST_OF_EACH });
  });
  me.during("free offers", () => {
    for (const { ID, num, consume } of loaded.ExchangeItemsConfigData ?? [])
      if (!consume) me.does("ExchangeItem", { ExchangeId: ID, ExchangeCount: num });
    for (const ActPreviewId of idsOf(loaded.ActivityPreviewConfigData))
      me.does("ActPreviewGetReward", { ActPreviewId });
    for (const LineUpId of idsOf(loaded.RecommendLineupConfigData))
      me.does("LineUpRecommendGetReward", { LineUpId });
    for (const version of idsOf(loaded.VersionUpdateConfigData)) me.does("GetVersionRewards", { version });
    for (const ID of idsOf(loaded.KuangShanACTConfigData)) me.does("Get_Rank_Mine_Reward", { ID });
  });
  me.during("passes", () => claimPasses(me));
  me.during("championships", () => {
    me.does("Get_Champion_Rewards", { RewardType: 1 });
    me.does("Get_Mine_Champion_Rewards", { RewardType: 1 });
    me.does("ProgressChampionGetRewards");
  });
  me.during("boxes", () => openBoxes(me));
}

/** Claims the free track of each pass, and the others as far as the player has paid for them. */
function claimPasses(me: Resident) {
  const { BattlePassMgr, chapterMgr } = me.record;
  for (const { ID } of tables.BattlePassRewardConfigData.getDataByPId(BattlePassMgr.BattlePassId))
    for (const Type of [1, 2, 3]) me.does("Get_Battle_pass_Rewards", { ID, Type, ItemId: 0 });
  me.repeats("Get_Battle_pass_Extra_Rewards");
  for (const CfgId of idsOf(loaded.WeekBattelPassData)) {
    me.does("WeekBattlePassTakeFreeReward", { CfgId });
    me.does("WeekBattlePassTakePaidReward", { CfgId });
  }
  me.does("RefreshChapter");
  for (const { ID, chapter, taskId } of loaded.GuideBookConfigData ?? [])
    if (chapterMgr.get(chapter)?.taskStats.get(taskId)?.Status === READY) me.does("TakeGuide", { Id: ID });
}
