/** Images and figures that differ by language. */
export class i18nResConfigClass {
  /** Paths by key, such as "i18n_s100006". */
  i18SpriteRes: Record<string, string | undefined> = {};

  setConfig(paths: Record<string, string>) {
    this.i18SpriteRes = paths;
  }
}
