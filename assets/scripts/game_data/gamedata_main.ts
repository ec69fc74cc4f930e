import { type EventName, regEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { regSysConfig, SystemInfo } from "#scripts/client_core/settings/system_info";
import { GameEventType } from "#scripts/global/facts/game_event";
import { GF } from "#scripts/global/facts/global_functions";
import { AppConst } from "#scripts/protocol/app_const";

@regSysConfig("GameDataMain")
class InstanceSettings {
  /** Fights that nobody leaves by going somewhere else. */
  mainForbidJumpFightTypes: number[] = [
    AppConst.DungeonTypeBossRush,
    AppConst.DungeonTypeCoin,
    AppConst.DungeonTypeRemains,
    AppConst.DungeonTypeLamp,
    AppConst.GuildBossType,
  ];
  /** The chat closes when such a fight begins. */
  mainForbidJumpCloseChat = true;
  // Operators may name these two, but nothing reads them yet.
  mainForceShowMenuOnSwitch = false;
  mainJumpCheckBottom = true;
}

@regEvent("GameDataMain")
class InstanceEvents {
  ENTER_INSTANCE: EventName<[fightType: number]>;
  EXIT_INSTANCE: EventName<[]>;
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends InstanceSettings {}
}

declare module "#scripts/client_core/events/event" {
  interface FrameEvents extends InstanceEvents {}
}

/** Which instance the player is fighting in. */
export class GameDataMainClass {
  /** Its fight type; 0 for none. */
  challengeInstanceId = 0;

  init() {
    Notifier.listen(GameEventType.ENTER_INSTANCE, this.onEnter, this);
    Notifier.listen(GameEventType.EXIT_INSTANCE, this.onExit, this);
  }

  isInForbidJumpFightType() {
    return SystemInfo.mainForbidJumpFightTypes.includes(this.challengeInstanceId);
  }

  /** Tells the player, too, when it is so. */
  checkForbidJumpFightType() {
    const isForbidden = this.isInForbidJumpFightType();
    if (isForbidden) GF.showTip("i18n_13688");
    return isForbidden;
  }

  private onEnter(fightType: number) {
    this.challengeInstanceId = fightType;
  }

  private onExit() {
    this.challengeInstanceId = 0;
  }
}

export const GameDataMain = new GameDataMainClass();

bus.setModule("GameDataMain", GameDataMain);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    GameDataMain: GameDataMainClass;
  }
}
