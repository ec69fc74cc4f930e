import { expectTypeOf, it } from "vitest";
import type { Node } from "#engine/node";
import { Button } from "#engine/widgets/button";
import type { Sprite } from "#engine/widgets/sprite";
import type { PathIn, PrefabNodes } from "#scripts/client_core/binding/bound_types";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import type { DungeonEntrance } from "#scripts/commons/dungeons/dungeon_entrance";
import type { PodiumCard } from "#scripts/commons/ranks/podium_card";
import type { MainTask } from "#scripts/hall/main_task";
import type { MailDetailWindow } from "#scripts/mail/mail_detail_window";
import type { TerritoryGrill } from "#scripts/territory/territory_grill";

/** Whether the list of nodes has been generated. Without it, the compiler accepts any path. */
type HasNodes = [keyof PrefabNodes] extends [never] ? false : true;
type Rejects<Screen> = "lost" extends PathIn<Screen, "lost"> ? false : true;

/** A class that the generated types don't know yet. */
interface NewWindow extends MailDetailWindow {
  field: Node;
}

// `npm run types` checks the types in this test. The test run doesn't.
it("the compiler rejects a path that isn't in the screen's prefab, and a field of the wrong type", () => {
  expectTypeOf<Rejects<MailDetailWindow>>().toEqualTypeOf<HasNodes>();
  // Parents of several screens, one of them with a type parameter.
  expectTypeOf<Rejects<DungeonEntrance>>().toEqualTypeOf<HasNodes>();
  expectTypeOf<Rejects<PodiumCard<never>>>().toEqualTypeOf<HasNodes>();
  // Components that code adds to a node or to an icon of the hall.
  expectTypeOf<Rejects<TerritoryGrill>>().toEqualTypeOf<HasNodes>();
  expectTypeOf<Rejects<MainTask>>().toEqualTypeOf<HasNodes>();
  expectTypeOf<Rejects<NewWindow>>().toEqualTypeOf<false>();

  class Screen {
    // @ts-expect-error: ":lab" stands for a label
    @ncg("title:lab") title: Sprite;
    // @ts-expect-error: the list has buttons
    @ncg({ list: "row[1-3]", type: Button }) rows: Sprite[];
  }
  expectTypeOf<Screen>().toBeObject();
});
