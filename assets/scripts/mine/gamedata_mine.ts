import { scheduler } from "#engine/scheduler";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { register_handler } from "#scripts/entity/watchers";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { getBlockKey, MineTool } from "#scripts/game_data/rules/mine_rules";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import { messageManager } from "#scripts/protocol/message_manager";

/** The server's data about pickaxes, which are added automatically over time. */
interface PickaxeResponse {
  /** Seconds between two new pickaxes. */
  cd?: number;
  /** Seconds until the next pickaxe is added. */
  cdLeft?: number;
  /** Number of pickaxes at which no more are added. */
  TieGaoMax?: number;
}

/**
 * Data of the player's mine: the images of its rooms, and the pickaxes that were added since the server's
 * last response.
 */
// biome-ignore lint/complexity/noStaticOnlyClass: other features get the class from `getFeature`
export default class gamedata_mine {
  /** Server time in seconds when the countdown to the next pickaxe began; 0 until the server has sent it. */
  static lastRecoveryTime = 0;
  /** Seconds between two new pickaxes; undefined until the server has sent it. */
  static cd: number | undefined = undefined;
  static tiegaoMaxNum = 0;
  /**
   * Images of rooms (hollows with items that players find while digging), by the key of the cell that shows
   * the image.
   */
  private static readonly moldIcons = new Map<number, string>();
  private static isChanging = false;

  static init() {
    register_handler("GameMineManager", "Items", gamedata_mine.onItemChanged);
    // Some features unlock at a certain depth.
    register_handler("GameMineManager", "Deep", () => Notifier.trigger(GameEventType.SYSTEM_UNLOCK));
    messageManager.listen(ClientProtocols.MineOpen, gamedata_mine.onOpen, gamedata_mine);
    messageManager.listen(ClientProtocols.MineDig, gamedata_mine.onDig, gamedata_mine);
    messageManager.listen(ClientProtocols.MineCheckTieGao, gamedata_mine.onCheck, gamedata_mine);
  }

  private static onOpen(response: PickaxeResponse) {
    gamedata_mine.updateMoldIcons();
    gamedata_mine.updateTeigaoMax(response);
    gamedata_mine.updateCD(response);
  }

  private static onDig(response: PickaxeResponse) {
    gamedata_mine.updateMoldIcons();
    gamedata_mine.updateCD(response);
  }

  private static onCheck(response: PickaxeResponse) {
    gamedata_mine.updateTeigaoMax(response);
    gamedata_mine.updateCD(response);
  }

  /** Notifies listeners only once for all cells that a dig changes. */
  private static onItemChanged() {
    if (gamedata_mine.isChanging) return;
    gamedata_mine.isChanging = true;
    scheduler.once(gamedata_mine, () => {
      gamedata_mine.isChanging = false;
      gamedata_mine.updateMineItems();
    });
  }

  static updateMineItems() {
    gamedata_mine.updateMoldIcons();
    Notifier.trigger(GameEventType.GAME_DATA_MINE);
  }

  static generateMineItemKey(x: number, y: number) {
    return getBlockKey(x, y);
  }

  // Rooms

  static updateMoldIcons() {
    const { moldIcons } = gamedata_mine;
    moldIcons.clear();
    for (const mold of GameDataPlayer.getGamePlayer().MineManager.Molds.values()) {
      const row = mold && ConfigLoad.MineMoldData.getOne(mold.moldId);
      const position = row?.position.split(",").map(Number) ?? [];
      // `position` is 1-based, relative to the room's first cell.
      if (row && position.length === 2)
        moldIcons.set(getBlockKey(mold.X + position[0] - 1, mold.Y + position[1] - 1), row.moldIcon);
    }
  }

  static getMoldIcon(key: number) {
    return gamedata_mine.moldIcons.get(key);
  }

  // Pickaxes

  static updateCD(response: PickaxeResponse | undefined) {
    if (!response?.cd) return;
    gamedata_mine.cd = response.cd;
    gamedata_mine.lastRecoveryTime = ServerTime.getServerTime() - (response.cd - (response.cdLeft ?? 0));
    Notifier.trigger(GameEventType.MINE_CD_UPDATE);
  }

  static updateTeigaoMax(response: PickaxeResponse | undefined) {
    gamedata_mine.tiegaoMaxNum = response?.TieGaoMax ?? 0;
  }

  /**
   * Number of these items that the player has, including pickaxes that the server hasn't put into the bag
   * yet.
   */
  static getItemCount(itemId: number) {
    const ownedCount = GameDataPlayer.getItemCount(itemId);
    return itemId === MineTool.Pickaxe ? ownedCount + gamedata_mine.getRecoveryNum() : ownedCount;
  }

  static hasMaxPickaxes() {
    const { tiegaoMaxNum } = gamedata_mine;
    return tiegaoMaxNum > 0 && gamedata_mine.getItemCount(MineTool.Pickaxe) >= tiegaoMaxNum;
  }

  static getRecoveryNum() {
    const { lastRecoveryTime, cd, tiegaoMaxNum } = gamedata_mine;
    if (!lastRecoveryTime || !cd) return 0;
    const secondsPassed = Math.max(0, ServerTime.getServerTime() - lastRecoveryTime);
    const missingCount = Math.max(0, tiegaoMaxNum - GameDataPlayer.getItemCount(MineTool.Pickaxe));
    return Math.min(Math.floor(secondsPassed / cd), missingCount);
  }
}

bus.setModule("gamedata_mine", gamedata_mine);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    gamedata_mine: typeof gamedata_mine;
  }
}
