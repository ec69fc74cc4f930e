import { afterEach, expect, vi } from "vitest";
import { host } from "#engine/host";
import { scheduler } from "#engine/scheduler";
import { Accounts, type LoginResult } from "#phone_app/accounts";
import type { LoginFields } from "#phone_app/login_request";
import { MockApp } from "#phone_app/mock_app";
import type { DialogOptions } from "#phone_app/native_dialog";
import type { Account } from "#server/accounts";
import { address } from "./account_service";
import { TestBrowser } from "./test_browser";

/** Label of the button after the names of a browser's players. */
export const HAVE_CODE = "I have a sign-in code";

/** A function of the game that the phone app has called, and its argument. */
type AppResponse = [callback: string, value: Record<string, unknown>];

afterEach(() => vi.unstubAllGlobals());

/**
 * A player's browser, in which each page has a phone app. The test calls the app in place of the game, and answers its
 * questions in place of the player. Only the browser that was created last can be used.
 */
export class PlayerBrowser {
  /** The dialogs that the phone app has shown. `code` is the text that a text field contains at first. */
  questions: DialogOptions[] = [];
  /** Whether the player agrees, or the label of the button that they tap. */
  answer: boolean | string = true;
  /** Texts that the player enters, in order. Without one, they leave the dialog. */
  typedTexts: (string | undefined)[] = [];
  /** Responses of the phone app since the last `call`. */
  responses: AppResponse[] = [];

  /** `cookies` has the values by name. */
  constructor(readonly cookies: Record<string, string> = {}) {
    const browser = new TestBrowser(cookies);
    vi.stubGlobal("fetch", browser.fetch.bind(browser));
    const record = (callback: string) => (value: AppResponse[1]) => this.responses.push([callback, value]);
    vi.stubGlobal("and", { SDK: new Proxy({}, { get: (_, callback: string) => record(callback) }) });
  }

  /** Opens the game's page in a new tab, or again in the one with this storage. Only the last one can use its storage. */
  openPage(tab = new Map<string, string>()) {
    vi.stubGlobal("sessionStorage", {
      getItem: (key: string) => tab.get(key) ?? null,
      setItem: (key: string, text: string) => tab.set(key, text),
      removeItem: (key: string) => tab.delete(key),
    });
    const app = new MockApp(
      async (question) => {
        this.questions.push(question);
        if (typeof this.answer === "boolean") return Number(this.answer);
        return [question.yes].flat().indexOf(this.answer) + 1;
      },
      async (question, typed) => {
        this.questions.push({ ...question, code: typed });
        return this.typedTexts.shift();
      },
    );
    app.call("", "initSDK", JSON.stringify({ loginUrl: address }));

    /** Calls a method of the phone app, and waits for the response. */
    const call = async (method: string, ...texts: string[]) => {
      this.responses = [];
      app.call("", method, ...texts);
      expect(this.responses).toEqual([]);
      // The app also reports the new login if it creates a sign-in code.
      const isResponse = ([callback]: AppResponse) => method !== "bindAccount" || callback === "onBindResult";
      await vi.waitFor(
        () => {
          scheduler.step(1);
          expect(this.responses.some(isResponse)).toBe(true);
        },
        { interval: 10 },
      );
      return this.responses.find(isResponse) as AppResponse;
    };

    /** Signs in as the game does at its start: by the token that it has stored, or else as the browser's player. */
    const signIn = async (token?: string) => {
      const response = token === undefined ? call("loginHwGuest") : call("loginByToken", token);
      const [callback, login] = await response;
      expect(callback).toBe("onLoginResult");
      return login as LoginResult & Account;
    };

    const signOut = async () => {
      app.call("", "logoutAccount");
      await host.unfinishedWork;
    };

    return { app, call, signIn, signOut };
  }

  /** Opens the game, and signs out the browser's player. Returns the token that the game keeps for the way back. */
  async signOut() {
    const { signIn, signOut } = this.openPage();
    const { token } = await signIn();
    await signOut();
    return token;
  }

  /** Signs in a player by a password or a code, as another tab would. */
  signInElsewhere(fields: LoginFields) {
    this.openPage();
    const tab = new Accounts(async () => undefined);
    tab.baseAddress = address;
    return tab.signIn("guest", { guest: "known", ...fields });
  }
}

/** A page of the game with its phone app, see `PlayerBrowser.openPage`. */
export type Page = ReturnType<PlayerBrowser["openPage"]>;
