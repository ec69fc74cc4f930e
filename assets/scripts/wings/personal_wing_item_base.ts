import { BaseComponent } from "#scripts/client_core/screens/base_component";

/** A part of the list of wings, which passes each part its data. */
export abstract class PersonalWingItemBase<Data> extends BaseComponent {
  initData({ itemData }: { itemData: Data }) {
    this.initParse();
    this.show(itemData);
  }

  protected abstract show(data: Data): void;
}
