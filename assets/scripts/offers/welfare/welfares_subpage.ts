import { BaseView } from "#scripts/client_core/screens/base_view";

/** Optional target within the page, for jumps that lead to it. */
export interface PageExtra {
  jumpData?: { pIdx: number };
}

/** Base class for the tabs of the welfare page. */
export class WelfaresSubpage extends BaseView {
  /** Called each time the tab opens. `_extra` is set if a jump led here. */
  initView(_extra?: PageExtra) {}
}
