import { expectTypeOf, it } from "vitest";
import { Button } from "#engine/widgets/button";
import type { Sprite } from "#engine/widgets/sprite";
import type { PathIn, PrefabNodes } from "#scripts/client_core/binding/bound_types";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import type { MailDetailWindow } from "#scripts/mail/mail_detail_window";

/** Whether the list of nodes has been generated. Without it, the compiler accepts any path. */
type HasNodes = [keyof PrefabNodes] extends [never] ? false : true;

// `npm run types` checks the types in this test. The test run doesn't.
it("the compiler rejects a path that isn't in the screen's prefab, and a field of the wrong type", () => {
  expectTypeOf<"lost" extends PathIn<MailDetailWindow, "lost"> ? false : true>().toEqualTypeOf<HasNodes>();

  class Screen {
    // @ts-expect-error: ":lab" stands for a label
    @ncg("title:lab") title: Sprite;
    // @ts-expect-error: the list has buttons
    @ncg({ list: "row[1-3]", type: Button }) rows: Sprite[];
  }
  expectTypeOf<Screen>().toBeObject();
});
