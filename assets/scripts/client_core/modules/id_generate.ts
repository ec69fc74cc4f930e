import { core } from "./core_module";

class IDGenerateClass {
  private readonly lastIds = new Map<string, number>();

  /** Returns a number that is unique for this prefix until the game restarts. */
  getID(prefix = "") {
    const id = (this.lastIds.get(prefix) ?? 0) + 1;
    this.lastIds.set(prefix, id);
    return id;
  }
}

export const IDGenerate = new IDGenerateClass();

core.setModule("IDGenerate", IDGenerate);

declare module "./core_module" {
  interface CoreServices {
    IDGenerate: IDGenerateClass;
  }
}
