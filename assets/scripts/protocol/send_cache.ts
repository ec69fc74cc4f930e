import { scheduler } from "#engine/scheduler";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { GALog } from "#scripts/client_core/reports/ga_log";
import { Log } from "#scripts/client_core/reports/log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { providers } from "#scripts/global/definitions/providers";
import "#scripts/client_core/network/tcp_event";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { AppConst, MAX_KEPT_FIGHTS } from "./app_const";
import { ClientProtocols, type MessageName } from "./client_protocols";
import { fightReportLimit } from "./fight_report";
import { getFightType, getRunningFights } from "./later_services";

interface QueuedMessage {
  protoId: number;
  /** The complete frame, so that it can be sent again unchanged. */
  bytes: Uint8Array;
  fields: object;
  playerId: number | undefined;
}

interface QueuedFightCheck extends QueuedMessage {
  stage: number;
  /** Message that confirms the check. Without one, the check is kept until the next fight begins. */
  confirmation?: MessageName;
  /** Returns false if the server has already counted the fight. Only set for the main line. */
  preSendCheck?: () => boolean;
  /** Whether the check was sent on the latest connection. */
  isSent: boolean;
  /** Number of connections that may have been lost because of this check. */
  losses: number;
}

/** Message with which the server confirms a fight check, by fight type. */
const CONFIRMING_MESSAGES: Record<number, MessageName | undefined> = {
  [AppConst.MainFieldType]: "SynData",
  [AppConst.DungeonTypeBossRush]: "DungeonCheck",
  [AppConst.DungeonTypeCoin]: "DungeonCheck",
  [AppConst.DungeonTypeRemains]: "DungeonCheck",
  [AppConst.DungeonTypeLamp]: "DungeonCheck",
  [AppConst.GuildBossType]: "GuildBossFightNotify",
};

/** Index of `CurProgress` in the snapshot of the player's record. */
const CUR_PROGRESS_SLOT = 26;

/**
 * After this many lost connections, a check counts as their cause. A single loss can happen for any reason.
 */
const MAX_CONNECTION_LOSSES = 3;

/** `Code` of a check that couldn't be delivered. The server's own codes are positive. */
export const FIGHT_NOT_TAKEN = -3;

/**
 * Maximum number of kept messages of each kind, more than ever occur in play. Limits the memory if a server
 * never responds.
 */
const MAX_KEPT_MESSAGES = MAX_KEPT_FIGHTS;

/**
 * Keeps messages that must not be lost with the connection: fight checks until the server has confirmed them
 * and, with `cacheMsgOnSocketUnavailable`, claims of ad rewards until they can be sent.
 */
export class SendCache {
  _sendCache: QueuedFightCheck[] = [];
  _sendCacheSocketUnavailable: QueuedMessage[] = [];
  /** Stage of the latest fight check. */
  _tmpProgress?: number;

  listenToResponses() {
    Notifier.listen("SynData", this.onPlayerDelta, this);
    for (const confirmation of ["DungeonCheck", "GuildBossFightNotify"] as const) {
      Notifier.listen(confirmation, () => this.dropOldestCheck(confirmation), this);
    }
    Notifier.listen("ErrorMsg", this.onRefused, this);
    Notifier.listen(
      FrameEvent.TCP_REFUSED,
      () => this.countLossForLongestMessage(MAX_CONNECTION_LOSSES),
      this,
    );
  }

  /** Keeps the message if it must not be lost. Called for every message to the game socket. */
  checkAddCache(protoId: number, bytes: Uint8Array, fields: object) {
    const message = { protoId, bytes, fields, playerId: UserInfo.playerId };
    if (protoId === ClientProtocols.FightDataCheck.protoId) return this.keepFightCheck(message);
    if (protoId !== ClientProtocols.ADSGetReward.protoId) return;
    const isLost = !core.TCP.isOpened();
    if (isLost && SystemInfo.cacheMsgOnSocketUnavailable)
      storeMessage(this._sendCacheSocketUnavailable, message);
  }

  /** Sends the kept messages again. Called once after each login, when the player's record is read. */
  reSendCache() {
    const isOwn = (message: QueuedMessage) => message.playerId === UserInfo.playerId;
    this._sendCache = this._sendCache.filter(isOwn);
    this._sendCacheSocketUnavailable = this._sendCacheSocketUnavailable.filter(isOwn);

    this.countLossForLongestMessage();
    for (const check of [...this._sendCache]) {
      if (check.preSendCheck && !check.preSendCheck()) this.drop(check);
      else if (check.losses >= MAX_CONNECTION_LOSSES) this.giveUp(check);
      else {
        check.isSent = core.TCP.isOpened();
        core.TCP.sendMsg(check.bytes);
      }
      if (check.preSendCheck) this.startFightTimeout();
    }
    if (!SystemInfo.cacheMsgOnSocketUnavailable) return;
    while (this._sendCacheSocketUnavailable.length > 0 && core.TCP.isOpened()) {
      core.TCP.sendMsg((this._sendCacheSocketUnavailable.shift() as QueuedMessage).bytes);
    }
  }

  /**
   * Drops the checks of earlier fights when the next one begins. Checks that still need a confirmation are
   * kept, because their fight may have been won on a connection that was already dead.
   */
  clearSendCacheById(protoId: number) {
    this._sendCache = this._sendCache.filter((check) => check.protoId !== protoId || check.confirmation);
    this.clearCheckFightTime();
  }

  /** Returns the number of fights that still wait for this confirmation. */
  countUnconfirmedFights(confirmation: MessageName) {
    return this._sendCache.filter((check) => check.confirmation === confirmation).length;
  }

  clearCheckFightTime() {
    scheduler.unschedule(this, this.onFightOverdue);
  }

  /**
   * Returns whether the server still needs the check of a main-line stage. If the player's progress is
   * already past the stage, ends the current fight and continues from there.
   */
  preSendCheck(stage = this._tmpProgress) {
    const player = providers.getRecord();
    if (!isPast(player.CurProgress, stage)) return true;
    getRunningFights()?.endFightWithCurProgress(player);
    return false;
  }

  private keepFightCheck(message: QueuedMessage) {
    const stage = Number((message.fields as unknown[])[1]);
    const type = getFightType(stage);
    this._tmpProgress = stage;
    storeMessage(this._sendCache, {
      ...message,
      stage,
      confirmation: type === undefined ? undefined : CONFIRMING_MESSAGES[type],
      preSendCheck: type === AppConst.MainFieldType ? () => this.preSendCheck(stage) : undefined,
      isSent: core.TCP.isOpened(),
      losses: 0,
    });
  }

  /** Assumes that the longest message has caused the loss of the latest connection. */
  private countLossForLongestMessage(losses = 1) {
    const sent = this._sendCache.filter((check) => check.isSent);
    for (const check of sent) check.isSent = false;
    const [largest] = sent.sort((a, b) => b.bytes.length - a.bytes.length);
    if (largest) largest.losses += losses;
  }

  /**
   * Drops a check that breaks every connection. This is reported like a refusal, and the next reports are
   * shorter.
   */
  private giveUp(check: QueuedFightCheck) {
    this.drop(check);
    fightReportLimit.shorten(check.bytes.length);
    Log.w("[TCPClient]", "gave up sending a fight check:", check.stage, `${check.bytes.length} bytes`);
    Notifier.trigger(GameEventType.MSG_CODE_ERROR, FIGHT_NOT_TAKEN);
    Notifier.trigger("ErrorMsg", { Code: FIGHT_NOT_TAKEN, Err_ProtoId: check.protoId });
  }

  private onPlayerDelta({ Buff }: { Buff?: Record<number, unknown> }) {
    const progress = Buff?.[CUR_PROGRESS_SLOT];
    if (progress === undefined) return;
    this.dropOldestCheck("SynData");
    this._sendCache = this._sendCache.filter(
      (check) => !check.preSendCheck || !isPast(progress, check.stage),
    );
  }

  /**
   * Repeats a fight of the main line if the server has refused its check, because nothing else would continue
   * the main line.
   */
  private onRefused({ Code, Err_ProtoId }: { Code?: number; Err_ProtoId?: number }) {
    if (Err_ProtoId !== ClientProtocols.FightDataCheck.protoId) return;
    if (Code !== FIGHT_NOT_TAKEN) this._sendCache.shift();
    getRunningFights()?.repeatFight(providers.getRecord());
  }

  /**
   * Drops the oldest check that this message confirms, because checks are confirmed in the order in which
   * they were sent.
   */
  private dropOldestCheck(confirmation: MessageName) {
    const check = this._sendCache.find((pending) => pending.confirmation === confirmation);
    if (check) this.drop(check);
  }

  private drop(check: QueuedFightCheck) {
    this._sendCache = this._sendCache.filter((pending) => pending !== check);
  }

  /**
   * Ends the current fight after `CheckFightStartTime` seconds, unless another one begins first. The main
   * line then continues from the stored progress.
   */
  private startFightTimeout() {
    const seconds = SystemInfo.CheckFightStartTime;
    if (seconds > 0) scheduler.once(this, this.onFightOverdue, seconds);
  }

  private onFightOverdue() {
    getRunningFights()?.endFightWithCurProgress(providers.getRecord());
    GALog.ga("c_fight_time_out_enter");
  }
}

function isPast(progress: unknown, stage: number | undefined) {
  return Number(progress) > Number(stage);
}

function storeMessage<Message extends QueuedMessage>(list: Message[], message: Message) {
  list.push(message);
  if (list.length <= MAX_KEPT_MESSAGES) return;
  list.shift();
  Log.w("[TCPClient]", "too many kept messages, dropping the oldest:", message.protoId);
}
