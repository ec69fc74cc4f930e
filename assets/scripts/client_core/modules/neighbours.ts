import { core } from "./core_module";

/*
 * What the platform layer asks of services that load after it. Tools and tests run without some of them, so
 * each is looked up when it is needed.
 */

interface Tips {
  showTip(text: string): void;
  msgBox(options: Record<string, unknown>): void;
}

interface Analytics {
  ga(event: string, properties?: Record<string, unknown>): void;
}

interface Music {
  pauseMusicURL(): void;
  resumeMusicURL(): void;
}

interface AccountService {
  /** The game server has ended the login. */
  isLogout?: boolean;
  requestIPLocInfo(): void;
  uploadUserInfo(info: unknown): void;
  checkNotifyAuthor(callback: unknown, apply: unknown): void;
}

const service = <Service>(name: string) => core.getModule(name, false) as Service | undefined;

export const tips = () => service<Tips>("UIUtils");
export const analytics = () => service<Analytics>("GALog");
export const music = () => service<Music>("AudioHelper");
export const accountService = () => service<AccountService>("SDK");
export const shareService = () => service<{ initConfig(): void }>("Share");
/** The name is spelt as the socket spells it. */
export const gameSocket = () => service<{ reconnet(): void }>("TCP");
export const customerService = () => service<{ API: { ShowAIHelp(text: string): void } }>("MinigameSDK");
