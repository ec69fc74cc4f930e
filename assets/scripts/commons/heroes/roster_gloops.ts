import "#scripts/battle/definitions/fight_tables";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GlobalCfgId } from "#scripts/global/definitions/game_enums";

/** All gloops of the game, and those that the player owns. */
export class RosterGloops {
  /** The gloop that the roster shows at full size. */
  selectGloop = 0;
  /**
   * ID of the gloop from the first recharge, which the roster marks as new. 0 for none, and once the player
   * has tapped a gloop there.
   */
  newGloop = 0;
  /** Number of fragments that a gloop costs, by quality. Undefined until it is first needed. */
  private synthesisFragmentMap: Map<string, number> | undefined = undefined;

  getRoleManager() {
    return GameDataPlayer.getGamePlayer().GloopManager;
  }

  /** The player's record of a gloop; undefined if the player doesn't own it. */
  getRoleOwnDataById(id: number) {
    return this.getRoleManager().get(id);
  }

  getRoleCfgDataById(id: number) {
    return ConfigLoad.GloopHandBookData.getDataById(id);
  }

  getRoleAllDataById(id: number) {
    return { configData: this.getRoleCfgDataById(id), ownData: this.getRoleOwnDataById(id) };
  }

  /** The gloop that an item represents. */
  getDataByItemId(itemId: number) {
    return ConfigLoad.GloopHandBookData.getDataByItemId(itemId) ?? null;
  }

  getOwnRoles(): number[] {
    return this.getRoleManager().keys().map(Number);
  }

  getALlRoles(): readonly number[] {
    return ConfigLoad.GloopHandBookData.getAllRoleId();
  }

  getQuality(id: number) {
    return this.getRoleCfgDataById(id)?.quality ?? "";
  }

  /** Whether there is a new gloop in the roster, for its badge. */
  hasNew() {
    return this.newGloop > 0;
  }

  // Fragments

  getRoleFrammentId(id: number) {
    return this.getRoleCfgDataById(id)?.fragmentID ?? 0;
  }

  getRoleFrammentCount(id: number) {
    const fragment = this.getRoleFrammentId(id);
    return fragment ? GameDataPlayer.getItemCount(fragment) : 0;
  }

  /** Number of fragments that the gloop costs. */
  getRoleSynthesisFragmentCount(id: number) {
    this.synthesisFragmentMap ??= readFragmentCounts();
    return this.synthesisFragmentMap?.get(this.getQuality(id)) ?? 0;
  }
}

/** Reads pairs of quality and count: "A,10|S,10". */
function readFragmentCounts() {
  const text = ConfigLoad.GlobalConfigData.getString(GlobalCfgId.GLOOP_SYNTHESIS);
  if (!text) return undefined;
  const pairs = text.split("|").map((pair) => pair.split(","));
  return new Map(pairs.map(([quality, count]) => [quality, Number.parseInt(count, 10) || 0]));
}
