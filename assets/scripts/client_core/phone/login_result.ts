import type { LoginData } from "./user_info";

/** Fields of a login record that must not be logged, because they give access to the account. */
const SECRET_FIELDS = ["token", "jwttoken", "authorCode", "userPwd", "authInfo", "wxgame_session_key"];

export const omitSecrets = (record?: object | null) =>
  Object.fromEntries(Object.entries(record ?? {}).filter(([name]) => !SECRET_FIELDS.includes(name)));

export const isUnreadable = (result: unknown) => Boolean((result as LoginData | undefined)?.unreadable);

/**
 * Whether the service refused the account. An empty result means that it wasn't reached. A user ID means that
 * it accepted the account.
 */
export function isRefusal(result: unknown) {
  if (typeof result !== "object" || !result || isUnreadable(result)) return false;
  const { userId, userID } = result as LoginData;
  return Object.keys(result).length > 0 && !userId && !userID;
}
