/*
 * Serves the files of an installed update in place of those that the page came with. The game starts this worker when
 * it has an update, and ends it when it has none any more (`cache_shelf.ts`).
 */
const { registration, caches } = self;
const SEARCH_PATHS = "search_paths.json";
const INSTALLED_PAGE = "installed_page.html";

/** Read anew with every start of the game. */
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

/** An update belongs to the page that it was installed on. With a new one it goes: their files don't fit together. */
async function dropOutdated(cache, request) {
  // Without a network there is no new page either.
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
