import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import type { FieldStateConfig } from "#scripts/battle/definitions/battle_rows";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import GameView from "#scripts/client_core/screens/game_view";
import { DisplayType } from "#scripts/client_core/screens/ui_enum";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import type { DungeonListData } from "#scripts/commons/dungeons/dungeon_list_data";
import { toDungeonRewards } from "#scripts/commons/dungeons/dungeon_rewards";
import { openDungeonEntrance } from "#scripts/commons/dungeons/open_dungeon_entrance";
import { FightStands } from "#scripts/commons/fights/fight_stands";
import { GuideScrollName } from "#scripts/commons/guide/guide_def";
import { registerGuideTargets } from "#scripts/commons/guide/register_guide_targets";
import { FightEventType } from "#scripts/fight/fight_events";
import { FightManager } from "#scripts/fight/fight_manager";
import { returnToMainLine } from "#scripts/fight/main_line";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { Const } from "#scripts/global/definitions/const2";
import type { HallTabOptions, ScrollTarget } from "#scripts/global/definitions/event_payloads";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { Jump, JumpTarget } from "#scripts/global/definitions/jump";
import { Util } from "#scripts/global/definitions/util";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { CountDownType, CountdownComp } from "#scripts/global/widgets/com_countdown";
import { openWindow } from "#scripts/global/windows/open_window";
import { AppConst } from "#scripts/protocol/app_const";
import { ClientMessageHandle } from "#scripts/protocol/client_message_handle";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import type { ResponseFields } from "#scripts/protocol/message_fields";
import { messageManager } from "#scripts/protocol/message_manager";
import { LAMP_REWARD_ID } from "./dungeon_detail_window";
import { DungeonItem } from "./dungeon_item";

enum DungeonViewState {
  Normal,
  Fight,
}

/** The server's verdict after a stage. */
enum DungeonCheckEnd {
  Continue,
  Fail,
  End,
}

/**
 * Number of health bars that the boss of the Lamp Trial has lost. A fight on this device stores it in the
 * player's record.
 */
const getLampLevel = () => (GameDataPlayer.getGamePlayer() as { fightLevel?: number }).fightLevel ?? 0;

/** State of the replay of a fight that the server simulates. */
enum ReplayState {
  Awaited = 1,
  Shown,
  Over,
}

/**
 * A visit to a dungeon, from the entrance to the reward. Keeps the dungeon's ID, because the player may
 * select another dungeon in the meantime.
 */
interface Visit {
  id: number;
  /**
   * Level of the fight. In the Lamp Trial, the number of health bars that the boss has lost. Undefined until
   * it is known.
   */
  level?: number;
  /** State of the replay; undefined if the fight runs on this device. */
  replayState?: ReplayState;
  /** Number of responses to earlier fights still to come. Responses don't say which fight they belong to. */
  lateResponseCount: number;
  /** Whether all stages are won, so that the reward is due. */
  isWon?: boolean;
  /** Whether this was the highest open level, so that the next one opens. */
  isLastLv?: boolean;
  response?: FinishResponse;
}

type FinishResponse = ResponseFields<typeof ClientProtocols.DungeonFinish>;

const { DungeonTypeLamp, DungeonTypeLampId, WorldBossId } = AppConst;
/** Seconds between the start of a fight and its appearance on the page. */
const ENTRANCE_SECONDS = 0.05;
const LAMP_VIEW = "fight_lamp_view";

/** The dungeons: a page of the hall below the battle. During a fight in a dungeon, it shows that dungeon. */
@component("dungeon_view")
export class DungeonView extends GameView {
  static readonly resPath = "prefab/hall/dungeon/dungeon_view";

  override displayType = DisplayType.MaskOpacity;

  @ncg("bottom.dungeon_list") listPanel: Node;
  @ncg({ path: "bottom.dungeon_list.common_table_view", type: "common_table_view" }) list: CommonTableView;
  @ncg("bottom.top") top: Node;
  @ncg({ path: "bottom.top.leftTime:lab", comp: CountdownComp, type: CountdownComp })
  countdown: CountdownComp;
  @ncg("bottom.fightState") fightPanel: Node;
  @ncg({ path: "bottom.fightState", type: FightStands }) stands: FightStands;
  @ncg("bottom.fightState.picture:spr") image: Sprite;
  @ncg("bottom.fightState.fightDes:lab") fightText: Label;
  @ncg("bottom.fightState.btn_runAway") runAwayButton: Node;
  private config: DungeonListData;
  private state = DungeonViewState.Normal;
  /**
   * The current visit to a dungeon. Undefined once the player has left or started another fight, but a reward
   * that is due is still shown.
   */
  private visit: Visit | undefined = undefined;
  private hasOpenedLampView = false;

  override onLoad() {
    super.onLoad();
    this.config = ConfigLoad.DungeonListData;
    Notifier.listen(GameEventType.COUNT_DOWN_OVER, this.onCountdownOver, this);
    Notifier.listen(GameEventType.ENTER_DUNGEON, this.onEnterWar, this);
    Notifier.listen(GameEventType.SYSTEM_UNLOCK, this.refreshList, this);
    Notifier.listen(GameEventType.DUNGEON_TIME_OUT, this.onTimeOut, this);
    Notifier.listen(GameEventType.GUIDE_AUTO_SCROLL, this.onAutoScroll, this);
    Notifier.listen(GameEventType.GAME_PLAYER_INIT, this.onLogin, this);
    Notifier.listen(FightEventType.BEGIN, this.onBegin, this);
    Notifier.listen(FightEventType.FIGHT_PLAY_DATA_END, this.onEnd, this);
    messageManager.listen(ClientProtocols.DungeonCheck, this.onCheckResponse, this);
    messageManager.listen(ClientProtocols.LampFightResult, this.onLampResult, this);
    messageManager.listen(ClientProtocols.ErrorMsg, this.onRefused, this);
    registerGuideTargets(this, { dungeon: ({ id }) => this.findEnterButton(Number(id)) });
    this.showState(DungeonViewState.Normal);
  }

  override onEnable() {
    super.onEnable();
    this.config = ConfigLoad.DungeonListData;
    this.startCountdown();
    const rows = this.config.getSortedCfgList();
    this.list.createCellListByData(
      rows.filter(({ ID }) => ID !== WorldBossId || getFeature("gamedata_worldboss").isOpen()),
      true,
    );
  }

  /**
   * Opens the entrance window of the dungeon in `jumpData`. Only this page can handle the fight that starts
   * there.
   */
  override onShow({ jumpData: id }: HallTabOptions = {}) {
    if (id) openDungeonEntrance(Number(id));
  }

  // List

  private refreshList() {
    if (this.node.activeInHierarchy && this.list.isItemInitCompleted()) this.list.refreshCellList();
  }

  private findEnterButton(id: number) {
    const cells = this.list.node.getComponentsInChildren(DungeonItem);
    return cells.find((cell) => cell.node.active && cell.getZoneID() === id)?.getBtnGoNode();
  }

  private onAutoScroll({ name, index = 0 }: ScrollTarget) {
    if (name === GuideScrollName.dungeon_view) this.list.scrollToIndexItem(index);
  }

  private startCountdown() {
    this.countdown.init(CountDownType.Dungeon, TimeUtils.getResetTimeStamp() / 1000, "i18n_858");
  }

  private onCountdownOver(kind: CountDownType) {
    if (kind === CountDownType.Dungeon) this.startCountdown();
  }

  // Entry

  /** Whether the player has paid for the Lamp Trial, and the server hasn't sent its result yet. */
  get isOnTrial() {
    return this.visit?.replayState && this.visit.level === undefined;
  }

  private onEnterWar(id: number) {
    const { visit: previousVisit } = this;
    const isServerFight = this.config.isServerFight(id);
    // Return to the main line until the server's fight arrives. Otherwise the fight in another dungeon would
    // continue.
    if (isServerFight && this.state === DungeonViewState.Fight) this.backMainWar();
    if (previousVisit?.response) this.showResult(previousVisit);
    const late = ClientMessageHandle.countUnconfirmedFights("DungeonCheck");
    this.visit = {
      id,
      lateResponseCount: late,
      replayState: isServerFight ? ReplayState.Awaited : undefined,
    };
    GF.setTexture(this.image, `${Const.DungeonPath}dungeon_icon_${id}`);
    this.fightText.text = this.config.getOne(id)?.ZoneText ?? "";
    if (!isServerFight) this.doEnterWar();
  }

  private onBegin({ Type }: FieldStateConfig) {
    const { visit } = this;
    if (visit?.replayState) {
      // Ignore other fights, because the main line continues until the replay arrives.
      if (Type !== DungeonTypeLamp) return;
      visit.replayState = ReplayState.Shown;
      return this.doEnterWar();
    }
    if (visit && Type !== AppConst.DungeonTypes[visit.id]) this.visit = undefined;
    // The main line has replaced the dungeon's fight, so show the list again.
    if (Type === AppConst.MainFieldType && this.state === DungeonViewState.Fight)
      this.showState(DungeonViewState.Normal);
  }

  private doEnterWar() {
    Jump.to(JumpTarget.Dungeon);
    this.runAwayButton.active = false;
    this.scheduleOnce(this.showFight, ENTRANCE_SECONDS);
  }

  private showFight() {
    const { visit } = this;
    if (!visit) return;
    this.showState(DungeonViewState.Fight);
    this.showStands(visit.id);
    if (visit.replayState) return;
    visit.level = this.config.selectedLv;
    if (visit.id !== DungeonTypeLampId) return;
    this.hasOpenedLampView = true;
    openWindow(LAMP_VIEW);
  }

  private showStands(id: number) {
    const { config, stands } = this;
    const name = config.getOne(id)?.ZoneName ?? "";
    if (id === DungeonTypeLampId) return stands.show(name, LAMP_REWARD_ID, "i18n_850");
    const { item, count } = config.getRewardCfg(id, config.selectedLv);
    stands.show(`${name} ${config.selectedLv}`, item, Util.formatNumber(count));
  }

  private showState(state: DungeonViewState) {
    const isNormal = state === DungeonViewState.Normal;
    this.unschedule(this.showFight);
    this.state = state;
    this.listPanel.active = isNormal;
    this.top.active = isNormal;
    this.fightPanel.active = !isNormal;
    this.runAwayButton.active = !isNormal && !this.visit?.replayState;
    Notifier.trigger(GameEventType.CHNAGE_BOTTOM_STATE, isNormal);
  }

  // Results

  /**
   * Handles the server's verdict after a stage. Responses that arrive after the player has left are ignored.
   */
  private onCheckResponse({ End, CurrProcess }: ResponseFields<typeof ClientProtocols.DungeonCheck>) {
    const { visit } = this;
    if (!visit || visit.isWon) return;
    if (visit.lateResponseCount > 0) visit.lateResponseCount--;
    else if (End === DungeonCheckEnd.Continue)
      Notifier.trigger(GameEventType.CLIENT_DO_COMMAND, ["dungeon_next_fight", visit.id, CurrProcess]);
    else if (End === DungeonCheckEnd.End) {
      visit.isWon = true;
      if (visit.id !== DungeonTypeLampId)
        visit.isLastLv = visit.level === this.config.getDungeonLvById(visit.id);
      else if (!visit.replayState) visit.level = getLampLevel();
      void this.requestReward(visit);
    } else if (!visit.replayState) this.giveUp(visit);
  }

  private onTimeOut() {
    if (this.visit && !this.visit.isWon) this.giveUp(this.visit);
  }

  private onLampResult({ FightLevel }: ResponseFields<typeof ClientProtocols.LampFightResult>) {
    if (!this.visit?.replayState) return;
    this.visit.level = Number(FightLevel) || 0;
    void this.requestReward(this.visit);
  }

  private async requestReward(visit: Visit) {
    const { id, level, isWon } = visit;
    if (isWon && level !== undefined) this.onFinishWar(visit, await this.config.requestFinishWar(id, level));
  }

  private onFinishWar(visit: Visit, response: FinishResponse) {
    visit.response = response;
    if (visit === this.visit) this.winAfterReplay(visit);
    else this.showResult(visit);
    // Refresh the list, because it shows the level that has just opened, or the new record.
    this.refreshList();
  }

  /**
   * Called when any replay has ended. The reward can be shown after the replay of the dungeon's fight, or
   * after another replay that has replaced it.
   */
  private onEnd(type: number | undefined) {
    const { visit } = this;
    if (visit?.replayState && (type === DungeonTypeLamp || visit.replayState === ReplayState.Shown)) {
      visit.replayState = ReplayState.Over;
      this.showState(DungeonViewState.Normal);
      this.winAfterReplay(visit);
    }
    Notifier.trigger(GameEventType.EXIT_INSTANCE);
  }

  /** Shows the reward once it has arrived, but not before the replay of the fight has ended. */
  private winAfterReplay(visit: Visit) {
    if (visit.response && (!visit.replayState || visit.replayState === ReplayState.Over)) this.win(visit);
  }

  private onRefused({ Err_ProtoId }: ResponseFields<typeof ClientProtocols.ErrorMsg>) {
    if (Err_ProtoId === ClientProtocols.FightDataCheck.protoId)
      this.onCheckResponse({ End: DungeonCheckEnd.Fail });
    else if (Err_ProtoId === ClientProtocols.LampFightResult.protoId && this.visit?.replayState)
      this.cancelFight();
  }

  /** Requests the result of the Lamp Trial again, because it may have been lost with the connection. */
  private onLogin() {
    const { visit, config } = this;
    if (visit && this.isOnTrial) config.enterWarById(visit.id, config.selectedLv);
  }

  // End of a visit

  /** Ends the visit and shows its reward. After a replay, the main line continues automatically. */
  private win(visit: Visit) {
    this.visit = undefined;
    this.showResult(visit);
    if (!visit.replayState) this.backMainWar();
  }

  /**
   * Ends a fight in which the player was defeated or too slow, or which the server has rejected. Opens the
   * entrance again.
   */
  private giveUp(visit: Visit) {
    this.showDetailWindow(visit);
    this.backMainWar();
  }

  /** Leaves the fight. Always works, because the response that would end it may have been lost. */
  @ccg("bottom.fightState.btn_runAway")
  onClickRunAway() {
    const { visit } = this;
    if (this.state !== DungeonViewState.Fight) return;
    this.backMainWar();
    // Don't open the entrance if a reward is on its way, because the reward is shown first.
    if (visit && !visit.isWon) this.showDetailWindow(visit);
  }

  /** Cancels the visit, because the server has no fight to show. */
  private cancelFight() {
    this.visit = undefined;
    Notifier.trigger(GameEventType.EXIT_INSTANCE);
  }

  // Results on the screen

  private showResult(visit: Visit) {
    if (!visit.response || visit.response.Code) return;
    const window = visit.id === DungeonTypeLampId ? "dungeon_result_window2" : "dungeon_result_window";
    openWindow(window, {
      id: visit.id,
      lv: visit.level ?? 0,
      rewards: toDungeonRewards(visit.response.Update),
      closeCallBack: () => {
        const { MainFieldType, DungeonTypes } = AppConst;
        const isExpected = [MainFieldType, DungeonTypes[visit.id]].includes(FightManager.getCurrentType());
        // Don't disturb a player who is in another fight by now.
        if (isExpected && !this.visit) this.showDetailWindow(visit);
      },
    });
  }

  /**
   * Opens the entrance again. If the victory has opened a new level, selects that one, otherwise the one
   * selected before.
   */
  private showDetailWindow({ id, isLastLv }: Visit) {
    const selectedLv = isLastLv ? this.config.getDungeonLvById(id) : undefined;
    if (selectedLv) this.config.saveSelectedLvById(id, selectedLv);
    openWindow("dungeon_detail_window", { id, selectedLv });
  }

  private backMainWar() {
    this.visit = undefined;
    this.showState(DungeonViewState.Normal);
    returnToMainLine();
    Jump.to(JumpTarget.Dungeon);
    if (this.hasOpenedLampView) ViewFactory.closeWindow(LAMP_VIEW);
    this.hasOpenedLampView = false;
  }
}
