import { Log } from "#scripts/client_core/reports/log";

const TOKEN_PATTERN = /[\s,:]*(\w+)/y;

/** A cursor in the text of a script statement. */
export class StringParser {
  /** Index of the next character. Callers may save and restore it. */
  _cur = 0;
  private hasReportedError = false;

  constructor(readonly _str: string) {}

  /** Returns the character at the cursor, or `offset` characters later; empty after the end. */
  getCurStr(offset = 0): string {
    return this._str.charAt(this._cur + offset);
  }

  skip(count: number) {
    this._cur += count;
  }

  skipSpace() {
    while (/\s/.test(this.getCurStr())) this._cur++;
  }

  isEnd(): boolean {
    return this._cur >= this._str.length;
  }

  /**
   * Reads the next word and the separators before it; empty if a parenthesis, a "&" or the end comes first.
   */
  getToken(): string {
    return this.match(TOKEN_PATTERN) ?? "";
  }

  /**
   * Matches a sticky pattern at the cursor and returns its first group; undefined if the pattern doesn't
   * match.
   */
  match(pattern: RegExp): string | undefined {
    pattern.lastIndex = this._cur;
    const found = pattern.exec(this._str);
    if (!found) return undefined;
    this._cur = pattern.lastIndex;
    return found[1];
  }

  /** Skips a character if it is the next one. */
  accept(character: string): boolean {
    if (this.getCurStr() !== character) return false;
    this._cur++;
    return true;
  }

  /**
   * Returns the position of the closing parenthesis, or of an earlier `separator` at the same level. If there
   * is neither, returns the end of the text.
   */
  findEnd(separator = ")"): number {
    let depth = 0;
    for (let i = this._cur; i < this._str.length; i++) {
      const character = this._str[i];
      if (depth === 0 && (character === ")" || character === separator)) return i;
      if (character === "(") depth++;
      else if (character === ")") depth--;
    }
    return this._str.length;
  }

  /** Reports a syntax error. Only once per statement, because later errors follow from the first. */
  reportError(mistake = "skill script not understood:") {
    if (this.hasReportedError) return;
    this.hasReportedError = true;
    Log.e("[Fight]", mistake, this._str, this._cur);
  }
}
