import { Component, component } from "#engine/component";
import type { TouchEvent } from "#engine/touch";
import { showDocument } from "./privacy_documents";

/** For a text with links to the documents that the player agrees to. */
@component("privacy_label")
export class PrivacyLabel extends Component {
  onClickUser(_touch: TouchEvent, document: string) {
    showDocument(Number(document));
  }
}
