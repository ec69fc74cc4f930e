import { host } from "#engine/host";
import { vault } from "#engine/storage";
import { Accounts, createDefaultLogin, createPlayerLogin, type LoginResult } from "./accounts";
import { callGame } from "./call_game";
import { codeLink } from "./code_link";
import { type LoginFields, Refusal } from "./login_request";
import type { AskForText, DialogOptions, ShowDialog } from "./native_dialog";
import { getPhrases } from "./phrases";

/** The game stores the account under this name before it signs out, and then asks once how to sign in. */
const LEFT_ACCOUNT_KEY = "changeAccount_hwGoogle_flag";

/** Results of "Link Account" that the game knows. It only shows an error for `Failed`. */
export enum LinkResult {
  Linked = 0,
  Failed = 1,
  Canceled = 2,
}

/** A question whose text contains the player's name. */
type QuestionByName = Omit<DialogOptions, "text"> & { text: (name: string) => string };

/** Asks players who they are, and gives them their sign-in codes. */
export class SignInDialogs {
  readonly accounts = new Accounts((refusal, fields) => this.ask(refusal, fields));
  /** Set while a sign-in code is created and shown. */
  private newCode: Promise<LinkResult> | undefined;
  /** Fields that sign up a new player. All attempts share them: a lost response must not create a second player. */
  private readonly newPlayerLogin = createPlayerLogin();

  constructor(
    private readonly showDialog: ShowDialog,
    private readonly askForText: AskForText,
  ) {}

  /** Asks whether the current player wants a new sign-in code, and shows it until they have saved it. */
  showNewCode(question: QuestionByName) {
    // A second tap, while the first one waits for the server, must not create another code.
    this.newCode ??= this.createCode(question).finally(() => {
      this.newCode = undefined;
    });
    return this.newCode;
  }

  private async createCode({ text, ...question }: QuestionByName): Promise<LinkResult> {
    const { codeTitle: title, newCode, codeUse, sharedComputer, codeSaved, newPlayer } = getPhrases();
    const login = await this.accounts.repeatLogin();
    const { userId, ret, name } = login;
    const isQuestion = ret === Refusal.Question;
    if (ret && !isQuestion) {
      // The new page asks for the latest code.
      host.restart();
      return LinkResult.Canceled;
    }
    if (!userId && !isQuestion) return LinkResult.Failed;
    // The new code signs out another tab's player with a code. Until it is created, the current player can go back.
    if (isQuestion && !(await this.confirmPlayer(login))) return LinkResult.Canceled;
    if (!(await this.showDialog({ ...question, text: text(name || newPlayer), yes: newCode })))
      return LinkResult.Canceled;
    const signInCode = await this.accounts.createCode(isQuestion);
    if (!signInCode) return LinkResult.Failed;
    // Otherwise the game would reconnect with a login that the new code ends.
    callGame("onLoginResult", this.accounts.current);
    const code = codeLink.create(this.accounts.current?.address ?? "", signInCode);
    const isSaved = this.showDialog({ title, text: `${codeUse} ${sharedComputer}`, code, no: codeSaved });
    // Activate the code while it is on the screen, because players may write it down, and then close the page.
    const result = await this.accounts.activateCode(signInCode);
    await isSaved;
    // Another code may have replaced this one in the meantime.
    return result.ret === Refusal.Unknown ? LinkResult.Failed : LinkResult.Linked;
  }

  /** Signs out the current player. If they have a sign-in code, says first that they will need it. */
  async confirmSignOut() {
    const { needsCode, signOut, stillSignedIn, back, close } = getPhrases();
    const question = { title: signOut, text: needsCode, yes: signOut, no: back };
    const isAgreed = !this.accounts.current?.snsId || (await this.showDialog(question));
    const { userId, ret } = isAgreed ? await this.accounts.signOut() : {};
    if (userId) return;
    // Let the game continue with the same player when it restarts, instead of asking how to sign in.
    await vault.set(LEFT_ACCOUNT_KEY, "");
    if (isAgreed && !ret) await this.showDialog({ title: "Gloops", text: stillSignedIn, no: close });
  }

  /** See the constructor of `Accounts`. */
  private async ask(refusal: LoginResult, fields: LoginFields): Promise<LoginFields | undefined> {
    const { ret, players = [] } = refusal;
    if (ret && this.accounts.current) {
      // Let the new page ask. The running game would report a failure before the player has found their code.
      host.restart();
      return new Promise(() => {});
    }
    const { whoPlays, enterCodeToGoOn, haveCode, newPlayer, wrongCode, noServer } = getPhrases();
    if (ret === Refusal.Question)
      return (await this.confirmPlayer(refusal)) ? { ...fields, agreed: "1" } : createDefaultLogin();
    if (fields.code !== undefined) return this.askForCode(ret ? wrongCode : noServer, fields.code);
    if (!ret) return undefined;
    const yes = [...labelPlayers(players), haveCode];
    const text = players.length > 0 ? whoPlays : enterCodeToGoOn;
    const choice = await this.showDialog({ title: "Gloops", text, yes, no: newPlayer });
    if (!choice) return this.newPlayerLogin;
    const player = players[choice - 1];
    return player ? { guest: "new", userId: String(player.userId) } : this.askForCode();
  }

  /** Asks whether the login should open its player, in place of the browser's own one, if there is one. */
  private async confirmPlayer({ name, lastId, lastName }: LoginResult) {
    const { newPlayer, signIn, openPlayer, replacePlayer, back } = getPhrases();
    const newName = name || newPlayer;
    const text = lastName === undefined ? openPlayer(newName) : replacePlayer(lastName || newPlayer, newName);
    return this.showDialog({ title: signIn, text, yes: signIn, no: lastId ? back : newPlayer });
  }

  /** Asks for a sign-in code. If the player goes back, they choose again who is playing. */
  async askForCode(text = getPhrases().enterCode, typed = ""): Promise<LoginFields> {
    const { signIn, back } = getPhrases();
    const code = await this.askForText({ title: signIn, text, yes: signIn, no: back }, typed);
    return code === undefined ? { guest: "new" } : { guest: "known", code: codeLink.parse(code) };
  }
}

/**
 * Returns the players' names. Similar ones, such as the default names Fern48 and Fern59, get the time when the player
 * was last online.
 */
function labelPlayers(players: NonNullable<LoginResult["players"]>) {
  // Safari before 16.4 has no lookbehind, and throws an error for it.
  const getWord = (name: string) => name.replace(/([a-z])\d+$/, "$1");
  return players.map(({ name, lastSeen }) => {
    if (players.filter((player) => getWord(player.name) === getWord(name)).length === 1) return name;
    const time = new Date(lastSeen * 1000).toLocaleString([], { dateStyle: "short", timeStyle: "short" });
    return `${name} (${time})`;
  });
}
