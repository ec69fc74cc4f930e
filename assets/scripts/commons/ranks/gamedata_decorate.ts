import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { register_handler } from "#scripts/entity/watchers";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { Const } from "#scripts/global/definitions/const2";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { sendRequest } from "#scripts/protocol/send_request";

/** Types of decorations, as numbered in their table. A `Head` is an avatar with the image of a gloop. */
export enum DecorationType {
  Head = 0,
  Headframe = 1,
  Title = 2,
  Bubble = 3,
}

/** Title ID of players without a title. */
export const NO_TITLE_ID = 11142000;

/** Decorations of players who have chosen none. */
const defaultIds = {
  [DecorationType.Head]: 0,
  [DecorationType.Headframe]: 11141000,
  [DecorationType.Title]: NO_TITLE_ID,
  [DecorationType.Bubble]: 11143000,
};

/** The player's appearance to others: avatar, frame, title and chat bubble. */
export class GameDataDecorateClass {
  init() {
    register_handler("GamePlayer", "DecorateManager", () => this.onChanged());
    Notifier.listen(GameEventType.GAME_PLAYER_INIT, this.onChanged, this);
  }

  usingTitle() {
    return this.getUsedId(DecorationType.Title);
  }

  isHeadRed() {
    return this.isRed(DecorationType.Head);
  }

  /** Whether there is a new decoration of this type. Always false while decorations are disabled. */
  isRed(type: DecorationType) {
    return Boolean(SystemInfo.decorateOpen) && this.getIds(type).some((id) => this.isNew(id));
  }

  getType(id: number): DecorationType {
    return ConfigLoad.DecorationConfigData.getField(id, "type") ?? DecorationType.Head;
  }

  /** Returns the decorations of this type that aren't hidden, those that the player owns first. */
  getIds(type: DecorationType) {
    const ids =
      type === DecorationType.Head
        ? ConfigLoad.GloopHandBookData.getAllRoleId().filter((id) => !SystemInfo.hideBlops.includes(id))
        : Object.values(ConfigLoad.DecorationConfigData.getAll()).flatMap((row) =>
            row.type === type && row.isShow ? row.ID : [],
          );
    return ids.sort((a, b) => Number(this.isOwned(b)) - Number(this.isOwned(a)));
  }

  getUsedId(type: DecorationType): number {
    const { DecorateManager, StringPropMgr } = GameDataPlayer.getGamePlayer();
    const chosenIds = {
      [DecorationType.Head]: Number(StringPropMgr.gloop_image),
      [DecorationType.Headframe]: DecorateManager.UsingAvatar,
      [DecorationType.Title]: DecorateManager.UsingTitle,
      [DecorationType.Bubble]: DecorateManager.UsingBubble,
    };
    return chosenIds[type] || defaultIds[type];
  }

  isOwned(id: number) {
    if (this.getType(id) === DecorationType.Head)
      return Boolean(GameDataPlayer.getGamePlayer().GloopManager.get(id));
    if (ConfigLoad.DecorationConfigData.getField(id, "isDefault")) return true;
    const end = this.getExpiration(id);
    return end !== undefined && (end <= 0 || end > ServerTime.getServerTimeMS());
  }

  /**
   * When the decoration expires, in milliseconds; 0 for never. Undefined for default decorations, and if the
   * player never had it.
   */
  getExpiration(id: number) {
    return this.getRecord(id)?.ExpireAt;
  }

  isNew(id: number) {
    return Boolean(this.getRecord(id)?.IsNew) && this.isOwned(id);
  }

  markSeen(id: number) {
    if (this.isNew(id)) void sendRequest("ClickDecorate", { Id: id });
  }

  use(id: number) {
    const isHead = this.getType(id) === DecorationType.Head;
    return isHead ? sendRequest("UseGloopAvatar", { GloopId: id }) : sendRequest("UseDecorate", { Id: id });
  }

  getImagePath(id: number) {
    return `${Const.DecoratePath}${id}`;
  }

  private getRecord(id: number) {
    return GameDataPlayer.getGamePlayer().DecorateManager.Stats.get(id);
  }

  private onChanged() {
    UserInfo.userHeadFrame = this.getUsedId(DecorationType.Headframe);
    UserInfo.chatTitle = this.getUsedId(DecorationType.Title);
    UserInfo.bubble = this.getUsedId(DecorationType.Bubble);
    for (const event of changeEvents) Notifier.trigger(event);
  }
}

const changeEvents = [
  GameEventType.UPDATE_USER_HEAD,
  GameEventType.GAME_DATA_DECORATE_HEAD,
  GameEventType.GAME_DATA_DECORATE_HEADFRAME,
  GameEventType.GAME_DATA_DECORATE_TITLE,
  GameEventType.GAME_DATA_DECORATE_BUBBLE,
  GameEventType.DECORATE_HEAD_RED,
  GameEventType.DECORATE_HEADFRAME_RED,
  GameEventType.DECORATE_TITLE_RED,
  GameEventType.DECORATE_BUBBLE_RED,
];

export const GameDataDecorate = new GameDataDecorateClass();

bus.setModule("gamedata_decorate", GameDataDecorate);

export { GameDataDecorate as default };

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    gamedata_decorate: GameDataDecorateClass;
  }
}
