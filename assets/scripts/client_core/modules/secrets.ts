const SECRET_NAME =
  /(token|password|passwd|pwd|author_?code|auth_?info|session_?key|secret|salt|actDWP|changeAccount)$/i;

/** What may be shown of a setting or field: a value under a name like "password" shows only that it is there. */
export function maskSecret(name: string, value: unknown) {
  const isSecret = SECRET_NAME.test(name) && (typeof value === "number" || typeof value === "string");
  return isSecret && value !== "" ? "***" : value;
}
