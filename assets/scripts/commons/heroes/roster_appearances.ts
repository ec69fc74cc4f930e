import { core } from "#scripts/client_core/modules/core_module";
import { Log } from "#scripts/client_core/reports/log";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { parseItems } from "#scripts/game_data/tables/items";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { RoleSkinManager } from "./role_skin_manager";
import { RosterSkills } from "./roster_skills";

export const FASHION_LOCK = "Fashion";

/**
 * Fashions and figures. A `viewRoleId` is the ID of a gloop, or the `RoleID` of the fashion that it wears.
 */
export class RosterAppearances extends RosterSkills {
  /** Whether the player can unlock any fashion, for its badge. */
  isUnlockFashion() {
    return isFashionOpen() && Object.values(ConfigLoad.FashionConfigData.getAll()).some(isUnlockable);
  }

  isFashionUnlock(id: number) {
    return isFashionOpen() && (ConfigLoad.FashionConfigData.getHeroFashion(id) ?? []).some(isUnlockable);
  }

  isFashionIdxUnlock(row: TableRow<"FashionConfigData">) {
    return isFashionOpen() && isUnlockable(row);
  }

  getViewRoleId(id: number, fashionId?: number) {
    return (fashionId && ConfigLoad.FashionConfigData.getField(fashionId, "RoleID")) || id;
  }

  getSelfViewRoleId(id: number) {
    return this.getViewRoleId(id, this.getRoleOwnDataById(id)?.FashionId);
  }

  getRoleSpinePath(viewRoleId: number) {
    const unit = ConfigLoad.UnitData.getDataById(viewRoleId);
    if (unit) return RoleSkinManager.getConfig(unit.SkinID)?.spine || null;
    Log.e(`UnitData ${viewRoleId} is null`);
    return null;
  }

  /** Offset of the unit's wings from their default position. */
  getWingOffset(unitId: number): [x: number, y: number] {
    const unit = ConfigLoad.UnitData.getDataById(unitId);
    const { x = 0, y = 0 } = (unit && RoleSkinManager.getConfig(unit.SkinID)?.wingOffset) ?? {};
    return [x, y];
  }
}

const isFashionOpen = () => core.SystemLock.isUnlock(FASHION_LOCK);

/** Whether the player doesn't own the fashion, but can pay for it. */
function isUnlockable({ ID, UnlockID }: TableRow<"FashionConfigData">) {
  if (GameDataPlayer.getGamePlayer().FashionMgr.Fashions.get(ID)) return false;
  return parseItems(UnlockID).every(({ itemId, count }) => GameDataPlayer.getItemCount(itemId) >= count);
}
