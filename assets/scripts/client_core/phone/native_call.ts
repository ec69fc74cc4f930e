import { host } from "#engine/host/host";

type Answer = (data: string) => void;

/** Calls of host methods that answer, by the text that comes back with the answer. */
class NativeCallClass {
  private readonly waiting = new Map<string, { success: Answer; fail: Answer }>();
  private calls = 0;

  /** The host method gets the text, and a second one that it answers with. */
  exec(type: string, method: string, text: string, success: Answer, fail: Answer) {
    const call = `${method}#${++this.calls}`;
    this.waiting.set(call, { success, fail });
    host.call(type, method, text, call);
  }

  /** For a host method that takes one text only, and so answers with its own name. */
  execSingle(type: string, method: string, text: string, success: Answer, fail: Answer) {
    this.waiting.set(method, { success, fail });
    host.call(type, method, text);
  }

  /** For a host method that never answers. */
  callStaticMethod(type: string, method: string, text: string) {
    host.call(type, method, text);
  }

  answer(call: string, isSuccess: boolean, data: string) {
    const handlers = this.waiting.get(call);
    this.waiting.delete(call);
    if (isSuccess) handlers?.success(data);
    else handlers?.fail(data);
  }
}

export const NativeCall = new NativeCallClass();

declare global {
  /** The host answers a call here, once. */
  var onNativeAnswer: (call: string, isSuccess: boolean, data: string) => void;
}
globalThis.onNativeAnswer = (...answer) => NativeCall.answer(...answer);
