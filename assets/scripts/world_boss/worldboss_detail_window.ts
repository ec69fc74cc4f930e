import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import type { Skeleton } from "#engine/widgets/skeleton";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { showItems } from "#scripts/commons/goods/show_items";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { HELPER_COUNT } from "#scripts/game_data/rules/lineup_slots";
import { parseItems } from "#scripts/game_data/tables/items";
import { ExchangeConfigID } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { setButtonReady } from "#scripts/global/widgets/button_look";
import { openWindow } from "#scripts/global/windows/open_window";
import { Page } from "#scripts/global/windows/page";
import { AppConst } from "#scripts/protocol/app_const";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import type { ResponseFields } from "#scripts/protocol/message_fields";
import { messageManager } from "#scripts/protocol/message_manager";
import { showBoss } from "./boss_looks";
import GameDataWorldBoss from "./gamedata_worldboss";
import { WorldbossRankGuildItem } from "./worldboss_rank_guild_item";
import { FIRST_LISTED_RANK, WorldbossRankPlayerItem } from "./worldboss_rank_player_item";

const TILE_SCALE = 0.7;

interface BossOpening {
  id?: number;
  /** Whether the player returns from a fight. If so, the result is shown first. */
  showFightResult?: boolean;
}

/** Details of the world boss: its skills, its schedule, and the player's damage to it. */
@component("worldboss_detail_window")
export class WorldbossDetailWindow extends Page {
  static readonly resPath = "prefab/hall/worldboss/worldboss_detail_window";

  @ncg({ path: "boss", type: "Skeleton" }) boss: Skeleton;
  @ncg("sign.name:lab") nameLabel: Label;
  @ncg("sign.hours:lab") hoursLabel: Label;
  @ncg("skills.text:lab") skillsLabel: Label;
  @ncg("sheet.middle.daily.items") dailyItems: Node;
  @ncg("sheet.middle.daily.done") dailyDoneMark: Node;
  @ncg("sheet.middle.daily.text:lab") dailyText: Label;
  @ncg({ path: "sheet.middle.player_item", comp: WorldbossRankPlayerItem, type: WorldbossRankPlayerItem })
  ownRow: WorldbossRankPlayerItem;
  @ncg({ path: "sheet.middle.guild_item", comp: WorldbossRankGuildItem, type: WorldbossRankGuildItem })
  ownGuildRow: WorldbossRankGuildItem;
  @ncg("sheet.fight:but") fightButton: Button;
  @ncg("sheet.fight:but.face.cost.costIcon:spr") ticketIcon: Sprite;
  @ncg("sheet.fight:but.face.cost.cost:lab") ticketCountLabel: Label;

  override onLoad() {
    super.onLoad();
    messageManager.listen(ClientProtocols.ErrorMsg, this.onRefused, this);
    Notifier.listen(GameEventType.GAME_DATA_USER, this.showTickets, this);
    Notifier.listen(GameEventType.GAME_PLAYER_INIT, this.onLogin, this);
    // Redraw when the player has joined or left a guild.
    Notifier.listen(GameEventType.GUILD_ID_UPDATE, this.showAll, this);
    Notifier.listen(GameEventType.WORLDBOSS_CHANGE, this.showAll, this);
    // Redraw every hour, because the boss appears and leaves at a full hour.
    Notifier.listen(GameEventType.TIME_HOURLY, this.showAll, this);
  }

  override onShow({ showFightResult = false }: BossOpening = {}) {
    GameDataWorldBoss.OpenViewSetRedTime();
    this.enableFightButton();
    this.showAll();
    if (showFightResult && GameDataWorldBoss.fightMsg) openWindow("worldboss_result_window");
  }

  @ccg("sheet.fight:but")
  onClickFight() {
    if (!this.isBossOpen) return GF.showTip(GameDataWorldBoss.getDailyTimeStr());
    if (this.tickets.ownCount <= 0) {
      GF.showTip("i18n_729");
      return openWindow("com_exchange_window", ExchangeConfigID.WorldBoss);
    }
    // Disable the button until the fight begins, which closes all windows.
    this.fightButton.interactable = false;
    GameDataWorldBoss.c2sChallengeTarget();
  }

  @ccg("sheet.ranking.inner:but")
  onClickRanking() {
    openWindow("worldboss_rank_window");
  }

  @ccg("sheet.reward.inner:but")
  onClickReward() {
    openWindow("worldboss_reward_window", { page: 0 });
  }

  @ccg("sheet.team.inner:but")
  onClickTeam() {
    const topbg = "images/hall/lineup/mount_lineup_bg";
    openWindow("select_heroes_window2", { aidCount: HELPER_COUNT, fightType: AppConst.WorldBossType, topbg });
  }

  private get isBossOpen() {
    return GameDataWorldBoss.isOpen() && GameDataWorldBoss.isDailyTimeOpen();
  }

  private get tickets() {
    return ConfigLoad.DungeonListData.getNowCost(AppConst.WorldBossId);
  }

  private onRefused({ Err_ProtoId }: ResponseFields<typeof ClientProtocols.ErrorMsg>) {
    if (Err_ProtoId === ClientProtocols.WorldBossFightResult.protoId) this.enableFightButton();
  }

  /** Loads the data again after a login, because requests on the old connection never get a response. */
  private onLogin() {
    this.enableFightButton();
    if (this.isShow) this.showAll();
  }

  private showAll() {
    this.showBoss();
    this.showHours();
    this.showDailyReward();
    this.showTickets();
    this.showOwnRows();
    void this.reloadOwnRows();
  }

  private enableFightButton() {
    this.fightButton.interactable = true;
  }

  private showBoss() {
    showBoss(this.boss);
    this.nameLabel.text = GameDataWorldBoss.getCurBossName();
    const skills = ConfigLoad.UnitData.getDataById(Number(GameDataWorldBoss.getCurBossId()))?._skills ?? [];
    const names = skills.map((id) => ConfigLoad.SkillData.getDataById(Number(id))?.SkillName);
    this.skillsLabel.text = names.filter(Boolean).join("   ");
  }

  private showHours() {
    this.hoursLabel.text = GameDataWorldBoss.getDailyTimeStr();
    this.updateFightButton();
  }

  /** Updates the fight button. Without a ticket, it leads to the window that sells them. */
  private updateFightButton() {
    setButtonReady(this.fightButton, this.isBossOpen && this.tickets.ownCount > 0);
  }

  private showDailyReward() {
    const isDone = GameDataWorldBoss.isReadyGetDailyReward();
    this.dailyDoneMark.active = isDone;
    this.dailyText.text = isDone ? "i18n_31520004" : "i18n_31520003";
    showItems(this.dailyItems, parseItems(GameDataWorldBoss.getDailyReward()), { scale: TILE_SCALE });
  }

  private showTickets() {
    const { ownCount, dayLimit, ticketId } = this.tickets;
    GF.setTexture(this.ticketIcon, GF.getLocalItemPath(ticketId));
    this.ticketCountLabel.text = `${ownCount}/${dayLimit}`;
    this.updateFightButton();
  }

  private async reloadOwnRows() {
    await GameDataWorldBoss.getPlayerRankList();
    if (GameDataPlayer.getGamePlayer().GuildManager.GuildId > 0) await GameDataWorldBoss.getGuildRankList();
    if (this.isAlive && this.isShow) this.showOwnRows();
  }

  private showOwnRows() {
    const { idx, data } = GameDataWorldBoss.getSelfPlayerRankData();
    this.ownRow.updateView(idx - FIRST_LISTED_RANK, data);
    const guild = GameDataWorldBoss.getSelfGuildRankData();
    this.ownGuildRow.updateView((guild?.idx ?? 0) - FIRST_LISTED_RANK, guild?.data);
  }
}
