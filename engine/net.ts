export interface HttpRequest {
  method?: string;
  headers?: Record<string, string>;
  body?: string;
  /** Milliseconds. */
  timeout?: number;
}

export interface HttpAnswer {
  status: number;
  statusText: string;
  text: string;
}

/** Why a request got no answer at all. */
export type HttpFailure = "timeout" | "error";

/** The way out of the device. Tests put their own functions in place. */
export const net = {
  /** Fails with an error whose message is an `HttpFailure`; any answer of the other side, also a refusal, is one. */
  async send(address: string, { timeout = 5000, ...request }: HttpRequest = {}): Promise<HttpAnswer> {
    try {
      const answer = await fetch(address, { ...request, signal: AbortSignal.timeout(timeout) });
      return { status: answer.status, statusText: answer.statusText, text: await answer.text() };
    } catch (error) {
      const failure: HttpFailure = (error as Error).name === "TimeoutError" ? "timeout" : "error";
      throw new Error(failure);
    }
  },

  openSocket(address: string): WebSocket {
    return new WebSocket(address);
  },
};
