import { host } from "#engine/host";

type ResponseHandler = (data: string) => void;

/**
 * Calls methods of the phone app, and passes their responses to the callers. Each pending call is kept by a
 * key that the app returns with the response.
 */
class NativeCallClass {
  private readonly pendingCalls = new Map<string, { success: ResponseHandler; fail: ResponseHandler }>();
  private callCount = 0;

  /** Calls a method of the phone app with the text and a key for its response. */
  exec(type: string, method: string, text: string, success: ResponseHandler, fail: ResponseHandler) {
    const callId = `${method}#${++this.callCount}`;
    this.pendingCalls.set(callId, { success, fail });
    host.call(type, method, text, callId);
  }

  /**
   * Calls a method of the phone app that only takes a single string. Its responses are keyed by the method's
   * name.
   */
  execSingle(type: string, method: string, text: string, success: ResponseHandler, fail: ResponseHandler) {
    this.pendingCalls.set(method, { success, fail });
    host.call(type, method, text);
  }

  /** Calls a method of the phone app that never responds. */
  callStaticMethod(type: string, method: string, text: string) {
    host.call(type, method, text);
  }

  handleResponse(callId: string, isSuccess: boolean, data: string) {
    const handlers = this.pendingCalls.get(callId);
    this.pendingCalls.delete(callId);
    if (isSuccess) handlers?.success(data);
    else handlers?.fail(data);
  }
}

export const NativeCall = new NativeCallClass();

declare global {
  /** Called by the phone app once per response. */
  var onNativeAnswer: (call: string, isSuccess: boolean, data: string) => void;
}
globalThis.onNativeAnswer = (...answer) => NativeCall.handleResponse(...answer);
