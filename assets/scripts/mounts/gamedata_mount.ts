import { regDebugList } from "#scripts/client_core/debug/debug_list";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { register_handler } from "#scripts/entity/watchers";
import { GameDataGoods } from "#scripts/game_data/gamedata_goods";
import { ItemType } from "#scripts/game_data/tables/item_config_data";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { JumpModule } from "#scripts/global/definitions/jump_module";
import { openWindow } from "#scripts/global/windows/open_window";
import { sendRequest } from "#scripts/protocol/send_request";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";
import { MountTrial } from "./mount_trial";

/** ID of the exchange shop with senior mounts. */
const MOUNT_SHOP_ID = 103;
/** Y position of tips about mounts, so that they appear above the mount. */
const TIP_Y = 450;

/** Mounts: the junior line, which all players go through, and the senior ones, which have skills. */
export class GameDataMountClass extends MountTrial {
  /** ID of the senior mount that is selected on the page with the skill slots. */
  equipSelectMountId = 0;

  override init() {
    super.init();
    JumpModule.registerTarget("mountshop", {
      onHandleJump: () => openWindow("guild_shop_window", { shopId: MOUNT_SHOP_ID }),
    });
    const notify = (
      ...events: ("MOUNT_JUNIOR_DATA_UPDATE" | "MOUNT_SENNIOR_DATA_UPDATE" | "MOUNT_EQUIP_UPDATE")[]
    ) => {
      for (const event of events) Notifier.trigger(GameEventType[event]);
    };
    register_handler("GameMountManager", "MountTier", () =>
      Notifier.trigger(GameEventType.MOUNT_JUNIOR_VIEW_CHANGE),
    );
    register_handler("GameMountManager", "MountSkins", () =>
      notify("MOUNT_JUNIOR_DATA_UPDATE", "MOUNT_SENNIOR_DATA_UPDATE"),
    );
    register_handler("GameMountManager", "BattleSkillMountGroupIds", (_mounts, type) =>
      Notifier.trigger(FrameEvent.MOUNT_EQUIP_BATTLE_UPDATE, Number(type)),
    );
    register_handler("GamePlayer", "MountMgr", () =>
      notify("MOUNT_JUNIOR_DATA_UPDATE", "MOUNT_EQUIP_UPDATE"),
    );
    Notifier.listen(
      GameEventType.GAME_DATA_USER,
      ({ itemId }) => {
        if (!itemId || isMountOrFood(itemId)) notify("MOUNT_JUNIOR_DATA_UPDATE", "MOUNT_SENNIOR_DATA_UPDATE");
      },
      this,
    );
  }

  // Requests

  /**
   * Upgrades a mount, with materials in the junior line and otherwise with copies of the mount. The server
   * ignores `type`.
   */
  c2sMountUpgrade(mountId: number, type = 1) {
    return sendRequestOnce("Mount_Upgrade", { MountId: mountId, Type: type });
  }

  c2sNormalMountUpgrade(type = 1) {
    return this.c2sMountUpgrade(this.getNormalMountId(this.MountMgr.MountTier), type);
  }

  /** Makes the player ride a mount, or dismount if they already ride it. */
  async c2sMountEquip(mountId: number) {
    const isRidden = mountId === this.MountMgr.BattleMountId;
    const response = await (isRidden
      ? sendRequest("Mount_Unwear")
      : sendRequest("Mount_Wear", { MountId: mountId }));
    if (response.Code === 0) GF.showTip(isRidden ? "i18n_11821" : "i18n_11820", true, TIP_Y);
    return response;
  }

  /** Puts the mount into the slot for its type of skill. */
  equipMountSkill(mountId: number) {
    return sendRequest("Mount_Skill_Wear", { MountId: mountId });
  }

  /**
   * Empties a skill slot. Sends one request at a time, because a second one could remove a mount that was
   * chosen in the meantime.
   */
  unEquipMountSkill(type: number) {
    return sendRequestOnce("Mount_Skill_Unwear", { Type: type });
  }
}

/** Whether an item is a mount, or food for the junior line. */
function isMountOrFood(itemId: number) {
  const item = GameDataGoods.getItemConfig(itemId);
  return item?.itemType === ItemType.Mount || item?.itemDetailType === ItemType.Mount;
}

export const GameDataMount = new GameDataMountClass();

bus.setModule("GameDataMount", GameDataMount);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    GameDataMount: GameDataMountClass;
  }
}

regDebugList(
  [
    {
      title: "坐骑比例",
      callfunc() {
        ViewFactory.closeWindow("debug_window");
        openWindow("mount_shadow_debug_window");
      },
    },
  ],
  "i18n_11768",
);
