import { scheduler } from "#engine/scheduler";
import { Notifier } from "#scripts/client_core/events/notifier";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { I18N } from "#scripts/client_core/texts/i18n";
import { GameDataSocial, socialScene } from "#scripts/game_data/gamedata_social";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { packProfile } from "#scripts/protocol/chat_profile";
import { ChatLog } from "./chat_log";
import type { ChatRules } from "./chat_rules";
import type { IMSdk } from "./im/im_sdk";
import type { GameUser } from "./im/im_session";

/** Delay of an update, in seconds, so that several changes are sent in one. */
const UPDATE_DELAY_SECONDS = 2;

/** The player's guild. Both strings are empty without a guild. */
export interface OwnGuild {
  guildId: string;
  guildName: string;
}

/** Reports the player's identity and appearance to the chat server. */
export class ChatIdentity {
  /** Whether the last change hasn't reached the chat server. */
  isOutdated = false;
  private readonly _updateUserInfoTimer = {};
  private updateCallbacks: ((isUpdated: boolean) => void)[] = [];

  constructor(
    private readonly sdk: IMSdk,
    private readonly rules: ChatRules,
    private readonly loadGuild: () => Promise<OwnGuild>,
  ) {}

  async getUserInfo(): Promise<GameUser> {
    const playerId = UserInfo.playerId ?? 0;
    const [{ guildId, guildName }, card] = await Promise.all([
      this.loadGuild(),
      GameDataSocial.getUserInfoById({ playerId, scene: socialScene.chat }),
    ]);
    const { userName, avatarUrl = "", snsAvatarUrl, userHeadFrame, chatTitle, bubble } = UserInfo;
    return {
      userId: playerId,
      serverId: this.rules.getServerId(),
      language: I18N.subLang,
      level: 1,
      allianceId: guildId,
      allianceName: guildName,
      userName,
      headPic: avatarUrl || snsAvatarUrl,
      userExtra: packProfile({
        userName,
        playerId,
        userPic: avatarUrl,
        guildName,
        userHeadFrame: Number(userHeadFrame) || 0,
        title: Number(chatTitle) || 0,
        bubble: Number(bubble) || 0,
        fp: card?.Fp ?? 0,
      }),
    };
  }

  /**
   * Sends the player's data to the chat server. Several calls result in a single update, whose outcome is
   * returned to all callers.
   */
  updateUserInfo(isImmediate = false): Promise<boolean> {
    if (!this.rules.getSystemUnlock()) return Promise.resolve(false);
    scheduler.unscheduleAll(this._updateUserInfoTimer);
    scheduler.once(
      this._updateUserInfoTimer,
      () => void this.sendUserInfo(),
      isImmediate ? 0 : UPDATE_DELAY_SECONDS,
    );
    return new Promise((resolve) => this.updateCallbacks.push(resolve));
  }

  private async sendUserInfo() {
    const callbacks = this.updateCallbacks.splice(0);
    const notify = (isUpdated: boolean) => {
      for (const resolve of callbacks) resolve(isUpdated);
    };
    try {
      await this.sdk.reqUpdateUserInfo(await this.getUserInfo());
      this.isOutdated = false;
      Notifier.trigger(GameEventType.CHAT_USER_UPDATE, this.sdk.userInfo);
      notify(true);
    } catch (error) {
      this.isOutdated = true;
      ChatLog.log("the player could not be updated:", error);
      notify(false);
    }
  }
}
