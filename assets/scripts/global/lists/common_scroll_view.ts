import { component } from "#engine/component";
import { ScrollView } from "#engine/widgets/scroll_view";

/** Base of lists that lay out their rows themselves, such as the one in private chats. */
@component("common_scroll_view")
export class CommonScrollView extends ScrollView {}
