/** `Code` of the response to a login, or to an attempt to resume the game. */
export enum LoginCode {
  Success = 0,
  ServerDown = 7,
  VersionTooOld = 8,
  MustQueue = 16,
}

/** Values of `Reason` when the server logs a player out. */
export enum LogoutReason {
  OtherLogin = 1,
  Maintenance = 103,
  ServerSwitched = 104,
}

/** Why a login has ended: the server's reason, or the `Code` of a refused login. */
export interface Logout {
  Reason?: number;
  Code?: number;
}
