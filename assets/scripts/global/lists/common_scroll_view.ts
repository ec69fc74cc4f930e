import { component } from "#engine/component";
import { ScrollView } from "#engine/widgets/scroll_view";

@component("common_scroll_view")
export class CommonScrollView extends ScrollView {}
