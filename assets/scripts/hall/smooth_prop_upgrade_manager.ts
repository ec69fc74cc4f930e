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

  /** Returns the stored level of a property, or 0 if there is none, so that the server's level applies. */
  getLocalPropLv(prop: string) {
    return this.levels.get(prop) ?? 0;
  }
}
