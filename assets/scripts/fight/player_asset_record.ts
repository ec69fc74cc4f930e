import type { AssetType } from "#engine/assets/resource_index";
import { core } from "#scripts/client_core/modules/core_module";
import type { AssetItem } from "#scripts/commons/heroes/role_skin_manager";
import { PlayerAssetsKey, PlayerAssetsTypes } from "#scripts/launch/player_assets";

const typeNames = new Map<AssetType, string>(
  Object.entries(PlayerAssetsTypes).map(([name, type]) => [type, name]),
);

/** Records which assets the player's own fights need, so that the next start can preload them. */
export class PlayerAssetRecord {
  private needsSaving = false;
  private readonly counts: Record<string, Record<string, number>> = Object.fromEntries(
    [...typeNames.values()].map((name) => [name, {}]),
  );

  add({ path, type }: AssetItem) {
    const paths = this.getCounts(type);
    if (!paths) return;
    if (!paths[path]) this.needsSaving = true;
    paths[path] = (paths[path] ?? 0) + 1;
  }

  remove({ path, type }: AssetItem) {
    const paths = this.getCounts(type);
    if (!paths?.[path]) return;
    if (--paths[path] > 0) return;
    delete paths[path];
    this.needsSaving = true;
  }

  /** Saves the record again if it was deleted from the device. */
  checkStoredRecord() {
    if (!core.Storage.getItem(PlayerAssetsKey)) this.needsSaving = true;
  }

  save() {
    if (!this.needsSaving) return;
    core.Storage.setItem(PlayerAssetsKey, JSON.stringify(this.counts));
    this.needsSaving = false;
  }

  private getCounts(type: AssetType) {
    return this.counts[typeNames.get(type) ?? ""];
  }
}
