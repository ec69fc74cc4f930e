/**
 * The way from a fight to whoever shows it or writes it down: what happened, by name. The client id, 1, comes
 * first as a rule. Until somebody puts a function here nobody listens.
 */
export const ClientCallBack: { client_recall(name: string, ...details: unknown[]): unknown } = {
  client_recall: () => undefined,
};
