import { BaseView } from "#scripts/client_core/screens/base_view";

/** What a way to the page may tell of the place in it. */
export interface PageExtra {
  jumpData?: { pIdx: number };
}

/** The base of the welfare page's tabs. */
export class WelfaresSubpage extends BaseView {
  /** Called each time that the tab opens; with an extra when the player was sent here. */
  initView(_extra?: PageExtra) {}
}
