// biome-ignore lint/suspicious/noExplicitAny: each list has its own arguments
type Handler = (...args: any[]) => void;

/** Lists of handlers by key, for modules that others can extend. */
export class HandlerAbility {
  declare private handlerLists?: Map<string, Handler[]>;

  regHandler(handler: Handler, key = "default") {
    this.handlerLists ??= new Map();
    const handlers = this.handlerLists.get(key);
    if (handlers) handlers.push(handler);
    else this.handlerLists.set(key, [handler]);
  }

  callHandler(args: unknown[], key = "default") {
    for (const handler of this.handlerLists?.get(key) ?? []) handler(...args);
  }
}
