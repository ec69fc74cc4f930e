export class StrUtilsAbility {
  urlPathJoin(base: string, path: string) {
    return `${base.replace(/\/+$/, "")}/${path.replace(/^\/+/, "")}`;
  }

  /** Returns a query string with encoded values, so the URL must not be encoded again. */
  dataToUrlStr(data: object) {
    return Object.entries(data)
      .map(([key, value]) => `${key}=${encodeURIComponent(value)}`)
      .join("&");
  }

  /** Like `dataToUrlStr`, but the data may be missing. */
  jsonToQuery(data?: object | null) {
    return data ? this.dataToUrlStr(data) : "";
  }

  /** Returns "hh:mm:ss". The hours don't wrap after a day. */
  getFormatTime(seconds: number) {
    const whole = Math.max(0, Math.floor(seconds));
    return [whole / 3600, (whole / 60) % 60, whole % 60]
      .map((part) => String(Math.floor(part)).padStart(2, "0"))
      .join(":");
  }
}
