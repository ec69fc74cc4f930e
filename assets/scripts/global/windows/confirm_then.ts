import { GF } from "#scripts/global/definitions/global_functions";

/** Asks the player for confirmation, and then acts. */
export function confirmThen(question: string, act: () => unknown, title?: string) {
  GF.msgBox({
    title,
    content: question,
    btns: [{ content: "i18n_136" }, { content: "i18n_176", callback: act }],
  });
}
