import type { Node } from "#engine/node";
import { instantiate, type NodeData } from "#engine/prefab";
import type { Label } from "#engine/widgets/label";
import "#engine/widgets/all";
import "#scripts/battle/definitions/field_state_config_data";
import type { FieldStateConfig } from "#scripts/battle/definitions/battle_rows";
import "#scripts/client_core/main";
import "#scripts/commons/heroes/gamedata_role";
import "#scripts/commons/heroes/personal_role_star";
import "#scripts/game_data/gamedata_task";
import "#scripts/guide/guide_manager";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { openEmptyScene } from "../client_core/test_scene";
import { publishTables } from "../game_data/feature_managers";

export { player, resetPlayer, setManager } from "../game_data/feature_managers";

publishTables();
Object.assign(ConfigLoad, {
  SkillData: { getDataById: (ID: number) => ({ ID, GroupID: Math.floor(ID / 1000) }) },
  UnitData: { getDataById: () => undefined },
  NpcAttributeData: { getDataById: (ID: number) => ({ ID, Hp: 1000, NPCType: ID === BOSS_ID ? 3 : 1 }) },
});

export const BOSS_ID = 21003001;

/** Shows a prefab alone on the screen. */
export function showPrefab(prefab: () => NodeData): Node {
  return openEmptyScene().view.addChild(instantiate(prefab()));
}

export const getTextAt = (node: Node, path: string) =>
  node.find(path)?.getComponentInChildren<Label>("Label")?.text;

export const getStageConfig = (id: number) => ConfigLoad.FieldStateData.getDataById(id) as FieldStateConfig;
