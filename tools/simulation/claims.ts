import { loadedTables, tables } from "#server/game/tables";
import type { AutoPlayer } from "./auto_player";
import { openBoxes } from "./choices";

/** Ad placements that require no quest, mail or blessing. */
const AD_PLACEMENTS = [1, 2, 3, 11, 15, 16, 17, 18, 101, 102, 103, 104, 107, 108, 175, 177];
/** Ad placements that bring down the flying chest. */
const FLYING_CHEST_ADS = [161, 162, 163];
const BLESSING_ADS = [151, 152, 153];
/** Status of a step in the Gloop Guide when its reward can be claimed. */
const CLAIMABLE_STATUS = 2;
/** Selects the first option of each VIP reward. */
const FIRST_OPTIONS = [0, 0, 0, 0];

const getIds = (rows: readonly { ID: number }[] = []) => rows.map(({ ID }) => ID);

export function watchAds(me: AutoPlayer) {
  for (const ADSType of [...AD_PLACEMENTS, ...BLESSING_ADS])
    me.repeatRequest("ADSGetReward", { ADSType, argument_1: 0 }, 5);
}

export function openFlyBox(me: AutoPlayer) {
  me.settle();
  for (const ADSType of FLYING_CHEST_ADS)
    if (me.tryRequest("ADSGetReward", { ADSType, argument_1: 0 })) break;
}

/**
 * Claims the rewards of mails, side quests, logins, free offers, passes and championships, and opens boxes.
 */
export function claimAll(me: AutoPlayer) {
  const { record } = me;
  // Start the runs of events that were just unlocked. Otherwise, some rewards could be claimed twice.
  me.settle();
  // Record the gains by kind of mail, because the rewards depend on it.
  for (const { MailID, ConfId, GetState, Model } of record.MailMgr.Mails.values()) {
    if (GetState) continue;
    me.trackGains(`mail ${ConfId}`, () =>
      Model
        ? me.tryRequest("ADSGetReward", { ADSType: Model, argument_1: MailID })
        : me.tryRequest("Get_Mail_Rewards", { MailId: MailID }),
    );
  }
  me.trackGains("daily quests", () => {
    const { TaskConfigData } = tables;
    const completed = record.GameSimpleTaskManager.values().filter(
      ({ ID, count, getReward }) =>
        !getReward && !TaskConfigData.isMainTask(ID) && count >= (TaskConfigData.getField(ID, "count") ?? 0),
    );
    if (completed.length > 0)
      me.tryRequest("TasksGetReward", { TaskIds: completed.map(({ ID }) => ID).join() });
  });
  me.trackGains("logins", () => {
    me.tryRequest("LoginRewardGet");
    me.tryRequest("LoginSignRewardGet");
    for (const ID of getIds(loadedTables.SevenTaskConfigData)) me.tryRequest("Get_Seven_Task_Reward", { ID });
    me.tryRequest("NewVipGetExp");
    me.tryRequest("NewVipGetDailyReward", { Selects: FIRST_OPTIONS, SelectType: 2 });
    for (const { Level } of loadedTables.NewVIPData ?? [])
      me.repeatRequest("NewVipGetReward", { Level, Selects: FIRST_OPTIONS });
  });
  me.trackGains("free offers", () => {
    for (const { ID, num, consume } of loadedTables.ExchangeItemsConfigData ?? [])
      if (!consume) me.tryRequest("ExchangeItem", { ExchangeId: ID, ExchangeCount: num });
    for (const ActPreviewId of getIds(loadedTables.ActivityPreviewConfigData))
      me.tryRequest("ActPreviewGetReward", { ActPreviewId });
    for (const LineUpId of getIds(loadedTables.RecommendLineupConfigData))
      me.tryRequest("LineUpRecommendGetReward", { LineUpId });
    for (const version of getIds(loadedTables.VersionUpdateConfigData))
      me.tryRequest("GetVersionRewards", { version });
    for (const ID of getIds(loadedTables.KuangShanACTConfigData))
      me.tryRequest("Get_Rank_Mine_Reward", { ID });
  });
  me.trackGains("passes", () => claimPasses(me));
  me.trackGains("championships", () => {
    me.tryRequest("Get_Champion_Rewards", { RewardType: 1 });
    me.tryRequest("Get_Mine_Champion_Rewards", { RewardType: 1 });
    me.tryRequest("ProgressChampionGetRewards");
  });
  me.trackGains("boxes", () => openBoxes(me));
}

/** Claims the free track of each pass, and the others as far as the player has paid for them. */
function claimPasses(me: AutoPlayer) {
  const { BattlePassMgr, chapterMgr } = me.record;
  for (const { ID } of tables.BattlePassRewardConfigData.getDataByPId(BattlePassMgr.BattlePassId))
    for (const Type of [1, 2, 3]) me.tryRequest("Get_Battle_pass_Rewards", { ID, Type, ItemId: 0 });
  me.repeatRequest("Get_Battle_pass_Extra_Rewards");
  for (const CfgId of getIds(loadedTables.WeekBattelPassData)) {
    me.tryRequest("WeekBattlePassTakeFreeReward", { CfgId });
    me.tryRequest("WeekBattlePassTakePaidReward", { CfgId });
  }
  me.tryRequest("RefreshChapter");
  for (const { ID, chapter, taskId } of loadedTables.GuideBookConfigData ?? [])
    if (chapterMgr.get(chapter)?.taskStats.get(taskId)?.Status === CLAIMABLE_STATUS)
      me.tryRequest("TakeGuide", { Id: ID });
}
