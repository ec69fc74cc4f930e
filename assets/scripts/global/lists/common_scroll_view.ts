import { component } from "#engine/component";
import { ScrollView } from "#engine/widgets/scroll_view";

/** What lists build on that lay out their rows themselves, as the one of the private chats does. */
@component("common_scroll_view")
export class CommonScrollView extends ScrollView {}
