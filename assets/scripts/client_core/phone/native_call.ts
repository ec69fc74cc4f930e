import { host } from "#engine/host/host";

type ResponseHandler = (data: string) => void;

/**
 * Calls host methods that respond. Each pending call is kept by a key that the host returns with the
 * response.
 */
class NativeCallClass {
  private readonly pendingCalls = new Map<string, { success: ResponseHandler; fail: ResponseHandler }>();
  private calls = 0;

  /** Calls a host method with the text and a key for its response. */
  exec(type: string, method: string, text: string, success: ResponseHandler, fail: ResponseHandler) {
    const callId = `${method}#${++this.calls}`;
    this.pendingCalls.set(callId, { success, fail });
    host.call(type, method, text, callId);
  }

  /** Calls a host method that only takes a single string. Its responses are keyed by the method's name. */
  execSingle(type: string, method: string, text: string, success: ResponseHandler, fail: ResponseHandler) {
    this.pendingCalls.set(method, { success, fail });
    host.call(type, method, text);
  }

  /** Calls a host method that never responds. */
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
  /** Called by the host once per response. */
  var onNativeAnswer: (call: string, isSuccess: boolean, data: string) => void;
}
globalThis.onNativeAnswer = (...answer) => NativeCall.handleResponse(...answer);
