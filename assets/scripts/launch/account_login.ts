import { core } from "#scripts/client_core/modules/core_module";
import { askAboutAccount } from "./login_dialogs";
import type { PersistentDialog } from "./persistent_dialog";
import { Timeout } from "./timeout";

/** Maximum number of seconds for a new login to the account service. */
const TIMEOUT_SECONDS = 20;

/** Signs in to the account service again, and then connects. If that fails, the player is asked. */
export class AccountLogin {
  /**
   * Runs until the service responds. Doesn't run during other logins, such as the one at the start of the
   * game, because a load task connects after those.
   */
  private readonly timer = new Timeout();

  constructor(
    private readonly question: PersistentDialog,
    private readonly connect: () => void,
  ) {}

  start() {
    this.timer.start(TIMEOUT_SECONDS, () => this.askPlayer());
    // Not every platform calls back. The login event, which is always triggered, connects as well.
    core.SDK.login(() => this.onSuccess());
  }

  onSuccess() {
    if (!this.timer.isPending) return;
    this.timer.cancel();
    this.connect();
  }

  onFailure() {
    if (!this.timer.isPending) return;
    this.timer.cancel();
    this.askPlayer();
  }

  cancel() {
    this.timer.cancel();
  }

  private askPlayer() {
    askAboutAccount(this.question, () => this.start());
  }
}
