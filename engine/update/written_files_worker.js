/*
 * Serves the files of an installed update in place of those that the page came with. The game registers this
 * worker when it has an update, and unregisters it when it has none (`cache_backend.ts`).
 */
const { registration, caches } = self;
const SEARCH_PATHS = "search_paths.json";
const INSTALLED_PAGE = "installed_page.html";

/** Search paths, read again whenever the page loads. */
let paths;

const addressOf = (name) =>
  new URL(`written/${name.split("/").map(encodeURIComponent).join("/")}`, registration.scope).href;

self.addEventListener("fetch", (event) => {
  const { method, url } = event.request;
  if (method === "GET" && url.startsWith(registration.scope)) event.respondWith(answer(event.request));
});

async function answer(request) {
  const cache = await caches.open("written");
  if (request.mode === "navigate") await dropOutdated(cache, request);
  if (request.mode === "navigate" || !paths)
    paths = (await (await cache.match(addressOf(SEARCH_PATHS)))?.json()) ?? [];
  const { pathname } = new URL(request.url);
  const name = decodeURIComponent(pathname.slice(new URL(registration.scope).pathname.length));
  for (const path of paths) {
    const found = await cache.match(addressOf(path + (name || "index.html")));
    if (found) return found;
  }
  return fetch(request);
}

/**
 * Removes the update when the server has a new page, because its files only fit the page that it was
 * installed on.
 */
async function dropOutdated(cache, request) {
  // Keep the update while offline, because there is no new page then.
  const page = await fetch(request).then(
    (found) => found.ok && found.text(),
    () => false,
  );
  if (page === false) return;
  const known = await (await cache.match(addressOf(INSTALLED_PAGE)))?.text();
  if (known === page) return;
  if (known !== undefined) await cache.delete(addressOf(SEARCH_PATHS));
  await cache.put(addressOf(INSTALLED_PAGE), new Response(page));
}
