import { Component, component } from "#engine/component";
import type { TouchEvent } from "#engine/touch";
import { showDocument } from "./privacy_documents";

/** Opens the documents that are linked in the text of its node. */
@component("privacy_label")
export class PrivacyLabel extends Component {
  onClickUser(_touch: TouchEvent, document: string) {
    showDocument(Number(document));
  }
}
