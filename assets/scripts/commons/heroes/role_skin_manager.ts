import { Notifier } from "#scripts/client_core/events/notifier";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { GameEventType } from "#scripts/global/definitions/game_event";

type SkinRow = TableRow<"RoleSkinData">;
type SpineRow = TableRow<"RoleSpineData">;

interface SkinOffset {
  x: number;
  y: number;
}

/** Appearance of a role: its figure, its size, and where effects and wings are attached. */
export interface RoleSkin extends Omit<SkinRow, "wingOffset"> {
  spine: string;
  wingOffset: SkinOffset;
  /** Point where attacks hit the role. */
  hitPos: SkinOffset;
  /** Point where the role's projectiles start. */
  attackFirePos: SkinOffset;
  attackFireMoment: number;
}

export interface AssetItem {
  path: string;
  type: "skeleton" | "frame";
  pType?: number;
}

function parseOffset(value: unknown): SkinOffset {
  const { x, y } = (value || {}) as { x?: unknown; y?: unknown };
  return { x: Number(x) || 0, y: Number(y) || 0 };
}

class RoleSkins {
  inited = false;
  private skins = new Map<number, RoleSkin>();

  init() {
    Notifier.listen(GameEventType.CONFIG_LOADED, this.onTablesLoaded, this);
  }

  onTablesLoaded(tables: Record<string, unknown>) {
    this.load(tables.RoleSkinData as SkinRow[], tables.RoleSpineData as SpineRow[]);
  }

  load(skins: readonly SkinRow[], spines: readonly SpineRow[]) {
    const figures = new Map(spines.map((row) => [row.spineId, row]));
    this.skins = new Map();
    for (const row of skins) {
      const figure = figures.get(row.spineId);
      this.skins.set(row.roleId, {
        ...row,
        spine: figure?.spine ?? "",
        wingOffset: parseOffset(row.wingOffset),
        hitPos: parseOffset(figure?.hitPos),
        attackFirePos: parseOffset(figure?.attackFirePos),
        attackFireMoment: figure?.attackFireMoment ?? 0.18,
      });
    }
    this.inited = true;
  }

  getConfig(skinId: number): RoleSkin | undefined {
    return this.skins.get(skinId);
  }

  getAssets(skinIds: readonly number[] = [...this.skins.keys()], pType?: number): AssetItem[] {
    const paths = new Set(skinIds.map((id) => this.getConfig(id)?.spine).filter(Boolean) as string[]);
    return [...paths].map((path) => ({ path, type: "skeleton", pType }));
  }
}

export const RoleSkinManager = new RoleSkins();
RoleSkinManager.init();
