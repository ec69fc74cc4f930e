/** Platforms, compared with the global `$platform`. */
export enum PlatformEnum {
  And = "and",
  WebTest = "webTest",
  Wechat = "wechat",
  QQ = "qq",
  Byte = "byte",
  IOS = "ios",
  H5 = "h5",
  HUAWEI = "huawei",
}

/** State of a player setting, such as music or sound effects. */
export enum StateEnum {
  Off = 0,
  On = 1,
}

export enum NetworkType {
  NONE = "none",
  WIFI = "wifi",
  G5 = "5g",
}
