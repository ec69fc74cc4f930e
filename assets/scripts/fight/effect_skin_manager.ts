import { Notifier } from "#scripts/client_core/events/notifier";
import type { AssetItem } from "#scripts/commons/heroes/role_skin_manager";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { GameEventType } from "#scripts/global/definitions/game_event";

export type SkillSkin = TableRow<"SkillSkinData">;
export type EffectSkin = TableRow<"EffectSkinData">;
export type EffectAction = TableRow<"EffectActionData">;

class EffectSkins {
  inited = false;
  /** Depth of hit effects. */
  readonly DEF = { effectZ: 30 };
  private effects = new Map<string, EffectSkin>();
  private actions = new Map<string, EffectAction>();
  private skills = new Map<string, SkillSkin>();

  init() {
    Notifier.listen(GameEventType.CONFIG_LOADED, this.onTablesLoaded, this);
  }

  onTablesLoaded(tables: Record<string, unknown>) {
    this.initEffect(tables.EffectSkinData as EffectSkin[]);
    this.initAction(tables.EffectActionData as EffectAction[]);
    this.initSkill(tables.SkillSkinData as SkillSkin[]);
    this.inited = true;
  }

  initEffect(rows: readonly EffectSkin[]) {
    this.effects = new Map(rows.map((row) => [row.effectId, row]));
  }

  initAction(rows: readonly EffectAction[]) {
    this.actions = new Map(rows.map((row) => [row.actionId, row]));
  }

  initSkill(rows: readonly SkillSkin[]) {
    this.skills = new Map(rows.map((row) => [row.skillId, row]));
  }

  getSkill(skinId: string): SkillSkin | undefined {
    return this.skills.get(skinId);
  }

  getSkillIds(): string[] {
    return [...this.skills.keys()];
  }

  getEffect(effectId: string): EffectSkin | undefined {
    return this.effects.get(effectId);
  }

  getAction(actionId: string): EffectAction | undefined {
    return this.actions.get(actionId);
  }

  /**
   * Returns the assets that these skins need: their own effects and hit effects, and those of all skins that
   * they refer to.
   */
  getAssetsLoad(skinIds: readonly string[] = [...this.skills.keys()], pType?: number) {
    const paths = new Set<string>();
    const sounds = new Set<string>();
    const seenIds = new Set<string>();
    const add = (skinId: string) => {
      const skin = seenIds.has(skinId) ? undefined : this.getSkill(skinId);
      if (!skin) return;
      seenIds.add(skinId);
      for (const effectId of [skin.effectId, skin.hitEffId]) {
        const effect = this.getEffect(effectId);
        if (effect?.sprite) paths.add(effect.sprite);
        if (effect?.sound) sounds.add(effect.sound);
      }
      if (skin.addSkillSkin) add(skin.addSkillSkin);
      for (const { skill } of skin.skills) add(skill);
    };
    for (const skinId of skinIds) add(skinId);
    const assets = [...paths].map((path): AssetItem => ({ path, type: "frame", pType }));
    return { assets, sounds: [...sounds] };
  }
}

export const EffectSkinManager = new EffectSkins();
EffectSkinManager.init();
