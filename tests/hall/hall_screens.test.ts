import { expect, it, vi } from "vitest";
import { findComponentClass } from "#engine/component";
import { bus } from "#scripts/client_core/modules/business";
import { hallScripts } from "#scripts/client_core/modules/chunks";
import { providers } from "#scripts/global/definitions/providers";
import { openHall } from "./open_hall";

// Only load the hall's screens. All others are still loading when the game starts.
const { load } = hallScripts;
hallScripts.load = ([hallScreens]) => load.call(hallScripts, [hallScreens]);

const sources = import.meta.glob<string>("../../assets/scripts/**/*.ts", {
  query: "?raw",
  import: "default",
  eager: true,
});

it("the hall only needs its own script, and all requested data managers exist", async () => {
  const failures = vi.spyOn(console, "error");
  await openHall();
  expect(findComponentClass("shop_view")).toBeUndefined();
  expect(failures.mock.calls.filter(([line]) => !/^【E】\S* (I18N|Loadtask)/.test(String(line)))).toEqual([]);
  const getNames = (pattern: RegExp) =>
    new Set(Object.values(sources).flatMap((text) => [...text.matchAll(pattern)].map(([, name]) => name)));
  const names = [...getNames(/getFeature\("(\w+)"\)/g)].filter((name) => name !== "Name");
  expect(names.length).toBeGreaterThan(50);
  expect(names.filter((name) => !bus.getModule(name as never, false))).toEqual([]);
  const questions = [...getNames(/(?<!\.)\bproviders\.(\w+)\(/g)];
  expect(questions).toContain("getVipLevel");
  expect(questions.filter((name) => !(name in providers))).toEqual([]);
});
