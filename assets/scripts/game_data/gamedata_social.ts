import { bus } from "#scripts/client_core/modules/business";
import { regSysConfig, SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { GameEntity } from "#scripts/entity/game_entity";
import type { Snapshot } from "#scripts/entity/tracked_object";
import { providers } from "#scripts/global/definitions/providers";
import { openWindow } from "#scripts/global/windows/open_window";
import type { ClientProtocols } from "#scripts/protocol/client_protocols";
import type { ResponseFields } from "#scripts/protocol/message_fields";
import { sendRequestWithRetry } from "#scripts/protocol/send_request_with_retry";
import { createRobotCard, type Robot } from "./robot_card";

/** Screen from which another player's profile card was requested. Sent to the server. */
export enum socialScene {
  none = 0,
  guild = 1,
  runChampion = 2,
  mineChampion = 3,
  chat = 4,
  pvp = 5,
  territory = 6,
  progressRank = 7,
  worldboss = 8,
  LinkageCard = 9,
}

export interface CardQuery extends Robot {
  scene?: socialScene;
  isRobot?: boolean;
  /** Whether to hide the card's button that leads to the player's camp. */
  hideGoBtn?: boolean;
  /** For avatars: whether a tap opens the player's card. */
  click?: unknown;
}

type CardResponse = ResponseFields<typeof ClientProtocols.DisplayCardInfo>;

interface SavedCard {
  userData: CardResponse;
  /** When the card was received, in seconds of server time. */
  getTime: number;
}

@regSysConfig("GameDataSocial")
class SocialSwitches {
  SocialWindowVersion = 2;
}

/** Profile cards of other players, cached for `localSaveTime`. */
export class GameDataSocialClass {
  /** By player ID. */
  socialData: Record<number, SavedCard | undefined> = {};
  /** Seconds for which a card stays in the cache. */
  readonly localSaveTime = 300;

  /** Returns a player's profile card. Each call creates a new object, which the caller can change. */
  async getUserInfoById(query: CardQuery) {
    if (query.isRobot) return this.getRobotData(query) ?? Promise.reject("i18n_1159");
    const savedCard = this.socialData[query.playerId];
    const isFresh = savedCard && ServerTime.getServerTime() - savedCard.getTime < this.localSaveTime;
    return this.dealUserData(
      isFresh
        ? savedCard.userData
        : await this.requestServerInfo(query.playerId, query.scene ?? socialScene.none),
    );
  }

  /**
   * Rejects with the error code if the request is refused, and with a text key if the response is for another
   * player.
   */
  async requestServerInfo(playerId: number, scene: socialScene) {
    const response = await sendRequestWithRetry("DisplayCardInfo", { TargetUid: playerId, Scene: scene });
    if (response.Code !== 0) return Promise.reject(response.Code);
    // Check the player: responses are only matched by message name, so this one may be for another player.
    if (this.dealUserData(response).PlayerUid !== playerId) return Promise.reject("i18n_1159");
    this.saveData(playerId, response);
    return response;
  }

  saveData(playerId: number, userData: CardResponse) {
    const saved = { userData, getTime: ServerTime.getServerTime() };
    this.socialData[playerId] = saved;
    return saved;
  }

  dealUserData({ Data }: { Data?: Snapshot }) {
    const card = new GameEntity.DisplayCardInfo();
    card.MsgReadFromBuffer(Data ?? {});
    return card;
  }

  getRobotData(query: CardQuery) {
    return createRobotCard(query);
  }

  openSocialWindow(query: CardQuery) {
    if (SystemInfo.closeSocial) return;
    const isNew = SystemInfo.SocialWindowVersion === 2;
    openWindow(isNew ? "social_personal_v2_window" : "social_personal_window", query);
  }
}

export const GameDataSocial = new GameDataSocialClass();

providers.showCard = (player) => GameDataSocial.openSocialWindow(player);

bus.setModule("gamedata_social", GameDataSocial);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    gamedata_social: GameDataSocialClass;
  }
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends SocialSwitches {}
}
