import { net } from "#engine/net";
import { scheduler } from "#engine/scheduler";

/** Status of a response to a client that has to wait. */
const TOO_MANY_REQUESTS = 429;
const RETRY_SECONDS = 5;

/** Sends a request, and repeats it for as long as the server responds that there are too many. */
export async function sendPatiently(...request: Parameters<typeof net.send>) {
  for (;;) {
    const response = await net.send(...request);
    if (response.status !== TOO_MANY_REQUESTS) return response;
    await scheduler.wait(RETRY_SECONDS);
  }
}
