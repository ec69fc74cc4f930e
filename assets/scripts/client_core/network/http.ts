import { clock } from "#engine/clock";
import { type HttpResponse, net } from "#engine/net";
import { reportException } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { CoreModuleGenerate } from "#scripts/client_core/modules/module_generate";
import { maskSecret } from "#scripts/client_core/modules/secrets";

type Values = Record<string, unknown>;

/** Exactly one of the two callbacks is called, once. */
export interface HttpCallbacks {
  // biome-ignore lint/suspicious/noExplicitAny: callers know the type of the response
  onSuccess?(response: any): void;
  /**
   * Called with the reason: "timeout", "error", the status text of a refusal, or the problem with the
   * response.
   */
  onFail?(reason: string): void;
  /** Content type of the body. If it is set, a string is sent unchanged and anything else as JSON. */
  headers?: string;
}

/** Status 0 means that there was no response. */
export type ConfigCallback = (status: number, text: string) => void;

const FORM_CONTENT_TYPE = "application/x-www-form-urlencoded";

/** Masks an address for the log: removes the values of keys such as "access_token". */
function maskAddress(address: string) {
  return address.replace(
    /([?&])([^=&#]*)=([^&#]*)/g,
    (_, prefix, name, value) => `${prefix}${name}=${maskSecret(name, value)}`,
  );
}

const isSuccess = ({ status }: HttpResponse) => status >= 200 && status < 400;

export class HTTPClass extends CoreModuleGenerate("HTTP") {
  request(address: string, callbacks: HttpCallbacks, method = "GET", body: unknown = {}) {
    this.logD(" req:", maskAddress(address));
    const { headers: type } = callbacks;
    const text = type ? toText(body) : this.formateParams(body as Values);
    const sending = net.send(address, {
      method,
      headers: { "content-type": type ?? FORM_CONTENT_TYPE },
      // Leave out the body of a GET request, because browsers reject it.
      body: method === "GET" ? undefined : text,
    });
    sending.then(
      (response) => this.handleResponse(address, callbacks, response),
      (error: Error) => this.runCallback(() => callbacks.onFail?.(error.message)),
    );
  }

  get(address: string, callbacks: HttpCallbacks, params?: unknown) {
    this.logD("get:", maskAddress(address));
    this.request(this.urlJoinParams(address, params), callbacks, "GET");
  }

  post(address: string, callbacks: HttpCallbacks, body?: unknown) {
    this.logD(" post:", maskAddress(address));
    this.request(address, callbacks, "POST", body);
  }

  /** Requests operator settings as text. The callback is always called, see `ConfigCallback`. */
  getClientConfig(address: string, callback: ConfigCallback, params?: Values) {
    if (core.SystemInfo.useCdnConfig) this.getCDNClientConfig(address, callback, params);
    else this.requestText(this.urlJoinParams(address, params), callback);
  }

  getCDNClientConfig(address: string, callback: ConfigCallback, params?: Values) {
    // Add the time, so that caches don't return an old copy.
    const file = params ? `${address}${params.ver}.json?time=${clock.now()}` : address;
    this.logD("getCDNClientConfig:", maskAddress(file));
    this.requestText(file, callback);
  }

  joinParams(params?: unknown): string {
    if (params === undefined || params === null) return "";
    if (Array.isArray(params)) return JSON.stringify(params);
    if (typeof params !== "object") return String(params);
    return Object.entries(params)
      .map(([key, value]) => `${key}=${encodeURIComponent(String(value))}`)
      .join("&");
  }

  urlJoinParams(address: string, params?: unknown): string {
    const query = this.joinParams(params);
    if (!query || address.endsWith("&")) return address + query;
    return address + (address.indexOf("?") > 0 ? "&" : "?") + query;
  }

  formateParams(body: Values = {}, addsTime = false): string {
    const pieces = Object.entries(body).map(
      ([key, value]) => `${encodeURIComponent(key)}=${encodeURIComponent(String(value))}`,
    );
    if (addsTime) pieces.push(`v=${clock.now()}`);
    return pieces.join("&");
  }

  private handleResponse(address: string, callbacks: HttpCallbacks, response: HttpResponse) {
    if (!isSuccess(response)) return this.runCallback(() => callbacks.onFail?.(response.statusText));
    let data: unknown;
    try {
      data = JSON.parse(response.text);
    } catch {
      // Log neither the text, which may contain a token, nor the error, which quotes the text.
      this.logE("JSON.parse error: ", maskAddress(address), `${response.text.length} characters`);
      return this.runCallback(() => callbacks.onFail?.("JSON.parse error"));
    }
    this.logD(" req: ==> response:", data);
    this.runCallback(() => callbacks.onSuccess?.(data));
  }

  private requestText(address: string, callback: ConfigCallback) {
    net.send(address, { headers: { "content-type": FORM_CONTENT_TYPE } }).then(
      (response) => {
        // Don't log the text: it contains the settings of the deployment.
        if (isSuccess(response)) this.logD("config:", maskAddress(address), response.status);
        this.runCallback(() => callback(response.status, response.text));
      },
      () => this.runCallback(() => callback(0, "")),
    );
  }

  /** Calls a callback. Its errors must not turn a successful request into a failed one. */
  private runCallback(call: () => void) {
    try {
      call();
    } catch (error) {
      reportException(this._TAG, "a callback failed:", error);
    }
  }
}

const toText = (body: unknown) => (typeof body === "string" ? body : JSON.stringify(body));

export const HTTP = HTTPClass.initInstance(HTTPClass);

declare module "#scripts/client_core/modules/core_module" {
  interface CoreServices {
    HTTP: HTTPClass;
  }
}
