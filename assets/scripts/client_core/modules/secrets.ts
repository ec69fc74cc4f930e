const SECRET_NAME =
  /(token|password|passwd|pwd|author_?code|auth_?info|session_?key|secret|salt|actDWP|changeAccount)$/i;

/** What may be shown of a setting or field: a text under a name like "password" shows only that it is there. */
export function maskSecret(name: string, value: unknown) {
  return typeof value === "string" && value !== "" && SECRET_NAME.test(name) ? "***" : value;
}
