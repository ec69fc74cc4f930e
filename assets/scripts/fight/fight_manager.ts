import { screenReveal } from "#engine/screen_reveal";
import { type ListenerEvents, notifyView } from "#scripts/battle/client/client_callback";
import type { FieldStateConfig } from "#scripts/battle/definitions/battle_rows";
import type { FightField } from "#scripts/battle/definitions/battle_types";
import { EFightInfo } from "#scripts/battle/definitions/fight_enum";
import type { FightInfo } from "#scripts/battle/definitions/fight_info";
import { UIEvents } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import { Log } from "#scripts/client_core/reports/log";
import { GameViewFactory } from "#scripts/client_core/screens/game_view_factory";
import { LINEUP_DUELS } from "./fight_kinds";
import "#scripts/client_core/screens/ui_events";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { AppConst } from "#scripts/protocol/app_const";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import { messageManager } from "#scripts/protocol/message_manager";
import { currentFight } from "./current_fight";
import { DebugFightInfo } from "./debugdata_fight_info_display";
import { FightEventType } from "./fight_events";
import type { FightPlayerClass, MessageReceiver } from "./fight_player_interface";
import { replayScreens } from "./replay_screens";

/** A fight computed by the server. */
export interface FightReport {
  Code?: number;
  FightInfo?: readonly FightInfo[];
  FightLevel?: number;
  FightDamage?: number;
  /** Index of the round, if the fight has several. */
  curRound?: number;
  /** Whether this is the first of several rounds. */
  isBegin?: boolean;
  /** Whether this is the last of several rounds. */
  lastTag?: boolean;
}

declare module "#scripts/global/definitions/event_payloads" {
  interface Payloads {
    FightReport: FightReport;
  }
}

const findReplayScreen = ({ Type }: FieldStateConfig) =>
  replayScreens.find(({ types }) => types.includes(Type));

/**
 * Freezes the display until the fight's page is ready. Otherwise, other pages would be visible for a moment,
 * and lists would reveal the result.
 */
function hidePagesUntilReady(stage: FieldStateConfig) {
  const view = findReplayScreen(stage);
  const pages = view?.isPage && GameViewFactory.checkViewRoot();
  // Don't freeze the display between two rounds, when the page is already open and can be used.
  if (pages && !GameViewFactory.findView(view.name)[0]?.getMainComp()?.isShow)
    screenReveal.holdUntilNextScreen(pages);
}

/** Handler for each event of a fight. */
const handlers = {
  fightBegin: "onBegin",
  CloseFight: "onClose",
  fightEnd: "onEnd",
  finish_round: "onFinishRound",
  AddUnit: "onAddUnit",
  AddPartnerUnit: "onAddPartnerUnit",
  RemoveUnit: "onRemoveUnit",
  UnitDead: "onUnitDie",
  LearnSkill: "onLearnSkill",
  RemoveSkill: "onRemoveSkill",
  fightUnitMove: "onUnitMove",
  fightUnitStopMove: "onUnitStopMove",
  UnitChangeProp: "onUnitChangeProp",
  AttackBegin: "onAttackBegin",
  AttackDamage: "onAttackDamage",
  AddHPValue: "onAddHp",
  SkillCooldown: "onSkillCooldown",
  ChangeSkillCooldown: "onChangeSkillCooldown",
  ClearSkillCooldown: "onClearSkillCooldown",
  RefreshCD: "onRefreshCD",
  AttackClose: "onAttackClose",
  AttackFailed: "onAttackFailed",
  EnterNextFight: "onEnterNext",
  HpChange: "onHpChange",
  PrepareFight: "onPrepareFight",
  AddState: "onAddState",
  DelState: "onDelState",
  CheckMd5: "onCheckMd5",
  Cheat: "onCheat",
  ChangeRole: "onChangeRole",
  BossDamaged: "onBossDamaged",
  RoleRun: "onRoleRun",
  ShowDmgHandler: "onShowDmgHandler",
  DmgHandlerChange: "onDmgHandlerChange",
  BeatBack: "onBeatBack",
  ShowWords: "onShowWords",
  fightUnitChangeWing: "onFightUnitChangeWing",
  fightUnitChangeMount: "onFightUnitChangeMount",
  EquipMount: "onEquipMount",
} as const;

type Handler = (...details: unknown[]) => unknown;
type HandlerHolder = Readonly<Record<string, Handler | undefined>>;

/** The handlers are optional, because each `FightPlayerClass` only implements those that it needs. */
type Handlers = {
  [Name in keyof ListenerEvents as (typeof handlers)[Name]]?: (...details: ListenerEvents[Name]) => unknown;
};

/** A fight player that shows the units of live fights or replays. */
interface FieldPlayer extends FightPlayerClass, Handlers {
  clearUnits?(): void;
  clear?(): void;
  getCurrentType?(): number | null | undefined;
}

interface ReportPlayer extends FieldPlayer {
  play(report?: FightReport): void;
}

/** Screen around a replay. `showEnd` shows the result before the screen closes. */
interface ReportScreen {
  showEnd?(done: () => void): void;
}

/**
 * The objects that show fights: live ones, replays, and those of testers. Set when they load, which is after
 * the manager that they depend on.
 */
export interface FightPlayers {
  live?: FieldPlayer;
  report?: ReportPlayer;
  record?: FieldPlayer;
  /** Loads the assets of a replay, then calls back with its stage. */
  loadReplayRes?(done: (stage: FieldStateConfig | undefined) => void, records: readonly FightInfo[]): void;
}

export const fightPlayers: FightPlayers = {};

/** Chooses the object that shows a fight, and switches between the endless main line and replays. */
export const FightManager = {
  _fieldPlayer: undefined as FieldPlayer | undefined,
  _fightModel: undefined as MessageReceiver | undefined,
  isInFighting: false,
  _view: undefined as (typeof replayScreens)[number] | undefined,
  _fightType: undefined as number | undefined,
  _curCfg: undefined as FieldStateConfig | undefined,
  /** Number of the latest replay, the only one that may open its screen. */
  _replayNumber: 0,
  /**
   * Whether the latest replay is still loading. Don't start another fight then, or the replay will never be
   * shown.
   */
  isLoading: false,
  /**
   * Changes whenever a replay begins or ends, so that callbacks of an earlier replay don't close anything.
   */
  _changeNumber: 0,
  isInited: false,

  init(model: MessageReceiver) {
    FightManager._fightModel = model;
    FightManager.setFightCallbacks(true);
    if (!FightManager.isInited) {
      FightManager.isInited = true;
      messageManager.listen(ClientProtocols.AccFightResult, FightManager.onFightResult, FightManager);
      messageManager.listen(ClientProtocols.LampFightResult, FightManager.onFightResult, FightManager);
      Notifier.listen(GameEventType.ENTER_FIGHT_WITH_DATA, FightManager.onFightResult, FightManager);
      Notifier.listen(UIEvents.VIEW_LOAD_FAILED, FightManager.onViewFailed, FightManager);
    }
    // Forget the object that showed the last fight, because its model belonged to an earlier hall.
    FightManager._fieldPlayer = undefined;
    FightManager.doMainFight();
  },

  initDebug(model: MessageReceiver) {
    FightManager._fightModel = model;
    if (fightPlayers.record) FightManager.initPlayer(fightPlayers.record);
  },

  destroy() {
    const { _fieldPlayer: before, _fightModel: model } = FightManager;
    // Disconnect the model before clearing, because its figures were already removed.
    if (model) before?.unlik(model);
    before?.clear?.();
    FightManager._fieldPlayer = undefined;
  },

  setFightCallbacks(enable: boolean) {
    for (const [name, handler] of Object.entries(handlers)) {
      const forward = (...details: unknown[]) => {
        const current = FightManager._fieldPlayer as unknown as HandlerHolder | undefined;
        const result = current?.[handler]?.apply(current, details);
        (FightManager as unknown as HandlerHolder)[handler]?.(...details);
        return result;
      };
      Notifier.trigger(GameEventType.CLIENT_CALLBACK, name, enable ? forward : null);
    }
  },

  initPlayer(nextPlayer: FieldPlayer) {
    const { _fieldPlayer: before, _fightModel: model } = FightManager;
    if (before === nextPlayer) return;
    if (before) {
      Notifier.trigger(GameEventType.CLIENT_DO_COMMAND, ["stop_fight"]);
      before.clearUnits?.();
      if (model) before.unlik(model);
    }
    FightManager._fieldPlayer = nextPlayer;
    if (model) nextPlayer.link(model);
  },

  doMainFight() {
    const { live } = fightPlayers;
    if (!live) return;
    FightManager.initPlayer(live);
    live.play();
    const command = SystemInfo.openMainLineMultRole ? "main_fight_multiple_roles" : "main_fight";
    Notifier.trigger(GameEventType.CLIENT_DO_COMMAND, [command]);
  },

  /** Plays a fight that the server computed. If it can't be played, the live fight continues. */
  onFightResult(report: FightReport) {
    const records = report?.FightInfo;
    const begin = records?.find((entry) => entry._type === EFightInfo.EFightInfo_Begin);
    const row = begin && ConfigLoad.FieldStateData.getDataById(begin._fight_state_id);
    if (report?.Code || !records || !row || !fightPlayers.report || !fightPlayers.loadReplayRes) {
      Log.e("[FightManager]", "the report cannot be played, code and length:", report?.Code, records?.length);
      return;
    }
    // Prefer the fight's own time limit, because talents may have extended the one in the table.
    const stage = { ...row, LastTime: begin._fight_duration || row.LastTime };
    const replayNumber = ++FightManager._replayNumber;
    const { report: reportPlayer } = fightPlayers;
    FightManager.initPlayer(reportPlayer);
    hidePagesUntilReady(stage);
    FightManager.isLoading = true;
    fightPlayers.loadReplayRes(() => {
      if (replayNumber !== FightManager._replayNumber) return;
      FightManager.isLoading = false;
      // The previous replay may have ended in the meantime and returned to the main line.
      FightManager.initPlayer(reportPlayer);
      FightManager.openReport(report, records, stage);
    }, records);
  },

  openReport(report: FightReport, records: readonly FightInfo[], stage: FieldStateConfig) {
    FightManager._changeNumber++;
    hidePagesUntilReady(stage);
    FightManager._fightType = stage.Type;
    FightManager._curCfg = stage;
    // Don't close the windows earlier: some open another one when they close, unless a fight has begun.
    ViewFactory.closeAllWindow();
    const view = findReplayScreen(stage);
    FightManager._view = view;
    // Play the fight even without a screen of its own, because it has to end.
    if (!view) return FightManager.playReport(report);
    const param: Record<string, unknown> = {
      result: report,
      cfg: stage,
      callback: () => FightManager.playReport(report),
    };
    // Count the units that enter first, because the screen of a duel waits for them.
    if (LINEUP_DUELS.includes(stage.Type)) {
      const first = records.findIndex((entry) => entry._type === EFightInfo.EFightInfo_AttackBegin);
      const before = first < 0 ? records : records.slice(0, first);
      param.total = before.filter((entry) => entry._type === EFightInfo.EFightInfo_AddUnit).length;
    }
    if (stage.Type === AppConst.DungeonTypeLamp)
      Object.assign(GameDataPlayer.getGamePlayer(), {
        fightLevel: report.FightLevel,
        hpReward: report.FightDamage,
      });
    if (view.isPage) GameViewFactory.showView(view.name, param);
    else ViewFactory.popWindow(view.name, param);
    if (DebugFightInfo.enableDebug && stage.Type === AppConst.ArenaPVPType)
      DebugFightInfo.handlePvpInfo(report);
  },

  /** Ends a fight whose screen can't load. The feature that started it is notified and shows the result. */
  onViewFailed(name: string) {
    if (name === FightManager._view?.name) FightManager.leaveReport();
  },

  playReport(report: FightReport) {
    if (FightManager._fieldPlayer === fightPlayers.report) fightPlayers.report?.play(report);
  },

  endReport() {
    notifyView("fightEnd", 1);
  },

  jumpFight() {
    FightManager.isInFighting = false;
    FightManager.closeFightGameView();
  },

  /** Ends a replay early, even if it is still loading. */
  leaveReport() {
    FightManager._replayNumber++;
    FightManager.isLoading = false;
    FightManager.jumpFight();
  },

  closeFightGameView() {
    const view = FightManager._view;
    if (!view) return FightManager.playOver();
    const changeNumber = FightManager._changeNumber;
    const factory = view.isPage ? GameViewFactory : ViewFactory;
    const found = factory.findView(view.name)[0]?.getMainComp() as ReportScreen | undefined;
    const finish = () => {
      // Another replay may have started in the meantime.
      if (changeNumber !== FightManager._changeNumber) return;
      if (found && FightManager._view) {
        // Freeze the display until the feature that started the fight opens its next window, usually after a
        // request to the server.
        const windows = ViewFactory.checkViewRoot();
        if (windows) screenReveal.holdUntilNextScreen(windows);
        factory.hideView(view.name);
      }
      FightManager._view = undefined;
      FightManager.playOver();
    };
    if (found?.showEnd) found.showEnd(finish);
    else finish();
  },

  playOver() {
    FightManager._changeNumber++;
    Notifier.trigger(FightEventType.FIGHT_PLAY_DATA_END, FightManager._curCfg?.Type);
    if (FightManager._fieldPlayer === fightPlayers.report) FightManager.doMainFight();
  },

  pause() {
    FightManager._fieldPlayer?.pause();
  },

  stop() {
    FightManager._fieldPlayer?.stop();
  },

  resume() {
    FightManager._fieldPlayer?.resume();
  },

  getTimeScale() {
    return FightManager._fieldPlayer?.getTimeScale() ?? 1;
  },

  setTimeScale(scale: number) {
    FightManager._fieldPlayer?.setTimeScale(scale);
  },

  /** Calls `work` after a delay on the fight's clock, which stops while the fight is paused. */
  setTimeout(work: () => void, milliseconds: number) {
    FightManager._fieldPlayer?.timer.setTimeout(work, milliseconds);
  },

  clearTimeout(work: (() => void) | undefined) {
    FightManager._fieldPlayer?.timer.clearTimeout(work);
  },

  /** Whether the fight on this device has a winner and waits for the server's response. */
  isDecided() {
    return (GameDataPlayer.getCurrFightField<FightField>()?._fight_result ?? -1) >= 0;
  },

  getCurrentType() {
    return FightManager._curCfg?.Type;
  },

  onBegin(_client: number, _fightId: number, stageId: number) {
    FightManager._curCfg = ConfigLoad.FieldStateData.getDataById(stageId);
    currentFight.type = FightManager._curCfg?.Type;
    FightManager.isInFighting = true;
  },

  onFinishRound(value: unknown) {
    Notifier.trigger(FightEventType.FIGHT_PLAY_ROUND_END, value);
  },

  onEnterNext() {
    // Closing the field behind a replay doesn't end the replay.
    if (FightManager._fieldPlayer !== fightPlayers.report) FightManager.isInFighting = false;
  },

  /** After a replay, continues with its next round or returns to the main line. */
  onEnd() {
    const changeNumber = FightManager._changeNumber;
    const close = () => {
      if (changeNumber === FightManager._changeNumber) FightManager.jumpFight();
    };
    if (FightManager._fightType === AppConst.WestJourney) {
      if (getFeature("WestJourneyData").bFightEnd()) FightManager.setTimeout(close, 1000);
      else Notifier.trigger(FightEventType.WEST_JOURNEY_FIGHT_ROUND);
    } else if (FightManager._fightType === AppConst.MountType && !getFeature("GameDataMount").bFightEnd())
      Notifier.trigger(FightEventType.MOUNT_FIGHT_ROUND);
    else close();
  },
};
