import { clock } from "#engine/clock";
import {
  ClientBase,
  CommonBase,
  type FightingPlayer,
  GameClientObj,
} from "#scripts/battle/client/client_base";
import { ClientCallBack, createListener } from "#scripts/battle/client/client_callback";
import { ClientCommand } from "#scripts/battle/client/client_command";
import type { FightField } from "#scripts/battle/definitions/battle_types";
import "#scripts/battle/client/fight_commands";
import { AppConst } from "#scripts/protocol/app_const";
import { readRequest, splitFrames, writeFrame } from "#scripts/protocol/frame_codec";
import { pack } from "#scripts/protocol/message_pack";
import { MAX_MESSAGE_BYTES } from "#scripts/protocol/message_proto_info";
import { stages } from "#server/game/tables";
import type { AutoPlayer, ResponseData } from "./auto_player";

const TICK_MS = 100;
/** Milliseconds between two stages, in which the gloops run on. */
const RUN_MS = 300;
/** Maximum milliseconds of a fight. After that, the player leaves a race, and any other fight is an error. */
const MAX_FIGHT_MS = 15 * 60_000;

const FIGHT_NAMES: Record<number, string | undefined> = {
  [AppConst.MainFieldType]: "road",
  [AppConst.DungeonTypeBossRush]: "boss rush",
  [AppConst.DungeonTypeCoin]: "coin cave",
  [AppConst.DungeonTypeRemains]: "relic village",
  [AppConst.GuildBossType]: "guild boss",
  [AppConst.TournamentType]: "race",
};

export interface ReportedFight {
  isWon: boolean;
  kills: number;
  coins: number;
  /** The server's response to the report. */
  response: ResponseData;
}

/**
 * Runs the fights that a client simulates by itself, with the same commands and reports. If the server
 * refuses a report, the simulation ends, because a real player would be stuck there.
 */
export class FightClient {
  private field?: FightField;
  private coins = 0;
  private response: ResponseData = {};
  /** Size of the longest report, by kind of fight, in bytes. */
  readonly longestReports: Record<string, number> = {};

  constructor(
    private readonly me: AutoPlayer,
    private readonly wait: (milliseconds: number) => void,
    private readonly maxReportBytes = MAX_MESSAGE_BYTES,
  ) {
    const { record } = me;
    const player = Object.assign(record as FightingPlayer, { _auto_skill: true });
    player.robTheCoin = () => this.coins;
    ClientBase.addclient(me.player.id, Object.assign(new GameClientObj(), { _player: player }));
  }

  /** Starts the first stage of a fight. Returns false if no gloop can fight. */
  enter(command: string, ...details: unknown[]) {
    this.field = undefined;
    this.run(() => ClientCommand._console_cmds[command]([command, ...details]));
    return this.field !== undefined;
  }

  get stage() {
    return this.field?._fight_controller?._cur_fight_controller_id ?? 0;
  }

  /** Continues with another stage, or with the same one again. */
  goTo(stage: number) {
    const { field } = this;
    if (!field) return;
    this.wait(RUN_MS);
    this.run(() => field._fight_controller?.handleNotifyEndField(field._fight_result, this.stage, stage));
  }

  /** Fights the current stage to its end. */
  fight(): ReportedFight {
    const { field } = this;
    if (!field) throw new Error(`${this.errorPrefix} the fight has not started`);
    const { Reward = 0, UnitIDs = "" } = stages.getOne(this.stage) ?? {};
    const begin = clock.now();
    this.coins = 0;
    let kills = 0;
    this.run(
      () => {
        field.nextFight();
        while (field._fight_result < 0) {
          if (clock.now() - begin > MAX_FIGHT_MS) {
            if (field._fight_id === AppConst.TournamentType) return;
            throw new Error(
              `${this.errorPrefix} the fight was not over after ${MAX_FIGHT_MS / 60_000} minutes`,
            );
          }
          this.wait(TICK_MS);
          const events = ClientBase._global_event_manager;
          events._time_now = clock.now();
          events.raiseExpireEvent(events._time_now);
          events.handleEvents();
        }
      },
      () => {
        kills++;
        this.coins += Reward;
      },
    );
    const isWon = field._fight_result === AppConst.CorpType.Self;
    return {
      isWon,
      kills: Math.min(kills, UnitIDs.split(";").length),
      coins: this.coins,
      response: this.response,
    };
  }

  leave() {
    this.run(() => ClientCommand._console_cmds.stop_fight(["stop_fight", this.me.player.id]));
    this.field = undefined;
  }

  private get fightName() {
    return FIGHT_NAMES[stages.getField(this.stage, "Type") ?? 0] ?? "fight";
  }

  get errorPrefix() {
    return `Day ${this.me.day}, ${this.fightName}, stage ${this.stage}:`;
  }

  /** Replaces the functions by which all fights of a process communicate, while `work` runs. */
  private run(work: () => void, onKill = () => {}) {
    const before = { send: CommonBase.send2Server, recall: ClientCallBack.client_recall };
    ClientBase._global_event_manager._time_now = clock.now();
    CommonBase.send2Server = (_client, id, fields) => this.report(id, fields as unknown[]);
    ClientCallBack.client_recall = createListener({
      PrepareFight: (_client, field) => {
        this.field = field;
      },
      UnitDead(_client, unit) {
        if (unit._corp_id !== AppConst.CorpType.Self) onKill();
      },
      CheckMd5: () => true,
    });
    try {
      work();
    } finally {
      CommonBase.send2Server = before.send;
      ClientCallBack.client_recall = before.recall;
    }
  }

  /** Encodes and decodes a report, and checks its size against the server's limit, as a socket would. */
  private report(id: number, fields: unknown[]) {
    const bytes = writeFrame(id, this.me.player.id, pack(fields));
    const { fightName, longestReports, maxReportBytes: maxBytes } = this;
    longestReports[fightName] = Math.max(longestReports[fightName] ?? 0, bytes.length);
    if (bytes.length > maxBytes)
      throw new Error(
        `${this.errorPrefix} the report has ${bytes.length} bytes, the server accepts ${maxBytes}`,
      );
    const request = readRequest(splitFrames(bytes).frames[0]);
    if (!request) throw new Error(`${this.errorPrefix} message ${id} does not exist`);
    try {
      this.response = this.me.report(request);
    } catch (error) {
      throw new Error(`${this.errorPrefix} the server rejected the report`, { cause: error });
    }
  }
}
