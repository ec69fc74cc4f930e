export interface HttpRequest {
  method?: string;
  headers?: Record<string, string>;
  body?: string;
  /** Maximum duration in milliseconds. */
  timeoutMs?: number;
}

export interface HttpResponse {
  status: number;
  statusText: string;
  text: string;
}

/** Why a request got no response. */
export type HttpFailure = "timeout" | "error";

/** Access to the network. Tests replace its functions. */
export const net = {
  /** Fails with an `HttpFailure` as the error's message. Any response is a success, whatever its status. */
  async send(address: string, { timeoutMs = 5000, ...request }: HttpRequest = {}): Promise<HttpResponse> {
    try {
      const response = await fetch(address, { ...request, signal: AbortSignal.timeout(timeoutMs) });
      return { status: response.status, statusText: response.statusText, text: await response.text() };
    } catch (error) {
      const failure: HttpFailure = (error as Error).name === "TimeoutError" ? "timeout" : "error";
      throw new Error(failure);
    }
  },

  openSocket(address: string): WebSocket {
    return new WebSocket(address);
  },
};
