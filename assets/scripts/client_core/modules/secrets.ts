const SECRET_NAME =
  /(token|password|passwd|pwd|author_?code|auth_?info|session_?key|secret|salt|actDWP|changeAccount)$/i;

/**
 * Masks secrets before a setting or field is shown. Under a name like "password", only whether a value is set
 * remains visible.
 */
export function maskSecret(name: string, value: unknown) {
  const isSecret = SECRET_NAME.test(name) && (typeof value === "number" || typeof value === "string");
  return isSecret && value !== "" ? "***" : value;
}
