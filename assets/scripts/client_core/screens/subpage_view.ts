import { BaseView } from "./base_view";

/** A page inside a tab container. */
export class SubPageView extends BaseView {}
