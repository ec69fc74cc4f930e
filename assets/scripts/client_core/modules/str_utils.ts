export class StrUtilsAbility {
  urlPathJoin(base: string, path: string) {
    return `${base.replace(/\/+$/, "")}/${path.replace(/^\/+/, "")}`;
  }

  /** Each value is encoded here, once: the addresses made with this text go out as they are. */
  dataToUrlStr(data: object) {
    return Object.entries(data)
      .map(([key, value]) => `${key}=${encodeURIComponent(value)}`)
      .join("&");
  }

  /** The same for data that may be absent. */
  jsonToQuery(data?: object | null) {
    return data ? this.dataToUrlStr(data) : "";
  }

  /** "hh:mm:ss"; the hours go on beyond a day. */
  getFormatTime(seconds: number) {
    const whole = Math.max(0, Math.floor(seconds));
    return [whole / 3600, (whole / 60) % 60, whole % 60]
      .map((part) => String(Math.floor(part)).padStart(2, "0"))
      .join(":");
  }
}
