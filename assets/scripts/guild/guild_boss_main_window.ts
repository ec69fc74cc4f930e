import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import type { Skeleton } from "#engine/widgets/skeleton";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { Log } from "#scripts/client_core/reports/log";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { GameViewFactory } from "#scripts/client_core/screens/game_view_factory";
import { AnimationType, DisplayType } from "#scripts/client_core/screens/ui_enum";
import { GameEntity } from "#scripts/entity/game_entity";
import type { GuildBossRecord } from "#scripts/entity/guild_boss_records";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { BOSS_TICKET_ID, GuildSetting } from "#scripts/game_data/rules/guild_rules";
import { Const } from "#scripts/global/definitions/const2";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { closeAllWindows, openWindow } from "#scripts/global/windows/open_window";
import { AppConst } from "#scripts/protocol/app_const";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";
import { GuildManager } from "./gamedata_guild";
import { GuildBossMainCell } from "./guild_boss_main_cell";
import type { BossFightReward } from "./guild_boss_win_window";
import { getRemainingHealth, showBoss } from "./guild_display";

interface BossParam {
  /** ID of the boss; by default, the current one. */
  bossId?: number;
  bossFightReward?: BossFightReward;
}

const TOP_PATH = "windowNode.top";
/** Maximum size of the boss, between its health bar and its name. */
const MAX_BOSS_SIZE = { width: 420, height: 258 };

/** A guild boss with its damage ranking, and the button to fight it. */
@component("guild_boss_main_window")
export class GuildBossMainWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/guild/guild_boss/guild_boss_main_window";
  static override readonly values = ["spFbarYellow", "spFbarRed"];

  override mask = 204;
  override displayType = DisplayType.FreeFloat;
  override animType = AnimationType.Scale;

  @ncg("windowNode") override windowNode: Node | undefined = undefined;
  @ncg({ path: "windowNode.common_table_view", type: "common_table_view" }) list: CommonTableView;
  @ncg({ path: "windowNode.guild_boss_main_cell", comp: GuildBossMainCell, type: GuildBossMainCell })
  ownCell: GuildBossMainCell;
  @ncg("windowNode.empty") empty: Node;
  @ncg(`${TOP_PATH}.pro_bg.pro_bar:pro`) bar: ProgressBar;
  @ncg({ path: `${TOP_PATH}.pro_bg.pro_bar:pro.filling`, type: "Sprite" }) filling: Sprite;
  @ncg(`${TOP_PATH}.pro_value:lab`) percent: Label;
  @ncg(`${TOP_PATH}.bossName:lab`) bossNameLabel: Label;
  @ncg(`${TOP_PATH}.guild_boss_index_bg.bossId:lab`) bossNumberLabel: Label;
  @ncg({ path: `${TOP_PATH}.boss`, type: "Skeleton" }) figure: Skeleton;
  @ncg({ path: "windowNode.click:but", type: "Node" }) challengeButton: Node;
  @ncg("windowNode.click:but.name:lab") challengeText: Label;
  /** Health bar image of a boss that was beaten and has recovered. */
  declare spFbarYellow: string;
  /** Health bar image of a boss that hasn't been beaten yet. */
  declare spFbarRed: string;
  /** ID of the chosen boss; 0 for the guild's current one, which can change from day to day. */
  private chosenId = 0;
  private record?: GuildBossRecord;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.GUILD_INFO_UPDATA, this.onGuildChanged, this);
    // Load the damage ranking again after a reconnect, because requests sent before it never get a response.
    Notifier.listen(GameEventType.GUILD_INFO_INIT, this.reload, this);
    Notifier.listen(GameEventType.GUILD_ID_UPDATE, this.close, this);
    Notifier.listen(GameEventType.GAME_DATA_USER, this.onItemChanged, this);
  }

  override onShow({ bossId = 0, bossFightReward }: BossParam = {}) {
    this.chosenId = bossId === GuildManager.getCurBossId() ? 0 : bossId;
    this.record = undefined;
    this.reload();
    GuildManager.setBossTodayCheck();
    Notifier.trigger(GameEventType.GUILD_REDPOINT);
    if (bossFightReward) openWindow("guild_boss_win_window", bossFightReward);
  }

  private get bossId() {
    return this.chosenId || GuildManager.getCurBossId();
  }

  private get isCurrent() {
    return this.bossId === GuildManager.getCurBossId();
  }

  /** Loads the damage ranking again if the current boss was damaged, or if the next boss has replaced it. */
  private onGuildChanged() {
    const total = GuildManager.gameGuildInfo?.GuildExpeditionBossManager.CurBossTotalDamage;
    if (!this.isCurrent || !this.record) return;
    if (this.record.BossId !== this.bossId) this.record = undefined;
    else if (this.record.TotalDamage === total) return;
    this.reload();
  }

  private onItemChanged({ itemId }: { itemId: number }) {
    if (itemId === BOSS_TICKET_ID) this.drawBoss();
  }

  private reload() {
    this.drawBoss();
    void this.requestRecord();
  }

  private async requestRecord() {
    const { bossId } = this;
    const response = await sendRequestOnce("GuildBossRecordInfo", { BossId: bossId });
    if (response?.Code !== 0 || !this.isAlive || bossId !== this.bossId) return;
    const record = new GameEntity.GuildBossRecord();
    record.MsgReadFromBuffer(response.Data);
    this.record = record;
    const rankedRecords = [...record.ChallengeRecords.values()].sort(
      (a, b) => b.ChallengeDamage - a.ChallengeDamage || a.ChallengeTime - b.ChallengeTime,
    );
    const ownIndex = rankedRecords.findIndex(
      ({ PlayerUid }) => PlayerUid === GameDataPlayer.getGamePlayer().PlayerUid,
    );
    this.empty.active = rankedRecords.length === 0;
    this.list.createCellListByData(rankedRecords, true);
    this.ownCell.refreshView(rankedRecords[ownIndex], Math.max(0, ownIndex));
  }

  private drawBoss() {
    const { bossId, isCurrent } = this;
    this.challengeButton.active = isCurrent;
    const row = ConfigLoad.GuildBossConfigData.getOne(bossId);
    if (!row) {
      if (isCurrent) Log.e(this._TAG, "bosscfg is error");
      return;
    }
    this.bossNameLabel.text = row.Name;
    this.bossNumberLabel.text = `${row.ID}`;
    showBoss(this.figure, bossId, MAX_BOSS_SIZE, 0.92);
    if (isCurrent) this.drawProgress();
    else this.showHealth(1);
  }

  /**
   * Shows the current boss's remaining health, and the player's tickets. A beaten boss recovers, and can be
   * beaten again.
   */
  private drawProgress() {
    const total = GuildManager.gameGuildInfo?.GuildExpeditionBossManager.CurBossTotalDamage ?? 0;
    const { isUpAgain, fraction } = getRemainingHealth(this.bossId, total);
    GF.setTexture(this.filling, isUpAgain ? this.spFbarYellow : this.spFbarRed);
    this.showHealth(fraction);
    const tickets = GameDataPlayer.getItemCount(BOSS_TICKET_ID);
    const daily = ConfigLoad.GlobalConfigData.getString(GuildSetting.BossTickets);
    this.challengeText.text = `i18n_877(${tickets},${daily})`;
    GF.setNodeGray(this.challengeButton, tickets < 1);
  }

  private showHealth(fraction: number) {
    this.bar.progress = fraction;
    this.percent.text = `${Math.floor(100 * fraction)}%`;
  }

  @ccg("windowNode.click:but")
  async onClickChallenge() {
    const { bossId, record } = this;
    if (GameDataPlayer.getItemCount(BOSS_TICKET_ID) < 1) return GF.showTip("i18n_878");
    if (!record) {
      void this.requestRecord();
      return GF.showTip("i18n_879");
    }
    const response = await sendRequestOnce("FightGetInputData", {
      FightType: AppConst.GuildBossType,
      TargetId: bossId,
    });
    const { SceneId } = ConfigLoad.GuildBossConfigData.getOne(bossId) ?? {};
    // Stop if the window was closed in the meantime, for example because an earlier tap has started the
    // fight.
    if (response?.Code !== 0 || !SceneId || !this.isShow) return;
    const callback = () => {
      GuildManager.setBattleBossData({ id: bossId, damage: record.TotalDamage });
      Notifier.trigger(GameEventType.CLIENT_DO_COMMAND, ["switch_fight", AppConst.GuildBossType, SceneId]);
      Notifier.trigger(GameEventType.HALL_SELECT_VIEW, Const.BOTTOM_TOGGLE.GUILD, { close: true });
      closeAllWindows();
      Notifier.trigger(GameEventType.ENTER_INSTANCE, AppConst.GuildBossType);
    };
    GameViewFactory.showView("guild_boss_fight_view", { callback });
  }

  @ccg(`${TOP_PATH}.guild_boss_index_bg`)
  onClickNumber() {
    if (this.isCurrent) openWindow("guild_boss_page_window");
  }

  @ccg(`${TOP_PATH}.click:but`)
  onClickRewards() {
    openWindow("guild_boss_reward_window", { bossId: this.bossId });
  }

  @ccg("windowNode.help_btn")
  onClickHelp() {
    openWindow("guild_help_window", { name: "guildboss" });
  }

  @ccg("windowNode.close:but")
  onClickClose() {
    this.close();
  }
}
