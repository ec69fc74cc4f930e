import { Log } from "#scripts/client_core/reports/log";

const TOKEN = /[\s,:]*(\w+)/y;

/** A cursor over the text of one script statement. */
export class StringParser {
  /** Callers may keep it and set it back. */
  _cur = 0;
  private hasComplained = false;

  constructor(readonly _str: string) {}

  /** The character at the cursor, or some places further; empty behind the end. */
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

  /** The next word, behind its separators; empty when a parenthesis, a "&" or the end comes first. */
  getToken(): string {
    return this.match(TOKEN) ?? "";
  }

  /** Reads what a sticky pattern finds here, and returns its first group. */
  match(pattern: RegExp): string | undefined {
    pattern.lastIndex = this._cur;
    const found = pattern.exec(this._str);
    if (!found) return undefined;
    this._cur = pattern.lastIndex;
    return found[1];
  }

  /** Steps over a character if it is the next one. */
  accept(character: string): boolean {
    if (this.getCurStr() !== character) return false;
    this._cur++;
    return true;
  }

  /**
   * Where the parentheses end in which the cursor stands, or a part of them that ends with the given
   * character; the end of the text when nothing ends them.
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

  /** Reports a mistake in the text. One line a statement is enough: what follows comes from the first. */
  complain(mistake = "skill script not understood:") {
    if (this.hasComplained) return;
    this.hasComplained = true;
    Log.e("[Fight]", mistake, this._str, this._cur);
  }
}
