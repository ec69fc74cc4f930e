/** Levels that are shown before the server has confirmed them, by property. */
export class SmoothPropUpgradeManager {
  private static instance: SmoothPropUpgradeManager | undefined;

  static getInstance() {
    SmoothPropUpgradeManager.instance ??= new SmoothPropUpgradeManager();
    return SmoothPropUpgradeManager.instance;
  }

  private readonly levels = new Map<string, number>();

  setLocalPropLv(prop: string, level: number) {
    this.levels.set(prop, level);
  }

  deleteLocalPropLv(prop: string) {
    this.levels.delete(prop);
  }

  /** Returns the level to show for a property; 0 if the server has confirmed all levels. */
  getLocalPropLv(prop: string) {
    return this.levels.get(prop) ?? 0;
  }
}
