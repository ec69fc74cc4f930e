import { scheduler } from "#engine/scheduler";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { GALog } from "#scripts/client_core/reports/ga_log";
import { Log } from "#scripts/client_core/reports/log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { answers } from "#scripts/global/facts/answers";
import "#scripts/client_core/network/tcp_event";
import { GameEventType } from "#scripts/global/facts/game_event";
import { AppConst } from "./app_const";
import { ClientProtocols, type MessageName } from "./client_protocols";
import { fightReport } from "./fight_report";
import { runningFights, stageType } from "./later_services";

interface HeldMessage {
  protoId: number;
  /** The finished frame, so that it goes out again exactly as it did the first time. */
  bytes: Uint8Array;
  fields: object;
  playerId: number | undefined;
}

interface HeldFightCheck extends HeldMessage {
  stage: number;
  /** The message that confirms it; without one it is held until the next fight begins. */
  answer?: MessageName;
  /** Only for the main line: false when the server has counted the fight already. */
  preSendCheck?: () => boolean;
  /** It left on the latest connection. */
  isSent: boolean;
  /** Connections that may have ended because of it. */
  losses: number;
}

/** The server answers a fight check by what it does with it. */
const ANSWERS: Record<number, MessageName | undefined> = {
  [AppConst.MainFieldType]: "SynData",
  [AppConst.DungeonTypeBossRush]: "DungeonCheck",
  [AppConst.DungeonTypeCoin]: "DungeonCheck",
  [AppConst.DungeonTypeRemains]: "DungeonCheck",
  [AppConst.DungeonTypeLamp]: "DungeonCheck",
  [AppConst.GuildBossType]: "GuildBossFightNotify",
};

/** Where the image of the player's record holds `CurProgress`. */
const CUR_PROGRESS_SLOT = 26;

/** Any connection can break while a check is on its way. When so many have, the check is the reason. */
const MOST_LOSSES = 3;

/** The `Code` of a check that never got through. The server's own codes are positive. */
export const FIGHT_NOT_TAKEN = -3;

/** More than ever wait in play; keeps a server that never answers from filling the memory. */
const MOST_HELD = 20;

/**
 * Keeps what must not be lost when the connection breaks: the checks of fights, until the server has
 * answered them, and the rewards of watched ads, until they could be sent.
 */
export class SendCache {
  _sendCache: HeldFightCheck[] = [];
  _sendCacheSocketUnavailable: HeldMessage[] = [];
  /** The stage of the latest fight check. */
  _tmpProgress?: number;

  listenToAnswers() {
    Notifier.listen("SynData", this.onPlayerDelta, this);
    for (const answer of ["DungeonCheck", "GuildBossFightNotify"] as const) {
      Notifier.listen(answer, () => this.dropOldest(answer), this);
    }
    Notifier.listen("ErrorMsg", this.onRefused, this);
    Notifier.listen(FrameEvent.TCP_REFUSED, () => this.blameLongest(MOST_LOSSES), this);
  }

  /** Sees every message on its way to the game socket. */
  checkAddCache(protoId: number, bytes: Uint8Array, fields: object) {
    const message = { protoId, bytes, fields, playerId: UserInfo.playerId };
    if (protoId === ClientProtocols.FightDataCheck.protoId) return this.holdFightCheck(message);
    if (protoId !== ClientProtocols.ADSGetReward.protoId) return;
    const lost = !core.TCP.isOpened();
    if (lost && SystemInfo.cacheMsgOnSocketUnavailable) hold(this._sendCacheSocketUnavailable, message);
  }

  /** Sends the held messages again; called once after each login, when the player's record is read. */
  reSendCache() {
    const own = (held: HeldMessage) => held.playerId === UserInfo.playerId;
    this._sendCache = this._sendCache.filter(own);
    this._sendCacheSocketUnavailable = this._sendCacheSocketUnavailable.filter(own);

    this.blameLongest();
    for (const check of [...this._sendCache]) {
      if (check.preSendCheck && !check.preSendCheck()) this.drop(check);
      else if (check.losses >= MOST_LOSSES) this.giveUp(check);
      else {
        check.isSent = core.TCP.isOpened();
        core.TCP.sendMsg(check.bytes);
      }
      if (check.preSendCheck) this.awaitFight();
    }
    if (!SystemInfo.cacheMsgOnSocketUnavailable) return;
    while (this._sendCacheSocketUnavailable.length > 0 && core.TCP.isOpened()) {
      core.TCP.sendMsg((this._sendCacheSocketUnavailable.shift() as HeldMessage).bytes);
    }
  }

  /**
   * The next fight begins. A check that still waits for its answer stays: its fight may have been won on a
   * connection that was dead already.
   */
  clearSendCacheById(protoId: number) {
    this._sendCache = this._sendCache.filter((check) => check.protoId !== protoId || check.answer);
    this.clearCheckFightTime();
  }

  /** How many fights still wait for an answer of that name. */
  countHeld(answer: MessageName) {
    return this._sendCache.filter((check) => check.answer === answer).length;
  }

  clearCheckFightTime() {
    scheduler.unschedule(this, this.onFightOverdue);
  }

  /**
   * Tells whether the check of a main-line stage is still news to the server. When the progress has passed
   * the stage, the running fight goes on from there.
   */
  preSendCheck(stage = this._tmpProgress) {
    const player = answers.record();
    if (!isPast(player.CurProgress, stage)) return true;
    runningFights()?.endFightWithCurProgress(player);
    return false;
  }

  private holdFightCheck(message: HeldMessage) {
    const stage = Number((message.fields as unknown[])[1]);
    const type = stageType(stage);
    this._tmpProgress = stage;
    hold(this._sendCache, {
      ...message,
      stage,
      answer: type === undefined ? undefined : ANSWERS[type],
      preSendCheck: type === AppConst.MainFieldType ? () => this.preSendCheck(stage) : undefined,
      isSent: core.TCP.isOpened(),
      losses: 0,
    });
  }

  /** If a message has ended the latest connection, it was the longest one. */
  private blameLongest(losses = 1) {
    const sent = this._sendCache.filter((check) => check.isSent);
    for (const check of sent) check.isSent = false;
    const [longest] = sent.sort((a, b) => b.bytes.length - a.bytes.length);
    if (longest) longest.losses += losses;
  }

  /** No connection outlives it. Everybody hears of this as of a refusal, and the next reports are shorter. */
  private giveUp(check: HeldFightCheck) {
    this.drop(check);
    fightReport.shorten(check.bytes.length);
    Log.w("[TCPClient]", "a fight check that nobody takes:", check.stage, `${check.bytes.length} bytes`);
    Notifier.trigger(GameEventType.MSG_CODE_ERROR, FIGHT_NOT_TAKEN);
    Notifier.trigger("ErrorMsg", { Code: FIGHT_NOT_TAKEN, Err_ProtoId: check.protoId });
  }

  private onPlayerDelta({ Buff }: { Buff?: Record<number, unknown> }) {
    const progress = Buff?.[CUR_PROGRESS_SLOT];
    if (progress === undefined) return;
    this.dropOldest("SynData");
    this._sendCache = this._sendCache.filter(
      (check) => !check.preSendCheck || !isPast(progress, check.stage),
    );
  }

  /** Nothing else would move the main line on. */
  private onRefused({ Code, Err_ProtoId }: { Code?: number; Err_ProtoId?: number }) {
    if (Err_ProtoId !== ClientProtocols.FightDataCheck.protoId) return;
    if (Code !== FIGHT_NOT_TAKEN) this._sendCache.shift();
    runningFights()?.repeatFight(answers.record());
  }

  /** Checks are answered in the order in which they were sent. */
  private dropOldest(answer: MessageName) {
    const check = this._sendCache.find((held) => held.answer === answer);
    if (check) this.drop(check);
  }

  private drop(check: HeldFightCheck) {
    this._sendCache = this._sendCache.filter((held) => held !== check);
  }

  private awaitFight() {
    const seconds = SystemInfo.CheckFightStartTime;
    if (seconds > 0) scheduler.once(this, this.onFightOverdue, seconds);
  }

  private onFightOverdue() {
    runningFights()?.endFightWithCurProgress(answers.record());
    GALog.ga("c_fight_time_out_enter");
  }
}

function isPast(progress: unknown, stage: number | undefined) {
  return Number(progress) > Number(stage);
}

function hold<Message extends HeldMessage>(list: Message[], message: Message) {
  list.push(message);
  if (list.length <= MOST_HELD) return;
  list.shift();
  Log.w("[TCPClient]", "too many held messages, the oldest is gone:", message.protoId);
}
