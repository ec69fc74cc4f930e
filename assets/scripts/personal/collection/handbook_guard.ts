import { component } from "#engine/component";
import { guards } from "./guards";
import "./handbook_guard_cell";
import { HandbookViewBase } from "./handbook_view_base";

/** The collection book's page of guards. */
@component("handbook_guard")
export class HandbookGuard extends HandbookViewBase {
  static readonly resPath = "prefab/personal/handbook_guard";

  protected getEntries() {
    return guards.getAll();
  }
}
