import { host } from "#engine/host/host";

type Answer = (data: string) => void;

/**
 * Calls host methods that respond. Each pending call is kept by a key that the host returns with the
 * response.
 */
class NativeCallClass {
  private readonly waiting = new Map<string, { success: Answer; fail: Answer }>();
  private calls = 0;

  /** Calls a host method with the text and a key for its response. */
  exec(type: string, method: string, text: string, success: Answer, fail: Answer) {
    const call = `${method}#${++this.calls}`;
    this.waiting.set(call, { success, fail });
    host.call(type, method, text, call);
  }

  /** Calls a host method that only takes a single string. Its responses are keyed by the method's name. */
  execSingle(type: string, method: string, text: string, success: Answer, fail: Answer) {
    this.waiting.set(method, { success, fail });
    host.call(type, method, text);
  }

  /** Calls a host method that never responds. */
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
  /** Called by the host once per response. */
  var onNativeAnswer: (call: string, isSuccess: boolean, data: string) => void;
}
globalThis.onNativeAnswer = (...answer) => NativeCall.answer(...answer);
