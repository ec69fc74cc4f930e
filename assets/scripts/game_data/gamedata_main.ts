import { type EventName, regEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { regSysConfig, SystemInfo } from "#scripts/client_core/settings/system_info";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { AppConst } from "#scripts/protocol/app_const";

@regSysConfig("GameDataMain")
class InstanceSettings {
  /** Types of fights that the player can't leave by going to another screen. */
  mainForbidJumpFightTypes: number[] = [
    AppConst.DungeonTypeBossRush,
    AppConst.DungeonTypeCoin,
    AppConst.DungeonTypeRemains,
    AppConst.DungeonTypeLamp,
    AppConst.GuildBossType,
  ];
  /** Whether the chat closes when a fight of `mainForbidJumpFightTypes` begins. */
  mainForbidJumpCloseChat = true;
  // Has no effect yet, though operators can set it.
  mainForceShowMenuOnSwitch = false;
  // Has no effect yet, though operators can set it.
  mainJumpCheckBottom = true;
}

@regEvent("GameDataMain")
class InstanceEvents {
  ENTER_INSTANCE: EventName<[fightType: number]>;
  EXIT_INSTANCE: EventName;
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends InstanceSettings {}
}

declare module "#scripts/client_core/events/event" {
  interface FrameEvents extends InstanceEvents {}
}

/** Remembers in which instance the player is fighting. Instances are the dungeons and the guild boss. */
export class GameDataMainClass {
  /** Type of the current fight; 0 outside of instances. */
  challengeInstanceId = 0;

  init() {
    Notifier.listen(GameEventType.ENTER_INSTANCE, this.onEnter, this);
    Notifier.listen(GameEventType.EXIT_INSTANCE, this.onExit, this);
  }

  isInForbidJumpFightType() {
    return SystemInfo.mainForbidJumpFightTypes.includes(this.challengeInstanceId);
  }

  /** Whether the player must stay in the fight. If so, also shows a message. */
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
