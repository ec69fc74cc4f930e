import { PersistentDialog } from "./persistent_dialog";

/** Question of the load tasks to the player. One is enough, because only one task runs at a time. */
export const taskQuestion = new PersistentDialog();

/** Tells the player that the login failed. The only option is to try again. */
export function askToRetry(retry: () => void, content = "i18n_12064") {
  taskQuestion.open({ title: "i18n_3", content, confirmText: "i18n_691" }, retry);
}
