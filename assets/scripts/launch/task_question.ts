import { StandingQuestion } from "./standing_question";

/** What the load tasks ask the player. Only one of them runs at a time. */
export const taskQuestion = new StandingQuestion();

/** Tells that the login failed; all that the player can do about it is to try again. */
export function askToRetry(retry: () => void, content = "i18n_12064") {
  taskQuestion.ask({ title: "i18n_3", content, confirmText: "i18n_691" }, retry);
}
