import type { Node } from "#engine/node";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier, reportException } from "#scripts/client_core/events/notifier";
import { type BusinessModules, bus } from "#scripts/client_core/modules/business";
import { Log } from "#scripts/client_core/reports/log";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataGoods, type GoodsManager } from "#scripts/game_data/gamedata_goods";
import { ItemType } from "#scripts/game_data/tables/item_config_data";
import { providers } from "#scripts/global/definitions/providers";
import { openWindow, type WindowArgs } from "#scripts/global/windows/open_window";

const TAG = "[GameDataManager]";

/** The data managers, by name on `bus`. They start, and receive messages and events, in this order. */
export const bootOrder = [
  "GameDataPlayer",
  "gamedata_role",
  "gamedata_mine",
  "gamedata_research",
  "GameDataTask",
  "gamedata_equip",
  "gamedata_skill",
  "gamedata_partner",
  "GameDataError",
  "gamedata_idle_reward",
  "gamedata_mail",
  "gamedata_guide",
  "GuideManager",
  "ShopData",
  "gamedata_mastery",
  "gamedata_guild_mastery",
  "gamedata_remains",
  "GameDataHandbook",
  "GameDataExchange",
  "gamedata_draw",
  "GameDataActivity",
  "GuildManager",
  "ArtifactManager",
  "SevenSinInData",
  "gamedata_server",
  "gamedata_artifact_forge",
  "gamedata_lineup",
  "gamedata_role_draw",
  "GameDataWelfares",
  "gamedata_pvp_arena",
  "FundManager",
  "ChatMgr",
  "GameDataPrivilegeCards",
  "TerritoryManager",
  "gamedata_subscribe",
  "gamedata_draw_role_forever",
  "gamedata_vip",
  "gamedata_first_multi_recharge",
  "gamedata_decorate",
  "GameDataWing",
  "gamedata_draw_wing",
  "GameDataGVG",
  "gamedata_ttsidebar",
  "gamedata_worldboss",
  "gamedata_linkage_card",
  "gamedata_byte_recorder",
  "GameDataMount",
  "gamedata_questionnaire",
  "GameDataFarm",
  "gamedata_draw_role_legend",
  "VipData",
  "GameDataMain",
] as const satisfies (keyof BusinessModules)[];

type ManagerWithDetails = "gamedata_equip" | "gamedata_partner" | "gamedata_skill";

/** Data managers of the items whose details open in `items_detail_window`, by item type. */
export const managersWithDetails: Partial<Record<number, ManagerWithDetails>> = {
  [ItemType.equip]: "gamedata_equip",
  [ItemType.partner]: "gamedata_partner",
  [ItemType.skill]: "gamedata_skill",
};

const ITEM_MANAGERS: Partial<Record<number, ManagerWithDetails | "GameDataWing">> = {
  ...managersWithDetails,
  [ItemType.Wing]: "GameDataWing",
};

/** Starts the data managers with the game, and finds the manager that an item belongs to. */
export class GameDataManagerClass {
  /** Names of the managers, in starting order. */
  readonly startedManagers: string[] = [];

  constructor() {
    Notifier.listen(FrameEvent.SYS_START_BOOT, this.startManagers, this, true);
  }

  getItemType(itemId: number) {
    return ConfigLoad.ItemConfigData.getItemType(itemId);
  }

  getGoodsTypeModel(itemId: number) {
    return this.findGoodsManager(ITEM_MANAGERS, itemId);
  }

  isShowItemDetailWindow(itemId: number) {
    return this.findGoodsManager(managersWithDetails, itemId);
  }

  /** Shows the details of a tapped item. */
  clickItemIntroduce(itemId: number, node: Node, info?: WindowArgs<"items_detail_window">[0]["info"]) {
    if (this.isShowItemDetailWindow(itemId)) {
      openWindow("items_detail_window", { item: itemId, showBtn: false, info });
      return;
    }
    const boxCfg = GameDataGoods.getItemOptionalBox(itemId);
    if (boxCfg) openWindow("select_reward_window", { boxCfg, showGet: false, callback() {} });
    else openWindow("gift_item_tips", { itemId, pos: node.worldPosition, info });
  }

  private findGoodsManager(managers: typeof ITEM_MANAGERS, itemId: number): GoodsManager | undefined {
    const name = managers[this.getItemType(itemId) ?? 0];
    return name && bus.getModule(name, false);
  }

  private startManagers() {
    const missing = bootOrder.filter((name) => !this.start(name));
    if (missing.length > 0) Log.d(TAG, "missing:", missing.join(", "));
  }

  /**
   * Starts a data manager. Returns false if there is none with this name. An error in one doesn't stop the
   * others.
   */
  private start(name: (typeof bootOrder)[number]) {
    const module = bus.getModule(name, false);
    if (!module) return false;
    this.startedManagers.push(name);
    try {
      const manager = "getInstance" in module ? module.getInstance() : module;
      manager.init();
    } catch (error) {
      reportException(TAG, `${name} failed to start:`, error);
    }
    return true;
  }
}

export const GameDataManager = new GameDataManagerClass();

providers.showItemInfo = (...item) => GameDataManager.clickItemIntroduce(...item);

bus.setModule("GameDataManager", GameDataManager);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    GameDataManager: typeof GameDataManager;
  }
}
