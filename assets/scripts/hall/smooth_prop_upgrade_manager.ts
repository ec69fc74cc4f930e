/** The levels that players see before the server has confirmed them, by property. */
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

  /** 0 when the server knows of all. */
  getLocalPropLv(prop: string) {
    return this.levels.get(prop) ?? 0;
  }
}
